#include "core/l10n/app_text.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>
#include <QHash>
#include <QLocale>
#include <QRegularExpression>

// A row of the tables: key, Traditional Chinese, English. A line break inside a text is written as \n. A text
// with a second meaning has a row for it too: qsTr("关闭", "a sheet") is found under "关闭|a sheet".
struct Row {
  QString traditional, english;
};

static QHash<QByteArray, Row> readTables() {
  QHash<QByteArray, Row> rows;
  QDirIterator files(":/", {"texts.tsv"}, QDir::Files, QDirIterator::Subdirectories);
  while (files.hasNext()) {
    QFile file(files.next());
    if (!file.open(QFile::ReadOnly)) continue;
    for (const QByteArray& line : file.readAll().replace("\\n", "\v").split('\n')) {
      auto cells = line.split('\t');
      for (auto& cell : cells) cell.replace('\v', '\n');
      if (cells.size() == 3) rows[cells[0]] = {cells[1], cells[2]};
    }
  }
  return rows;
}

// Looks texts up in our tables, whatever class or file asks.
class TableTranslator : public QTranslator {
 public:
  AppLanguage language = AppLanguage::simplified;

  bool isEmpty() const override { return false; }
  QString translate(const char*, const char* source, const char* meaning, int) const override {
    if (language != AppLanguage::simplified) {
      static const auto rows = readTables();
      QByteArray key(source);
      if (meaning && *meaning) key += QByteArray("|") + meaning;
      if (const auto row = rows.constFind(key); row != rows.cend())
        return language == AppLanguage::english ? row->english : row->traditional;
    }
    return QString::fromUtf8(source);
  }
};

static TableTranslator& translator() {
  static TableTranslator translator;
  return translator;
}

AppText& AppText::instance() {
  static AppText text;
  return text;
}

AppText* AppText::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

AppLanguage AppText::language() { return translator().language; }

QString AppText::languageTag() {
  return language() == AppLanguage::english       ? "en"
         : language() == AppLanguage::traditional ? "zh-Hant"
                                                  : "zh-Hans";
}

void AppText::setLanguage(AppLanguage language) {
  translator().language = language;
  QLocale::setDefault(QLocale(language == AppLanguage::english       ? "en"
                              : language == AppLanguage::traditional ? "zh_TW"
                                                                     : "zh_CN"));
  QCoreApplication::removeTranslator(&translator());
  QCoreApplication::installTranslator(&translator());
  emit instance().languageChanged();
}

QString AppText::translate(const char* source, const QVariantList& args) {
  return fill(translator().translate(nullptr, source, nullptr, -1), args);
}

QString AppText::fill(const QString& text, const QVariantList& args) {
  static const QRegularExpression placeholder("\\{([0-9]+)\\}");
  QString filled;
  qsizetype end = 0;
  for (auto matches = placeholder.globalMatch(text); matches.hasNext();) {
    const auto match = matches.next();
    bool readable = false;
    const auto n = match.captured(1).toLongLong(&readable);
    filled += text.mid(end, match.capturedStart() - end);
    filled += readable && n < args.size() ? args[n].toString() : match.captured();
    end = match.capturedEnd();
  }
  filled += text.mid(end);
  // A name in Arabic or Hebrew at the beginning would turn the whole sentence round.
  return filled.isRightToLeft() ? QChar(0x200e) + filled : filled;
}

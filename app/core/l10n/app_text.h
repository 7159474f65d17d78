#pragma once
#include <QQmlEngine>
#include <QTranslator>
#include <QVariant>

// The languages of the program. Every text is written in Simplified Chinese, which is also its key.
enum class AppLanguage { simplified, traditional, english };

// In QML: qsTr("今天"), and AppText.fill(qsTr("本机已保存 · {0}"), [time]). In C++: tr("今天") inside Qt
// classes, else AppText::translate("本机已保存 · {0}", {time}).
class AppText : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  static AppText& instance();
  static AppText* create(QQmlEngine*, QJSEngine*);

  static AppLanguage language();
  static QString languageTag();  // "zh-Hans", "zh-Hant" or "en"
  static void setLanguage(AppLanguage language);

  static QString translate(const char* source, const QVariantList& args = {});

  // Puts the values in the place of "{0}", "{1}" …; one without a value stays as written.
  Q_INVOKABLE static QString fill(const QString& text, const QVariantList& args);

 signals:
  void languageChanged();
};

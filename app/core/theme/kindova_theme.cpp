/*
 * Answers what QML asks of the theme: palette, font, sizes and symbols. Dark or light is kept
 * here, while text size, contrast and language are read from SystemLooks and AppText at each call.
 * Their signals are passed on as changed(), which makes bindings read all of these again. The
 * measuring methods build on each other: wordFit() sizes its font with points() and measures it
 * with textWidth().
 */
#include "core/theme/kindova_theme.h"

#include <QFile>
#include <QFontDatabase>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QHash>
#include <QScreen>
#include <clocale>
#include <cmath>

#include "core/l10n/app_text.h"
#include "core/runtime/system_looks.h"

KindovaTheme& KindovaTheme::instance() {
  static KindovaTheme theme;
  return theme;
}

// Every window uses the theme, so this is where their engines come by.
KindovaTheme* KindovaTheme::create(QQmlEngine* engine, QJSEngine*) {
  // The engine is the receiver, so the connection ends with it. Each engine that asks for the
  // theme gets its own.
  connect(&AppText::instance(), &AppText::languageChanged, engine, &QQmlEngine::retranslate);
  // The object is static and shared by the engines, so none of them may delete it.
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

KindovaTheme::KindovaTheme() {
  QFontDatabase::addApplicationFont(":/assets/fonts/TandriSymbols.ttf");
  QFontDatabase::addApplicationFont(":/assets/fonts/TandriSymbolsFilled.ttf");
  for (const char* family : {"Noto Sans CJK SC", "Noto Sans CJK TC"})
    QFont::insertSubstitution(family, "Noto Color Emoji");
  // Tried in this order for characters that Open Sans lacks: Chinese first, then emoji.
  QFont::insertSubstitutions("Open Sans", {"Noto Sans CJK SC", "Noto Color Emoji"});
  std::setlocale(LC_CTYPE, "C.UTF-8");  // the system's language would choose the forms of characters instead

  connect(&SystemLooks::instance(), &SystemLooks::changed, this, &KindovaTheme::changed);
  connect(&AppText::instance(), &AppText::languageChanged, this, &KindovaTheme::changed);
}

QString KindovaTheme::fontFamily() const {
  switch (AppText::language()) {
    case AppLanguage::english:
      return "Open Sans";
    case AppLanguage::traditional:
      return "Noto Sans CJK TC";
    case AppLanguage::simplified:
      break;
  }
  return "Noto Sans CJK SC";
}

void KindovaTheme::setNight(bool on) {
  if (std::exchange(night, on) != on) emit changed();
}

qreal KindovaTheme::textFactor() const { return SystemLooks::instance().textFactor(); }

bool KindovaTheme::highContrast() const { return SystemLooks::instance().highContrast(); }

qreal KindovaTheme::points(qreal pixels) {
  const QScreen* screen = QGuiApplication::primaryScreen();
  // A point is 1/72 inch. At 96 dots per inch, 12.5 pixels are 9.375 points, which the next line
  // rounds to 9.5. Without a screen, 96 is assumed.
  const qreal points = pixels * 72 / (screen ? screen->logicalDotsPerInch() : 96);
  return std::round(2 * points) / 2;  // Text itself knows no finer steps, so what we measure is what it shows
}

QPointF KindovaTheme::linePadding(const QFont& font, qreal pixels, qreal lineHeight) {
  constexpr qreal middle = 0.37;  // of capitals and of Chinese characters, above the baseline
  const QFontMetricsF metrics(font);
  // Qt puts the font's own line at the top of ours, and lets the last one reach further down.
  const qreal above = std::round(lineHeight / 2 + middle * pixels) - metrics.ascent();
  // With a line of 24, a size of 16 and an ascent of 17, the baseline belongs at round(12 + 5.92)
  // = 18, so 1 goes above and -1 below. The two cancel out, so the text's height stays a whole
  // number of lines. If the font's own line is taller than ours, the excess is taken off below as
  // well.
  return {above, -above - std::max(0.0, metrics.ascent() + metrics.descent() - lineHeight)};
}

qreal KindovaTheme::textWidth(const QString& text, const QFont& font) {
  return std::ceil(QFontMetricsF(font).horizontalAdvance(text));
}

qreal KindovaTheme::wordFit(const QString& text, qreal pixels, int weight, qreal width) const {
  QFont font(fontFamily());
  font.setWeight(QFont::Weight(weight));
  // Words are split at spaces only, so Chinese text without spaces counts as one long word.
  const auto fits = [&](qreal factor) {
    font.setPointSizeF(points(factor * pixels));
    return std::ranges::all_of(text.split(' '), [&](auto& word) { return textWidth(word, font) <= width; });
  };
  // Goes down in steps of 0.05 and stops at about 0.7, even if the longest word is still too wide:
  // the caller can't rely on a fit. A width of zero or less, as before a layout, gives 1.
  qreal factor = 1;
  while (width > 0 && factor > 0.7 && !fits(factor)) factor -= 0.05;
  return factor;
}

static QHash<QString, QString> readSymbols() {
  QHash<QString, QString> symbols;
  QFile file(":/assets/fonts/symbols.tsv");
  // Without the file the table stays empty, and every lookup then warns and gives an empty string.
  if (!file.open(QFile::ReadOnly)) return symbols;
  for (const QByteArray& line : file.readAll().split('\n'))
    if (const auto cells = line.split('\t'); cells.size() == 2) {
      // The second cell is the character's number in hexadecimal. It goes through UCS-4 because
      // numbers above FFFF take two QChars.
      const char32_t character = cells[1].toUInt(nullptr, 16);
      symbols[cells[0]] = QString::fromUcs4(&character, 1);
    }
  return symbols;
}

QString KindovaTheme::symbol(const QString& name) {
  // Read once, at the first lookup, and kept for the rest of the run.
  static const auto symbols = readSymbols();
  const auto found = symbols.constFind(name);
  if (found == symbols.cend())
    qWarning("no symbol is called \"%s\": add it to tools/symbols.txt", qPrintable(name));
  return found == symbols.cend() ? QString() : *found;
}

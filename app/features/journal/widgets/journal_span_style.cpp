/*
 * Lays the marks of a span over the format of its line, step by step, so a later one overrides an
 * earlier: bold and highlighted words end at weight 610, and struck and highlighted words at night
 * in the tertiary ink.
 */
#include "features/journal/widgets/journal_span_style.h"

#include "core/theme/kindova_theme.h"

QTextCharFormat journalSpanStyle(const JournalInlineSpan& span, QTextCharFormat line) {
  const auto& palette = *KindovaTheme::instance().palette();
  if (span.bold) line.setFontWeight(710);
  if (span.italic) line.setFontItalic(true);
  if (span.strike) {
    line.setForeground(palette.textMuted);
    line.setFontStrikeOut(true);
  }
  if (span.highlight) {
    QColor fill = palette.isNight ? palette.tertiary : palette.tertiarySoft;
    if (palette.isNight) {
      fill.setAlpha(46);
      line.setForeground(palette.tertiary);
    }
    line.setFontWeight(610);
    line.setBackground(fill);
  }
  return line;
}

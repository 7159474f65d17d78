#include "core/csv/csv.h"

QString csvQuoted(QString text) { return '"' + text.replace('"', "\"\"") + '"'; }

// A spreadsheet would take such a text for a formula, and could run it.
static bool looksLikeFormula(QStringView text) {
  const auto words = text.trimmed();
  return !words.isEmpty() && QStringView(u"=+@-").contains(words.front());
}

QString csvTable(const QList<QStringList>& rows) {
  QString table(QChar::ByteOrderMark);
  for (const auto& row : rows) {
    QStringList cells;
    for (const auto& cell : row) cells += csvQuoted(looksLikeFormula(cell) ? '\'' + cell : cell);
    table += cells.join(',') + "\r\n";
  }
  return table;
}

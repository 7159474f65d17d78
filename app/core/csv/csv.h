#pragma once
#include <QStringList>

// A table that every spreadsheet opens: it begins with a byte-order mark, and each cell stands in quotes.
QString csvTable(const QList<QStringList>& rows);

QString csvQuoted(QString text);

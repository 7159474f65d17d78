#pragma once
#include <QDate>

// What the program knows of a day, as one line of quote for the journal:
//   > 时光印记 · 2025-03-08 · 出生第 60 天 · 喂养 7 次
// It says what is loaded, and waits for nothing.
QString composeDailyMemoryStamp(QDate day);

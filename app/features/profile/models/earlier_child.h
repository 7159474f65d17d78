#pragma once
#include <QDate>
#include <optional>

// No child comes so long before its due date: a birth on `date` was that of the one before.
inline bool isOfAnEarlierChild(const std::optional<QDate>& date, const std::optional<QDate>& birth) {
  return date && birth && date->daysTo(*birth) > 130;
}

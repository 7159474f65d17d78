#pragma once
#include "features/parenting/models/parenting_event.h"
#include "features/parenting/services/parenting_repository.h"

// What the baby's records say together. All lists are newest first. Texts are written only for the entries
// that are asked for: there can be tens of thousands of records.
class ParentingInsights {
 public:
  static std::vector<ParentingEvent> latest(const ParentingData& data, int count);
  static std::vector<ParentingEvent> ofKind(const ParentingData& data, ParentingKind kind);
  static std::optional<ParentingEvent> find(const ParentingData& data, ParentingKind kind, qint64 id);

  // Of a calendar day. A sleep belongs to each day that it touches.
  static std::vector<ParentingEvent> forDay(const ParentingData& data, QDate day, Instant now);
  static int countOf(const ParentingData& data, QDate day, Instant now);
  static Records<BabySleepRecord> sleepsOn(const ParentingData& data, QDate day, Instant now);
  static Instant::Duration sleepDuration(const ParentingData& data, QDate day, Instant now);
  static QString summary(const ParentingData& data, QDate day, Instant now, const QString& babyName);
  static QString csv(const ParentingData& data, QDate day, Instant now);

  // For the baby's age; the same for all without a birth date.
  static QStringList playIdeas(std::optional<QDate> birthDate, QDate day);

  // The records of one day, found by halves: what came before and after is not looked at.
  template<class T>
  static Records<T> onDay(const Records<T>& records, Instant T::* time, QDate day) {
    const auto younger = [&](const auto& record) { return (*record.*time).date() > day; };
    const auto first = std::partition_point(records.begin(), records.end(), younger);
    const auto end = std::partition_point(first, records.end(),
                                          [&](const auto& record) { return (*record.*time).date() == day; });
    return {first, end};
  }
};

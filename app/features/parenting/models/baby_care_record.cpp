/*
 * Carries feeding, diaper and sleep-check records to database columns and back, and words a
 * one-line summary for feedings and sleep checks. Each fromMap and its toMap name the same
 * columns, so a column renamed in one must be renamed in the other. Enums travel as stored words,
 * and optional fields as nullable columns.
 */
#include "features/parenting/models/baby_care_record.h"

#include <cmath>

BabyFeedingRecord BabyFeedingRecord::fromMap(const Columns& row) {
  // The type column may be null: it is read as optional, and fromStoredOrDefault still yields a
  // FeedingType.
  return {
      .id = row.get<qint64>("id"),
      .feedTime = row.get<Instant>("feed_time"),
      .type = fromStoredOrDefault<FeedingType>(row.get<std::optional<QString>>("type")),
      .amountMl = row.get<std::optional<double>>("amount_ml"),
      .durationMinutes = row.get<std::optional<int>>("duration_minutes"),
      .note = row.get<std::optional<QString>>("note"),
      .createdAt = row.get<Instant>("created_at"),
  };
}

ColumnMap BabyFeedingRecord::toMap() const {
  // The id goes in apart from the other columns, since a record not yet stored has none.
  return ColumnMap(id, {{"feed_time", feedTime},
                        {"type", storedText(type)},
                        {"amount_ml", amountMl},
                        {"duration_minutes", durationMinutes},
                        {"note", note},
                        {"created_at", createdAt}});
}

QString BabyFeedingRecord::summary() const {
  QStringList parts{label(type)};
  // Rounded for show only: 89.5 reads "90 ml", while the stored amount keeps its fraction.
  if (amountMl) parts += QString::number(std::llround(*amountMl)) + " ml";
  // Only an absent duration is left out; 0 minutes would be shown.
  if (durationMinutes) parts += AppText::translate("{0} 分钟", {*durationMinutes});
  return parts.join(" · ");
}

BabyDiaperRecord BabyDiaperRecord::fromMap(const Columns& row) {
  // The three stool columns are read whatever the type is; nothing here ties them to poop.
  return {
      .id = row.get<qint64>("id"),
      .recordTime = row.get<Instant>("record_time"),
      .type = fromStoredOrDefault<DiaperType>(row.get<std::optional<QString>>("type")),
      .stoolColor = row.get<std::optional<QString>>("stool_color"),
      .stoolTexture = row.get<std::optional<QString>>("stool_texture"),
      .stoolAmount = row.get<std::optional<QString>>("stool_amount"),
      .note = row.get<std::optional<QString>>("note"),
      .createdAt = row.get<Instant>("created_at"),
  };
}

ColumnMap BabyDiaperRecord::toMap() const {
  return ColumnMap(id, {{"record_time", recordTime},
                        {"type", storedText(type)},
                        {"stool_color", stoolColor},
                        {"stool_texture", stoolTexture},
                        {"stool_amount", stoolAmount},
                        {"note", note},
                        {"created_at", createdAt}});
}

BabySleepCheckRecord BabySleepCheckRecord::fromMap(const Columns& row) {
  // The id is asked for as optional here, unlike in the two records above. The four findings are
  // plain booleans, with no state for "not answered".
  return {
      .id = row.get<std::optional<qint64>>("id"),
      .recordTime = row.get<Instant>("record_time"),
      .backSleep = row.get<bool>("back_sleep"),
      .firmFlatSurface = row.get<bool>("firm_flat_surface"),
      .noLooseItems = row.get<bool>("no_loose_items"),
      .separateSleepSpace = row.get<bool>("separate_sleep_space"),
      .note = row.get<std::optional<QString>>("note"),
      .createdAt = row.get<Instant>("created_at"),
  };
}

ColumnMap BabySleepCheckRecord::toMap() const {
  return ColumnMap(id, {{"record_time", recordTime},
                        {"back_sleep", backSleep},
                        {"firm_flat_surface", firmFlatSurface},
                        {"no_loose_items", noLooseItems},
                        {"separate_sleep_space", separateSleepSpace},
                        {"note", note},
                        {"created_at", createdAt}});
}

// Names only the findings that were met; an unmet one is just absent. With backSleep and
// noLooseItems set it gives "仰卧 · 无松软物".
QString BabySleepCheckRecord::summary() const {
  QStringList found;
  if (backSleep) found += AppText::translate("仰卧");
  if (firmFlatSurface) found += AppText::translate("平整床面");
  if (noLooseItems) found += AppText::translate("无松软物");
  if (separateSleepSpace) found += AppText::translate("同房不同床");
  // A note of blanks adds nothing, but a real note alone is enough to avoid the general text
  // below.
  if (const QString words = note.value_or(QString()).trimmed(); !words.isEmpty()) found += words;
  return found.isEmpty() ? AppText::translate("已记录睡眠检查") : found.join(" · ");
}

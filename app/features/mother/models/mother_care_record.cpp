/*
 * Converts a mother care entry between its database row and the struct, and forms the texts for
 * showing it. fromMap() and toMap() must use the same column names, or an entry would not come
 * back as it was stored.
 */
#include "features/mother/models/mother_care_record.h"

// A missing stage or type does not fail here but gives the default one.
MotherCareRecord MotherCareRecord::fromMap(const Columns& row) {
  return {
      .id = row.get<qint64>("id"),
      .recordTime = row.get<Instant>("record_time"),
      .stage = fromStoredOrDefault<MotherCareStage>(row.get<std::optional<QString>>("stage")),
      .type = fromStoredOrDefault<MotherCareType>(row.get<std::optional<QString>>("type")),
      .value = row.get<std::optional<QString>>("value"),
      .note = row.get<std::optional<QString>>("note"),
      .createdAt = row.get<Instant>("created_at"),
  };
}

ColumnMap MotherCareRecord::toMap() const {
  return ColumnMap(id, {{"record_time", recordTime},
                        {"stage", storedText(stage)},
                        {"type", storedText(type)},
                        {"value", value},
                        {"note", note},
                        {"created_at", createdAt}});
}

// Text of spaces alone counts as missing, so no title ends in a bare separator and no details in
// an empty line.
static bool isBlank(const std::optional<QString>& text) { return !text || text->trimmed().isEmpty(); }

QString MotherCareRecord::title() const {
  return isBlank(value) ? label(type) : label(type) + " · " + *value;
}
QString MotherCareRecord::details(const QString& timeForm) const {
  const QString time = recordTime.toString(timeForm);
  return isBlank(note) ? time : time + "\n" + *note;
}

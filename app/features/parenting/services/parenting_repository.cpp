/*
 * Loads the baby's tables into one `ParentingData` and writes single rows back. Both saves end in
 * `insertOrUpdate`, where the id decides between a new row and a changed one. Sleeps are first
 * checked against the clock and the stored sleeps, in the same transaction as the write; plans are
 * checked for completeness. A failed check throws before anything is written.
 */
#include "features/parenting/services/parenting_repository.h"

#include <cmath>

#include "core/runtime/failure.h"

static constexpr auto planTable = "baby_supplement_plan";

// The list is newest first, so if several have no end, the one that began last is given.
std::shared_ptr<const BabySleepRecord> ParentingData::activeSleep() const {
  for (const auto& sleep : sleeps)
    if (!sleep->endTime) return sleep;
  return nullptr;
}

// The order here has to follow the fields of `ParentingData`.
ParentingData ParentingRepository::load() {
  return {feedings.read(), diapers.read(), sleepChecks.read(), sleeps.read(), measurements.read(),
          dailies.read(),  plans()};
}

// Stops at the first list that still had something to read, so one call does only a part of the
// work.
bool ParentingRepository::loadAhead() {
  auto& database = AppDatabase::instance();
  return feedings.readAhead(database) || diapers.readAhead(database) || sleepChecks.readAhead(database) ||
         sleeps.readAhead(database) || measurements.readAhead(database) || dailies.readAhead(database);
}

ParentingData ParentingRepository::loadRecent(QDate since) {
  return {feedings.readRecent(since),
          diapers.readRecent(since),
          sleepChecks.readRecent(since),
          sleeps.readRecent(since),
          measurements.readRecent(since),
          dailies.readRecent(since),
          plans()};
}

// Rows that cannot be made into a plan are left out.
Records<BabySupplementPlan> ParentingRepository::plans() {
  Records<BabySupplementPlan> plans;
  Statement rows(AppDatabase::instance(), "SELECT * FROM baby_supplement_plan ORDER BY id");
  while (rows.next())
    if (auto plan = readRecord<BabySupplementPlan>(rows, planTable)) plans += std::move(plan);
  return plans;
}

bool ParentingRepository::hasFeeding(Instant feedTime) {
  return AppDatabase::instance().read<bool>(
      "SELECT EXISTS (SELECT 1 FROM baby_feeding_record WHERE feed_time = ?)", feedTime);
}

// The id only selects the row and is taken out of the columns to write. An update that meets no
// row means the record was deleted meanwhile; it fails, so that the user's entry is not lost
// silently.
static qint64 insertOrUpdate(const char* table, ColumnMap record) {
  const auto id = record.get<std::optional<qint64>>("id");
  record.remove("id");
  auto& database = AppDatabase::instance();
  if (!id) return database.insert(table, record);
  if (database.update(table, *id, record) == 0)
    throw UserFailure(AppText::translate("记录已不存在，请刷新后重试"));
  return *id;
}

// A sleep that has not ended reaches without end.
static bool overlap(const BabySleepRecord& a, const BabySleepRecord& b) {
  // Touching is allowed: a sleep that ends at 13:00 does not overlap one that begins at 13:00.
  return (!a.endTime || b.startTime < *a.endTime) && (!b.endTime || a.startTime < *b.endTime);
}

static bool isWithin(const BabySleepRecord& a, const BabySleepRecord& b) {
  return a.startTime >= b.startTime && (!b.endTime || (a.endTime && *a.endTime <= *b.endTime));
}

static void checkSleep(const BabySleepRecord& sleep) {
  const Instant now = Instant::now();
  // A sleep needs some length, and neither end may lie in the future.
  if (sleep.startTime > now || (sleep.endTime && (*sleep.endTime <= sleep.startTime || *sleep.endTime > now)))
    throw UserFailure(AppText::translate("请核对入睡和醒来时间"));
  // After a journey west the clock shows the hours of the last sleeps once more. So one that only ends or
  // gets shorter takes no time from others, and those that seem to be still to come are over.
  Statement stored(AppDatabase::instance(), "SELECT * FROM baby_sleep_record WHERE id = ?", sleep.id);
  // A new sleep has no id, and `id = NULL` matches no row, so it goes on to the full check.
  const auto before = stored.next() ? readRecord<BabySleepRecord>(stored, "baby_sleep_record") : nullptr;
  if (before && isWithin(sleep, *before)) return;
  // Years of earlier sleeps need not be read. Texts in local time and in UTC lie less than a day apart.
  Statement others(AppDatabase::instance(),
                   "SELECT * FROM baby_sleep_record WHERE id IS NOT ? AND (end_time IS NULL OR end_time > ?)",
                   sleep.id, sleep.startTime - std::chrono::days(1));
  // The query uses `IS NOT` because `<>` with a null id would find nothing. It only narrows the
  // rows; the exact comparison is made here. An empty end is not greater than `now`, so a running
  // sleep still counts as a conflict.
  while (others.next()) {
    const auto other = readRecord<BabySleepRecord>(others, "baby_sleep_record");
    if (other && !(other->endTime > now) && overlap(sleep, *other))
      throw UserFailure(AppText::translate("这段时间已有睡眠记录，请先修改原记录"));
  }
}

qint64 ParentingRepository::save(ParentingKind kind, const ColumnMap& record) {
  // Keeps the check and the write together: when `checkSleep` throws, `commit` is not reached.
  Transaction transaction(AppDatabase::instance());
  if (kind == ParentingKind::sleep) checkSleep(BabySleepRecord::fromMap(record));
  const qint64 id = insertOrUpdate(tableOf(kind), record);
  transaction.commit();
  return id;
}

qint64 ParentingRepository::savePlan(const BabySupplementPlan& plan) {
  // Infinity is greater than 0, so it has to be excluded separately. The time must be valid even
  // when the reminder is off.
  const bool complete = !plan.name.trimmed().isEmpty() && std::isfinite(plan.dose) && plan.dose > 0 &&
                        !plan.unit.trimmed().isEmpty() && QTime::isValid(plan.hour, plan.minute, 0);
  if (!complete) throw UserFailure(AppText::translate("请完整填写名称、剂量、单位和提醒时间"));
  return insertOrUpdate(planTable, plan.toMap());
}

// A table name cannot be bound as a parameter, so it is joined into the statement.
static void removeRow(const char* table, qint64 id) {
  AppDatabase::instance().run(std::string("DELETE FROM ") + table + " WHERE id = ?", id);
}

void ParentingRepository::remove(ParentingKind kind, qint64 id) { removeRow(tableOf(kind), id); }
void ParentingRepository::removePlan(qint64 id) { removeRow(planTable, id); }

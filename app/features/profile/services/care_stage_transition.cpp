/*
 * Takes a snapshot of the preferences and later applies a change to them key by key, as long as
 * nobody else has altered them. Both public calls check their input and list the values to write;
 * commit() then compares, writes and compares again around each key. If that breaks off,
 * takeBack() restores what it can, and the failure's text tells whether everything is back as it
 * was.
 */
#include "features/profile/services/care_stage_transition.h"

#include <algorithm>

#include "core/runtime/preferences.h"
#include "core/time/instant.h"

static constexpr auto stageKey = "tandri_care_stage";
static constexpr auto reminderKey = "postpartum_visit_reminder_enabled";

using Snapshot = CareStageTransitionSnapshot;
using Values = std::vector<std::pair<QString, Snapshot::Value>>;

// What another process has written counts too.
Snapshot Snapshot::take() {
  auto& preferences = Preferences::instance();
  if (!preferences.reload()) throw std::runtime_error("the preferences cannot be read");
  Snapshot snapshot;
  for (const char* key :
       {"baby_birth_date", "postpartum_start_date", "baby_name", "baby_gender", "due_date", stageKey})
    snapshot.values.emplace_back(key, preferences.string(key));
  snapshot.visitReminderEnabled = preferences.boolean(reminderKey).value_or(false);
  return snapshot;
}

const Snapshot::Value& Snapshot::value(const char* key) const {
  // The result of the search is used unchecked, so the key must be one of those that take()
  // collects.
  return std::ranges::find(values, QString(key), &Values::value_type::first)->second;
}

std::optional<QDate> Snapshot::date(const char* key) const {
  // A missing value and text that does not parse both come out as no date.
  const auto moment = Instant::parse(value(key).value_or(QString()));
  return moment ? std::optional(moment->date()) : std::nullopt;
}

QString Snapshot::name() const { return value("baby_name").value_or(QString()); }

static CareStageTransitionFailure moved() {
  return CareStageTransitionFailure(AppText::translate("档案或日期已变化，请返回后重新确认。"));
}

static bool store(const QString& key, const Snapshot::Value& value) {
  return Preferences::instance().set(key, value ? Json(*value) : Json());
}

// Puts back, last written first, each key that still holds what this change wrote. True when the disk has
// them all as they were, be it because it never took the change.
static bool takeBack(const Snapshot& snapshot, const Values& written,
                     const CareStageTransitionStore::Current& current) {
  const auto before = [&](const QString& key) { return snapshot.value(key.toUtf8().constData()); };
  // Reads the disk again first, so that the comparisons below see what was really stored.
  Preferences::instance().reload();
  for (auto change = written.rbegin(); change != written.rend(); ++change) {
    const auto& [key, value] = *change;
    // A key that someone else has changed since is left to them. It then differs from the
    // snapshot, and the final comparison returns false.
    if (current() && Preferences::instance().string(key) == value) store(key, before(key));
  }
  return Preferences::instance().reload() && std::ranges::all_of(written, [&](const auto& change) {
           return Preferences::instance().string(change.first) == before(change.first);
         });
}

static void commit(const Snapshot& snapshot, const Values& changes,
                   const CareStageTransitionStore::Current& current) {
  // Takes on each write as it is made, so a difference from the disk can only come from elsewhere.
  Snapshot expected = snapshot;
  const auto unchanged = [&] {
    if (!current()) return false;
    const auto now = Snapshot::take();
    return now.values == expected.values && now.visitReminderEnabled == expected.visitReminderEnabled;
  };
  // Nothing has been written up to here, so there is nothing to take back.
  if (!unchanged()) throw moved();

  Values written;
  const auto write = [&] {
    for (const auto& [key, value] : changes) {
      auto& known = std::ranges::find(expected.values, key, &Values::value_type::first)->second;
      if (!unchanged()) return false;
      // A value that is already there is not noted as written, so takeBack() will not touch it.
      if (known == value) continue;
      known = value;
      // Noted before the attempt: a store that reports failure may still have left something, and
      // takeBack() has to look at that key too.
      written.emplace_back(key, value);
      if (!store(key, value)) return false;
    }
    // Catches a change that came in during the last write.
    return unchanged();
  };
  try {
    if (write()) return;
  } catch (const std::exception&) {  // the preferences can no longer be read
  }
  if (takeBack(snapshot, written, current))
    throw CareStageTransitionFailure(AppText::translate("设置未能保存，请重试"));
  throw CareStageTransitionFailure(AppText::translate("部分设置可能已保存，请返回档案核对后再继续。"));
}

static void requirePast(QDate birthDate) {
  if (birthDate > Instant::now().date()) throw UserFailure(AppText::translate("出生日期不能晚于今天"));
}

void CareStageTransitionStore::completeOnboarding(const Snapshot& snapshot, CareStage stage,
                                                  std::optional<QDate> date, const QString& name,
                                                  bool skipDetails, const Current& current) {
  // A stage that is already stored means that the first choice was made elsewhere in the meantime.
  if (fromStored<CareStage>(snapshot.value(stageKey).value_or(QString()))) throw moved();
  Values changes;
  if (!skipDetails) {
    // Only a birth has to be past; a due date may lie ahead.
    if (stage == CareStage::parenting && date) requirePast(*date);
    const QString trimmed = name.trimmed();
    // Counts code points, so an emoji that takes two UTF-16 units counts as one.
    if (trimmed.toUcs4().size() > 60) throw UserFailure(AppText::translate("宝宝小名过长，请缩短后重试。"));
    // An emptied name differs from a stored one and is written as empty, whereas a missing date
    // below leaves the stored date alone.
    if (trimmed != snapshot.name().trimmed()) changes.emplace_back("baby_name", trimmed);
    const char* dateKey = stage == CareStage::pregnancy ? "due_date" : "baby_birth_date";
    if (date && date != snapshot.date(dateKey)) changes.emplace_back(dateKey, Instant(*date).toString());
  }
  // The stage goes last, so it is not stored ahead of the name and date that belong to it.
  changes.emplace_back(stageKey, storedText(stage));
  commit(snapshot, changes, current);
}

void CareStageTransitionStore::complete(const Snapshot& snapshot, QDate birthDate, bool useForMother,
                                        const Current& current) {
  requirePast(birthDate);
  const QString day = Instant(birthDate).toString();
  Values changes{{"baby_birth_date", day}};
  // The mother's date is written in two cases. If both were 1 May and the birth becomes 3 May,
  // hers follows; if hers was 1 January, it stays. If she has none, she gets the birth date only
  // when asked for and with the visit reminder off.
  if (snapshot.motherDateWith(birthDate) != snapshot.motherDate() ||
      (useForMother && !snapshot.motherDate() && !snapshot.visitReminderEnabled))
    changes.emplace_back("postpartum_start_date", day);
  changes.emplace_back(stageKey, storedText(CareStage::parenting));
  commit(snapshot, changes, current);
}

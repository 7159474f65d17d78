/*
 * Shows and notes the mother's care for pregnancy or the time after birth. The counts and the
 * latest rows are read from motherCareRecordsProvider and filtered by shownStage, so a change of
 * stage has to emit changed, on which showLatest builds the rows again. quickAdd, addMood and
 * saveNote all end in add(), which stamps the stage and the times and writes through the notifier.
 * The saving flag is what keeps a second tap from storing a second record.
 */
#include "features/mother/screens/mother_care_screen_state.h"

#include <QTimer>

#include "core/navigation/navigator.h"
#include "core/runtime/composed_word.h"
#include "core/runtime/failure.h"
#include "core/theme/tandri_palette.h"
#include "features/mother/models/mother_recipes.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/postpartum_safety_screen_state.h"
#include "ui/lists/remove_record.h"

// What one tap notes.
struct QuickEntry {
  const char* icon;
  const char* action;
  const char* value;
  bool warm = false;  // something to keep an eye on
};
// quickAdd uses the number of a MotherCareType as the index into this table, so entries must stand
// in the order of that enum. Index 0, for example, stores 一杯水.
static constexpr QuickEntry quickEntries[]{
    {"local_drink", QT_TR_NOOP("喝了一杯水"), QT_TR_NOOP("一杯水")},
    {"restaurant", QT_TR_NOOP("吃了一顿营养餐"), QT_TR_NOOP("营养餐")},
    {"bedtime", QT_TR_NOOP("休息了一会儿"), QT_TR_NOOP("短休息")},
    {"sentiment_satisfied", QT_TR_NOOP("心情还不错"), QT_TR_NOOP("还不错")},
    {"healing", QT_TR_NOOP("有点不舒服"), QT_TR_NOOP("不舒服"), true},
    {"water_drop", QT_TR_NOOP("记录出血观察"), QT_TR_NOOP("今日留意恢复情况"), true},
    {"healing", QT_TR_NOOP("记录疼痛"), QT_TR_NOOP("需要观察的疼痛"), true},
    {"device_thermostat", QT_TR_NOOP("记一次体温"), QT_TR_NOOP("体温待填写")},
    {"monitor_heart", QT_TR_NOOP("记一次血压"), QT_TR_NOOP("血压待填写")},
    {"stroller", QT_TR_NOOP("完成一次哺乳"), QT_TR_NOOP("哺乳记录")},
};

// The label is the short text of a choice, the value the fuller wording for the record: 平稳 against
// 心情平稳.
struct Mood {
  const char* label;
  const char* value;
  const char* icon;
};
static constexpr Mood moodChoices[]{
    {QT_TR_NOOP("平稳"), QT_TR_NOOP("心情平稳"), "sentiment_satisfied"},
    {QT_TR_NOOP("有点低落"), QT_TR_NOOP("有点低落"), "sentiment_neutral"},
    {QT_TR_NOOP("焦虑/易哭"), QT_TR_NOOP("焦虑或易哭"), "sentiment_dissatisfied"},
    {QT_TR_NOOP("撑不住了"), QT_TR_NOOP("撑不住了，需要帮助"), "mood_bad"},
};

MotherCareScreenState::MotherCareScreenState(MotherCareStage openedStage, bool locked,
                                             std::function<void()> openRecovery)
    : LoadingScreenState(motherCareRecordsProvider),
      stage(openedStage),
      lockStage(locked),
      onOpenRecovery(std::move(openRecovery)),
      shownStage(stage) {
  // changed only reports later changes, so the rows are filled once by hand as well.
  connect(this, &ScreenState::changed, this, &MotherCareScreenState::showLatest);
  showLatest();
}

void MotherCareScreenState::setPostpartum(bool on) {
  // Only the shown stage moves; stage keeps what the screen was opened with.
  shownStage = on ? MotherCareStage::postpartum : MotherCareStage::pregnancy;
  emit changed();
}

int MotherCareScreenState::countToday(MotherCareType type) {
  const QDate today = watch(todayProvider);
  int count = 0;
  // Until the records have a value the list is empty and the count 0. With water at 14:00 today, a
  // meal at 09:00 today and water yesterday, the count for water is 1 and the loop stops at
  // yesterday's record.
  for (const auto& record : watch(motherCareRecordsProvider).valueOr({})) {  // the newest first
    const QDate day = record->recordTime.date();
    if (day < today) break;
    if (day == today && record->stage == shownStage && record->type == type) ++count;
  }
  return count;
}

static QVariantMap tile(const char* icon, bool warm) {
  const auto* day = TandriPalette::day();
  return {{"icon", icon},
          {"tint", warm ? day->tertiarySoft : day->muted},
          {"foreground", warm ? day->tertiary : day->secondary}};
}

static QVariantMap tile(MotherCareType type) {
  const auto& entry = entryFor(type, quickEntries);
  return tile(entry.icon, entry.warm);
}

static QVariantList actions(std::initializer_list<MotherCareType> types) {
  QVariantList list;
  for (const auto type : types) {
    QVariantMap action = tile(type);
    // The page gets the type as a number, the form in which quickAdd takes it.
    action["type"] = int(type);
    action["label"] = AppText::translate(entryFor(type, quickEntries).action);
    list += action;
  }
  return list;
}

QVariantList MotherCareScreenState::dailyActions() {
  using enum MotherCareType;
  return postpartum() ? actions({water, meal, rest, mood, discomfort, breastfeeding})
                      : actions({water, meal, rest, mood, discomfort});
}
QVariantList MotherCareScreenState::recoveryActions() {
  using enum MotherCareType;
  return actions({lochia, pain, temperature, bloodPressure});
}

QVariantList MotherCareScreenState::moods() {
  QVariantList list;
  for (const auto& mood : moodChoices)
    list += QVariantMap{{"value", AppText::translate(mood.value)},
                        {"label", AppText::translate(mood.label)},
                        {"icon", mood.icon}};
  return list;
}

QVariantList MotherCareScreenState::noteTypes() {
  // The loop offers every number from 0 to last, so the order of the enum decides what is in the
  // list. In the order of quickEntries, pregnancy ends at 4 (不舒服), while the time after birth runs
  // on to 9 (哺乳记录) and so takes in the recovery types between them.
  const auto last = postpartum() ? MotherCareType::breastfeeding : MotherCareType::discomfort;
  QVariantList list;
  for (int type = 0; type <= int(last); ++type)
    list += QVariantMap{{"value", type}, {"label", label(MotherCareType(type))}};
  return list;
}

QVariantList MotherCareScreenState::recipes() {
  QVariantList list;
  for (const auto& recipe : postpartum() ? postpartumRecipes : pregnancyRecipes) {
    // The size of the list is the index of the recipe being added, so the first and the fourth get
    // the warm colours.
    QVariantMap row = tile("soup_kitchen", list.isEmpty() || list.size() == 3);
    row["title"] = AppText::translate(recipe.title);
    row["description"] = AppText::translate(recipe.description);
    list += row;
  }
  return list;
}

// The record must be a stored one, as its id is read without a check. An absent or empty value or
// note leaves no gap in the details, as in "05/03 08:15 · 一杯水".
static QVariantMap rowOf(const MotherCareRecord& record) {
  QStringList details{record.recordTime.toString("MM/dd HH:mm")};
  for (const auto& text : {record.value, record.note})
    if (text && !text->isEmpty()) details += *text;
  QVariantMap row = tile(record.type);
  row["id"] = *record.id;
  row["title"] = label(record.type);
  row["details"] = details.join(" · ");
  return row;
}

void MotherCareScreenState::showLatest() {
  std::vector<ListRows::Row> next;
  for (const auto& record : watch(motherCareRecordsProvider).valueOr({})) {
    if (record->stage != shownStage) continue;
    // The closure holds its own pointer to the record, so the row can still be built after this
    // loop has ended.
    next.push_back({*record->id, [record] { return rowOf(*record); }});
    // Counted after the stage filter: records of the other stage take none of the 20 places.
    if (next.size() == 20) break;
  }
  rows.show(std::move(next));
}

void MotherCareScreenState::quickAdd(int type) {
  // The text is translated now and stored as such, so a later change of language leaves old
  // records as they are.
  add({.type = MotherCareType(type), .value = AppText::translate(quickEntries[type].value)});
}
void MotherCareScreenState::addMood(const QString& value) {
  add({.type = MotherCareType::mood, .value = value});
}

void MotherCareScreenState::saveNote() {
  if (saving) return;
  // Has to come before note is read, or a word still being composed would be missing from the
  // text.
  takeInComposedWord();
  const QString text = note.trimmed();
  if (text.isEmpty()) return snackBars()->showAtOnce(tr("先写一点妈妈今天的情况"));
  // When the save fails the note stays in the field, so the user can try again without typing it
  // anew.
  if (!add({.type = MotherCareType(noteType), .note = text})) return;
  note.clear();
  emit noteChanged();
}

bool MotherCareScreenState::add(MotherCareRecord record) {
  // Tests and sets the flag in one step. Its release is queued before the try block, so a failed
  // save frees it too.
  if (std::exchange(saving, true)) return false;
  // Taps that a slow disk kept waiting were made during this save: they come before the timer.
  QTimer::singleShot(0, this, [this] { saving = false; });
  try {
    record.stage = shownStage;
    record.recordTime = Instant::now();
    record.createdAt = Instant::now();
    holderOf(motherCareRecordsProvider).add(record);
    snackBars()->showAtOnce(tr("已记录妈妈照护"));
    return true;
  } catch (const std::exception& failure) {
    snackBars()->showAtOnce(messageOf(failure, tr("保存失败，请稍后重试")));
  }
  return false;
}

Job<> MotherCareScreenState::remove(qint64 id) {
  if (co_await confirmRemoval()) removeRecord(motherCareRecordsProvider, id, snackBars());
}

void MotherCareScreenState::openSafety() {
  Navigator::instance().push(std::make_unique<PostpartumSafetyScreenState>());
}

/*
 * One form for all kinds of baby records: it fills its fields from a stored record, a plan or
 * values chosen elsewhere, and turns them back into the columns of its kind. Whoever opens it
 * waits for a result, which finish() hands over by closing the page. On a save, check() builds the
 * record through readForm(); store() then asks about a repeated intake, compares a stored record
 * with its present state, writes and closes. A set event means that a stored record is being
 * changed; without one the record is new.
 */
#include "features/parenting/screens/parenting_record_editor_state.h"

#include "core/json/json.h"
#include "core/navigation/navigator.h"
#include "core/theme/tandri_palette.h"
#include "core/time/today.h"
#include "features/parenting/models/stool_words.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/services/parenting_insights.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/message_dialog_state.h"
#include "ui/dialogs/time_picker_state.h"

using Kind = ParentingKind;

Job<std::optional<ParentingEditorResult>> openParentingEditor(ParentingKind kind,
                                                              ParentingEditorStart start) {
  return Navigator::instance().askPage<ParentingEditorResult>(
      std::make_unique<ParentingRecordEditorState>(kind, std::move(start)));
}

// A page left without saving or deleting gives an empty result, and then nothing is said.
static Job<std::optional<ParentingEditorResult>> writeAndTell(Navigator& navigator, ParentingKind kind,
                                                              ParentingEditorStart start) {
  const auto result = co_await openParentingEditor(kind, std::move(start));
  if (result)
    navigator.snackBars()->showAtOnce(result->deleted
                                          ? AppText::translate("记录已删除")
                                          : AppText::translate("已保存{0}记录", {label(result->kind)}));
  co_return result;
}
Job<std::optional<ParentingEditorResult>> writeParentingRecord(ParentingKind kind,
                                                               ParentingEditorStart start) {
  return writeAndTell(Navigator::instance(), kind, std::move(start));
}

// The position ties these columns to safetyMarks, to the labels in safety() and to the arguments
// in readForm(). All four must keep the same order, or a mark would be stored under another
// question.
static constexpr const char* safetyColumns[]{"back_sleep", "firm_flat_surface", "no_loose_items",
                                             "separate_sleep_space"};

// The number of a real column, as it is typed.
static QString typed(std::optional<double> value) { return value ? numberText(*value) : QString(); }

// With seconds that nobody sees, the times of a sleep would not add up to its length. One that has only just
// begun has nothing else.
static Instant minuteOfNow(std::optional<Instant> start) {
  // At 22:14:37 this gives 22:14:00. For a sleep begun at 22:14:00 that would be a length of zero,
  // which check() refuses, so the full 22:14:37 is taken. An empty start is less than any minute
  // and gets the whole minute.
  const Instant now = Instant::now(), minute = now - now.sinceEpoch() % std::chrono::minutes(1);
  return start >= minute ? now : minute;
}

// The sources are laid over one another: first the plan, then a title, then the values of a stored
// or chosen record, which replace name, unit and note even when they are blank there.
ParentingRecordEditorState::ParentingRecordEditorState(ParentingKind kind, ParentingEditorStart start)
    : kind(kind), event(std::move(start.event)) {
  const ColumnMap stored = event ? event->values : start.chosen.value_or(ColumnMap());
  const auto text = [&](const char* column) {
    return stored.get<std::optional<QString>>(column).value_or(QString());
  };
  const auto end = stored.get<std::optional<Instant>>("end_time");
  const auto begun = event ? std::optional(event->time) : std::nullopt;
  const Instant now = kind == Kind::sleep ? minuteOfNow(begun) : Instant::now();
  time = (event ? event->time : start.initialTime.value_or(now)).toLocal();
  const bool earlier = !event && time.date() < now.date();  // a sleep of another day is over
  // A new sleep on another day starts with its end equal to its beginning. check() wants a later
  // end, so it cannot be saved until the user has picked one.
  endTime = earlier ? time : end.value_or(now).toLocal();
  // A new sleep of today starts as still going on, just like a stored one without an end.
  asleep = kind == Kind::sleep && !end && !earlier;
  metric = start.metric.value_or(metric);

  if (start.plan) {
    name = start.plan->name;
    number = typed(start.plan->dose);
    unit = start.plan->unit;
    planId = start.plan->id;
  }
  if (start.title) name = *start.title;
  if (event || start.chosen) {
    if (kind == Kind::feeding) feedingType = fromStoredOrDefault<FeedingType>(text("type"));
    if (kind == Kind::diaper) diaperType = fromStoredOrDefault<DiaperType>(text("type"));
    // A stored word that names no metric leaves the one proposed by the caller.
    if (kind == Kind::measurement) metric = fromStored<BabyMetric>(text("metric")).value_or(metric);
    name = text("title");
    // Kinds name their number differently, but the form has one text for it; whichever column
    // holds a value fills it.
    for (const char* column : {"amount_ml", "value", "dose"})
      if (const auto value = stored.get<std::optional<double>>(column)) number = typed(value);
    for (const char* column : {"duration_minutes", "minutes"})
      if (const auto value = stored.get<std::optional<int>>(column)) minutes = QString::number(*value);
    unit = text("unit");
    note = text("note");
    stoolWords = {text("stool_color"), text("stool_texture"), text("stool_amount")};
    planId = stored.get<std::optional<qint64>>("plan_id");
    for (size_t i = 0; i < safetyMarks.size(); ++i) safetyMarks[i] = stored.get<bool>(safetyColumns[i]);
  }
  // followedPlan() measures later names against this one, so it has to be the name that came with
  // planId.
  plannedName = name;
  // Chosen values fill the form and yet make a new record; only an event is handed on as stored.
  begin(event ? std::optional(stored) : std::nullopt);
}

// dirty(), message() and the comparison in tell() see a choice only if it is listed here. One left
// out could be changed without the page counting as dirty.
QVariantList ParentingRecordEditorState::choices() const {
  QVariantList all{qint64(time.sinceEpoch().count()),
                   qint64(endTime.sinceEpoch().count()),
                   asleep,
                   int(feedingType),
                   int(diaperType),
                   int(metric),
                   plan()};
  for (const auto& word : stoolWords) all += word;
  for (const bool mark : safetyMarks) all += mark;
  return all;
}

QString ParentingRecordEditorState::title() const {
  return event ? AppText::translate("修改{0}", {label(kind)}) : AppText::translate("记录{0}", {label(kind)});
}

struct KindLook {
  const char *icon, *hint;
  const char* details;  // the file of their view
};
// A row does not say which kind it is for, so its place must match the kind for entryFor(). Sleep
// has no view of details.
static constexpr KindLook looks[]{
    {"local_drink", QT_TR_NOOP("选喂养方式，奶量和时长都可以不填。"), "FeedingDetails"},
    {"water_drop", QT_TR_NOOP("记下类型即可，颜色和性状按需补充。"), "DiaperDetails"},
    {"bedtime", QT_TR_NOOP("入睡和醒来时间，仍在睡可以先保存。"), ""},
    {"monitor_weight", QT_TR_NOOP("记录一次测量，用于查看自己的趋势。"), "MeasurementDetails"},
    {"spa", QT_TR_NOOP("洗澡、抚触、剪指甲等日常照护。"), "DailyDetails"},
    {"toys", QT_TR_NOOP("一起玩了什么，留个记号。"), "DailyDetails"},
    {"auto_awesome", QT_TR_NOOP("第一次翻身、第一次笑，都值得记下。"), "DailyDetails"},
    {"medication", QT_TR_NOOP("记录实际服用，不提供剂量建议。"), "DailyDetails"},
    {"verified_user", QT_TR_NOOP("睡前快速核对一遍睡眠环境。"), "SleepCheckDetails"},
};
QString ParentingRecordEditorState::icon() const { return entryFor(kind, looks).icon; }
QString ParentingRecordEditorState::details() const { return entryFor(kind, looks).details; }
QString ParentingRecordEditorState::hint() const { return AppText::translate(entryFor(kind, looks).hint); }

static bool isGreen(Kind kind) {
  return kind == Kind::play || kind == Kind::milestone || kind == Kind::sleepCheck;
}
QColor ParentingRecordEditorState::tint() const {
  const auto& day = *TandriPalette::day();
  return isIntake() ? day.tertiarySoft : isGreen(kind) ? day.secondarySoft : day.primarySoft;
}
QColor ParentingRecordEditorState::foreground() const {
  const auto& day = *TandriPalette::day();
  return isIntake() ? day.tertiary : isGreen(kind) ? day.secondary : day.primary;
}

QString ParentingRecordEditorState::textOf(Instant moment) {
  if (moment.date() != watch(todayProvider)) return moment.toString("yyyy/MM/dd HH:mm");
  return AppText::translate("今天 {0}", {moment.toString("HH:mm")});
}

// Whoever has slept until now wakes up now, however long the page has been open.
void ParentingRecordEditorState::setAsleep(bool still) {
  asleep = still;
  const bool goesOn = event && !event->values.get<std::optional<Instant>>("end_time");
  // For a stored sleep without an end: opened at 06:10 and switched to awake at 06:25, it ends at
  // 06:25. An end picked by hand stays, also when the switch goes back and forth.
  if (!asleep && goesOn && !endChosen) endTime = minuteOfNow(time);
  emit changed();
}

// Nothing is changed until both the date and the clock are answered; leaving either keeps the
// former time.
Job<> ParentingRecordEditorState::pickTime(bool end) {
  const Instant before = end ? endTime : time;
  const auto date = co_await showTandriDatePicker({{2000, 1, 1}, before.date(), Instant::now().date()});
  if (!date) co_return;
  const auto clock = co_await showTandriTimePicker(before.time());
  if (!clock) co_return;
  (end ? endTime : time) = Instant(*date, *clock);
  // Picking the beginning later must not forget that the end was picked.
  endChosen |= end;
  // In the night in which an hour comes twice, nobody wakes up before falling asleep.
  const Instant again = endTime + std::chrono::hours(1);
  // Say the clock goes back from 03:00 to 02:00, and a sleep began at the first 02:40. An end
  // picked as 02:20 may be read as the first one, before the beginning; an hour later the clock
  // shows 02:20 again, so that one is meant. On other nights it would show 03:20, and the end
  // stays for check() to refuse.
  if (end && endTime <= time && again.time() == *clock) endTime = again;
  emit changed();
}

template<class E>
static QVariantList optionsOf(std::optional<E> hidden = {}) {
  QVariantList options;
  for (size_t i = 0; i < wordsOf<E>.size(); ++i) {
    QString text = label(E(i));
    if constexpr (std::is_same_v<E, BabyMetric>) text += QString(" ") + rangeOf(E(i)).unit;
    // The value is the place in the enum, not in the list, so hiding one option does not shift the
    // others. An empty hidden equals none of them, and all are offered.
    if (E(i) != hidden) options += QVariantMap{{"value", int(i)}, {"label", text}};
  }
  return options;
}

QVariantList ParentingRecordEditorState::types() const {
  if (kind == Kind::diaper) return optionsOf<DiaperType>();
  if (kind == Kind::measurement) return optionsOf<BabyMetric>();
  // Only old records do not say what was in the bottle.
  if (feedingType == FeedingType::bottle) return optionsOf<FeedingType>();
  return optionsOf(std::optional(FeedingType::bottle));
}

int ParentingRecordEditorState::type() const {
  return kind == Kind::diaper ? int(diaperType) : kind == Kind::measurement ? int(metric) : int(feedingType);
}

void ParentingRecordEditorState::setType(int type) {
  if (kind == Kind::feeding) feedingType = FeedingType(type);
  if (kind == Kind::diaper) diaperType = DiaperType(type);
  // The number belongs to the old metric and would be wrong under the new unit. Choosing the same
  // metric again keeps what was typed.
  if (kind == Kind::measurement && metric != BabyMetric(type)) {
    metric = BabyMetric(type);
    number.clear();
  }
  emit changed();
}

// readForm() asks this too: an amount typed before changing to a type without one is neither
// checked nor saved.
bool ParentingRecordEditorState::hasAmount() const {
  using enum FeedingType;
  return feedingType != breastLeft && feedingType != breastRight && feedingType != solid;
}

QVariantList ParentingRecordEditorState::stool() const {
  // The chosen words are kept, so they are back when the type changes again; readForm() leaves
  // them out for this type.
  if (diaperType == DiaperType::pee) return {};
  const auto choice = [this](size_t what, const QString& title, const char* column, const auto& words) {
    QStringList all(words.begin(), words.end());
    const auto stored = event ? event->values.get<std::optional<QString>>(column) : std::nullopt;
    // A stored word that is not among the usual ones is offered as well, or the record would seem
    // to have none.
    if (stored && !stored->isEmpty() && !all.contains(*stored)) all += *stored;
    QVariantList options;
    for (const auto& word : all) options += QVariantMap{{"value", word}, {"label", stoolLabel(word)}};
    return QVariantMap{{"label", title}, {"options", options}, {"chosen", stoolWords[what]}};
  };
  return {choice(0, tr("颜色（可选）"), "stool_color", stoolColors),
          choice(1, tr("性状（可选）"), "stool_texture", stoolTextures),
          choice(2, tr("量（主观记录）"), "stool_amount", stoolAmounts)};
}

void ParentingRecordEditorState::chooseStool(int what, const QString& word) {
  // at() throws for a place that does not exist; a negative number becomes a huge one and throws
  // too.
  stoolWords.at(size_t(what)) = word;
  emit changed();
}

QVariantList ParentingRecordEditorState::plans() {
  QVariantList options;
  // Only for a new intake. Until the records are there, the list is empty.
  if (isIntake() && !event)
    for (const auto& plan : watch(recentParentingDataProvider).valueOr({}).plans)
      options += QVariantMap{{"value", *plan->id}, {"label", plan->name}};
  return options;
}

void ParentingRecordEditorState::setPlan(const QVariant& id) {
  for (const auto& plan : read(recentParentingDataProvider).valueOr({}).plans) {
    // An id that matches no plan changes nothing in the form.
    if (*plan->id != id.toLongLong()) continue;
    planId = plan->id;
    // Both names are set together, so that the plan counts as followed until the user types
    // another name. A plan without a dose clears the number left from the one before.
    plannedName = name = plan->name;
    number = typed(plan->dose);
    unit = plan->unit;
  }
  emit changed();
}

// Another name written over that of a plan is another medicine.
std::optional<qint64> ParentingRecordEditorState::followedPlan() const {
  // Adding to a name or shortening it keeps the plan: "Vitamin D" and "vitamin d3" are the same
  // here, "Iron" is not. A blank name is contained in any other and keeps the plan as well, but
  // required() refuses it before it could be saved.
  const QString now = name.trimmed();
  const bool same =
      now.contains(plannedName, Qt::CaseInsensitive) || plannedName.contains(now, Qt::CaseInsensitive);
  return same ? planId : std::nullopt;
}

QVariantList ParentingRecordEditorState::safety() const {
  const QString labels[]{tr("仰卧入睡"), tr("平整、结实的睡眠表面"), tr("没有枕头、被子和松软物"),
                         tr("同房不同床")};
  QVariantList rows;
  for (size_t i = 0; i < safetyMarks.size(); ++i)
    rows += QVariantMap{{"label", labels[i]}, {"value", safetyMarks[i]}};
  return rows;
}

void ParentingRecordEditorState::setSafety(int what, bool right) {
  safetyMarks.at(size_t(what)) = right;
  emit changed();
}

bool ParentingRecordEditorState::check() {
  // The record is built here and written by store(), so what is saved is the form as it was
  // checked.
  record = readForm();
  if (!accepted()) return false;
  const Instant now = Instant::now();
  const bool sleepEnds = isSleep() && !asleep;
  // The end counts only for a sleep that is over. It must be later than the beginning, not equal
  // to it, and may be as late as now.
  if (time <= now && (!sleepEnds || (endTime > time && endTime <= now))) return true;
  tell(tr("记录不能晚于当前时间；醒来时间需要晚于入睡时间"));
  return false;
}

ColumnMap ParentingRecordEditorState::readForm() {
  const auto id = event ? std::optional(event->id) : std::nullopt;
  // A changed record keeps the moment at which it was first made.
  const auto createdAt = event ? event->values.get<std::optional<Instant>>("created_at") : std::nullopt;
  const Instant created = createdAt.value_or(Instant::now());
  const QString words = note.trimmed();
  const auto said = words.isEmpty() ? std::nullopt : std::optional(words);
  switch (kind) {
    case Kind::feeding: {
      // Read ahead of the minutes, so that with both wrong it is the amount that save() brings
      // into view.
      const auto amount = hasAmount() ? positive("number") : std::nullopt;
      return BabyFeedingRecord{id, time, feedingType, amount, positiveWhole("minutes"), said, created}
          .toMap();
    }
    case Kind::diaper: {
      BabyDiaperRecord diaper{
          .id = id, .recordTime = time, .type = diaperType, .note = said, .createdAt = created};
      const auto word = [this](size_t what) {
        return stoolWords[what].isEmpty() ? std::nullopt : std::optional(stoolWords[what]);
      };
      // Words chosen before the type became this one must not be saved with it.
      if (diaperType != DiaperType::pee)
        std::tie(diaper.stoolColor, diaper.stoolTexture, diaper.stoolAmount) =
            std::tuple(word(0), word(1), word(2));
      return diaper.toMap();
    }
    case Kind::sleep:
      // endTime holds a time even while the baby sleeps, so asleep decides whether there is an
      // end.
      return BabySleepRecord{id, time, asleep ? std::nullopt : std::optional(endTime), said}.toMap();
    case Kind::measurement:
      return BabyMeasurement{id, time, metric, readMeasure(), said}.toMap();
    case Kind::sleepCheck:
      return BabySleepCheckRecord{
          id, time, safetyMarks[0], safetyMarks[1], safetyMarks[2], safetyMarks[3], said, created}
          .toMap();
    // These four share one table and differ by the kind stored in it. Without a default, compilers
    // can warn when a new kind is not handled.
    case Kind::care:
    case Kind::play:
    case Kind::milestone:
    case Kind::intake:
      break;
  }
  BabyDailyRecord daily{.id = id, .recordTime = time, .kind = kind, .note = said, .planId = followedPlan()};
  // From here the texts are read in the order name, minutes, number, unit, as the first refusal is
  // the one shown to the user.
  daily.title = required("name", isIntake() ? QT_TR_NOOP("名称") : QT_TR_NOOP("项目名称"));
  if (hasMinutes())
    daily.minutes = positiveWhole("minutes");
  else if (event)  // nobody could mend what is not shown
    daily.minutes = event->values.get<std::optional<int>>("minutes");
  if (isIntake()) {
    daily.dose = positive("number");
    // Here a dose is a must. The reason given is seen only for a blank text: anything else that is
    // wrong has already been refused by positive().
    if (!daily.dose) refuse("number", QT_TR_NOOP("请填写数值"));
    daily.unit = required("unit", QT_TR_NOOP("剂量单位"));
  }
  return daily.toMap();
}

// Both limits of the range are themselves allowed. The 0 returned for a missing number is never
// saved, because the refusal makes check() fail.
double ParentingRecordEditorState::readMeasure() {
  const auto value = positive("number");
  const auto range = rangeOf(metric);
  if (!value)
    refuse("number", QT_TR_NOOP("请填写数值"));
  else if (*value < range.min || *value > range.max)
    refuse("number", QT_TR_NOOP("请核对数值与单位 {0}"), range.unit);
  return value.value_or(0);
}

// The same plan twice on one day may be a slip.
Job<bool> ParentingRecordEditorState::isMeant() {
  const auto followed = followedPlan();
  // A stored intake is not asked about, as it would find itself on that day.
  if (!isIntake() || event || !followed) co_return true;
  const auto data = co_await holderOf(parentingDataProvider).settled();
  // The day of the record counts, not today: an intake entered late is compared with those of its
  // own day.
  const auto sameDay = ParentingInsights::onDay(data.dailies, &BabyDailyRecord::recordTime, time.date());
  if (std::ranges::none_of(sameDay, [&](const auto& daily) { return daily->planId == followed; }))
    co_return true;
  co_return co_await confirm([] {
    return Question{.title = tr("这一天已有服用记录"),
                    .text = tr("请确认这是另一次实际服用，避免重复记录。"),
                    .agree = tr("确认另一次"),
                    .refuse = tr("返回核对")};
  });
}

// Three states are compared: the record as opened, as stored now, and the form. Say a sleep was
// open when the page opened, was ended elsewhere at 06:10, and is switched to awake here at 06:25.
// The 06:25 was not picked, so it is passed off as unchanged and gives way to 06:10. Had it been
// picked by hand, or were the stored sleep still open, 06:25 would stay.
void ParentingRecordEditorState::checkUnchanged(const ParentingEvent& stored) {
  using Editor = ParentingRecordEditorState;
  // before is built first and takes the old event, while event already becomes the stored one. The
  // next save thus starts from the new state and can go through.
  Editor before(kind, {.event = std::exchange(event, stored)}), now(kind, {.event = stored});
  // It was only proposed, or the other one knows better than who has just said "awake" here.
  if (before.asleep && (asleep || !(endChosen || now.asleep))) before.endTime = endTime;
  // Of two measures one is kept, too: 41 cm are no 41 kg.
  if (number != before.number || metric != before.metric) now.number = number, now.metric = metric;
  // The base class sees to the texts; the fields of this editor have to be named here, or a change
  // made elsewhere would be overwritten by the old value. Stool words and safety marks follow one
  // by one.
  CareEditorState::checkUnchanged(before, now, &Editor::time, &Editor::endTime, &Editor::asleep,
                                  &Editor::feedingType, &Editor::diaperType, &Editor::metric,
                                  &Editor::stoolWords, &Editor::planId, &Editor::safetyMarks);
}

Job<bool> ParentingRecordEditorState::store() {
  // Turning back at the question leaves the page open with all that was typed.
  if (!co_await isMeant()) co_return false;
  if (event) {
    // This comes before the record is read, so that the comparison can meet changes made outside
    // this app's own writing.
    AppDatabase::instance().lookForForeignChanges();
    if (const auto stored = ParentingInsights::find(read(parentingDataProvider).valueOr({}), kind, event->id))
      checkUnchanged(*stored);
  }
  // If this throws, the page stays open and save() shows why; finish() must not come first.
  holderOf(parentingDataProvider).save(kind, record);
  finish({kind, time, kind == Kind::measurement ? std::optional(metric) : std::nullopt});
  co_return true;
}

// Works from the stored record, not from the form, whose time or metric may have been changed
// without being saved. Only an editor with an event can get here.
Job<> ParentingRecordEditorState::removeStored() {
  holderOf(parentingDataProvider).remove(kind, event->id);
  const auto measured = event->values.get<std::optional<QString>>("metric");
  // Kinds without a metric column give none, and the last value marks the result as a deletion.
  finish({kind, event->time, measured ? fromStored<BabyMetric>(*measured) : std::nullopt, true});
  co_return;
}

void ParentingRecordEditorState::finish(ParentingEditorResult result) { close(QVariant::fromValue(result)); }

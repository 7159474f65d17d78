/*
 * Supplies the start page of the baby: age, today's figures, the next step for feeding, special
 * days, supplement plans and quick actions. The texts and figures are computed on each read from
 * watched providers, while the two lists are rebuilt by showRows() whenever `changed` comes, which
 * the minute timer of the base class also causes. Records are written through the quick sheets for
 * feeding and diapers and through the shared editor for the rest. Several methods count on
 * feedings being sorted with the newest first.
 */
#include "features/parenting/screens/parenting_today_screen_state.h"

#include "core/json/json.h"
#include "core/navigation/navigator.h"
#include "core/runtime/open_link.h"
#include "core/time/today.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/mother/screens/postpartum_screen_state.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/supplement_plan_editor_state.h"
#include "features/parenting/services/baby_rhythm.h"
#include "features/parenting/services/parenting_insights.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/settings/screens/settings_screen_state.h"

static constexpr auto playSource =
    "https://www.healthychildren.org/English/ages-stages/baby/Pages/How-Active-is-Your-Baby.aspx";

// This page works on the recent records only, so data() here is not the whole history.
ParentingTodayScreenState::ParentingTodayScreenState() : ParentingScreenState(recentParentingDataProvider) {
  connect(this, &ScreenState::changed, this, &ParentingTodayScreenState::showRows);
  // The signal has not come yet at this point, so the lists are filled once by hand.
  showRows();
}

std::optional<QDate> ParentingTodayScreenState::birthDate() { return watch(babyBirthDateProvider); }

QString ParentingTodayScreenState::eyebrow() { return AppText::translate("{0}，今天也岚栖来", {babyName()}); }

QString ParentingTodayScreenState::title() {
  const QDate today = watch(todayProvider);
  const auto birth = birthDate();
  if (!birth) return tr("记下出生日期");
  const int days = babyAgeDays(*birth, today);
  // The day of birth is day 1: 0 days of age reads as 1, and 9 as 10. A birth date in the future
  // gives a negative age, for which the general age label is used.
  return days < 0 ? babyAgeLabel(birth, today) : AppText::translate("出生第 {0} 天", {days + 1});
}

QString ParentingTodayScreenState::subtitle() {
  const auto birth = birthDate();
  if (!birth) return tr("设置后会按月龄显示互动建议。");
  const int months = babyAgeMonths(*birth, watch(todayProvider));
  // Below one month a count would read 0, so the birth date is shown in its place. Either text may
  // get the corrected age appended.
  return withCorrectedAge(months < 1 ? birth->toString(tr("yyyy/MM/dd 出生"))
                                     : AppText::translate("{0} 月龄", {months}));
}

int ParentingTodayScreenState::feedings() {
  // Counted by the time of the feeding, so one entered today for yesterday does not count.
  return int(
      ParentingInsights::onDay(data().feedings, &BabyFeedingRecord::feedTime, watch(todayProvider)).size());
}
int ParentingTodayScreenState::diapers() {
  return int(
      ParentingInsights::onDay(data().diapers, &BabyDiaperRecord::recordTime, watch(todayProvider)).size());
}
QString ParentingTodayScreenState::sleep() {
  // The present moment is passed along because a sleep may still be running; its share grows with
  // each minute's `changed`.
  return durationShortLabel(ParentingInsights::sleepDuration(data(), watch(todayProvider), Instant::now()));
}

QString ParentingTodayScreenState::feedingNote() {
  const auto feedings = data().feedings;
  if (feedings.isEmpty()) return {};
  // The first is the latest. After nursing the note names the side used, which helps to choose the
  // other one; after any other feeding it gives only the time passed.
  const auto& last = *feedings.first();
  const QString elapsed = relativeElapsedShort(last.feedTime, Instant::now());
  if (last.type == FeedingType::breastLeft) return tr("上次左侧") + " · " + elapsed;
  if (last.type == FeedingType::breastRight) return tr("上次右侧") + " · " + elapsed;
  return AppText::translate("距上次 {0}", {elapsed});
}

// None without a birth date, and none on a day that is not special.
std::optional<BabyMilestoneDay> ParentingTodayScreenState::milestone() {
  const auto birth = birthDate();
  if (!birth) return {};
  return specialBabyMilestoneDay(*birth, watch(todayProvider), babyName());
}
QVariantMap ParentingTodayScreenState::celebration() {
  const auto day = milestone();
  // An empty map tells the view that there is nothing to celebrate.
  if (!day) return {};
  return {{"title", day->label + " · " + day->title}, {"message", day->message}};
}
void ParentingTodayScreenState::keepCelebration() {
  // Worked out again at the tap, so if the day has changed since, there may be nothing to keep.
  // The event is made only to carry its text to the journal; it has no id and is not stored among
  // the baby's records.
  if (const auto day = milestone())
    writeToJournal({.kind = ParentingKind::milestone,
                    .time = Instant::now(),
                    .title = day->title,
                    .detail = day->message});
}

QString ParentingTodayScreenState::lastFeeding() {
  const auto feedings = data().feedings;
  return feedings.isEmpty() ? QString() : feedings.first()->summary();
}
bool ParentingTodayScreenState::busy() { return watch(careTapsProvider); }
void ParentingTodayScreenState::repeatFeeding() { holderOf(careTapsProvider).repeatLastFeeding(); }

QVariantMap ParentingTodayScreenState::rhythm() {
  return babyRhythm(data(), watch(todayProvider), Instant::now());
}
QVariantMap ParentingTodayScreenState::yesterdaysRhythm() {
  return babyRhythm(data(), watch(todayProvider).addDays(-1), Instant::now());
}

// The first two have a sheet of their own.
static constexpr ParentingKind actions[]{ParentingKind::feeding, ParentingKind::diaper,
                                         ParentingKind::sleep,   ParentingKind::care,
                                         ParentingKind::intake,  ParentingKind::sleepCheck};

QVariantList ParentingTodayScreenState::quickActions() {
  const auto feedings = data().feedings;
  // Brings together the stored feedings and the nursing timer to tell which side was last and
  // which comes next.
  const auto nursing = resolveBreastSideMemory(feedings, watch(nursingTimerProvider));
  QString next;
  // A side is suggested only if the newest feeding is that last nursing. After a bottle given
  // since then, the tile shows the time passed instead. Without feedings it stays empty.
  if (!feedings.isEmpty())
    next = feedings.first() == nursing.last
               ? AppText::translate("建议{0}", {label(nursing.suggested)})
               : relativeElapsedShort(feedings.first()->feedTime, Instant::now());
  QVariantList tiles;
  // The tiles keep the order of `actions`, because chooseAction() gets back nothing but the
  // position. Only feeding and diaper have a subtitle.
  for (const auto kind : actions)
    tiles += QVariantMap{
        {"label", kind == ParentingKind::sleep ? tr("补记睡眠") : label(kind)},
        {"subtitle", kind == ParentingKind::feeding  ? next
                     : kind == ParentingKind::diaper ? AppText::fill(tr("{0} 次", "today"), {diapers()})
                                                     : QString()},
        {"icon", iconOf(kind)}};
  return tiles;
}

void ParentingTodayScreenState::chooseAction(int index) {
  // The index must be the position of a tile, 0 to 5; it is not checked. Changing the order of
  // `actions` moves tiles and actions together, as both read the same array.
  if (actions[index] == ParentingKind::feeding)
    openFeeding();
  else if (actions[index] == ParentingKind::diaper)
    openDiaper();
  else
    writeParentingRecord(actions[index]);
}

void ParentingTodayScreenState::showRows() {
  latestRows.show(rowsOf(ParentingInsights::latest(data(), 3)));

  std::vector<ListRows::Row> plans;
  for (const auto& plan : data().plans) {
    // Holds the plan itself, so the row can be filled after this loop has ended.
    const auto content = [plan] {
      // Pads with a zero, so 8 and 5 become 08:05.
      const auto twoDigits = [](int number) { return QString("%1").arg(number, 2, 10, QChar('0')); };
      const QString reminder =
          plan->reminder
              ? AppText::translate("每日 {0}:{1}", {twoDigits(plan->hour), twoDigits(plan->minute)})
              : tr("提醒关闭");
      return QVariantMap{{"id", *plan->id},
                         {"title", plan->name},
                         {"details", numberText(plan->dose) + " " + plan->unit + " · " + reminder}};
    };
    plans.push_back({*plan->id, content});
  }
  planRows.show(std::move(plans));
}

std::optional<BabySupplementPlan> ParentingTodayScreenState::planOf(qint64 id) {
  // A plan not yet stored has no id and matches nothing. The result is a copy; if the plan is gone
  // it is none, and recordIntake() then begins an intake without a plan.
  for (const auto& plan : data().plans)
    if (plan->id == id) return *plan;
  return {};
}
void ParentingTodayScreenState::openPlan(qint64 id) { openSupplementPlanEditor(planOf(id)); }
void ParentingTodayScreenState::recordIntake(qint64 plan) {
  writeParentingRecord(ParentingKind::intake, {.plan = planOf(plan)});
}

int ParentingTodayScreenState::careCount() {
  // Counts only the postpartum care of today; until the mother's records are loaded it counts an
  // empty list.
  return careCountOn(watch(todayProvider), MotherCareStage::postpartum,
                     watch(recentMotherCareProvider).valueOr({}));
}
QString ParentingTodayScreenState::age() { return babyAgeLabel(birthDate(), watch(todayProvider)); }
QStringList ParentingTodayScreenState::playIdeas() {
  return ParentingInsights::playIdeas(birthDate(), watch(todayProvider));
}
void ParentingTodayScreenState::recordPlay(const QString& idea) {
  // The idea becomes the title the editor starts with; nothing is stored until the user saves.
  writeParentingRecord(ParentingKind::play, {.title = idea});
}
Job<> ParentingTodayScreenState::openPlaySource() {
  if (!co_await openLink(QUrl(playSource))) snackBars()->showAtOnce(tr("暂时无法打开参考资料"));
}

void ParentingTodayScreenState::openSettings() {
  Navigator::instance().push(std::make_unique<SettingsScreenState>());
}
void ParentingTodayScreenState::openFeeding() { showQuickFeedingSheet(); }
void ParentingTodayScreenState::openDiaper() { showQuickDiaperSheet(); }
void ParentingTodayScreenState::openRecords() {
  // The sub-tab is set before the shell tab, so it is already right when the records tab comes up.
  // Setting tab 1 also makes the records page drop its filter and return to today, as it listens
  // for that.
  recordsSubTabProvider.set(0);
  shellTabProvider.set(1);
}
void ParentingTodayScreenState::openSleep() {
  // Does nothing unless a sleep is running. Going through openRecord() looks the sleep up once
  // more and tells the user if it is gone.
  if (const auto asleep = data().activeSleep()) openRecord(int(ParentingKind::sleep), *asleep->id);
}
void ParentingTodayScreenState::openMotherCare() {
  // openRecovery is passed along here, not called. It has to stay static, since its bare name is
  // handed over without a page to call it on.
  Navigator::instance().push(
      std::make_unique<MotherCareScreenState>(MotherCareStage::postpartum, true, openRecovery));
}
void ParentingTodayScreenState::openRecovery() {
  Navigator::instance().push(std::make_unique<PostpartumScreenState>());
}

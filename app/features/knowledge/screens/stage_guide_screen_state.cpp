/*
 * Holds one page of guide texts for a stage and turns them into maps and lists for QML. The slug
 * names the chosen guide, and shown() resolves it anew on each call, so guide(), checklist(),
 * tick() and act() agree on the same one. Ticks go to the database and come back through
 * guideChecklistProvider. The rest leads away from the page: to a sheet, a pushed page, a tab of
 * the shell or a web page.
 */
#include "features/knowledge/screens/stage_guide_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "core/runtime/open_link.h"
#include "features/community/models/community_circle.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"

StageGuideScreenState::StageGuideScreenState(const QString& stage, const QString& slug)
    : stage(stage), slug(slug) {}

QString StageGuideScreenState::title() {
  return stage == "pregnancy"    ? tr("孕周专业照护指南")
         : stage == "postpartum" ? tr("妈妈产后恢复指南")
                                 : tr("月龄发育与照护指南");
}

// Days are counted from 0 but shown from 1: a corrected babyDay of 89 reads as day 90.
QString StageGuideScreenState::notice() {
  const auto coordinate = watch(stageCoordinateProvider);
  if (stage != "parenting" || !coordinate.corrected) return {};
  return AppText::translate(
      "已按预产期矫正月龄（矫正第 {0} 天）为您匹配发育观察指南；疫苗接种仍请参考实际出生月龄。",
      {*coordinate.babyDay + 1});
}

// ---- The guides

const Provider<StageGuidesNotifier>& StageGuideScreenState::provider() const {
  return stageGuidesProvider(AppText::languageTag());
}

// A failure counts only while there is no value; guides that were read before it stay on the page.
bool StageGuideScreenState::failed() {
  const auto guides = watch(provider());
  return !guides.value && guides.failed();
}
void StageGuideScreenState::retry() { invalidate(provider()); }

Job<> StageGuideScreenState::check() {
  // exchange() tests and sets the flag in one step, so a second call during a running check
  // returns at once and does not cancel the first request.
  if (std::exchange(checking, true)) co_return;
  emit changed();
  // The notifier's check() turns a failed request into false, so the lines below still run and
  // clear the flag.
  const bool answered = co_await holderOf(provider()).check();
  checking = false;
  emit changed();
  snackBars()->showAtOnce(answered ? tr("指南已是最新") : tr("暂时无法检查更新，已保存的指南仍可查看"));
}

QVariantList StageGuideScreenState::guides() {
  const auto known = watchGuides(*this, stage);
  QVariantList chips;
  for (const auto& guide : known.guides) {
    // known.today may be dereferenced here: inside the loop there is at least one guide, and
    // matchStageGuide() then returns one. Without a known day it is merely the first guide, so no
    // chip is marked as today's.
    const bool today = known.day && guide.slug == known.today->slug;
    chips += QVariantMap{
        {"value", guide.slug}, {"label", guide.stageLabel}, {"mark", today ? tr("今天") : QString()}};
  }
  return chips;
}

// An empty slug, or one that the stage does not have in this language, falls back to today's
// guide.
std::optional<StageGuide> StageGuideScreenState::shown() {
  const auto known = watchGuides(*this, stage);
  const auto chosen = std::ranges::find(known.guides, slug, &StageGuide::slug);
  return chosen == known.guides.end() ? known.today : *chosen;
}

void StageGuideScreenState::choose(const QString& next) {
  slug = next;
  emit changed();
}

// ---- What is shown

static QString categoryLabel(const QString& category) {
  // QT_TR_NOOP only marks the words for translation. They are translated at the lookup, since the
  // table is built at compile time, before a language is known.
  static constexpr std::pair<const char*, const char*> labels[]{
      {"feeding", QT_TR_NOOP("喂养")},        {"sleep", QT_TR_NOOP("睡眠")},
      {"care", QT_TR_NOOP("护理")},           {"checkup", QT_TR_NOOP("产检与儿保")},
      {"vaccine", QT_TR_NOOP("疫苗参考")},    {"mom", QT_TR_NOOP("妈妈身心")},
      {"development", QT_TR_NOOP("发育观察")}};
  for (const auto& [id, label] : labels)
    if (category == id) return AppText::translate(label);
  // A category that a newer guide brings along still gets a general word.
  return AppText::translate("照护");
}

struct GuideAction {
  const char* id;
  const char* label;
  const char* icon;
};
// The ids are compared again in act(). A new action needs an entry here, for its label and icon,
// and a branch there, or it shows a label that leads nowhere.
static constexpr GuideAction actions[]{
    {"kick_counter", QT_TR_NOOP("去数胎动"), "monitor_heart"},
    {"pregnancy_checkup", QT_TR_NOOP("记录产检与B超"), "event_note"},
    {"quick_feed", QT_TR_NOOP("快速记一笔喂养"), "restaurant"},
    {"quick_diaper", QT_TR_NOOP("快速记换尿布"), "water_drop"},
    {"growth_measure", QT_TR_NOOP("记录身高体重头围"), "straighten"},
    {"mother_care", QT_TR_NOOP("打开妈妈日常照护"), "favorite"},
    {"write_journal", QT_TR_NOOP("写进成长回忆"), "edit_note"},
};

// The address comes from outside: only a web page is opened.
static bool isWebPage(const QString& address) {
  const QUrl url(address, QUrl::StrictMode);
  return url.isValid() && !url.host().isEmpty() && (url.scheme() == "https" || url.scheme() == "http");
}

QVariantMap StageGuideScreenState::guide() {
  const auto guide = shown();
  if (!guide) return {};
  QVariantList points, sources;
  for (const auto& point : guide->carePoints)
    points += QVariantMap{
        {"category", categoryLabel(point.category)}, {"title", point.title}, {"body", point.body}};
  // A source whose address is no web page keeps its name but gets an empty url.
  for (const auto& source : guide->sources)
    sources += QVariantMap{{"name", source.name}, {"url", isWebPage(source.url) ? source.url : QString()}};
  // An unknown action is no error: find() gives the end, and label and icon stay empty.
  const auto action = std::ranges::find(actions, guide->actionDeeplink, &GuideAction::id);
  const bool leads = action != std::end(actions);
  const QString circle = communityCircleLabel(communityCircleForStage(guide->stage, guide->minDay));
  return {{"slug", guide->slug},
          {"label", guide->stageLabel},
          {"sizeAnalogy", guide->sizeAnalogy},
          {"title", guide->title},
          {"summary", guide->summary},
          {"changesTitle", stage == "postpartum" ? tr("妈妈身体恢复节律") : tr("本阶段发育与变化看点")},
          {"changes", guide->babyChanges},
          {"points", points},
          {"action", leads ? AppText::translate(action->label) : QString()},
          {"actionIcon", leads ? action->icon : QString()},
          {"community", AppText::translate("看看同在「{0}」的妈妈们在聊什么", {guide->stageLabel})},
          {"circle", AppText::translate("进入{0}交流真实经验或提问互助", {circle})},
          {"redFlags", guide->redFlags},
          {"reviewed", AppText::translate("循证参考来源（{0} 医学审校）：", {guide->reviewedAt})},
          {"sources", sources}};
}

// Keeps the order of the guide's checklist, because tick() takes the position in this list as its
// index.
QVariantList StageGuideScreenState::checklist() {
  const auto guide = shown();
  if (!guide) return {};
  const auto ticked = watch(guideChecklistProvider(guide->slug)).valueOr({});
  QVariantList items;
  for (const auto& item : guide->checklist)
    items += QVariantMap{{"label", item.label}, {"ticked", ticked.contains(item.id)}};
  return items;
}

void StageGuideScreenState::tick(int item) {
  const auto guide = shown();
  if (!guide || item >= guide->checklist.size()) return;
  const QString& id = guide->checklist[item].id;
  try {
    // The present state is read from the database rather than taken from the page, so the toggle
    // inverts what is really stored.
    const bool ticked = KnowledgeRepository::checkedItems(guide->slug).contains(id);
    KnowledgeRepository::setChecklistChecked(guide->slug, id, !ticked);
  } catch (const std::exception& failure) {
    snackBars()->showAtOnce(messageOf(failure, tr("保存失败，请稍后重试")));
  }
}

// ---- Where it leads

// Closes all pages that lie above the tabs; one that holds an unsaved text asks first, and may stay.
static void showTab(int tab) {
  auto& navigator = Navigator::instance();
  shellTabProvider.set(tab);
  // Counts down with the pages and stops as soon as one stays. With 3 routes, left is 2 and then
  // 1, and one route remains; if the first back() closes nothing, left is 1 while 3 routes remain,
  // and the loop ends.
  for (size_t left = navigator.routes().size() - 1; left > 0 && navigator.routes().size() == left + 1; --left)
    navigator.back();
}

// Does nothing when there is no guide or its action is unknown, as no branch matches then.
void StageGuideScreenState::act() {
  const auto guide = shown();
  const QString action = guide ? guide->actionDeeplink : QString();
  if (action == "kick_counter") return openCounting("ten");
  if (action == "quick_feed") return showQuickFeedingSheet();
  if (action == "quick_diaper") return showQuickDiaperSheet();
  if (action == "mother_care") return openMotherCare();
  if (action == "write_journal") {
    const auto mode = read(appModeProvider).valueOr({});
    if (mode && mode->cloud()) return showTab(2);  // what is written on this machine would not be seen there
    openJournalEditor();
  }
  if (action == "growth_measure") writeParentingRecord(ParentingKind::measurement);
  if (action == "pregnancy_checkup") {
    if (read(careStageProvider).valueOr({}) == CareStage::parenting) {  // the tab is the baby's
      Navigator::instance().push(std::make_unique<GrowthScreenState>());
    } else {
      // The sub-tab is chosen before the tab comes up, so that it opens at the right place.
      recordsSubTabProvider.set(1);
      showTab(1);
    }
  }
}

// In the stage of the guide: what is noted there belongs to it. The page from which the guide was opened is
// not opened a second time.
void StageGuideScreenState::openMotherCare() {
  const auto& routes = Navigator::instance().routes();
  const auto place = std::ranges::find(routes, route());
  // The test against begin() keeps place[-1] within the list when this page is the lowest. If the
  // page right below is mother care, closing this one is enough to get back to it.
  if (place != routes.begin() && qobject_cast<MotherCareScreenState*>(place[-1]->screen())) return close();
  const auto careStage = stage == "pregnancy" ? MotherCareStage::pregnancy : MotherCareStage::postpartum;
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(careStage, false));
}

void StageGuideScreenState::openCommunity() {
  const auto guide = shown();
  if (!guide) return;
  // The same stage and first day as in guide(), so the user lands in the circle that the text
  // there named.
  communityJumpCircleProvider.set(communityCircleForStage(guide->stage, guide->minDay));
  showTab(3);
}

// Takes the address by value, so that the coroutine owns it while it waits. It is tested again
// because QML may pass any string; a refused address and a failed opening give the same message.
Job<> StageGuideScreenState::openSource(QString url) {
  if (!isWebPage(url) || !co_await openLink(QUrl(url))) snackBars()->showAtOnce(tr("暂时无法打开参考资料"));
}

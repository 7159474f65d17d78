/*
 * Shows today's guide of one stage as a short card and opens the full page for it. Both methods
 * take the guide from watchGuides(), so the card and the page it opens agree.
 */
#include "features/knowledge/widgets/stage_guide_card.h"

#include "core/navigation/navigator.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/knowledge/screens/stage_guide_screen_state.h"

QVariantMap StageGuideCard::guide() {
  const auto guide = watchGuides(*this, stage).today;
  if (!guide) return {};
  const bool corrected = stage == "parenting" && watch(stageCoordinateProvider).corrected;
  const auto ticked = watch(guideChecklistProvider(guide->slug)).valueOr({});
  // Counts over the guide's items, not over the ticks: a tick whose item is gone from the guide
  // does not count. With 5 items and 2 of them ticked, the progress reads 2/5.
  const auto done =
      std::ranges::count_if(guide->checklist, [&](const auto& item) { return ticked.contains(item.id); });
  return {{"label", corrected ? tr("矫正月龄") + " · " + guide->stageLabel : guide->stageLabel},
          {"progress", guide->checklist.isEmpty()
                           ? QString()
                           : AppText::translate("必办 {0}/{1}", {qint64(done), guide->checklist.size()})},
          {"title", guide->sizeAnalogy.isEmpty() ? guide->title : guide->title + " · " + guide->sizeAnalogy},
          {"summary", guide->summary}};
}

void StageGuideCard::open() {
  if (const auto guide = watchGuides(*this, stage).today)
    Navigator::instance().push(std::make_unique<StageGuideScreenState>(stage, guide->slug));
}

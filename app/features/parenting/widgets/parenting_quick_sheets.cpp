#include "features/parenting/widgets/parenting_quick_sheets.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "features/parenting/providers/parenting_data_provider.h"

void showQuickFeedingSheet(bool preferNursingTab) {
  Navigator::instance().showSheet(std::make_unique<QuickFeedingSheetState>(preferNursingTab));
}
void showQuickDiaperSheet() { Navigator::instance().showSheet(std::make_unique<QuickDiaperSheetState>()); }

void changeCare(QPointer<SnackBars> messages, const std::function<void()>& change) {
  try {
    change();
  } catch (const std::exception& failure) {
    const QString message = messageOf(failure, AppText::translate("保存失败，请稍后重试"));
    if (messages) messages->show(message);
  }
}

void saveSleep(BabySleepRecord sleep, std::optional<Instant> end) {
  sleep.endTime = end;
  holderOf(parentingDataProvider).save(ParentingKind::sleep, sleep.toMap());
}

void showUndoCareSnackBar(QPointer<SnackBars> messages, const QString& text, std::function<void()> undo) {
  if (!messages) return;
  messages->hide();
  messages->showWithPill(text, AppText::translate("撤销"),
                         [messages, undo = std::move(undo)] { changeCare(messages, undo); });
}

#include "features/parenting/widgets/parenting_quick_sheets.h"

#include "core/navigation/navigator.h"

void showQuickFeedingSheet(bool preferNursingTab) {
  Navigator::instance().showSheet(std::make_unique<QuickFeedingSheetState>(preferNursingTab));
}
void showQuickDiaperSheet() { Navigator::instance().showSheet(std::make_unique<QuickDiaperSheetState>()); }

#pragma once
#include "core/navigation/snack_bars.h"
#include "core/runtime/failure.h"
#include "core/state/provider.h"
#include "ui/dialogs/message_dialog_state.h"

// Asked after a click on the bin of a record in a list: the bins stand close together. To take a record back
// afterwards would not do: other machines may have heard of the deletion, and would show it twice.
inline Job<bool> confirmRemoval() {
  return confirm([] {
    return Question{.title = AppText::translate("删除这条记录？"),
                    .text = AppText::translate("删除后无法恢复。"),
                    .agree = AppText::translate("删除"),
                    .variant = ButtonVariant::Destructive};
  });
}

template<class Holder>
void removeRecord(const Provider<Holder>& records, qint64 id, SnackBars* messages) {
  try {
    holderOf(records).remove(id);
  } catch (const std::exception& failure) {
    messages->showAtOnce(messageOf(failure, AppText::translate("删除失败，请重试")));
  }
}

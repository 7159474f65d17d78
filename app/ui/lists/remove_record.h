#pragma once
#include "core/navigation/snack_bars.h"
#include "core/runtime/failure.h"
#include "core/state/provider.h"

// Deletes a record of a list by the one click on its bin. For a moment it can be taken back: the click may
// have been meant for the row above.
template<class Holder>
void removeRecord(const Provider<Holder>& records, qint64 id, SnackBars* messages) {
  const auto all = read(records).valueOr({});
  const auto row = std::ranges::find_if(all, [id](const auto& record) { return record->id == id; });
  if (row == all.end()) return;
  auto removed = **row;
  removed.id.reset();  // it comes back as a new one
  try {
    holderOf(records).remove(id);
  } catch (const std::exception& failure) {
    return messages->showAtOnce(messageOf(failure, AppText::translate("删除失败，请重试")));
  }
  messages->showWithPill(AppText::translate("记录已删除"), AppText::translate("撤销"),
                         [&records, messages, removed] {
                           try {
                             holderOf(records).add(removed);
                           } catch (const std::exception& failure) {
                             const QString unwritten = AppText::translate("保存失败，请稍后重试");
                             messages->showAtOnce(messageOf(failure, unwritten));
                           }
                         });
}

/*
 * Tells where the damaged file lies and, if the user agrees, lets DatabaseFile begin a new one.
 */
#include "ui/pages/damaged_records.h"

#include "core/db/database_file.h"
#include "core/runtime/failure.h"
#include "ui/dialogs/message_dialog_state.h"

QString DamagedRecords::details() const {
  return AppText::translate("文件没有删除，保存在：\n{0}\n\n可以重新读取，也可以保留原文件，开始新的记录。",
                            {DatabaseFile::path()});
}

Job<> DamagedRecords::beginAnew() {
  const bool agreed = co_await confirm([] {
    return Question{tr("开始新的记录？"),
                    tr("原文件会换一个名字保留，不会删除。还能读出的记录会带过来，其余的暂时看不到。"),
                    tr("开始新的记录")};
  });
  if (!agreed) co_return;
  try {
    // An empty path means no message; otherwise the user learns where the old file went. An
    // exception is shown in a snack bar too, and does not leave this coroutine.
    const QString aside = DatabaseFile::instance().beginAnew();
    if (!aside.isEmpty())
      snackBars()->showWithAction(AppText::translate("原文件保存在：{0}", {aside}), tr("知道了"), {});
  } catch (const std::exception& failure) {
    snackBars()->show(messageOf(failure, tr("原文件未能保留，没有开始新的记录。请检查磁盘空间和权限。")));
  }
}

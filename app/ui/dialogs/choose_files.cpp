/*
 * Asks the desktop's dialog first and opens the program's own only if that gives no answer at all;
 * an empty list, as after a dismissal, is final.
 */
#include "ui/dialogs/choose_files.h"

#include "core/navigation/navigator.h"
#include "ui/dialogs/desktop_file_choice.h"
#include "ui/dialogs/open_file_dialog_state.h"

static Job<QStringList> choose(Navigator& navigator, FileQuestion question) {
  {
    // Lives only in this block, so it is gone before our own dialog opens.
    const DesktopFileChoice desktop(question);
    const auto chosen = co_await desktop.answer();
    if (chosen) co_return *chosen;
  }
  const auto chosen =
      co_await navigator.askDialog<QStringList>(std::make_unique<OpenFileDialogState>(question));
  co_return chosen.value_or(QStringList());
}

Job<QStringList> chooseFiles(FileQuestion question) {
  return choose(Navigator::instance(), std::move(question));
}

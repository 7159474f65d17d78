#include "ui/dialogs/progress_dialog_state.h"

void ProgressDialogState::show(double now) {
  part = now;
  emit changed();
}

ProgressDialog::ProgressDialog(const char* title) {
  auto dialog = std::make_unique<ProgressDialogState>(title);
  state = dialog.get();
  Navigator::instance().showDialog(std::move(dialog), {.dismissible = false});  // not by a slip of the hand
  const auto end = [stop = stop]() mutable { stop.request_stop(); };
  QObject::connect(state->route(), &Route::closed, state, end);
  QObject::connect(state, &QObject::destroyed, end);  // the program ends, and waits for the work
}

ProgressDialog::~ProgressDialog() {
  stop.request_stop();
  if (state && state->route()) state->close();
}

Progress ProgressDialog::progress() const {
  return Progress(state, [state = state](double part) { state->show(part); });
}

#pragma once
#include <QPointer>

#include "core/navigation/screen_state.h"
#include "features/parenting/models/parenting_record.h"

// What is done for the baby at one tap: the two sheets, and the way back afterwards.

class QuickFeedingSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  explicit QuickFeedingSheetState(bool nursing) : preferNursingTab(nursing) {}
  const bool preferNursingTab;
};
class QuickDiaperSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
void showQuickFeedingSheet(bool preferNursingTab = false);
void showQuickDiaperSheet();

// Changes a record. The user learns why when that fails; then nothing has changed.
void changeCare(QPointer<SnackBars> messages, const std::function<void()>& change);

// Without an end, the baby sleeps on.
void saveSleep(BabySleepRecord sleep, std::optional<Instant> end);

// Says what was saved, in place of the message shown so far, and takes it back when asked.
void showUndoCareSnackBar(QPointer<SnackBars> messages, const QString& text, std::function<void()> undo);

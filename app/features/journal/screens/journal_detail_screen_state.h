#pragma once
#include "core/navigation/screen_state.h"
#include "features/journal/providers/journal_provider.h"

// One saved entry as it is read. It follows the entry: what is saved shows at once.
class JournalDetailScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString entryId MEMBER entryId CONSTANT)

 public:
  // `onClose` takes the choice back: the user leaves, or the entry went into the recycle bin.
  JournalDetailScreenState(const QString& entryId, std::function<void()> onClose);

  Q_INVOKABLE void leave() { onClose(); }

 private:
  const QString entryId;
  const std::function<void()> onClose;
};

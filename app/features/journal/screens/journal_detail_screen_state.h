#pragma once
#include "core/navigation/screen_state.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/widgets/open_address.h"

// One saved entry as it is read. It follows the entry: what is saved shows at once.
class JournalDetailScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(JournalDetailScreenState::Status status READ status NOTIFY changed)
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QString about READ about NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(QVariantList media READ media NOTIFY changed)
  Q_PROPERTY(QString updated READ updated NOTIFY changed)

 public:
  enum Status { There, Loading, Unread, Gone };
  Q_ENUM(Status)

  // `onClose` takes the choice back: the user leaves, or the entry went into the recycle bin.
  JournalDetailScreenState(const QString& entryId, std::function<void()> onClose);

  Status status();
  QString date() { return journalDate(entry().eventDate); }
  QString about();
  QString milestone() { return entry().milestone.value_or(QString()); }
  QString body() { return entry().body; }
  QVariantList media();
  QString updated();

  Q_INVOKABLE void leave() const;
  Q_INVOKABLE void retry() { refreshJournal(); }
  Q_INVOKABLE Job<> edit();
  Q_INVOKABLE Job<> toggleChecklist(int segment, int line);
  Q_INVOKABLE Job<> openVersions();
  Q_INVOKABLE Job<> exportEntry();
  Q_INVOKABLE Job<> remove();
  Q_INVOKABLE void openMedia(int index);
  Q_INVOKABLE void openAddress(const QString& address) { ::openAddress(*this, address); }

 private:
  const JournalEntry& entry();
  void setBusy(bool on);
  Job<> restoreVersion();

  const QString entryId;
  const std::function<void()> onClose;
  std::shared_ptr<const JournalEntry> shown = std::make_shared<JournalEntry>();  // as it was last seen
  bool busy = false;
};

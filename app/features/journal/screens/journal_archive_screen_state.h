#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/journal/providers/journal_provider.h"

// The drafts box, from which drafts are taken up or discarded; or the recycle bin, which gives entries back.
class JournalArchiveScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool isBin MEMBER isBin CONSTANT)
  Q_PROPERTY(ListRows* entries READ entries CONSTANT)  // { id, title, date }
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool unread READ unread NOTIFY changed)  // all of them, or some

 public:
  enum Kind { Drafts, RecycleBin };
  explicit JournalArchiveScreenState(Kind kind);

  ListRows* entries() { return &rows; }
  bool loading() { return !list().value && !list().failed(); }
  bool unread() { return hasUnread(list()); }

  Q_INVOKABLE void open(const QString& id);  // a draft
  Q_INVOKABLE Job<> takeOut(QString id);     // discards a draft or gives an entry back, if the user agrees
  Q_INVOKABLE void retry() { refreshJournal(); }

 private:
  AsyncValue<JournalEntries> list();
  void showEntries();
  std::shared_ptr<const JournalEntry> find(const QString& id);

  const bool isBin;
  ListRows rows;
};

#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/journal/models/journal_keepsake.h"
#include "features/journal/widgets/open_address.h"

// A month of the journal to look at, and to take away as a page that can be printed.
class JournalKeepsakeScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString month MEMBER month CONSTANT)
  Q_PROPERTY(QString heading READ heading NOTIFY changed)
  Q_PROPERTY(QString counts READ counts NOTIFY changed)
  Q_PROPERTY(ListRows* entries READ rows CONSTANT)  // { place, date, about, milestone, body, media }
  Q_PROPERTY(bool exporting MEMBER exporting NOTIFY changed)

 public:
  // The entries as the journal lists them: the newest first.
  JournalKeepsakeScreenState(const QString& month, const Records<JournalEntry>& entries);

  Q_INVOKABLE Job<> exportPrintable();
  Q_INVOKABLE void openMedia(int place, int index);
  Q_INVOKABLE void openAddress(const QString& address) { ::openAddress(*this, address); }

 private:
  JournalKeepsake keepsake();
  QString title();
  QString heading() { return keepsake().heading(); }
  QString counts() { return keepsake().counts(); }
  ListRows* rows() { return &list; }
  void showEntries();

  const QString month;
  const Records<JournalEntry> entries;  // in the order in which it all happened
  ListRows list;
  bool exporting = false;
};

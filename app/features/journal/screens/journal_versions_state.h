#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/journal/services/journal_repository.h"

// The saved versions of an entry, newest first. Closes with the place of the chosen one among them.
class JournalVersionsSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(ListRows* versions READ versions CONSTANT)  // { place, version, date, text }
  Q_PROPERTY(int unreadable READ unreadable CONSTANT)

 public:
  explicit JournalVersionsSheetState(const JournalEntries& versions);

 private:
  ListRows* versions() { return &rows; }
  int unreadable() const { return missing; }

  const int missing;
  ListRows rows;
};

// One of them in full, with its marks. Closes with `true` when it is to come back.
class JournalVersionDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(int version MEMBER version CONSTANT)
  Q_PROPERTY(QString text MEMBER text CONSTANT)

 public:
  explicit JournalVersionDialogState(const JournalEntry& entry)
      : version(entry.version), text(entry.body.isEmpty() ? entry.title() : entry.body) {}

 private:
  const int version;
  const QString text;
};

#pragma once
#include "core/db/records.h"
#include "features/journal/models/journal_entry.h"
#include "features/journal/services/journal_media_store.h"

// Entries as lists show them. What cannot be understood is left out and stays in the file: the list shows the
// rest, and says so while `unreadable` is not 0.
struct JournalEntries {
  Records<JournalEntry> entries;
  int unreadable = 0;

  bool operator==(const JournalEntries&) const = default;
};

// Reads and writes the journal's tables. A draft is the working copy of an entry, one at most for each;
// saving it makes the entry's next version, and every version stays. Nothing here deletes an entry, a version
// or a file. What cannot be done fails with a UserFailure, or with a DatabaseError, and leaves all as it was.
class JournalRepository : public QObject {
 public:
  explicit JournalRepository(std::shared_ptr<JournalMediaStore> store);

  JournalEntries entries(bool deleted = false);  // newest day first; or those in the recycle bin
  JournalEntries drafts();                       // last written first
  JournalEntries revisions(const QString& id);   // of an entry, newest first

  JournalEntry createDraft();  // of a new entry, stored already
  // The stored draft of an entry, or a new one of the entry as it is given. A draft that was overtaken by
  // another save follows it, so that it can be saved: the other text stays among the versions.
  JournalEntry openDraft(const JournalEntry& entry);
  bool hasDraft(const QString& id);
  void saveDraft(const JournalEntry& draft);
  // For who knows which snapshot was stored before: what another window has put in its place stays as a draft
  // of its own, and it gives true.
  bool saveDraft(const JournalEntry& draft, const QString& known);
  void discardDraft(const QString& id);

  // As the entry's next version, which it gives. Ends the draft, unless another window writes into it
  // meanwhile.
  Job<JournalEntry> save(JournalEntry draft);
  void setDeleted(const JournalEntry& entry, bool deleted);  // into the recycle bin, or out of it

  // Both put another version of a photo into a draft that is stored just as it is given, and give the draft
  // that is stored then.
  Job<JournalEntry> editPhoto(JournalEntry draft, QString mediaId, PhotoEditRecipe recipe,
                              std::stop_token cancelled);
  Job<JournalEntry> restorePhoto(JournalEntry draft, QString mediaId);  // as it was imported

  JournalMediaStore& media() const { return *store; }

 private:
  const std::shared_ptr<JournalMediaStore> store;
  TableRecords<JournalEntry> kept, binned;
};

#pragma once
#include "features/cloud_workspace/models/cloud_journal.h"

enum class JournalAudienceMode { Private, Family, Selected };

// Who may read an entry, as its author chooses it.
struct JournalAudienceSelection {
  JournalAudienceMode mode = JournalAudienceMode::Private;
  std::optional<QString> familyId;  // stays while the author tries another mode
  QStringList readerIds;            // sorted; they count only while some are selected

  static JournalAudienceSelection fromEntry(const CloudJournal& entry);

  bool isPrivate() const { return mode == JournalAudienceMode::Private; }
  QStringList readers() const;  // as an entry names them
  bool complete() const;
  bool matches(const CloudJournal& entry) const;
  QString label() const;

  bool operator==(const JournalAudienceSelection&) const = default;
};

QString journalAudienceLabel(const CloudJournal& entry);

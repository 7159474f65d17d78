#pragma once
#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_family/models/cloud_family_member.h"
#include "features/cloud_journal/models/journal_audience.h"

// A choice of readers that the service has just confirmed to be possible.
struct ResolvedJournalAudience {
  JournalAudienceSelection selection;
  std::optional<CloudFamily> family;       // none: the author alone
  std::vector<CloudFamilyMember> members;  // who were selected

  QString summary() const;
};

// Fails with "journal_readers_changed" when the family or one of the readers is no longer there.
Job<ResolvedJournalAudience> resolveJournalAudience(CloudSignIn& cloud, CloudJournal entry,
                                                    JournalAudienceSelection selection);

// What a page says, and goes on saying in any language, when the choice could not be stored. If the family
// has changed, it is read again: the page shows who has left.
std::function<QString()> audienceFailure(const std::exception& failure);

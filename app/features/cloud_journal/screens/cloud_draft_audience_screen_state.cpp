/*
 * Backs a page where the user picks an audience for a draft. The form holds the choice, and each
 * edit of it drops the last failure and announces a change. save() has the cloud resolve the
 * choice, hands the result to the callback and closes the page.
 */
#include "features/cloud_journal/screens/cloud_draft_audience_screen_state.h"

CloudDraftAudienceScreenState::CloudDraftAudienceScreenState(const QString& scope, const CloudJournal& entry,
                                                             Save keep, bool allowPrivate)
    : CloudEntryPageState(scope, entry.id), draft(entry), keep(std::move(keep)), allowPrivate(allowPrivate) {
  form.offer(true, allowPrivate);
  form.show(entry, JournalAudienceSelection::fromEntry(entry));
  connect(&form, &JournalAudienceForm::edited, this, [this] {
    failure = {};
    emit changed();
  });
}

bool CloudDraftAudienceScreenState::canSave() const {
  const auto& selection = form.selection();
  return !working() && selection.complete() && (allowPrivate || !selection.isPrivate());
}

Job<> CloudDraftAudienceScreenState::save() {
  if (!canSave()) co_return;
  const auto work = startWork();
  failure = {};
  try {
    const auto audience = co_await resolveJournalAudience(cloud(), draft, form.selection());
    // Still inside the try: if the callback throws, the page stays open and message() has
    // something to say.
    keep(audience);
    close(true);
  } catch (const std::exception& error) {
    failure = audienceFailure(error);
  }
}

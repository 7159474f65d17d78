#pragma once
#include "core/time/clock.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// A page where a draft is written. All that is changed there goes into the stored draft, soon and by itself,
// and at the latest when the page ends.
class CloudDraftPageState : public CloudEntryPageState {
  Q_OBJECT
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(bool unkept MEMBER unkept NOTIFY changed)  // something is not in the stored draft yet
  Q_PROPERTY(bool failed READ notKept NOTIFY changed)   // and it could not be stored
  Q_PROPERTY(bool stale MEMBER stale NOTIFY changed)    // the stored draft was changed elsewhere

 public:
  CloudDraftPageState(std::shared_ptr<CloudSyncStore> store, const CloudDraft& draft);
  ~CloudDraftPageState() override;

  Q_INVOKABLE void keep();  // with the word that is still being composed

 protected:
  void note(const CloudJournal& edited);
  void take(const CloudDraft& stored);  // in place of what is here
  void write();                         // fails when it cannot be done
  void writeSoon();                     // what is not kept yet; the page says when it cannot be done

  const std::shared_ptr<CloudSyncStore> own;  // also when the account has signed out
  CloudDraft draft;                           // as it was last stored
  CloudJournal content;                       // as it is here
  bool unkept = false, stale = false;
  bool ended = false;  // published, discarded or left

 private:
  QString status() const;
  bool notKept() const { return state == Failed; }

  enum { Kept, Changed, Failed } state = Kept;
  Timer pause, longest;  // without a change; since the first that is not written
};

#pragma once
#include "core/time/clock.h"
#include "features/cloud_journal/services/resolve_journal_audience.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// Opens the draft of an entry, begun now or earlier, or a new one about a baby. The job ends when the editor
// closes.
Job<QVariant> openCloudEditor(const ViewState& page, std::shared_ptr<CloudSyncStore> store,
                              const QString& babyId, const CloudDraftStore::Opening& opening = {});

class CloudDraftMedia;

// Where an entry of the cloud's journal is written. All that is changed goes into its stored draft, soon and
// by itself; publishing makes an entry of that.
class CloudJournalEditorScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_MOC_INCLUDE("features/cloud_journal/widgets/cloud_draft_media.h")
  Q_PROPERTY(bool isNew READ isNew CONSTANT)
  Q_PROPERTY(QString body READ body WRITE setBody NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone WRITE setMilestone NOTIFY changed)
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QString kind READ kind WRITE setKind NOTIFY changed)
  Q_PROPERTY(QVariantList kinds READ kinds NOTIFY changed)
  Q_PROPERTY(int media READ media NOTIFY changed)
  Q_PROPERTY(CloudDraftMedia* attachments READ attachments CONSTANT)
  Q_PROPERTY(bool hasWritingHelp READ hasWritingHelp NOTIFY changed)
  Q_PROPERTY(QVariantMap attribution READ attribution NOTIFY changed)
  Q_PROPERTY(QString readers READ readers NOTIFY changed)
  Q_PROPERTY(QVariantMap audience READ audience NOTIFY changed)  // for JournalAudiencePreview
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(bool unkept MEMBER unkept NOTIFY changed)        // something is not in the stored draft yet
  Q_PROPERTY(bool failed READ notKept NOTIFY changed)         // and it could not be stored
  Q_PROPERTY(bool stale MEMBER stale NOTIFY changed)          // the stored draft was changed elsewhere
  Q_PROPERTY(bool saveAsNew MEMBER saveAsNew NOTIFY changed)  // its entry was
  Q_PROPERTY(bool copied MEMBER copied NOTIFY changed)
  Q_PROPERTY(bool editable READ editable NOTIFY changed)
  Q_PROPERTY(bool canPublish READ canPublish NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)

 public:
  CloudJournalEditorScreenState(std::shared_ptr<CloudSyncStore> store, const CloudDraft& draft);
  ~CloudJournalEditorScreenState() override;

  // The draft as it was last stored, and where; for CloudDraftMedia.
  std::pair<std::shared_ptr<CloudSyncStore>, CloudDraft> stored() const { return {own, draft}; }
  bool editMedia(const QStringList& order, const std::optional<QString>& removed = {});  // false: not done

  Q_INVOKABLE void suggestMilestone(const QString& name);  // for one that has none
  Q_INVOKABLE QString stamp() const;                       // of the entry's day
  Q_INVOKABLE Job<> chooseDate();
  Q_INVOKABLE void editAudience();
  Q_INVOKABLE void keep();  // with the word that is still being composed

  Q_INVOKABLE void polish();  // with the writing help
  Q_INVOKABLE void publish();
  Q_INVOKABLE Job<> leave();
  Q_INVOKABLE Job<> reload();  // what is stored, in place of what is here
  Q_INVOKABLE void copyText();

 signals:
  void bodyReplaced(const QString& body);  // to be shown also where the text is being written

 private:
  bool isNew() const { return draft.baseRevision == 0 && content.isEmpty(); }
  QString body() const { return content.body; }
  void setBody(const QString& text);
  QString milestone() const { return content.milestone; }
  void setMilestone(const QString& name);
  QString date() const { return content.eventDate; }
  QString kind() const { return content.kind; }
  void setKind(const QString& kind);
  QVariantList kinds();
  CloudDraftMedia* attachments() const { return draftMedia.get(); }
  int media() const { return int(content.mediaIds.size()); }
  bool hasWritingHelp();
  QVariantMap attribution() const;
  QString readers() const;
  QVariantMap audience() const;
  QString status() const;
  bool notKept() const { return state == Failed; }
  bool editable() const { return !stale && !working(); }
  bool canPublish();
  QString message();

  bool ownBaby();
  void note(const CloudJournal& edited);
  void take(const CloudDraft& stored);
  void showPolished(const CloudDraft& stored);
  void write();      // fails when it cannot be done
  void writeSoon();  // what is not kept yet; says so when it cannot be done
  void share(const ResolvedJournalAudience& audience);
  void publishDraft();
  bool waitsForMedia(const CloudFailure& failure);
  void judge(const CloudFailure& failure);
  void showPublished(const CloudReplica& published, bool enabled);
  void end();

  enum Status { Kept, Changed, Failed };

  const std::shared_ptr<CloudSyncStore> own;  // also when the account has signed out
  CloudDraft draft;                           // as it was last stored
  CloudJournal content;                       // as it is here
  Timer pause, longest;                       // without a change; since the first that is not written
  Status state = Kept;
  bool unkept = false, stale = false, saveAsNew = false, copied = false;
  bool ended = false;  // published, discarded or left
  std::unique_ptr<CloudDraftMedia> draftMedia;
};

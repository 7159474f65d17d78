#pragma once
#include "features/cloud_journal/screens/cloud_draft_page_state.h"
#include "features/cloud_journal/services/resolve_journal_audience.h"
#include "features/journal/models/suggested_milestone.h"

// Opens the draft of an entry, begun now or earlier, or a new one about a baby. The job ends when the editor
// closes.
Job<QVariant> openCloudEditor(const ViewState& page, std::shared_ptr<CloudSyncStore> store,
                              const QString& babyId, const CloudDraftStore::Opening& opening = {});

class CloudDraftMedia;

// Where an entry of the cloud's journal is written. It is a draft until it is published.
class CloudJournalEditorScreenState : public CloudDraftPageState {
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
  Q_PROPERTY(bool saveAsNew MEMBER saveAsNew NOTIFY changed)     // the entry was changed elsewhere
  Q_PROPERTY(bool copied MEMBER copied NOTIFY changed)
  Q_PROPERTY(bool editable READ editable NOTIFY changed)
  Q_PROPERTY(bool canPublish READ canPublish NOTIFY changed)
  Q_PROPERTY(bool lacksBaby READ lacksBaby NOTIFY changed)  // its profile: only a draft is kept
  Q_PROPERTY(QString message READ message NOTIFY changed)

 public:
  CloudJournalEditorScreenState(std::shared_ptr<CloudSyncStore> store, const CloudDraft& draft);
  ~CloudJournalEditorScreenState() override;

  // The draft as it was last stored, and where; for CloudDraftMedia.
  std::pair<std::shared_ptr<CloudSyncStore>, CloudDraft> stored() const { return {own, draft}; }
  bool editMedia(const QStringList& order, const std::optional<QString>& removed = {});  // false: not done

  Q_INVOKABLE void suggestMilestone(const QString& name) { setMilestone(idea.next(milestone(), name)); }
  Q_INVOKABLE QString stamp() const;  // of the entry's day
  Q_INVOKABLE Job<> chooseDate();
  Q_INVOKABLE Job<> editAudience();

  Q_INVOKABLE Job<> polish();  // with the writing help
  Q_INVOKABLE void publish();
  Q_INVOKABLE Job<> leave();
  Q_INVOKABLE void copyText();
  Q_INVOKABLE Job<> reload();  // what is stored, in place of what is here

 signals:
  void bodyReplaced(const QString& body);  // to be shown also where the text is being written
  void begunAnew();                        // all of it is another text now, also where the cursor is

 private:
  bool isNew() const { return draft.baseRevision == 0; }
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
  bool editable() const { return !stale && !working(); }
  bool canPublish();
  QString message();

  bool ownBaby();
  bool mayBePrivate();
  bool lacksBaby() { return editable() && !canPublish() && !saveAsNew; }
  void followEntry();
  void showPolished(const CloudDraft& stored);
  void share(const ResolvedJournalAudience& audience);
  void publishDraft();
  bool waitsForMedia(const CloudFailure& failure);
  CloudFailure judge(const CloudFailure& failure);  // gives what the user should know
  void showPublished(const CloudReplica& published, const CloudSyncStatus& sync);
  void end();

  SuggestedMilestone idea;
  bool saveAsNew = false, copied = false;
  std::pair<std::shared_ptr<const CloudReplica>, qint64> followed;  // the entry and the draft, last compared
  std::unique_ptr<CloudDraftMedia> draftMedia;
};

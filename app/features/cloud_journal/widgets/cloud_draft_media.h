#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_media/widgets/cloud_entry_media.h"
#include "features/cloud_uploads/models/cloud_upload_task.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"

class CloudJournalEditorScreenState;

// The photos and videos of a draft that is being written: those that the cloud has, and those on their way.
class CloudDraftMedia : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(CloudEntryMedia* attached READ attached CONSTANT)  // in the cloud
  Q_PROPERTY(ListRows* rows READ rows CONSTANT)
  Q_PROPERTY(QString count READ count NOTIFY changed)  // empty while it is not known which they are
  Q_PROPERTY(QString error READ error NOTIFY changed)  // why something cannot be shown
  Q_PROPERTY(bool adding MEMBER adding NOTIFY changed)

 public:
  explicit CloudDraftMedia(CloudJournalEditorScreenState& editor);
  CloudEntryMedia* attached() { return &media; }
  // { id, title, state, place, preview, first, last }: the place is among `attached`, -1 for what is on its
  // way
  ListRows* rows() { return &all; }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE Job<> addPhotos(
      QString replacedId = {});  // those that the user picks; or one in the place of another
  Q_INVOKABLE void move(const QString& id, int steps);
  Q_INVOKABLE Job<> remove(QString id);

 private:
  using Tasks = std::vector<std::shared_ptr<const CloudUploadTask>>;

  CloudJournal inCloud() const;
  Tasks tasks();
  QStringList order() const;
  std::vector<CloudSharingStore::Waiting> waiting() const;
  QString kindOf(const QString& id) const;
  std::pair<int, int> countKinds(const std::optional<QString>& without = {});  // photos and videos
  QString count();
  QString error();
  Job<> pickPhotos(std::optional<QString> replacedId);
  // False: not done. The page says why.
  bool arrange(const std::function<void(QStringList& ids)>& edit, const std::optional<QString>& removed = {});
  void followDraft();
  void show();

  CloudJournalEditorScreenState& editor;
  std::pair<qint64, Instant> shownDraft;  // its version, which begins anew with another draft
  CloudEntryMedia media;
  ListRows all;
  bool adding = false;
};

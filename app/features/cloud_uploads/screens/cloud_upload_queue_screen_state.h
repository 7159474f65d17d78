#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The photos and videos of a workspace that are on their way to the cloud, and all that the user can do about
// them.
class CloudUploadQueueScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool paused READ paused NOTIFY changed)  // with all syncing
  Q_PROPERTY(bool recovering READ recovering NOTIFY changed)
  Q_PROPERTY(bool journalFailed READ journalFailed NOTIFY changed)
  Q_PROPERTY(bool running READ running NOTIFY changed)
  Q_PROPERTY(bool stopping READ stopping NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)  // how the last action or run ended; may be empty

  Q_PROPERTY(QVariantList babies READ babies NOTIFY changed)  // to choose from; empty with a single one
  Q_PROPERTY(QString baby READ baby WRITE setBaby NOTIFY changed)
  Q_PROPERTY(Filter filter MEMBER filter NOTIFY changed)
  Q_PROPERTY(bool showsFinished MEMBER showsFinished NOTIFY changed)

  Q_PROPERTY(int open MEMBER open NOTIFY counted)  // whatever the filters show
  Q_PROPERTY(int ready MEMBER ready NOTIFY counted)
  Q_PROPERTY(bool cleanable MEMBER cleanable NOTIFY counted)
  Q_PROPERTY(int continuable READ continuable NOTIFY counted)  // of those that are shown
  Q_PROPERTY(ListRows* uploads READ uploads CONSTANT)

 public:
  enum Filter { All, Waiting, NeedAttention };
  Q_ENUM(Filter)

  explicit CloudUploadQueueScreenState(const QString& scope);

  bool loading() override;  // the journal may still be read: it only gives the uploads their titles
  bool failed() override;
  void retry() override { refresh(); }

  bool paused();
  bool recovering();
  bool journalFailed();
  bool running() { return activity().running; }
  bool stopping() { return activity().stopping; }
  QString message();
  QVariantList babies();
  QString baby();
  void setBaby(const QString& id);
  int continuable() const { return int(continuableIds.size()); }
  // { id, heading, entry, title, state, preview, sent, failure, hasDraft, atWork, goesOn, mayGoOn, removable
  // }
  ListRows* uploads() { return &rows; }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void readJournal();
  Q_INVOKABLE void pauseAll();
  Q_INVOKABLE void pause(const QString& id);
  Q_INVOKABLE Job<> continueAll();
  Q_INVOKABLE Job<> continueOne(QString id);
  Q_INVOKABLE Job<> remove(QString id);
  Q_INVOKABLE Job<> clean();
  Q_INVOKABLE void openDraft(const QString& entryId);

 signals:
  void counted();

 private:
  CloudUploadActivity activity();  // of this workspace
  void showRows();
  void end(std::function<QString()> text);

  QString chosenBaby;
  Filter filter = All;
  bool showsFinished = false;
  std::function<QString()> notice;

  int open = 0, ready = 0;
  bool cleanable = false;
  QStringList continuableIds;
  ListRows rows;
};

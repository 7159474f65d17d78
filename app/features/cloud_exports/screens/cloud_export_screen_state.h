#pragma once
#include "core/state/list_rows.h"
#include "core/time/clock.h"
#include "features/cloud_exports/providers/cloud_export_tasks.h"
#include "features/cloud_exports/services/cloud_export_download.h"
#include "features/cloud_exports/services/cloud_export_service.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"
#include "ui/dialogs/date_range_picker_state.h"

// Where the user takes records out of the cloud: asks for an export, follows it, and keeps its files.
class CloudExportScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString failure READ failureText NOTIFY changed)  // of the last action; may be empty

  // What is asked for
  Q_PROPERTY(bool known READ known NOTIFY changed)        // what the service offers
  Q_PROPERTY(bool offered READ offered NOTIFY changed)    // it has exports
  Q_PROPERTY(bool paused READ paused NOTIFY changed)      // but makes no new ones for now
  Q_PROPERTY(bool hasMedia READ hasMedia NOTIFY changed)  // it keeps photos and videos
  Q_PROPERTY(QString limits READ limits NOTIFY changed)
  Q_PROPERTY(QVariantList babies READ babies NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString baby READ baby WRITE setBaby NOTIFY changed)
  Q_PROPERTY(QString range READ rangeText NOTIFY changed)
  Q_PROPERTY(bool media MEMBER media NOTIFY changed)
  Q_PROPERTY(bool mother MEMBER mother NOTIFY changed)
  Q_PROPERTY(bool trash MEMBER trash NOTIFY changed)

  // What there is
  Q_PROPERTY(ListRows* exports READ exports CONSTANT)
  Q_PROPERTY(bool hasEarlier READ hasEarlier NOTIFY changed)
  Q_PROPERTY(QString downloading READ downloading NOTIFY changed)  // its id; empty for none
  Q_PROPERTY(QString interrupted READ interrupted NOTIFY changed)  // that of a download that can go on
  Q_PROPERTY(bool sharing MEMBER sharing NOTIFY changed)  // they are here, and the user is asked about them
  Q_PROPERTY(double downloaded READ downloaded NOTIFY progressed)  // from 0 to 1
  Q_PROPERTY(QString progress READ progressText NOTIFY progressed)

 public:
  explicit CloudExportScreenState(const QString& scope, const QString& babyId = {});
  static Job<QVariant> open(const QString& scope, const QString& babyId = {});

  QString failureText() const;

  bool known() const { return options.has_value(); }
  bool offered() const { return options && options->configured; }
  bool paused() const { return offered() && !options->allowNewRequests; }
  bool hasMedia() const { return offered() && options->mediaConfigured; }
  QString limits() const;
  QVariantList babies();
  QString baby();
  void setBaby(const QString& id);
  QString rangeText() const { return range.text(); }

  ListRows* exports() { return &rows; }  // as in cloudExportCard()
  bool hasEarlier() const { return nextCursor.has_value(); }
  QString downloading() const { return fetching ? download->job.id : QString(); }
  QString interrupted() const { return download && !fetching ? download->job.id : QString(); }
  double downloaded() const {
    return download ? double(download->received()) / double(download->job.bytes) : 0;
  }
  QString progressText() const;

  Q_INVOKABLE Job<> refresh();
  Q_INVOKABLE Job<> showEarlier();
  Q_INVOKABLE Job<> pickRange();
  Q_INVOKABLE Job<> create();
  Q_INVOKABLE Job<> goOn(QString id);  // with a creation of which nobody knows what became
  Q_INVOKABLE Job<> cancel(QString id);
  Q_INVOKABLE Job<> fetch(QString id);
  Q_INVOKABLE void stopFetching();

 signals:
  void refused();  // an action has failed: `failure` says why
  void created();
  void progressed();

 private:
  using Service = std::shared_ptr<CloudExportService>;
  Service service();
  Job<> run(std::function<Job<>(Service)> action);

  Job<> load(Service service);
  Job<> loadPage(Service service, std::optional<QString> cursor);
  Job<> follow();
  Job<> fetchAndShare(Service service, QString id);
  void begin(const Service& service, const CloudExportJob& job);
  struct Baby {
    QString id, name;
  };
  std::vector<Baby> babiesToChoose();
  void showRows();

  std::function<QString()> failure, lost;  // `lost`: an export could not be followed
  std::optional<CloudExportOptions> options;
  std::optional<QString> nextCursor;  // of the next page of what the service has
  QString chosenBaby;
  Records<CloudReplica> searched;  // for the babies of the user's own entries
  QStringList babiesOfEntries;
  DateRange range;
  bool media = false, mother = false, trash = false;

  CloudExportTasks tasks;
  ListRows rows;
  Timer nextLook;  // at what is being packed

  std::unique_ptr<CloudExportDownload> download;
  bool fetching = false, sharing = false;
};

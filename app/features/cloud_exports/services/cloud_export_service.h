#pragma once
#include "features/cloud_exports/services/cloud_export_api.h"
#include "features/cloud_exports/services/cloud_export_store.h"

// Creates, follows and cancels exports. Made for one action, which it brings to its end also when the page
// that began it is closed. What was cut off can simply be done again.
class CloudExportService : public QObject {
  Q_OBJECT

 public:
  CloudExportService(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud)
      : cloud(std::move(cloud)), store(std::move(store)) {}

  Job<> create(CloudExportScope selection);
  Job<> submit(QString id);  // unless the service has it already
  Job<CloudExportJob> refresh(QString id);
  Job<> cancel(QString id);
  Job<CloudExportPage> page(std::optional<QString> cursor);  // of all that the service has, newest first

  CloudExportStore tasks() const { return CloudExportStore(*store); }

  const std::shared_ptr<CloudSignIn> cloud;

 private:
  Job<> send(CloudExportTask task);
  Job<> cancelListed(CloudExportTask task);

  const std::shared_ptr<CloudSyncStore> store;
};

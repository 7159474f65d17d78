#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_exports/models/cloud_export.h"

// What the service is asked about exports.

Job<CloudExportOptions> exportOptions(CloudSignIn& cloud);
Job<CloudExportPage> exports(CloudSignIn& cloud, std::optional<QString> cursor);
Job<CloudExportJob> exportJob(CloudSignIn& cloud, QString id);
Job<CloudExportVolumes> exportVolumes(CloudSignIn& cloud, CloudExportJob job);
Job<CloudExportAccess> exportAccess(CloudSignIn& cloud, CloudExportJob job, qint64 volume,
                                    Cancellation until);

// After it nothing comes of the request that was to create the export, whether or not it had arrived.
Job<> abandonExport(CloudSignIn& cloud, QString id, CloudWrite creation);

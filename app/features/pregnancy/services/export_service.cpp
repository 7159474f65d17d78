#include "features/pregnancy/services/export_service.h"

#include "ui/app_file_export.h"

Job<> ExportService::shareSessions(Records<KickSession>) { return AppFileExport::share({}); }
Job<> ExportService::shareGrowthRecords(Records<FetalGrowthRecord>) { return AppFileExport::share({}); }

/*
 * Words the state of the uploads for one scope and opens their list; the text is blank while
 * nothing runs or the run belongs to another scope.
 */
#include "features/cloud_uploads/widgets/cloud_upload_progress.h"

#include "core/navigation/navigator.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/screens/cloud_upload_queue_screen_state.h"

QString CloudUploadProgress::text() {
  const auto activity = watch(cloudUploadActivityProvider);
  if (!activity.running || activity.scope != scope) return {};
  // A run that is stopping still counts as running, so this comes before the count.
  if (activity.stopping) return tr("正在停止");
  return AppText::translate("正在处理 · {0} 项排队", {activity.queued.size()});
}

void CloudUploadProgress::openQueue() {
  Navigator::instance().push(std::make_unique<CloudUploadQueueScreenState>(scope),
                             {.name = "/cloud/uploads"});
}

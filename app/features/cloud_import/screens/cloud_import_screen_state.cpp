/*
 * Lets the user pick journal entries from a plan and copy them, then send their photos and videos.
 * The plan comes from preview(); the chosen ids are held apart from it in `chosen`, and changed()
 * has the rows built again from both. copy() and continueMedia() both refuse to begin while the
 * page is working, show a failure with cloudError(), and set off a sync after success.
 */
#include "features/cloud_import/screens/cloud_import_screen_state.h"

#include "core/cloud/cloud_failure.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/widgets/start_cloud_uploads.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"

CloudImportScreenState::CloudImportScreenState(const QString& scope, const QString& babyId,
                                               const QString& babyName)
    : CloudPageState(scope), babyId(babyId), babyName(babyName) {
  needs(plan);
  connect(this, &ScreenState::changed, this, &CloudImportScreenState::showRows);
  showRows();
}

// --- What there is

std::shared_ptr<CloudImportService> CloudImportScreenState::service() {
  const auto found = read(cloudImportServiceProvider);
  // A service of another scope counts as none, so that nothing is copied into the wrong workspace.
  require(found && found->store->scope.scope == scope, "session_expired");
  return found;
}

Job<CloudImportPlan> CloudImportScreenState::preview() { co_return service()->preview(babyId); }

void CloudImportScreenState::reload() {
  try {
    // Comes before the refresh, because preview() marks again whatever the service still holds as
    // damaged.
    service()->lookAgain();
  } catch (const CloudFailure&) {  // the page is locked
    return;
  }
  chosen.clear();
  confirmed = false;
  plan.refresh();
}

int CloudImportScreenState::copyable() {
  return int(std::ranges::count_if(known().candidates, [](const auto& entry) { return !entry->reason; }));
}
int CloudImportScreenState::waiting() {
  return locked() ? 0 : int(watch(cloudImportsProvider).valueOr({}).waiting.entries.size());
}

static QString detailsOf(const CloudImportCandidate& entry) {
  const QString media = entry.mediaCount ? AppText::translate("{0} 项影像", {entry.mediaCount})
                                         : AppText::translate("文字记录");
  return entry.eventDate + " · " + (entry.reason ? cloudImportReason(*entry.reason) : media);
}

void CloudImportScreenState::showRows() {
  std::vector<ListRows::Row> next;
  for (const auto& entry : known().candidates)
    next.push_back({entry->id, [entry, selected = chosen.contains(entry->id)] {
                      const QString title = entry->title();
                      return QVariantMap{{"id", entry->id},
                                         {"title", title.isEmpty() ? AppText::translate("成长记录") : title},
                                         {"details", detailsOf(*entry)},
                                         {"copyable", !entry->reason},
                                         {"selected", selected}};
                    }});
  rows.show(std::move(next));
}

// --- What the user chooses

void CloudImportScreenState::select(const QString& id, bool on) {
  if (on)
    chosen += id;
  else
    chosen -= id;
  emit changed();
}

void CloudImportScreenState::selectAll(bool on) {
  chosen.clear();
  if (on)
    for (const auto& entry : known().copyable().candidates) chosen += entry->id;
  emit changed();
}

// --- Copying

Job<> CloudImportScreenState::copy() {
  if (working() || !confirmed || chosen.isEmpty()) co_return;
  const auto work = startWork();
  show(0);
  try {
    const auto copies = service();
    // Counted before the wait, for the difference afterwards: of 10 chosen and 8 copied, the
    // result names 2 left.
    const int wanted = selected();
    const int copied = co_await copies->copy(known().select(chosen), whileWanted(),
                                             Progress(this, [this](double part) { show(part); }));
    // Keeps the numbers, not the text: resultText() translates anew each time it is read.
    result = [copied, left = wanted - copied] {
      const QString all = AppText::translate("已复制 {0} 条。上传结果请在同步中心查看。", {copied});
      return left ? all + AppText::translate("另有 {0} 条未能复制，原因见下方列表。", {left}) : all;
    };
    chosen.clear();
    confirmed = false;
    emit ended();
    holderOf(cloudSyncProvider).run();
  } catch (const std::exception& failure) {  // what was copied by then is
    cloudError(*this, failure);
  }
  plan.refresh();
  // After a failure the selection is still there. Entries with a reason leave it, as the service
  // turns down a whole plan that contains one.
  for (const auto& entry : known().candidates)
    if (entry->reason) chosen -= entry->id;
}

// By this page, for the account that is signed in now.
std::function<bool()> CloudImportScreenState::whileWanted() {
  // The QPointer turns null when the page is gone. Without an account the answer is no from the
  // start.
  const auto cloud = cloudSignIn([self = QPointer(this)] { return bool(self); });
  return [cloud] { return cloud && cloud->isCurrent(); };
}

// Has its own signal, since changed() would build all the rows again at each step.
void CloudImportScreenState::show(double part) {
  progress = part;
  emit progressed();
}

// --- Photos and videos

Job<> CloudImportScreenState::continueMedia() {
  if (working()) co_return;
  const auto work = startWork();
  stopped = false;
  preparing = true;
  emit changed();
  try {
    const auto copies = service();
    // Lifts the marks of photos that failed before; otherwise resumeMedia() would skip them or
    // return at once.
    copies->lookAgain();
    co_await copies->resumeMedia([this, isWanted = whileWanted()] {
      // Asked first: once the page has gone, `stopped` must not be read any more. A stop throws by
      // itself, which tells it apart from "sync_paused".
      if (!isWanted()) return false;
      require(!stopped, "media_cancelled");
      return true;
    });
    // The task ids are read only now, since resumeMedia() may have given a cancelled photo a new
    // one.
    co_await startCloudUploads(*this, scope, CloudImportStore(*copies->store).waiting().taskIds);
    const auto sent = read(cloudUploadActivityProvider);
    if (sent.scope == scope && sent.message) snackBars()->showAtOnce(sent.message());
    if (const auto cloud = cloudSignIn()) co_await finishQueuedPublications(*cloud, copies->store);
    holderOf(cloudSyncProvider).run();
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
  preparing = false;
  emit changed();
}

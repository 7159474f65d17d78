/*
 * Takes chosen journal entries through three stages: copy() checks their files, backs up all the
 * sound ones, and only then writes them to the workspace in slices. resumeMedia() later hands the
 * photos of copied entries to the upload queue. Both take a turn from `turns`, so they wait for
 * each other. What could not go is remembered in `staying` for entries and in `unprepared` for
 * photo tasks, until lookAgain() clears both.
 */
#include "features/cloud_import/services/cloud_import_service.h"

#include <QCoroTimer>

#include "core/async/background.h"
#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

using namespace std::chrono_literals;

static constexpr int atOnce = 25;  // entries that are read or written without a stop that anybody feels

// `folder` reads the scope from the member, as the parameter `store` is already moved from;
// `store` must therefore stay declared before `folder`.
CloudImportService::CloudImportService(std::shared_ptr<CloudSyncStore> store,
                                       std::shared_ptr<JournalMediaStore> media, const QString& documents,
                                       Uploads uploads)
    : store(std::move(store)),
      media(std::move(media)),
      uploads(std::move(uploads)),
      folder(documents, this->store->scope.scope) {}

void CloudImportService::lookAgain() {
  staying.clear();
  unprepared.clear();
  forgetMedia();
}

CloudImportPlan CloudImportService::preview(const QString& babyId) {
  CloudImportPlan plan = CloudImportStore(*store).previewImport(babyId);
  for (auto& candidate : plan.candidates) {
    const auto known = staying.constFind(candidate->id);
    // A mark holds for one version only: an entry marked at version 4 and edited to 5 is offered
    // again. A reason from the store comes before it.
    if (candidate->reason || known == staying.cend() || known->first != candidate->version) continue;
    auto damaged = *candidate;
    damaged.reason = known->second;
    candidate = std::make_shared<const CloudImportCandidate>(damaged);
  }
  return plan;
}

// --- Copying

static void check(const CloudImportPlan& plan) {
  QSet<QString> ids;
  for (const auto& candidate : plan.candidates) {
    require(!candidate->reason && cloudID(candidate->id));
    ids += candidate->id;
  }
  // Two equal ids make the set smaller than the list; an empty plan fails too.
  require(!ids.isEmpty() && ids.size() == plan.candidates.size());
}

static QByteArray documentOf(const QString& babyId, const CloudScope& scope, const CloudImportBackup& backup,
                             const Records<CloudImportSource>& sources) {
  Json files = Json::object(), entries = Json::array();
  for (const auto& source : sources) {
    entries.push_back(source->row);
    for (int position = 0; position < source->media.size(); ++position)
      files[source->id().toStdString()].push_back(backup.mediaPath(source->id(), position));
  }
  const Json document{{"format", "tandri-journal-import-backup"},
                      {"version", 2},
                      {"media_files", std::move(files)},
                      {"batch_id", backup.id},
                      {"origin", scope.origin},
                      {"region", scope.region},
                      {"account_id", scope.accountId},
                      {"baby_id", babyId},
                      {"created_at", CloudSyncStore::now().toString()},
                      {"entries", std::move(entries)}};
  // Bytes that are not valid UTF-8 are replaced, since dump() would otherwise throw and one odd
  // text would stop the whole backup.
  return QByteArray::fromStdString(document.dump(2, ' ', false, Json::error_handler_t::replace));
}

// How far a copy is. Each photo and video is read twice at most: to check it, and to copy it.
class CloudImportService::Course {
 public:
  Course(std::function<bool()> isWanted, Progress progress)
      : isWanted(std::move(isWanted)), progress(std::move(progress)) {}

  void begin(const Records<CloudImportSource>& sources) {
    for (const auto& source : sources)
      for (const auto& media : source->media) total += 2 * media.byteSize;
  }
  // Called before the work it counts, and also the place where a copy is stopped. One photo of
  // 1000 bytes makes the total 2001: the progress is 1000 / 2001 as its check begins and 2000 /
  // 2001 as its copying does.
  void advance(qint64 bytes = 0) {
    require(isWanted(), "sync_paused");
    done += bytes;
    progress(double(done) / double(total));
  }

 private:
  const std::function<bool()> isWanted;
  const Progress progress;
  // Starts at 1, so that entries without media do not divide by zero.
  qint64 done = 0, total = 1;
};

Job<int> CloudImportService::copy(CloudImportPlan plan, std::function<bool()> isWanted, Progress progress) {
  check(plan);
  const auto turn = co_await turns.next();
  const auto course = std::make_shared<Course>(isWanted, progress);
  course->advance();
  CloudImportStore imports(*store);
  // Fails early, before any file is read; commitImport() asks again for each slice, since consent
  // may go meanwhile.
  imports.requireConsent(plan);

  const auto sources = co_await soundSources(plan, course);
  if (sources.isEmpty()) co_return 0;
  const auto backup = co_await backUp(plan.babyId, sources, course);
  int copied = 0;
  // 60 entries go in as 25, 25 and 10. Each slice is a transaction of its own, and a stop between
  // two keeps those before it.
  for (qsizetype next = 0; next < sources.size(); next += atOnce) {
    course->advance();
    copied += imports.commitImport(plan, backup, sources.mid(next, atOnce));
    co_await QCoro::sleepFor(0ms);
  }
  co_return copied;
}

// All that can be copied. Until that is known, nothing is written.
Job<Records<CloudImportSource>> CloudImportService::soundSources(CloudImportPlan plan,
                                                                 std::shared_ptr<Course> course) {
  Records<CloudImportSource> all, sound;
  const auto candidates = std::exchange(plan.candidates, {});
  for (qsizetype next = 0; next < candidates.size(); next += atOnce) {
    plan.candidates = candidates.mid(next, atOnce);
    const auto found = CloudImportStore(*store).sources(plan);
    // sources() leaves out what it cannot use. An entry edited since the plan is marked as well,
    // but under the old version, so preview() ignores the mark.
    for (const auto& candidate : plan.candidates)
      if (std::ranges::none_of(found, [&](const auto& source) { return source->id() == candidate->id; }))
        staying[candidate->id] = {candidate->version, "unreadable"};
    all += found;
    co_await QCoro::sleepFor(0ms);
  }
  // The total must be known before the first file is checked, or its bytes would be divided by 1.
  course->begin(all);
  for (const auto& source : all)
    if (co_await hasSoundFiles(source, course))
      sound += source;
    else
      staying[source->id()] = {source->version(), "media_damaged"};
  co_return sound;
}

Job<bool> CloudImportService::hasSoundFiles(std::shared_ptr<const CloudImportSource> source,
                                            std::shared_ptr<Course> course) {
  try {
    for (const auto& one : source->media) {
      course->advance(one.byteSize);
      co_await media->verify(one);
    }
  } catch (const CloudFailure&) {
    // A stop comes as a CloudFailure and has to end the copy; taken for a damaged file, it would
    // mark a sound entry.
    throw;
  } catch (const UserFailure&) {
    co_return false;
  }
  co_return true;
}

Job<CloudImportBackup> CloudImportService::backUp(QString babyId, Records<CloudImportSource> sources,
                                                  std::shared_ptr<Course> course) {
  const auto begun = co_await inBackground([folder = folder] { return folder.begin(newCloudID()); });
  qint64 bytesToCome = 0;
  for (const auto& source : sources)
    for (const auto& one : source->media) bytesToCome += one.byteSize;
  for (const auto& source : sources)
    for (int position = 0; position < source->media.size(); ++position) {
      const auto& one = source->media[position];
      course->advance(one.byteSize);
      co_await inBackground([=, folder = folder, file = media->fileFor(one)] {
        folder.keepMedia(begun, source->id(), position, one, file, bytesToCome);
      });
      // Each call gets what is left, its own file included: with files of 3 and 2 MB the first
      // needs room for 5, the second for 2.
      bytesToCome -= one.byteSize;
    }
  co_return co_await inBackground([=, folder = folder, scope = store->scope] {
    return folder.finish(begun, documentOf(babyId, scope, begun, sources));
  });
}

// --- Their photos

// Thousands may wait for ever.
void CloudImportService::followMedia() {
  const auto follow = [this](const ChangedRows& rows) {
    for (const char* table : {"cloud_import_media", "cloud_draft", "cloud_media_task"})
      if (rows.contains(table)) return forgetMedia();
  };
  auto& database = store->database();
  // Connects once for each database object; a new one counts as a change, as nothing is known yet
  // of what it holds.
  if (std::exchange(followed, &database) == &database) return;
  forgetMedia();
  connect(&database, &SqliteDatabase::changed, this, follow);
  connect(&database, &SqliteDatabase::changedElsewhere, this, &CloudImportService::forgetMedia);
}

Job<int> CloudImportService::resumeMedia(std::function<bool()> isWanted) {
  const auto turn = co_await turns.next();
  followMedia();
  // Noted before the work, since handing over may itself change the followed tables. If the count
  // goes from 2 to 4 meanwhile, 2 is stored as seen and the next run looks again.
  const int changes = mediaChanges;
  if (mediaSeen == changes) co_return 0;
  const auto guard = [isWanted] { require(isWanted(), "sync_paused"); };
  int handedOver = 0;
  std::exception_ptr failure;
  for (const auto& photo : CloudImportStore(*store).pendingImportMedia()) {
    guard();
    if (unprepared.contains(photo.taskId)) continue;
    try {
      handedOver += co_await handOver(photo, guard);
    } catch (const CloudFailure&) {
      // Not marked, so the next run tries it again; a photo with another kind of failure is left
      // out until lookAgain().
      if (!failure) failure = std::current_exception();
    } catch (const std::exception&) {
      unprepared += photo.taskId;
      if (!failure) failure = std::current_exception();
    }
  }
  // A stop during the last photo is caught above like a failure; asking again lets it win over the
  // first one.
  guard();
  if (failure) std::rethrow_exception(failure);
  mediaSeen = changes;
  co_return handedOver;
}

// False when it has to wait, perhaps for ever: its entry is in the local journal all the same.
Job<bool> CloudImportService::handOver(CloudImportMedia photo, std::function<void()> guard) {
  const auto queue = uploads();
  require(queue && queue->store->scope() == store->scope.scope, "media_preparation_unavailable");
  const auto draft = CloudDraftStore(*store).draft(photo.draftId);
  const auto task = queue->store->get(photo.taskId);
  if (!draft) co_return false;
  if (task && task->cancelRequested) {
    // Until the cancelled task has reached one of these end phases, the photo waits. Then it goes
    // on under a new id, as the old task stays cancelled.
    if (task->phase != "cancelled" && task->phase != "finished") co_return false;
    photo.taskId = CloudImportStore(*store).renewCancelledImportMedia(photo.draftId, photo.taskId);
  }
  // The journal's own file takes no room a second time: the backups may lie on another disk.
  const QString kept = photo.backup.mediaPath(photo.entryId, photo.position),
                original = media->fileFor(photo.media);
  for (const QString& file : {original, kept}) {
    try {
      co_await queue->add(
          {.path = file, .record = photo.media, .draft = *draft, .taskId = photo.taskId, .guard = guard});
      co_return true;
    } catch (const CloudFailure&) {
      throw;
    } catch (const UserFailure&) {  // the file is not as it was
    }
  }
  // Neither file was as recorded. No failure is raised, and later runs skip the photo.
  unprepared += photo.taskId;
  co_return false;
}

// --- The backups

Job<QByteArray> CloudImportService::document(CloudImportBackup backup) {
  co_return co_await inBackground([=, folder = folder] { return folder.document(backup); });
}

/*
 * Rebuilds an entry's attachments from its upload tasks, in the order of its media ids. A single
 * id without a local file, or without a task that has its input, makes the whole list empty.
 */
#include "features/cloud_media/services/cloud_owned_media.h"

#include "features/cloud_uploads/services/cloud_upload_cleaning.h"

static CloudAttachment attachmentOf(const CloudUploadInput& input) {
  const QString kind = input.isPhoto() ? "photo" : "video";
  // The size of 1 by 1 becomes a ratio of 1, a square, in CloudEntryMedia::all().
  const CloudMediaVariant file{.name = kind,
                               .mimeType = input.mimeType,
                               .checksum = input.checksum,
                               .bytes = input.bytes,
                               .width = 1,
                               .height = 1};
  return {.id = input.id, .kind = kind, .variants = {file, file}};
}

Job<std::vector<CloudAttachment>> ownedMedia(CloudUploadStore& store, CloudJournal entry) {
  std::vector<CloudAttachment> all;
  const auto here = store.workspace->get(entry.id);
  // An entry whose media ids no longer match those in the workspace, order included, gets none.
  if (!here || here->desired.mediaIds != entry.mediaIds) co_return all;
  for (const QString& id : entry.mediaIds) {
    const auto file = co_await localPublishedFile(store, entry.id, id);
    const auto task = store.get(id);
    if (!file || !task || !task->input) co_return std::vector<CloudAttachment>();
    all.push_back(attachmentOf(*task->input));
  }
  co_return all;
}

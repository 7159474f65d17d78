/*
 * Reads the service's answer on an entry's media and accepts it only if it matches that entry and
 * version.
 */
#include "features/cloud_media/models/cloud_journal_media.h"

#include "core/cloud/cloud_map.h"

CloudJournalMedia CloudJournalMedia::fromMap(const Json& map, const CloudJournal& entry) {
  const CloudMap from(map);
  from.requireKeys({"entry_id", "version", "attachments"});
  from.require(from.text("entry_id") == entry.id && from.integer("version") == entry.version);
  CloudJournalMedia media;
  QStringList ids;
  for (const Json& attachment : from.list("attachments")) {
    media.attachments.push_back(CloudAttachment::fromMap(attachment));
    ids += media.attachments.back().id;
  }
  const auto videos = std::ranges::count_if(media.attachments, &CloudAttachment::isVideo);
  // The same ids in the same order, with at most one video and nine photos: nine photos and a
  // video pass, ten photos do not.
  from.require(ids == entry.mediaIds && videos <= 1 && ids.size() - videos <= 9);
  return media;
}

/*
 * Fetches the attachments of an entry by one of two ways. Entries of others come from one request
 * bound to the version; for own ones each upload is asked for singly and brought into the same
 * form.
 */
#include "features/cloud_media/services/cloud_journal_media_api.h"

#include "core/cloud/cloud_map.h"

Job<CloudJournalMedia> journalMedia(CloudSignIn& cloud, CloudJournal entry) {
  entry.validate();
  require(entry.version >= 1);
  const Json reply =
      co_await cloud.get("/v1/journal/" + entry.id + "/media", {{"version", QString::number(entry.version)}});
  co_return CloudJournalMedia::fromMap(reply, entry);
}

static CloudAttachment attachmentIn(const Json& asset, const QString& id) {
  const CloudMap from(asset);
  from.require(from.text("id") == id);
  // Checked before the variants, so an unfinished upload is reported as such and not as a
  // malformed answer.
  if (from.text("state") != "ready") throw CloudFailure("media_not_ready");
  const Json& variants = from.list("variants");
  from.require(!variants.empty() && variants[0].is_object());
  // The first variant's name decides the kind; a missing name makes it a photo.
  const bool video = variants[0].value("name", Json()) == Json("video");
  return CloudAttachment::fromMap({{"id", id},
                                   {"kind", video ? "video" : "photo"},
                                   {"quality", from.text("quality")},
                                   {"variants", variants}});
}

Job<std::vector<CloudAttachment>> journalAttachments(CloudSignIn& cloud, CloudJournal entry) {
  if (entry.authorId != cloud.session.accountId) {
    const auto media = co_await journalMedia(cloud, entry);
    co_return media.attachments;
  }
  entry.validate();
  std::vector<CloudAttachment> all;
  // One after another, which keeps the entry's order; a single failure ends the whole job.
  for (const QString& id : entry.mediaIds) {
    const Json asset = co_await cloud.get("/v1/media/uploads/" + id + "/asset");
    all.push_back(attachmentIn(asset, id));
  }
  co_return all;
}

/*
 * Decides which uploads still count for a draft and where each stands among its media.
 * mediaWithUploads() gathers the ids that may be placed, puts each in the slot of the one it
 * replaces, and only then drops what was cancelled.
 */
#include "features/cloud_workspace/models/cloud_draft_upload.h"

#include <QHash>
#include <QSet>
#include <functional>

CloudDraftUpload CloudDraftUpload::fromRow(const Columns& row) {
  return {.id = row.get<QString>("id"),
          .phase = row.get<QString>("phase"),
          .cancelRequested = row.get<bool>("cancel_requested"),
          .prepared = !row.value("input").isNull(),
          .replacesId = row.get<std::optional<QString>>("replaces_id")};
}

static bool wasPublished(const CloudDraftUpload& upload) {
  return upload.phase == "linked" || upload.phase == "cleaning" || upload.phase == "finished";
}

bool CloudDraftUpload::isRetired() const { return phase == "cancelled" || wasPublished(*this); }

QStringList mediaWithUploads(const QStringList& mediaIds, const std::vector<CloudDraftUpload>& uploads) {
  QHash<QString, const CloudDraftUpload*> byId;
  for (const auto& upload : uploads) byId[upload.id] = &upload;
  const auto replaced = [&](const CloudDraftUpload& upload) {
    return upload.replacesId ? byId.value(*upload.replacesId) : nullptr;
  };

  // Those that come, and those whose place they take: it may be the place of yet another one.
  QSet<QString> waiting;
  // Each live upload brings in the chain it replaces, cancelled links included, as long as each
  // link is prepared. Stopping at an id already gathered also ends a circular chain.
  for (const auto& upload : uploads) {
    if (upload.cancelRequested || upload.isRetired()) continue;
    for (const auto* next = &upload; next && !waiting.contains(next->id);
         next = next->prepared ? replaced(*next) : nullptr)
      waiting += next->id;
  }

  QStringList order = mediaIds;
  const std::function<void(const CloudDraftUpload&)> place = [&](const CloudDraftUpload& upload) {
    // Taking the id out of `waiting` first means that it is placed once at most and that the
    // recursion ends.
    if (!waiting.remove(upload.id) || order.contains(upload.id) || wasPublished(upload)) return;
    if (upload.replacesId && !upload.prepared) return;
    // The replaced one goes first so that its slot exists: with media [a], b for a and c for b,
    // the order becomes [b], then [c].
    if (const auto* before = replaced(upload)) place(*before);
    const auto position = upload.replacesId ? order.indexOf(*upload.replacesId) : -1;
    if (position < 0)
      order += upload.id;
    else
      order[position] = upload.id;
  };
  for (const auto& upload : uploads) place(upload);

  // Not earlier, as a cancelled upload may have held the slot for its successor.
  for (const auto& upload : uploads)
    if (upload.cancelRequested || upload.phase == "cancelled") order.removeAll(upload.id);
  return order;
}

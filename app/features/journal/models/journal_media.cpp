/*
 * Turns the record of a photo or video into columns and back, together with the chain of photos it
 * was edited from. Reading goes down that chain one source at a time and checks it at each level
 * through photoVersions, which throws when the links don't fit. Writing checks nothing: toMap
 * makes the outer row, and toNestedJson the older versions within it.
 */
#include "features/journal/models/journal_media.h"

#include "core/db/json_columns.h"
#include "core/runtime/failure.h"

static void require(bool holds, const char* otherwise) {
  if (!holds) throw UserFailure(AppText::translate(otherwise));
}

JournalMedia JournalMedia::fromMap(const Columns& map, int depth) {
  // The row itself has depth 0 and each source one more, so 13 versions are read at depths 0 to
  // 12. A fourteenth fails here before its columns are read, which also bounds the recursion.
  require(depth < mostVersions, QT_TR_NOOP("照片编辑历史过长"));
  const auto kind = fromStored<JournalMediaKind>(map.get<QString>("kind"));
  if (!kind) throw UnreadableRow("unknown kind of attachment");
  JournalMedia media{
      .id = map.get<QString>("id"),
      .relativePath = map.get<QString>("relative_path"),
      .kind = *kind,
      .mimeType = map.get<QString>("mime_type"),
      .byteSize = map.get<qint64>("byte_size"),
      .sha256 = map.get<QString>("sha256"),
      .width = map.get<std::optional<int>>("width"),
      .height = map.get<std::optional<int>>("height"),
      .durationMs = map.get<std::optional<qint64>>("duration_ms"),
      .provenance = map.get<QString>("provenance"),
      .sourceMediaId = map.get<std::optional<QString>>("source_media_id"),
      .createdAt = map.get<Instant>("created_at"),
  };
  if (const auto source = map.get<std::optional<QString>>("source_snapshot")) {
    const Json json = parseJson(*source);
    media.source = std::make_shared<const JournalMedia>(fromMap(JsonColumns(json), depth + 1));
  }
  if (const auto recipe = map.get<std::optional<QString>>("edit_recipe"))
    media.recipe = PhotoEditRecipe::fromMap(parseJson(*recipe));
  // Called for its checks alone; the list is dropped. It must come after source and recipe are
  // set, since it compares them with the other columns.
  media.photoVersions();
  return media;
}

ColumnMap JournalMedia::ownColumns() const {
  return {{"id", id},
          {"relative_path", relativePath},
          {"kind", storedText(kind)},
          {"mime_type", mimeType},
          {"byte_size", byteSize},
          {"sha256", sha256},
          {"width", width},
          {"height", height},
          {"duration_ms", durationMs},
          {"provenance", provenance},
          {"source_media_id", sourceMediaId},
          {"created_at", createdAt.toUtc()}};
}

// The photo before this one is a text in the record, and the ones before that are objects within it: so they
// have been stored since the first version.
ColumnMap JournalMedia::toMap() const {
  auto map = ownColumns();
  if (source) map.set("source_snapshot", writeJson(source->toNestedJson()));
  if (recipe) map.set("edit_recipe", writeJson(recipe->toMap()));
  return map;
}

Json JournalMedia::toNestedJson() const {
  Json json = toJson(ownColumns());
  if (source) json["source_snapshot"] = source->toNestedJson();
  // Unlike the source, the recipe stays text at this level too, because fromMap parses it from
  // text at every depth.
  if (recipe) json["edit_recipe"] = writeJson(recipe->toMap());
  return json;
}

bool JournalMedia::canEditLocally() const {
  return kind == JournalMediaKind::photo &&
         (provenance == JournalProvenance::decodedPhoto || provenance == JournalProvenance::editedPhoto);
}

QList<JournalMedia> JournalMedia::photoVersions() const {
  QList<JournalMedia> versions;
  for (const auto* version = this; version; version = version->source.get()) {
    const bool known = std::ranges::find(versions, version->id, &JournalMedia::id) != versions.end();
    require(versions.size() < mostVersions && !known, QT_TR_NOOP("照片编辑历史过长或损坏"));
    versions += *version;

    const auto& source = version->source;
    const bool edited = version->provenance == JournalProvenance::editedPhoto;
    require(!source || (edited && version->kind == JournalMediaKind::photo && version->recipe &&
                        version->sourceMediaId == source->id && source->canEditLocally()),
            QT_TR_NOOP("照片来源不一致"));
    // An edited photo needs a source, and a source must be editable itself, so a chain of several
    // versions ends at a decoded photo. A video passes as a list of one.
    require(!edited || source, QT_TR_NOOP("照片缺少编辑前副本"));
  }
  return versions;
}

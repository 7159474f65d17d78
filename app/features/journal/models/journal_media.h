#pragma once
#include <memory>

#include "core/db/column_map.h"
#include "core/l10n/enum_words.h"
#include "features/journal/models/photo_edit_recipe.h"

enum class JournalMediaKind { photo, video };
template<>
inline constexpr auto wordsOf<JournalMediaKind> = std::to_array<EnumWords>({{"photo"}, {"video"}});

// How the file of an attachment came to be.
namespace JournalProvenance {
inline const QString decodedPhoto = "local_decoded_no_metadata";          // pixels written anew
inline const QString editedPhoto = "local_basic_edit_v1";                 // from `source` with `recipe`
inline const QString copiedVideo = "local_original_metadata_unreviewed";  // byte for byte
}  // namespace JournalProvenance

// A photo or video of an entry. Its record never changes: an edited photo is a new one, which carries all
// that it was made from.
struct JournalMedia {
  static constexpr int mostVersions = 13;

  QString id;            // a random UUID
  QString relativePath;  // the file's name in the folder of the media store
  JournalMediaKind kind = JournalMediaKind::photo;
  QString mimeType;
  qint64 byteSize = 0;
  QString sha256;  // hexadecimal, in small letters
  std::optional<int> width, height;
  std::optional<qint64> durationMs;  // of a video
  QString provenance;
  std::optional<QString> sourceMediaId;  // of an edited photo, as the next two
  std::shared_ptr<const JournalMedia> source;
  std::optional<PhotoEditRecipe> recipe;
  Instant createdAt;

  // Reads a row of journal_media, or the same as JSON. A broken history of edits fails with a UserFailure.
  static JournalMedia fromMap(const Columns& map) { return fromMap(map, 0); }
  ColumnMap toMap() const;

  QList<JournalMedia> photoVersions() const;  // newest first; the last is the photo as it was imported
  bool canEditLocally() const;

 private:
  static JournalMedia fromMap(const Columns& map, int depth);
  ColumnMap ownColumns() const;
  Json toNestedJson() const;
};

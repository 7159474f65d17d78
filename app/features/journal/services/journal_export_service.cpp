/*
 * Packs journal entries, their media and two listings into a ZIP in a temporary folder of its own.
 * The attachments and the table are listed before the background work starts; there the room is
 * checked, the files are hashed and copied, and the manifest is written. The manifest follows the
 * media because it names those that were left out. A Course goes along to count the bytes and to
 * end the work with an exception once it is cancelled.
 */
#include "features/journal/services/journal_export_service.h"

#include <QCryptographicHash>
#include <QDir>
#include <QRegularExpression>
#include <numeric>

#include "core/async/background.h"
#include "core/csv/csv.h"
#include "core/files/disk_room.h"
#include "core/files/plain_file.h"
#include "core/files/private_folder.h"
#include "core/json/json.h"
#include "core/runtime/failure.h"
#include "core/zip/zip_archive.h"

namespace {
struct Attachment {
  QString entryId;
  JournalMedia media;
  QString path;  // none when the record names no file of ours
};

// How far the export is: each file is read twice, to check it and to copy it.
class Course {
 public:
  // The sum starts at one, so an export without media does not divide by zero. A single file of
  // 500 bytes gives a total of 1001, and stands at 1000/1001 after its check and its copy.
  Course(const QList<Attachment>& all, std::stop_token cancelled, Progress progress)
      : total(std::accumulate(all.begin(), all.end(), qint64(1),
                              [](qint64 sum, const auto& one) { return sum + 2 * one.media.byteSize; })),
        cancelled(std::move(cancelled)),
        progress(std::move(progress)) {}

  void advance(qint64 bytes) {
    if (cancelled.stop_requested()) throw std::runtime_error("export cancelled");
    done += bytes;
    progress(double(done) / double(total));
  }

 private:
  const qint64 total;
  const std::stop_token cancelled;
  const Progress progress;
  qint64 done = 0;
};
}  // namespace

// --- What is in it

static QString pathOf(const JournalMedia& media, const JournalMediaStore& store) {
  // A path that cannot be used becomes an empty one instead of ending the export. The attachment
  // stays in the list, and openChecked() later reports it as damaged.
  try {
    return media.relativePath.contains('\\') ? QString() : store.fileFor(media);  // other systems' folders
  } catch (const UserFailure&) {
    return {};
  }
}

// With photoSources, everything that photoVersions() gives becomes an attachment of its own under
// the same entry; without it, just the current medium.
static QList<Attachment> attachmentsOf(const Records<JournalEntry>& entries, bool photoSources,
                                       const JournalMediaStore& store) {
  QList<Attachment> all;
  for (const auto& entry : entries)
    for (const auto& media : entry->media)
      for (const auto& version : photoSources ? media.photoVersions() : QList{media})
        all += {entry->id, version, pathOf(version, store)};
  return all;
}

// Names the file in the archive and in the media column of the table, so that the two agree.
static QString archived(const JournalMedia& media) { return "media/" + media.relativePath; }

// Unless the sources are included, the records lose the fields that describe the source and the
// edit, so the manifest does not speak of files that were held back.
static QByteArray manifest(const Records<JournalEntry>& entries, bool photoSources, const Json& missing) {
  Json list = Json::array();
  for (const auto& entry : entries) {
    list.push_back(entry->toSnapshot());
    for (Json& media : list.back().at("media")) {
      if (photoSources) break;
      media.erase("source_snapshot");
      media.erase("edit_recipe");
    }
  }
  const Json all{
      {"format", "tandri-journal"},
      {"version", 2},
      {"exported_at", Instant::now().toUtc().toString()},
      {"scope", "local_private"},
      {"photo_sources_included", photoSources},
      {"entries", std::move(list)},
      {"missing_media", missing},
      {"notice",
       "Photos are decoded copies, not camera originals. Only explicit source-inclusive backups "
       "contain uncropped/unmasked photo sources. Videos may retain location metadata. This export "
       "is not encrypted."}};
  // Text that is not valid UTF-8 gets replacement characters; by default dump() would throw and
  // the export would fail.
  return QByteArray::fromStdString(all.dump(2, ' ', false, Json::error_handler_t::replace));
}

// Archives hold more back from spreadsheets than other tables do, and end without a line end.
static QString tableRow(const QStringList& cells) {
  // Matches cells that a spreadsheet may take for a formula, also behind leading white space. They
  // get an apostrophe in front before quoting: =1+1 becomes '=1+1, and a text such as "- milk" is
  // changed in the same way.
  static const QRegularExpression formula("^\\s*[=+@\\-\\t\\r]",
                                          QRegularExpression::UseUnicodePropertiesOption);
  QStringList written;
  for (const auto& cell : cells) written += csvQuoted(cell.contains(formula) ? '\'' + cell : cell);
  return written.join(',');
}

static QByteArray table(const Records<JournalEntry>& entries) {
  QStringList rows{tableRow({"id", "date", "time", "timezone", "type", "milestone", "body", "media"})};
  for (const auto& entry : entries) {
    QStringList files;
    for (const auto& media : entry->media) files += archived(media);
    rows += tableRow({entry->id, journalDate(entry->eventDate), entry->eventTime.value_or(QString()),
                      entry->timezoneName, label(entry->kind), entry->milestone.value_or(QString()),
                      entry->body, files.join(';')});
  }
  // The byte order mark lets spreadsheet programs recognise UTF-8; without it Chinese text may
  // open garbled.
  return (QChar(QChar::ByteOrderMark) + rows.join("\r\n")).toUtf8();
}

// --- Beside the UI thread

// Whoever has too little room hears it now, not after the disk was filled to its last byte.
static void requireRoom(const QString& archive, const QList<Attachment>& attachments) {
  // Counts a path once, however many entries name it, and passes over files of the wrong size,
  // since those will not be copied. The sum takes no compression into account.
  QSet<QString> counted;
  qint64 needed = 0;
  for (const auto& [entryId, media, path] : attachments)
    if (QFileInfo(path).size() == media.byteSize && !counted.contains(path)) {
      counted += path;
      needed += media.byteSize;
    }
  if (lacksRoom(QFileInfo(archive).path(), needed)) throw std::runtime_error("no room for the archive");
}

// Opens the file of an attachment. Gives what is wrong with it, or nothing.
static const char* openChecked(QFile& file, const Attachment& attachment, Course& course) {
  // These words go into the manifest as the reason. The cheap checks of type and size come before
  // the whole file is read for its hash.
  static constexpr auto damaged = "file_integrity_failed", unreadable = "file_unreadable";
  const QFileInfo info(attachment.path);
  if (!info.isFile() || info.isSymLink() || info.size() != attachment.media.byteSize) return damaged;
  if (!openPlainFile(file, attachment.path)) return unreadable;
  QCryptographicHash hash(QCryptographicHash::Sha256);
  while (!file.atEnd()) {
    const QByteArray piece = file.read(1 << 20);
    // An empty piece before the end means that reading failed; without this the loop would never
    // finish.
    if (piece.isEmpty()) return unreadable;
    hash.addData(piece);
    course.advance(piece.size());
  }
  if (hash.result().toHex() != attachment.media.sha256.toLatin1()) return damaged;
  // Hashing has moved to the end of the file, so it goes back to the start for the copy that
  // follows.
  return file.seek(0) ? nullptr : unreadable;
}

// Gives those that could not be written.
static Json addAll(ZipArchive& archive, const QList<Attachment>& attachments, Course course) {
  Json missing = Json::array();
  QSet<QString> written;
  for (const auto& attachment : attachments) {
    const auto& media = attachment.media;
    // A medium goes in once, even when several entries hold it. One that failed is not in the set,
    // so it is tried again and reported for each entry that names it.
    if (written.contains(media.id)) continue;
    QFile file;
    if (const char* reason = openChecked(file, attachment, course)) {
      missing.push_back({{"entry_id", attachment.entryId}, {"media_id", media.id}, {"reason", reason}});
    } else {
      archive.addAsItIs(archived(media), file, [&](qint64 bytes) { course.advance(bytes); });
      written += media.id;
    }
  }
  return missing;
}

// The result shares ownership of the folder, and the background work holds the result. If that
// work throws, the last copy goes and the folder with the half-written archive goes too.
static JournalExportResult newExport() {
  const QString all = PrivateFolder::path() + "/journal_exports";
  QDir().mkpath(all);
  const auto folder = std::make_shared<const QTemporaryDir>(all + "/tandri_XXXXXX");
  return {.folder = folder, .archive = folder->filePath("tandri-memories.zip")};
}

QCoro::Task<JournalExportResult> JournalExportService::exportEntries(const Records<JournalEntry>& entries,
                                                                     bool photoSources,
                                                                     const JournalMediaStore& store,
                                                                     std::stop_token cancelled,
                                                                     Progress progress) {
  const auto attachments = attachmentsOf(entries, photoSources, store);
  // Copies the entries and the attachments, because the references may be gone when the work runs.
  // The table is made here, before the work is handed over. Room is checked before the archive is
  // created, and finish() comes after the last addition.
  return inBackground([=, texts = table(entries), result = newExport()]() mutable {
    requireRoom(result.archive, attachments);
    ZipArchive archive(result.archive);
    const Json missing = addAll(archive, attachments, Course(attachments, cancelled, progress));
    archive.add("manifest.json", manifest(entries, photoSources, missing));
    archive.add("journal.csv", texts);
    archive.finish();
    result.missingCount = int(missing.size());
    return result;
  });
}

/*
 * Lists the files of the browser's folder that fit the question and keeps track of the chosen
 * paths. A change of folder runs readFolder, which emits changed, and that runs showRows; a tap
 * enters the same path at changed, without reading the disk again. The choice is kept by path and
 * outlasts a change of folder, so several files can come from different folders.
 */
#include "ui/dialogs/open_file_dialog_state.h"

#include <QDir>
#include <QLocale>
#include <QMimeDatabase>

static FolderBrowser::Kind usualPlace(const FileQuestion& question) {
  // Only the first type decides; without one, the download folder is used.
  const QString type = question.mimeTypes.value(0);
  return type.startsWith("image/")   ? FolderBrowser::Kind::PicturesLocation
         : type.startsWith("video/") ? FolderBrowser::Kind::MoviesLocation
                                     : FolderBrowser::Kind::DownloadLocation;
}

OpenFileDialogState::OpenFileDialogState(FileQuestion asked)
    : question(std::move(asked)), browser(usualPlace(question)) {
  connect(&browser, &FolderBrowser::changed, this, &OpenFileDialogState::readFolder);
  connect(this, &ScreenState::changed, this, &OpenFileDialogState::showRows);
  // Comes after both connections, since the signal it emits is what fills the rows for the first
  // time.
  readFolder();
}

void OpenFileDialogState::readFolder() {
  const QDir here(browser.path());
  const QMimeDatabase types;
  // Moves past the keys of the old folder, so that its rows aren't taken for new ones: after three
  // files with keys 0 to 2, the next folder begins at 3. A tap leaves firstKey alone, so the rows
  // keep their keys.
  firstKey += found.size();
  // QDir::Time puts the newest file first.
  found = here.entryInfoList(QDir::Files | QDir::Readable, QDir::Time);
  found.removeIf([&](const QFileInfo& file) {
    // Goes by the file's name alone, so that no file has to be opened in a large folder.
    const auto type = types.mimeTypeForFile(file, QMimeDatabase::MatchExtension);
    // inherits accepts a type itself and those derived from it. With no wanted types, no file is
    // kept.
    return std::ranges::none_of(question.mimeTypes,
                                [&](const QString& wanted) { return type.inherits(wanted); });
  });
  emit changed();
}

void OpenFileDialogState::showRows() {
  std::vector<ListRows::Row> next;
  const bool isPicture = question.mimeTypes.value(0).startsWith("image/");
  for (const auto& file : std::as_const(found))
    next.push_back(
        {firstKey + qint64(next.size()), [file, isPicture, marked = chosen.contains(file.filePath())] {
           const QLocale locale;
           const auto date = locale.toString(file.lastModified().date(), QLocale::ShortFormat);
           return QVariantMap{
               {"path", file.filePath()},
               {"name", file.fileName()},
               {"detail",
                date + " · " + locale.formattedDataSize(file.size(), 1, QLocale::DataSizeTraditionalFormat)},
               {"isPicture", isPicture},
               {"chosen", marked}};
         }});
  rows.show(std::move(next));
}

void OpenFileDialogState::tap(const QString& path) {
  // A tap on a chosen file takes it back; on another it adds the file or, where only one is
  // allowed, replaces the choice.
  if (!chosen.removeOne(path)) {
    if (!question.several) chosen.clear();
    chosen += path;
  }
  emit changed();
}

void OpenFileDialogState::choose() {
  // The next dialog for the same kind of file will start in this folder.
  browser.remember();
  close(chosen);
}

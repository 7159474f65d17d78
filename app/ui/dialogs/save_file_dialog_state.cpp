#include "ui/dialogs/save_file_dialog_state.h"

#include <unistd.h>

#include <QDir>
#include <QSaveFile>
#include <cstdio>

#include "core/async/background.h"
#include "core/async/progress.h"
#include "core/files/disk_room.h"
#include "ui/dialogs/message_dialog_state.h"

SaveFileDialogState::SaveFileDialogState(const QString& path, const QString& placeAmongAll)
    : source(path),
      place(placeAmongAll),
      name(QFileInfo(path).completeBaseName()),
      ending(QFileInfo(path).fileName().mid(name.size())) {
  connect(&browser, &FolderBrowser::changed, this, [this] {
    failed = false;
    emit changed();
  });
}

QString SaveFileDialogState::part() const {
  return place.isEmpty() ? QString() : ending.mid(1).toUpper() + " · " + place;
}

QString SaveFileDialogState::error() const {
  return failed ? tr("没能保存到这里，原有的文件没有变。请换个位置或名称再试。") : QString();
}

// Whether the disk has all that was written so far. Not every one can tell.
static bool isKept(QFileDevice& file) {
  return file.flush() && (fsync(file.handle()) == 0 || errno == EINVAL);
}

// What was there before stays until the copy is complete. Each part is on the disk before the next one is
// read: else a slow one would seem to have everything at once.
static bool copyFile(const QString& from, const QString& to, const std::stop_token& unwanted,
                     const Progress& progress) {
  QFile source(from);
  QSaveFile target(to);
  if (!source.open(QFile::ReadOnly) || lacksRoom(QFileInfo(to).path(), source.size()) ||
      !target.open(QFile::WriteOnly))
    return false;
  while (!source.atEnd()) {
    progress(double(source.pos()) / double(source.size()));
    const auto part = source.read(8 << 20);
    if (unwanted.stop_requested() || part.isEmpty() || target.write(part) != part.size() || !isKept(target))
      return false;
  }
  return !unwanted.stop_requested() && target.commit();
}

// On the same disk this takes no time and no room, however large the file is.
static bool moveFile(const QString& from, const QString& to, const std::stop_token& unwanted) {
  QFile source(from);
  return source.open(QFile::ReadOnly) && !QFileInfo(to).isSymLink() && fsync(source.handle()) == 0 &&
         !unwanted.stop_requested() && ::rename(QFile::encodeName(from), QFile::encodeName(to)) == 0;
}

Job<> SaveFileDialogState::save() {
  QString fileName = name.trimmed();
  if (saving || fileName.isEmpty()) co_return;
  if (!fileName.endsWith(ending, Qt::CaseInsensitive)) fileName += ending;
  const QString target = QDir(browser.path()).filePath(fileName);
  if (QFileInfo(target).isFile()) {
    const bool replaces = co_await confirm([fileName] {
      return Question{
          .title = tr("替换已有的文件？"),
          .text = AppText::translate("这个文件夹里已有“{0}”。替换后，它原来的内容无法恢复。", {fileName}),
          .agree = tr("替换"),
          .variant = ButtonVariant::Destructive};
    });
    if (!replaces) co_return;
  }

  saving = true;
  copied = -1;
  unwanted = std::stop_source();
  emit changed();
  const Progress progress(this, [this](double part) {
    copied = part;
    emit changed();
  });
  const bool saved = co_await inBackground([=, from = source, unwanted = unwanted.get_token()] {
    return moveFile(from, target, unwanted) || copyFile(from, target, unwanted, progress);
  });
  saving = false;
  failed = !saved && !unwanted.stop_requested();
  emit changed();
  if (!saved) co_return;
  browser.remember();
  close(QFileInfo(browser.path()).fileName() + '/' + fileName);
}

// A second time it does not wait for the disk: one that is out of reach may never answer.
void SaveFileDialogState::cancel() {
  if (saving && !unwanted.stop_requested())
    unwanted.request_stop();
  else
    close();
}

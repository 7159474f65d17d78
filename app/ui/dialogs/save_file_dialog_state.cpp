#include "ui/dialogs/save_file_dialog_state.h"

#include <QDir>
#include <QSaveFile>
#include <QStandardPaths>
#include <QStorageInfo>

#include "core/async/background.h"
#include "ui/dialogs/message_dialog_state.h"

static QString standardFolder(QStandardPaths::StandardLocation kind) {
  return QStandardPaths::writableLocation(kind);
}

static QString lastFolder;  // the next file is likely to go there too

static QString firstFolder() {
  for (const auto& path : {lastFolder, standardFolder(QStandardPaths::DownloadLocation)})
    if (QFileInfo(path).isDir()) return path;
  return QDir::homePath();
}

SaveFileDialogState::SaveFileDialogState(const QString& path, const QString& placeAmongAll)
    : source(path),
      place(placeAmongAll),
      name(QFileInfo(path).completeBaseName()),
      ending(QFileInfo(path).fileName().mid(name.size())),
      folder(firstFolder()) {}

QString SaveFileDialogState::part() const {
  return place.isEmpty() ? QString() : ending.mid(1).toUpper() + " · " + place;
}

void SaveFileDialogState::open(const QString& path) {
  folder = path;
  failed = false;
  emit changed();
}

static QVariantMap option(const QString& path, const QString& label, const char* icon) {
  return {{"value", path}, {"label", label}, {"icon", icon}};
}

QVariantList SaveFileDialogState::folders() const {
  QVariantList options;
  const QDir here(folder);
  if (!here.isRoot()) options += option(QFileInfo(folder).path(), tr("上一层文件夹"), "arrow_upward");
  for (const auto& name : here.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::LocaleAware))
    options += option(here.filePath(name), name, "folder");
  return options;
}

QVariantList SaveFileDialogState::places() const {
  QVariantList options{
      option(standardFolder(QStandardPaths::DownloadLocation), tr("下载"), "download"),
      option(standardFolder(QStandardPaths::DocumentsLocation), tr("文档"), "description"),
      option(standardFolder(QStandardPaths::DesktopLocation), tr("桌面"), "computer"),
      option(QDir::homePath(), tr("个人文件夹"), "home"),
  };
  for (const auto& drive : QStorageInfo::mountedVolumes())
    if (drive.rootPath().startsWith("/media/") || drive.rootPath().startsWith("/run/media/"))
      options += option(drive.rootPath(), drive.displayName(), "save");
  QStringList known;
  options.removeIf([&](const QVariant& place) {
    const auto path = place.toMap().value("value").toString();
    const bool useless = known.contains(path) || !QFileInfo(path).isDir();
    known += path;
    return useless;
  });
  return options;
}

QString SaveFileDialogState::error() const {
  return failed ? tr("没能保存到这里，原有的文件没有变。请换个位置或名称再试。") : QString();
}

// What was there before stays until the copy is complete.
static bool copyFile(const QString& from, const QString& to) {
  QFile source(from);
  QSaveFile target(to);
  if (!source.open(QFile::ReadOnly) || !target.open(QFile::WriteOnly)) return false;
  while (!source.atEnd()) {
    const auto part = source.read(1 << 20);
    if (part.isEmpty() || target.write(part) != part.size()) return false;
  }
  return target.commit();
}

Job<> SaveFileDialogState::save() {
  QString fileName = name.trimmed();
  if (saving || fileName.isEmpty()) co_return;
  if (!fileName.endsWith(ending, Qt::CaseInsensitive)) fileName += ending;
  const QString target = QDir(folder).filePath(fileName);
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
  emit changed();
  const bool saved = co_await inBackground([from = source, target] { return copyFile(from, target); });
  saving = false;
  failed = !saved;
  emit changed();
  if (!saved) co_return;
  lastFolder = folder;
  close(true);
}

/*
 * Keeps the folder that a file dialog stands in and offers the ways on from it: its parent and
 * subfolders, and a list of common places and plugged-in drives. A browser starts in the folder
 * last remembered for its kind, or else in the standard one, or else at home. open only sets the
 * folder and emits changed; the lists are read from the disk whenever they are asked for.
 */
#include "ui/dialogs/folder_browser.h"

#include <mntent.h>

#include <QDir>

static QString standardFolder(FolderBrowser::Kind kind) { return QStandardPaths::writableLocation(kind); }

// Shared by all browsers and kept until the program ends, with one folder for each kind of file.
static std::map<FolderBrowser::Kind, QString> lastFolders;

static QString firstFolder(FolderBrowser::Kind kind) {
  // Checked each time, as a remembered folder may have been deleted or its drive unplugged since.
  for (const auto& path : {lastFolders[kind], standardFolder(kind)})
    if (QFileInfo(path).isDir()) return path;
  return QDir::homePath();
}

FolderBrowser::FolderBrowser(Kind kind) : kind(kind), folder(firstFolder(kind)) {}

void FolderBrowser::remember() const { lastFolders[kind] = folder; }

void FolderBrowser::open(const QString& path) {
  folder = path;
  emit changed();
}

static QVariantMap option(const QString& path, const QString& label, const char* icon) {
  return {{"value", path}, {"label", label}, {"icon", icon}};
}

QVariantList FolderBrowser::folders() const {
  QVariantList options;
  const QDir here(folder);
  // Leads from "/srv/media/clips" to "/srv/media"; the root has nothing above it.
  if (!here.isRoot()) options += option(QFileInfo(folder).path(), tr("上一层文件夹"), "arrow_upward");
  // Hidden folders are left out, because QDir::Hidden is not asked for.
  for (const auto& name : here.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::LocaleAware))
    options += option(here.filePath(name), name, "folder");
  return options;
}

// What the desktop has plugged in. QStorageInfo::mountedVolumes() asks every disk for its size, and waits for
// a share that is out of reach.
static QStringList drives() {
  QStringList paths;
  FILE* mounts = setmntent("/proc/self/mounts", "r");
  if (!mounts) return paths;
  while (const mntent* mount = getmntent(mounts)) {
    // getmntent reuses its buffer, so the path is copied before the next call.
    const QString path = QFile::decodeName(mount->mnt_dir);
    const bool isDrive = path.startsWith("/media/") || path.startsWith("/run/media/");
    // Those of another user lie in a folder of his.
    if (isDrive && QFileInfo(QFileInfo(path).path()).isExecutable()) paths += path;
  }
  endmntent(mounts);
  // A mount point is listed once for each mount, so it can occur twice.
  paths.removeDuplicates();
  return paths;
}

QVariantList FolderBrowser::places() const {
  QVariantList options;
  if (kind == Kind::PicturesLocation)
    options += option(standardFolder(Kind::PicturesLocation), tr("图片"), "image");
  if (kind == Kind::MoviesLocation)
    options += option(standardFolder(Kind::MoviesLocation), tr("视频"), "movie");
  options += {option(standardFolder(Kind::DownloadLocation), tr("下载"), "download"),
              option(standardFolder(Kind::DocumentsLocation), tr("文档"), "description"),
              option(standardFolder(Kind::DesktopLocation), tr("桌面"), "computer"),
              option(QDir::homePath(), tr("个人文件夹"), "home")};
  QStringList known;
  // Removes folders that don't exist and paths already listed; of two places with one path the
  // earlier stays, so a desktop folder equal to the home folder hides the entry for home.
  options.removeIf([&](const QVariant& place) {
    const auto path = place.toMap().value("value").toString();
    const bool useless = known.contains(path) || !QFileInfo(path).isDir();
    known += path;
    return useless;
  });
  for (const auto& drive : drives())
    if (!known.contains(drive)) options += option(drive, QFileInfo(drive).fileName(), "save");
  return options;
}

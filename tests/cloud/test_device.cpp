/*
 * Models a device as a list of lives, the last of which is the current one. Openers and sign-ins
 * are built from whichever life is last at that moment, so work begun before a kill stays with its
 * old folder and line.
 */
#include "cloud/test_device.h"

#include <QDirIterator>

#include "core/db/database.h"

TestDevice::TestDevice(CloudService& service) : service(service) {
  lives.push_back(std::make_shared<Life>(service));
}

std::function<SqliteDatabase&()> TestDevice::opener() const {
  // The shared pointer keeps the folder and database alive for as long as the opener exists, even
  // after a kill.
  return [life = lives.back()]() -> SqliteDatabase& {
    // Opened at first use, so after a kill the copied file is already in the folder.
    if (!life->database) life->database = AppDatabase::open(life->folder.filePath("device.db"));
    return *life->database;
  };
}
std::shared_ptr<CloudSignIn> TestDevice::signIn(const CloudSession& session,
                                                std::function<bool()> isCurrent) const {
  const auto api =
      std::make_shared<CloudApi>(CloudEndpoint::validate(session.origin, session.dataRegion),
                                 lives.back()->transport, CloudApi::Options{.checksRestoreGeneration = true});
  return std::make_shared<CloudSignIn>(api, session, std::move(isCurrent));
}
QString TestDevice::home() const { return lives.back()->folder.path(); }

void TestDevice::kill() {
  const QDir before(home());
  // Cut before the copying, so that older work cannot reach the service while the files are being
  // taken over.
  lives.back()->line->cut = true;
  lives.push_back(std::make_shared<Life>(service));
  QDirIterator files(before.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
  while (files.hasNext()) {
    const QString copy = QDir(home()).filePath(before.relativeFilePath(files.next()));
    // QFile::copy does not create missing folders.
    QDir().mkpath(QFileInfo(copy).path());
    if (!QFile::copy(files.filePath(), copy)) qFatal("%s cannot be copied", qPrintable(files.filePath()));
  }
}

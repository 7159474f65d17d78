/*
 * Maps photo and video records to files in one folder and checks that those files still match.
 * verify() and written() share the `verified` map, so a file is read again only when its state or
 * the expected hash has changed.
 */
#include "features/journal/services/journal_media_store.h"

#include <QDir>

#include "core/async/background.h"
#include "core/files/plain_file.h"
#include "core/runtime/failure.h"

QString JournalMediaStore::root() const {
  static constexpr auto ours = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
  static constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ExeGroup | QFile::ReadOther |
                                 QFile::WriteOther | QFile::ExeOther;
  const QFileInfo info(folder);
  if (!info.exists()) {
    QDir().mkpath(info.path());
    QDir().mkdir(folder, ours);
  } else if (info.permissions() & others) {  // as a backup may bring it back
    QFile::setPermissions(folder, ours);
  }
  return folder;
}

QString JournalMediaStore::fileFor(const JournalMedia& media) const {
  const QString& name = media.relativePath;
  // The last two tests are needed because fileName() gives "." and ".." back unchanged. "a/b"
  // fails earlier, as its file name is "b".
  if (name.isEmpty() || QFileInfo(name).fileName() != name || name == "." || name == "..")
    throw UserFailure(AppText::translate("附件路径无效"));
  return root() + "/" + name;
}

static QByteArray soundState(const QByteArray& state, const JournalMedia& media) {
  return state + " " + media.sha256.toLatin1();
}

Job<> JournalMediaStore::verify(JournalMedia media) {
  const QString path = fileFor(media);
  // The state is taken before the file is read. A change during the read thus leaves an older
  // state in the map, and the next call reads again.
  const QByteArray state = stateOfFile(path), sound = soundState(state, media);
  if (!state.isEmpty() && verified.value(path) == sound) co_return;
  const auto isSound = [=] { return !state.isEmpty() && isIntactFile(path, media.byteSize, media.sha256); };
  if (!co_await inBackground(isSound)) throw UserFailure(AppText::translate("附件不完整，请重新选择后保存"));
  verified[path] = sound;
}

JournalMedia JournalMediaStore::written(JournalMedia media) {
  media.createdAt = Instant::now();
  const QString path = fileFor(media);
  // Notes the state without reading the file, so the next verify() of this record can return at
  // once.
  verified[path] = soundState(stateOfFile(path), media);
  return media;
}

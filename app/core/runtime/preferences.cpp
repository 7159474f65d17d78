/*
 * Keeps the settings in memory and in one JSON file that several processes may share. Reads are
 * answered from memory. A change goes through write() to store(), which locks the folder, reads
 * the file again, merges in the changed keys, replaces the file and last of all takes the result
 * into memory. After a failed read, isRead bars writing until the file has been read again.
 */
#include "core/runtime/preferences.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QDir>
#include <QThread>

#include "core/files/own_folders.h"
#include "core/time/instant.h"

QString Preferences::path() { return applicationFolder() + "/preferences.json"; }

// The folder, open, while no other process of ours writes preferences.
class LockedFolder {
 public:
  // Tries every 2 ms for up to 3 seconds; any error but a lock held elsewhere ends it at once. If
  // the folder cannot be opened, flock() fails too, so callers must test locked.
  LockedFolder() {
    QDir().mkpath(applicationFolder());
    // The folder is locked, not the file, since each write puts a new file in its place. O_CLOEXEC
    // keeps a started program from inheriting the lock.
    handle = open(QFile::encodeName(applicationFolder()), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    fchmod(handle, S_IRWXU);
    const QDeadlineTimer deadline(3000);
    while (!(locked = flock(handle, LOCK_EX | LOCK_NB) == 0) && errno == EWOULDBLOCK &&
           !deadline.hasExpired())
      QThread::msleep(2);
  }
  LockedFolder(const LockedFolder&) = delete;
  ~LockedFolder() { close(handle); }

  int handle;
  bool locked;
};

// Any error but ENOENT counts as present, so an unreachable file is not taken for a first start.
static bool isMissing() {
  struct stat info;
  return lstat(QFile::encodeName(Preferences::path()), &info) != 0 && errno == ENOENT;
}

// Only a text that was read whole may be judged.
struct Content {
  bool read = false;
  std::optional<Json> values;  // none when it is no JSON object, or there is no file
};

static Content readContent() {
  if (isMissing()) return {true, {}};
  QFile file(Preferences::path());
  if (!file.open(QFile::ReadOnly)) return {};
  const QByteArray text = file.readAll();
  if (file.error() != QFile::NoError) return {};
  try {
    if (auto values = parseJson(text); values.is_object()) return {true, std::move(values)};
  } catch (const JsonError&) {
  }
  return {true, {}};
}

// Whatever it is, the user may want it back. Gives its new name, or nothing.
static QString keepAside(const QString& path) {
  // Takes the first free number: if -1 exists, the file becomes -2. After 999 it gives up, and
  // store() then writes nothing.
  for (int n = 1; n < 1000; ++n) {
    const QString other = path + ".unreadable-" + QString::number(n);
    if (!QFile::exists(other)) return QFile::rename(path, other) ? other : QString();
  }
  return {};
}

// At every moment either the old or the new content is there, also when the machine stops.
static bool replaceFile(const QString& path, const QByteArray& content, int folder) {
  // The sync before the rename keeps a half-written file from taking the name; the sync of the
  // folder makes the rename last.
  QFile file(path + ".new");
  return file.open(QFile::WriteOnly | QFile::Truncate, QFile::ReadOwner | QFile::WriteOwner) &&
         file.write(content) == content.size() && file.flush() && fsync(file.handle()) == 0 &&
         rename(QFile::encodeName(file.fileName()), QFile::encodeName(path)) == 0 && fsync(folder) == 0;
}

// A null removes its key: {"a": null, "b": 2} applied to {"a": 1} leaves {"b": 2}.
static void apply(const Json& changes, Json& values) {
  for (const auto& [key, value] : changes.items()) {
    if (value.is_null())
      values.erase(key);
    else
      values[key] = value;
  }
}

Preferences& Preferences::instance() {
  static Preferences preferences;
  return preferences;
}

void Preferences::take(Json next) {
  // exchange() gives back the old values, so equal content sends no signal.
  if (std::exchange(values, std::move(next)) != values) emit changed();
}

bool Preferences::reload() {
  if (values.empty() && isMissing()) return isRead = true;  // the first start
  Content content = readContent();
  isRead = content.read;
  if (!isRead) qWarning("the preferences cannot be read");
  if (isRead && !content.values) return isRead = store({});  // what was last known takes its place
  if (isRead) take(std::move(*content.values));
  return isRead;
}

// After a failed read the file is read again first. If it then differs from what was known, this
// change is refused, but the next one goes through, as isRead is true by then.
bool Preferences::write(const Json& changes) {
  // Nobody may write over what he has not seen.
  if (const Json seen = values; !isRead && (!reload() || values != seen)) return false;
  return store(changes);
}

bool Preferences::store(const Json& changes) {
  const LockedFolder folder;
  if (!folder.locked) return false;
  Content content = readContent();
  if (!content.read) return false;
  if (!content.values && !isMissing()) {
    const QString aside = keepAside(path());
    if (aside.isEmpty()) return false;
    damaged = aside;
    emit putAside();
  }
  // With no usable file, the last known values are the base, so changing one key does not lose the
  // others.
  if (!content.values) content.values = values;
  apply(changes, *content.values);
  if (!replaceFile(path(), writeJson(*content.values).toUtf8(), folder.handle)) return false;
  take(std::move(*content.values));
  return true;
}

bool Preferences::set(const QString& key, const Json& value) { return write({{key.toStdString(), value}}); }

void Preferences::save(const QString& key, const Json& value) {
  if (!set(key, value)) throw std::runtime_error("could not save the preference " + key.toStdString());
}

void Preferences::save(const Json& changes) {
  if (!write(changes)) throw std::runtime_error("could not save the preferences");
}

// The reference may point into values: do not keep it across a write or reload.
const Json& Preferences::value(const QString& key) const {
  static const Json none;
  const auto found = values.find(key.toStdString());
  return found == values.end() ? none : *found;
}

template<class T>
static std::optional<T> valueIf(bool fits, const Json& value) {
  // get() throws on a type that does not fit, so the test comes first.
  if (!fits) return {};
  return value.get<T>();
}

std::optional<QString> Preferences::string(const QString& key) const {
  return valueIf<QString>(value(key).is_string(), value(key));
}
std::optional<bool> Preferences::boolean(const QString& key) const {
  return valueIf<bool>(value(key).is_boolean(), value(key));
}
std::optional<qint64> Preferences::integer(const QString& key) const {
  return valueIf<qint64>(value(key).is_number_integer(), value(key));
}
std::optional<QDate> Preferences::date(const QString& key) const {
  const auto time = Instant::parse(string(key).value_or(QString()));
  if (!time) return {};
  return time->date();
}

#include "core/runtime/preferences.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QDir>
#include <QStandardPaths>
#include <QThread>

#include "core/time/instant.h"

static QString folderPath() { return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation); }
static QString filePath() { return folderPath() + "/preferences.json"; }

// The folder, open, while no other process of ours writes preferences.
class LockedFolder {
 public:
  LockedFolder() {
    QDir().mkpath(folderPath());
    handle = open(QFile::encodeName(folderPath()), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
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

// Nothing when the file holds no JSON object.
static std::optional<Json> readValues(QFile& file) {
  try {
    auto values = parseJson(file.readAll());
    if (values.is_object()) return values;
  } catch (const JsonError&) {
  }
  return {};
}

// Whatever it is, the user may want it back.
static bool keepAside(const QString& path) {
  for (int n = 1; n < 1000; ++n) {
    const QString other = path + ".unreadable-" + QString::number(n);
    if (!QFile::exists(other)) return QFile::rename(path, other);
  }
  return false;
}

// At every moment either the old or the new content is there, also when the machine stops.
static bool replaceFile(const QString& path, const QByteArray& content, int folder) {
  QFile file(path + ".new");
  return file.open(QFile::WriteOnly | QFile::Truncate, QFile::ReadOwner | QFile::WriteOwner) &&
         file.write(content) == content.size() && file.flush() && fsync(file.handle()) == 0 &&
         rename(QFile::encodeName(file.fileName()), QFile::encodeName(path)) == 0 && fsync(folder) == 0;
}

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
  if (std::exchange(values, std::move(next)) != values) emit changed();
}

bool Preferences::reload() {
  QFile file(filePath());
  const bool there = file.exists(), readable = file.open(QFile::ReadOnly);
  if (readable || !there) onDisk = readable ? readValues(file).value_or(Json::object()) : Json::object();
  take(onDisk);
  return readable || !there;
}

bool Preferences::write(const Json& changes) {
  Json next = values;
  apply(changes, next);
  take(std::move(next));

  const LockedFolder folder;
  if (!folder.locked) return false;
  Json saved = Json::object();
  if (QFile file(filePath()); file.exists()) {
    if (!file.open(QFile::ReadOnly)) return false;
    if (auto read = readValues(file))
      saved = std::move(*read);
    else if (!keepAside(filePath()))
      return false;
  }
  apply(changes, saved);
  if (!replaceFile(filePath(), writeJson(saved).toUtf8(), folder.handle)) return false;
  onDisk = std::move(saved);
  return true;
}

bool Preferences::set(const QString& key, const Json& value) { return write({{key.toStdString(), value}}); }

void Preferences::save(const QString& key, const Json& value) {
  if (!set(key, value)) throw std::runtime_error("could not save the preference " + key.toStdString());
}

void Preferences::save(const Json& changes) {
  if (!write(changes)) throw std::runtime_error("could not save the preferences");
}

const Json& Preferences::value(const QString& key) const {
  static const Json none;
  const auto found = values.find(key.toStdString());
  return found == values.end() ? none : *found;
}

template<class T>
static std::optional<T> valueIf(bool fits, const Json& value) {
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
std::optional<double> Preferences::real(const QString& key) const {
  return valueIf<double>(value(key).is_number(), value(key));
}
std::optional<QStringList> Preferences::strings(const QString& key) const {
  const Json& list = value(key);
  return valueIf<QStringList>(list.is_array() && std::ranges::all_of(list, &Json::is_string), list);
}
std::optional<QDate> Preferences::date(const QString& key) const {
  const auto time = Instant::parse(string(key).value_or(QString()));
  if (!time) return {};
  return time->date();
}

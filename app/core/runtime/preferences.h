#pragma once
#include <QDate>
#include <QObject>

#include "core/json/json.h"

// The user's settings: the file preferences.json in the program's own folder, one JSON object. Each key keeps
// the type of its value; a read of another type gives nothing. The program may run twice, so a write changes
// its own key in the file and no other.
class Preferences : public QObject {
  Q_OBJECT

 public:
  static Preferences& instance();
  static QString path();  // of the file

  std::optional<QString> string(const QString& key) const;
  std::optional<bool> boolean(const QString& key) const;
  std::optional<qint64> integer(const QString& key) const;
  std::optional<QDate> date(const QString& key) const;  // of a text: a date, or the time of its midnight
  const Json& value(const QString& key) const;          // null when there is none
  bool contains(const QString& key) const { return !value(key).is_null(); }

  // False when the disk did not take it: then nothing has changed.
  [[nodiscard]] bool set(const QString& key, const Json& value);
  [[nodiscard]] bool remove(const QString& key) { return set(key, nullptr); }
  void save(const QString& key, const Json& value);  // set() that throws instead
  void save(const Json& changes);                    // of several keys: the disk takes all or none

  // What another process has written counts from now on. What was last known takes the place of a file that
  // is damaged or gone. False when it cannot be read: then nothing is written before it has been read again.
  bool reload();
  bool readable() const { return isRead; }

  // Where a file that was no JSON has been put. It is told once; otherwise it is empty.
  QString takeDamaged() { return std::exchange(damaged, {}); }

 signals:
  void changed();
  void putAside();

 private:
  Preferences() { reload(); }
  bool write(const Json& changes);
  bool store(const Json& changes);
  void take(Json next);  // what counts from now on

  Json values = Json::object();
  bool isRead = false;
  QString damaged;
};

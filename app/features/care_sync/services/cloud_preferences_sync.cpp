#include "features/care_sync/services/cloud_preferences_sync.h"

#include <QUuid>

#include "core/runtime/preferences.h"
#include "features/care_sync/models/cloud_care_write.h"
#include "features/care_sync/services/care_preferences.h"
#include "features/care_sync/services/cloud_care_api.h"
#include "features/profile/models/baby_profile.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/reminders/services/reminder_service.h"

constexpr auto kind = "care_preferences";
constexpr Instant noTime({}, true);  // 1970

struct CloudPreferencesSync::Row {
  Record remote;  // as both sides had it when they last agreed
  std::optional<CloudWrite> request;
  std::optional<qint64> generation;
  std::optional<QString> conflict;
};

CloudPreferencesSync::CloudPreferencesSync(std::shared_ptr<CloudSyncStore> store,
                                           std::shared_ptr<CloudSignIn> cloud, QString babyId)
    : store(std::move(store)), cloud(std::move(cloud)), babyId(std::move(babyId)) {}

void CloudPreferencesSync::guard() const {
  cloud->guard();
  if (!store->status().enabled) throw CloudFailure("sync_paused");
}

// The same on all machines of the account.
QString CloudPreferencesSync::recordId() const {
  static const QUuid urls("6ba7b811-9dad-11d1-80b4-00c04fd430c8");
  const QString name = "tandri-care-preferences-v1:" + cloud->session.accountId + ':' + babyId;
  return QUuid::createUuidV5(urls, name).toString(QUuid::WithoutBraces);
}

CloudCareRecord CloudPreferencesSync::checked(CloudCareRecord record) const {
  guard();
  if (record.id != recordId() || record.accountId != cloud->session.accountId || record.babyId != babyId ||
      record.kind != kind)
    throw CloudFailure("invalid_response");
  return record;
}

// With what another process has written. Settings that cannot be read are not settings that are not there.
static Json readSettings() {
  if (!Preferences::instance().reload()) throw CloudFailure("local_storage_failed");
  return storedCarePreferences();
}

// All of them at once: a kill leaves the old set or the new one.
static void writeSettings(const Json& changes) {
  if (changes.empty()) return;
  try {
    Preferences::instance().save(changes);
  } catch (const std::runtime_error&) {
    throw CloudFailure("local_storage_failed");
  }
  invalidate(homeDestinationProvider);
  holderOf(reminderServiceProvider).refreshLanguage();  // makes all reminders anew
}

// --- The run

// One run at a time for each workspace and baby. One whose object has gone does nothing more.
static QHash<QString, QPointer<CloudPreferencesSync>> underWay;

Job<bool> CloudPreferencesSync::run(std::optional<Choice> choice) {
  guard();
  const QString mine = store->scope.scope + ':' + babyId;
  if (underWay.value(mine)) throw CloudFailure("care_sync_busy");
  underWay[mine] = this;
  const auto end = qScopeGuard([mine, self = QPointer(this)] {
    if (self) underWay.remove(mine);
  });

  begin(choice);
  if (!choice) {
    co_await sendAgain();
  }
  const Record cloud = co_await fetch();

  // Nothing waits between reading the settings and writing them: the user's changes are never written over.
  const bool seeded = !cloud && !choice && seed();
  const Json local = readSettings();
  if (!validCareContent(kind, noTime, local)) throw CloudFailure("invalid_care_payload");
  const Direction direction = compare(cloud, local, choice);
  if (direction == Direction::fromCloud) co_return take(*cloud, local);
  if (direction == Direction::toCloud) {
    prepare(cloud, local);
    co_await send();
  }
  co_return seeded;
}

void CloudPreferencesSync::begin(const std::optional<Choice>& choice) {
  const auto generation = store->restoreGeneration();
  if (!generation) throw CloudFailure("recovery_in_progress");
  const QString local = carePreferencesText(readSettings());
  store->database().run(
      "INSERT OR IGNORE INTO cloud_mode_preferences (scope, baby_id, generation, initial_backup) "
      "VALUES (?, ?, ?, ?)",
      store->scope.scope, babyId, generation, local);
  if (choice && (choice->shown.local != local || choice->shown.cloud != row().conflict))
    throw CloudFailure("local_version_conflict");
}

// An empty machine begins with what the cloud knows of the baby.
bool CloudPreferencesSync::seed() {
  if (row().remote) return false;
  const auto known = baby();
  if (!known) return false;
  const bool named = BabyProfile::isName(known->baby.name);
  const std::pair<const char*, std::optional<QString>> profile[]{
      {"baby_name", named ? std::optional(known->baby.name) : std::nullopt},
      {"baby_gender", known->baby.gender},
      {"baby_birth_date", known->baby.birthDate},
      {"due_date", known->baby.dueDate}};
  const Json local = readSettings();
  Json changes = Json::object();
  for (const auto& [key, value] : profile)
    if (value && local.at(key).is_null()) changes[key] = *value;
  writeSettings(changes);
  return !changes.empty();
}

// By the user: the program itself sets where it opens.
static bool isTold(const CarePreference& setting, const Json& value) {
  const std::string_view key = setting.key;
  return !value.is_null() && key != "tandri_home_destination" &&
         !(key == "baby_gender" && value == "unknown");
}

CloudPreferencesSync::Direction CloudPreferencesSync::compare(const Record& cloud, const Json& local,
                                                              const std::optional<Choice>& choice) {
  const Row known = row();
  const QString here = carePreferencesText(local);
  const QString there = cloud ? carePreferencesText(cloud->payload) : QString();
  if (here == there) return Direction::fromCloud;  // equal settings are no conflict, whatever has happened

  const QString record = cloud ? writeJson(cloud->toMap()) : "null";
  if (choice && choice->shown.cloud != record) {
    setConflict(record);  // whoever looks again sees what there is now
    throw CloudFailure("version_conflict");
  }
  if (choice && choice->useRemote && !cloud) throw CloudFailure("cloud_record_missing");
  if (choice && choice->shown.local != here) throw CloudFailure("local_version_conflict");
  if (choice) return choice->useRemote ? Direction::fromCloud : Direction::toCloud;

  // A machine that tells nothing else than the cloud knows has no say yet.
  const auto isNews = [&](const CarePreference& one) {
    const Json& value = local.at(one.key);
    return isTold(one, value) && !(cloud && cloud->payload.value(one.key, Json()) == value);
  };
  const QString before = known.remote ? carePreferencesText(known.remote->payload) : QString();
  const bool changedHere = known.remote ? here != before : std::ranges::any_of(carePreferences, isNews);
  const bool changedThere =
      cloud && (!known.remote || cloud->version != known.remote->version || there != before);
  const bool restored = known.generation != store->restoreGeneration() ||
                        (cloud && known.remote && cloud->version < known.remote->version);
  if (restored || known.conflict || (changedHere && changedThere)) {
    setConflict(record);
    throw CloudFailure("preferences_conflict");
  }
  if (!cloud || changedHere) return Direction::toCloud;
  return changedThere ? Direction::fromCloud : Direction::none;
}

void CloudPreferencesSync::bringBack() {
  const Row known = row();
  if (!known.request && !known.remote) return;
  const Json kept = known.request ? parseJson(known.request->body).at("payload") : known.remote->payload;
  const Json local = readSettings();
  Json changes = Json::object();
  for (const auto& setting : carePreferences) {
    const Json value = kept.value(setting.key, Json());
    if (!value.is_null() && !isTold(setting, local.at(setting.key))) changes[setting.key] = value;
  }
  writeSettings(changes);
}

bool CloudPreferencesSync::take(const CloudCareRecord& cloud, const Json& local) {
  Json changes = Json::object();
  for (const auto& [key, label] : carePreferences) {
    const Json value = cloud.payload.value(key, Json());
    if (value != local.at(key)) changes[key] = value;
  }
  writeSettings(changes);
  agree(cloud, store->restoreGeneration());
  return !changes.empty();
}

// --- Requests

Job<CloudPreferencesSync::Record> CloudPreferencesSync::fetch() {
  Record cloud;
  bool gone = false;
  try {
    cloud = checked(co_await careRecord(*this->cloud, recordId()));
    gone = cloud->deletedAt.has_value();
  } catch (const CloudFailure& failure) {
    gone = failure.code == "care_record_deleted";
    if (!gone && failure.status != 404) throw;
  }
  guard();
  const Row known = row();
  if (!cloud && !gone && known.generation != store->restoreGeneration()) {
    forgetRecord();  // the service has come back from a backup that is older
  } else if (gone || (!cloud && known.remote)) {
    setConflict(historyMissing);
    throw CloudFailure("cloud_record_missing");
  }
  if (cloud && known.remote && cloud != known.remote) {
    // It is a newer one only if the service has not come back from a backup since the journal was compared.
    const qint64 generation = co_await this->cloud->restoreGeneration();
    guard();
    require(generation == store->restoreGeneration(), "recovery_in_progress");
  }
  co_return cloud;
}

// The request is stored before it is sent, and stays until it is known what became of it. So does a conflict:
// when somebody else was faster, the user's choice is asked for again.
void CloudPreferencesSync::prepare(const Record& cloud, const Json& local) {
  guard();
  const auto request = careWrite(recordId(), babyId, {kind, noTime, local}, cloud ? cloud->version : 0);
  store->database().run(
      "UPDATE cloud_mode_preferences SET request = ?, request_key = ?, generation = ? "
      "WHERE scope = ? AND baby_id = ?",
      request.body, request.key, store->restoreGeneration(), store->scope.scope, babyId);
}

static bool isRefusal(const CloudFailure& failure) {
  return isCareConflict(failure) || isCareRefusal(failure);
}

Job<> CloudPreferencesSync::send() {
  const Row sent = row();
  const Json body = parseJson(sent.request->body);
  Json reply;
  try {
    reply = co_await cloud->write(*sent.request);
  } catch (const CloudFailure& failure) {
    if (isRefusal(failure))
      store->database().run(
          "UPDATE cloud_mode_preferences SET request = NULL, request_key = NULL WHERE request_key = ?",
          sent.request->key);
    throw;
  }
  const CloudCareRecord record = checked(CloudCareRecord::fromMap(reply));
  if (record.version != body.at("base_version").get<qint64>() + 1 ||
      carePreferencesText(record.payload) != carePreferencesText(body.at("payload")))
    throw CloudFailure("invalid_response");
  agree(record, sent.generation);
}

// What a run before may or may not have done.
Job<> CloudPreferencesSync::sendAgain() {
  const Row known = row();
  if (!known.request || known.generation != store->restoreGeneration()) co_return;
  try {
    co_await send();
  } catch (const CloudFailure& failure) {
    if (!isRefusal(failure)) throw;
  }
}

// --- What is known of the record

CloudPreferencesSync::Row CloudPreferencesSync::row() {
  Statement row(store->database(), "SELECT * FROM cloud_mode_preferences WHERE scope = ? AND baby_id = ?",
                store->scope.scope, babyId);
  if (!row.next()) return {};
  Row known{.generation = row.get<std::optional<qint64>>("generation"),
            .conflict = row.get<std::optional<QString>>("conflict")};
  // Whatever is damaged is as if it were not there: in doubt the user is asked.
  try {
    if (const auto body = row.get<std::optional<QString>>("request")) {
      parseJson(*body).at("payload");
      known.request = storedCareWrite(recordId(), *body, row.get<QString>("request_key"));
    }
    if (const auto remote = row.get<std::optional<QString>>("remote"))
      known.remote = CloudCareRecord::fromMap(parseJson(*remote));
  } catch (const std::exception& failure) {
    qWarning("what is known of the settings in the cloud cannot be read: %s", typeid(failure).name());
  }
  return known;
}

// Mostly they do already: then nothing is written.
void CloudPreferencesSync::agree(const CloudCareRecord& record, std::optional<qint64> generation) {
  store->database().run(
      "UPDATE cloud_mode_preferences SET remote = ?1, local = ?2, request = NULL, request_key = NULL, "
      "generation = ?3, conflict = NULL WHERE scope = ?4 AND baby_id = ?5 AND (remote IS NOT ?1 OR "
      "local IS NOT ?2 OR request IS NOT NULL OR generation IS NOT ?3 OR conflict IS NOT NULL)",
      writeJson(record.toMap()), carePreferencesText(record.payload), generation, store->scope.scope, babyId);
}

void CloudPreferencesSync::forgetRecord() {
  store->database().run(
      "UPDATE cloud_mode_preferences SET remote = NULL, request = NULL, request_key = NULL, "
      "generation = ?, conflict = NULL WHERE scope = ? AND baby_id = ?",
      store->restoreGeneration(), store->scope.scope, babyId);
}

void CloudPreferencesSync::setConflict(const QString& cloud) {
  store->database().run("UPDATE cloud_mode_preferences SET conflict = ? WHERE scope = ? AND baby_id = ?",
                        cloud, store->scope.scope, babyId);
}

std::optional<CloudPreferencesSync::Conflict> CloudPreferencesSync::conflict() {
  const auto waiting = row().conflict;
  if (!waiting) return {};
  return Conflict{*waiting, carePreferencesText(storedCarePreferences())};
}

// --- The baby's profile

// None also when it cannot be read: the settings do not depend on it.
std::optional<CloudBabyRecord> CloudPreferencesSync::baby() {
  const auto babies = CloudBabyStore(*store).babies();
  const auto known = std::ranges::find_if(babies, [&](const auto& one) { return one.baby.id == babyId; });
  return known == babies.end() ? std::nullopt : std::optional(*known);
}

void CloudPreferencesSync::updateBabyProjection() {
  guard();
  const auto known = baby();
  if (!known || (known->request && !known->wantsEditing())) return;

  const Json local = readSettings();
  const auto text = [&](const char* key) {
    return local.at(key).is_string() ? std::optional(local.at(key).get<QString>()) : std::nullopt;
  };
  const CloudBaby& shown = known->baby;
  CloudBabyInput input{text("baby_name").value_or(QString()).trimmed(),
                       text("baby_gender").value_or("unknown"), text("baby_birth_date"), text("due_date")};
  if (input.name.isEmpty() && !BabyProfile::isName(shown.name)) input.name = shown.name;
  const bool same = shown.name == input.name && shown.gender == input.gender &&
                    shown.birthDate == input.birthDate && shown.dueDate == input.dueDate;
  if (!input.name.isEmpty() && !same) CloudBabyStore(*store).editBaby(shown, input);
}

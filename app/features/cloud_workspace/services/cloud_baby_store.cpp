#include "features/cloud_workspace/services/cloud_baby_store.h"

#include "core/cloud/cloud_failure.h"
#include "core/db/records.h"

using namespace std::chrono_literals;

// --- Profiles

static void checkDates(const CloudBaby& baby) {
  for (const auto& date : {baby.birthDate, baby.dueDate})
    require(!date || date >= "1900-01-01", "invalid_baby");
  const QString lastToday = (CloudSyncStore::now() + 14h).toString().left(10);  // where the day begins first
  require(!baby.birthDate || baby.birthDate <= lastToday, "future_birth_date");
}

static CloudBaby checked(CloudBaby baby, const CloudBabyInput& input) {
  baby.name = input.name.trimmed();
  baby.gender = input.gender;
  baby.birthDate = input.birthDate;
  baby.dueDate = input.dueDate;
  try {
    baby = CloudBaby::fromMap(baby.toMap());
  } catch (const CloudFailure&) {  // it would blame the service
    throw CloudFailure("invalid_baby");
  }
  checkDates(baby);
  return baby;
}

std::vector<CloudBabyRecord> CloudBabyStore::babies() {
  std::vector<CloudBabyRecord> records;
  Statement row(store.database(), "SELECT * FROM cloud_baby WHERE scope = ? ORDER BY id", store.scope.scope);
  while (row.next())
    if (const auto record = readRecord<CloudBabyRecord>(row, "cloud_baby", &CloudBabyRecord::fromRow))
      records.push_back(*record);
  return records;
}

std::optional<CloudBabyRecord> CloudBabyStore::baby(const QString& id) {
  Statement row(store.database(), "SELECT * FROM cloud_baby WHERE scope = ? AND id = ?", store.scope.scope,
                id);
  if (!row.next()) return {};
  return CloudBabyRecord::fromRow(row);
}

void CloudBabyStore::requireOwnBaby(const QString& id) {
  const auto record = baby(id);
  require(record && record->baby.ownerId == store.scope.accountId, "read_only");
}

void CloudBabyStore::write(const CloudBabyRecord& record) {
  const auto& request = record.request;
  store.database().run(
      "INSERT OR REPLACE INTO cloud_baby (scope, id, snapshot, request, request_key, request_method) "
      "VALUES (?, ?, ?, ?, ?, ?)",
      store.scope.scope, record.baby.id, writeJson(record.baby.toMap()),
      request ? SqlValue(request->body) : SqlValue(), request ? SqlValue(request->key) : SqlValue(),
      request ? request->method : QString("POST"));
}

// --- For the user

CloudBabyRecord CloudBabyStore::createBaby(const CloudBabyInput& input) {
  const CloudBaby baby = checked({.id = newCloudID(), .ownerId = store.scope.accountId, .version = 1}, input);
  Transaction transaction(store.database());
  require(store.status().enabled, "consent_required");
  const auto record = CloudBabyRecord::creating(baby);
  write(record);
  transaction.commit();
  return record;
}

void CloudBabyStore::editBaby(const CloudBaby& shown, const CloudBabyInput& input) {
  Transaction transaction(store.database());
  store.requireNoRecovery();
  require(store.status().enabled, "consent_required");
  requireOwnBaby(shown.id);
  const auto record = baby(shown.id);
  require(!record->request || record->wantsEditing(), "baby_edit_pending");
  require(record->baby == shown, "local_version_conflict");
  const CloudBaby edited = checked(shown, input);
  write(record->isCreate() ? CloudBabyRecord::creating(edited) : CloudBabyRecord::editing(edited));
  transaction.commit();
}

void CloudBabyStore::retryBaby(const QString& id) {
  store.database().run("UPDATE cloud_baby SET error = NULL WHERE scope = ? AND id = ?", store.scope.scope,
                       id);
}

void CloudBabyStore::dropRefusedBabies(const QString& except) {
  store.database().run(
      "DELETE FROM cloud_baby WHERE scope = ?1 AND id <> ?2 AND request IS NOT NULL AND request_method = "
      "'POST' AND error IS NOT NULL AND id NOT IN (SELECT desired ->> 'baby_id' FROM cloud_journal WHERE "
      "scope = ?1 UNION ALL SELECT snapshot ->> 'baby_id' FROM cloud_draft WHERE scope = ?1)",
      store.scope.scope, except);
}

void CloudBabyStore::resolveBabyEdit(const CloudBabyRecord& record, const CloudBaby& current,
                                     bool keepLocal) {
  Transaction transaction(store.database());
  store.requireNoRecovery();
  require(record.request && !record.isCreate() && record.error == "version_conflict" &&
              current.id == record.baby.id && current.ownerId == store.scope.accountId,
          "invalid_request");
  const auto stored = baby(current.id);
  require(stored && stored->request && stored->request->key == record.request->key &&
              stored->error == record.error,
          "local_version_conflict");
  if (keepLocal) {
    require(store.status().enabled, "consent_required");
    CloudBaby edited = record.baby;
    edited.version = current.version;
    checkDates(edited);
    write(CloudBabyRecord::editing(edited));
  } else {
    write({.baby = current});
  }
  transaction.commit();
}

// --- For a pass

std::optional<CloudBabyRecord> CloudBabyStore::nextBaby(const CloudSyncLease& lease) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  store.requireNoRecovery();
  const auto all = babies();
  const auto next = std::ranges::find_if(all, [](const auto& one) { return one.request && !one.error; });
  return next == all.end() ? std::nullopt : std::optional(*next);
}

void CloudBabyStore::acknowledgeBaby(const CloudSyncLease& lease, const CloudBabyRecord& sent,
                                     const CloudBaby& returned) {
  CloudBaby expected = sent.baby;
  if (!sent.isCreate()) ++expected.version;
  Transaction transaction(store.database());
  store.checkLease(lease);
  require(returned == expected, "invalid_response");
  const int changed = store.database().run(
      "UPDATE cloud_baby SET snapshot = ?, request = NULL, request_key = NULL, error = NULL "
      "WHERE scope = ? AND id = ? AND request_key = ?",
      writeJson(returned.toMap()), store.scope.scope, returned.id, sent.request->key);
  require(changed == 1, "sync_paused");
  transaction.commit();
}

void CloudBabyStore::rejectBaby(const CloudSyncLease& lease, const CloudBabyRecord& sent,
                                const QString& code) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  store.database().run("UPDATE cloud_baby SET error = ? WHERE scope = ? AND id = ? AND request_key = ?", code,
                       store.scope.scope, sent.baby.id, sent.request->key);
  transaction.commit();
}

void CloudBabyStore::createLostBabies(const CloudSyncLease& lease, const std::vector<CloudBaby>& all) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  for (const auto& record : babies()) {
    CloudBaby baby = record.baby;
    const bool known = std::ranges::any_of(all, [&](const auto& one) { return one.id == baby.id; });
    if (known || record.isCreate() || baby.ownerId != store.scope.accountId) continue;
    baby.version = 1;
    write(CloudBabyRecord::creating(baby));
  }
  transaction.commit();
}

void CloudBabyStore::cacheBabies(const CloudSyncLease& lease, const std::vector<CloudBaby>& all) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  // A creation whose id is taken came after another machine's, or the baby is somebody else's by now.
  store.database().run(
      "UPDATE cloud_baby SET request = NULL, request_key = NULL, error = NULL "
      "WHERE scope = ? AND request_method = 'POST' AND error = 'version_conflict'",
      store.scope.scope);
  Json ids = Json::array();
  for (const auto& baby : all) ids.push_back(baby.id);
  store.database().run(
      "DELETE FROM cloud_baby WHERE scope = ? AND request IS NULL AND id NOT IN (SELECT value FROM "
      "json_each(?))",
      store.scope.scope, writeJson(ids));
  for (const auto& baby : all)  // what did not change is not written: others would load it anew
    store.database().run(
        "INSERT INTO cloud_baby (scope, id, snapshot) VALUES (?, ?, ?) ON CONFLICT (scope, id) DO UPDATE "
        "SET snapshot = excluded.snapshot WHERE request IS NULL AND snapshot <> excluded.snapshot",
        store.scope.scope, baby.id, writeJson(baby.toMap()));
  transaction.commit();
}

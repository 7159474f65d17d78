/*
 * Plays the part of the cloud service that keeps babies. Their owner may change them, while
 * members of a family that shares a baby may only read it. Every write passes through the same
 * validation, and edits must name the version they are based on, so that two devices can't
 * overwrite each other unnoticed.
 */
#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"

using namespace std::chrono_literals;

// An empty role means that the account doesn't belong to the family.
bool sharedWith(const ServiceState& state, const QString& babyId, const QString& accountId) {
  return std::ranges::any_of(state.families, [&](const auto& one) {
    return one.second.babyId == babyId && !one.second.roleOf(accountId).isEmpty();
  });
}

const CloudBaby& ownBaby(const ServiceState& state, const QString& id, const QString& accountId) {
  const auto found = state.babies.find(id);
  const bool own = found != state.babies.end() && found->second.ownerId == accountId;
  // A stranger gets the same answer as for a baby that doesn't exist. Only family members, who can
  // see it anyway, are told that it is read-only.
  if (!own && !sharedWith(state, id, accountId)) throw Refusal{404, "not_found"};
  if (!own) throw Refusal{403, "read_only"};
  return found->second;
}

static Json listBabies(ServiceState& state, const ServiceCall& call) {
  Json babies = Json::array();
  for (const auto& [id, baby] : state.babies)
    if (baby.ownerId == call.accountId() || sharedWith(state, id, call.accountId()))
      babies.push_back(baby.toMap());
  return {{"babies", babies}};
}

static CloudBaby valid(const CloudBaby& baby) {
  // At 12:00 UTC on 1 November, adding 14 hours gives 2 November, so a birth date already reached
  // in the easternmost zones passes. Dates are compared as text, which works because the year
  // comes first. A due date may lie in the future.
  const QString today = (Instant::now() + 14h).toUtc().toString().left(10);  // wherever it is latest
  for (const auto& date : {baby.birthDate, baby.dueDate})
    if (date && *date < "1900-01-01") throw Refusal{400, "invalid_baby"};
  if (baby.birthDate && *baby.birthDate > today) throw Refusal{400, "future_birth_date"};
  try {
    // The application's own parser has the last word on the remaining rules, and its failure
    // becomes a refusal.
    return CloudBaby::fromMap(baby.toMap());
  } catch (const CloudFailure&) {
    throw Refusal{400, "invalid_baby"};
  }
}

// The id, owner and version come from the caller, so a body can't set the owner or version by
// itself.
static CloudBaby babyIn(const CloudMap& from, const QString& id, const QString& ownerId, qint64 version) {
  return valid({.id = id,
                .ownerId = ownerId,
                .name = from.text("name"),
                .gender = from.text("gender"),
                .version = version,
                .birthDate = from.textOrNone("birth_date"),
                .dueDate = from.textOrNone("due_date")});
}

static Json createBaby(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_baby");
  from.requireKeys({"id", "name", "gender", "birth_date", "due_date"});
  const CloudBaby baby = babyIn(from, from.id("id"), call.accountId(), 1);
  // The device picks the id. If it is already in use, by whatever account, emplace leaves the
  // stored baby untouched.
  if (!state.babies.emplace(baby.id, baby).second) throw Refusal{409, "version_conflict"};
  return baby.toMap();
}

static Json editBaby(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_baby");
  from.requireKeys({"name", "gender", "birth_date", "due_date", "base_version"});
  const qint64 version = ownBaby(state, call.id(), call.accountId()).version;
  // An edit based on version 3 is saved as version 4; a second edit still based on 3 is then
  // refused.
  if (from.integer("base_version") != version) throw Refusal{409, "version_conflict"};
  return (state.babies[call.id()] = babyIn(from, call.id(), call.accountId(), version + 1)).toMap();
}

std::vector<ServiceRoute> babyRoutes() {
  return {
      {"GET /v1/babies", listBabies},
      {"POST /v1/babies", createBaby},
      {"PUT /v1/babies/*", editBaby},
  };
}

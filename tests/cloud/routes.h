#pragma once
#include "cloud/cloud_service.h"

// A request that has been let in.
struct ServiceCall {
  const ServiceRequest& request;
  std::vector<QString> ids;           // what the path has in place of each * and #
  ServiceSession* session = nullptr;  // none where nobody needs to be signed in
  Json body;                          // of a write

  QString id() const { return ids.at(0); }
  QString accountId() const { return session->accountId; }
};

enum class For {
  nobody,   // a session is refused
  anyone,   // with a session or without
  account,  // whoever is signed in
  leaver    // also a session that has expired, or whose account is being deleted
};

// A route gives what it answers, or throws a Refusal. A CloudFailure while it reads the request is one too.
struct ServiceRoute {
  const char* line;  // "POST /v1/journal/*/trash": each * an id, each # a number or a word
  Json (*answer)(ServiceState& state, const ServiceCall& call);
  For whom = For::account;
  bool onceOnly = true;  // a write with a key: it is done once, however often it arrives
  ServiceReply (*file)(ServiceState& state,
                       const ServiceCall& call) = nullptr;  // where no JSON comes or goes
};

// One file for each family.
std::vector<ServiceRoute> accountRoutes();
std::vector<ServiceRoute> babyRoutes();
std::vector<ServiceRoute> careRoutes();
std::vector<ServiceRoute> familyRoutes();
std::vector<ServiceRoute> exportRoutes();
std::vector<ServiceRoute> communityRoutes();
std::vector<ServiceRoute> journalRoutes();
std::vector<ServiceRoute> knowledgeRoutes();
std::vector<ServiceRoute> mediaRoutes();
std::vector<ServiceRoute> writingRoutes();

void loadGuides(ServiceState& state);

ServiceAccount& accountOf(ServiceState& state, const QString& email);  // made when there is none
QByteArray openSession(ServiceState& state, const ServiceSession& device);

QByteArray randomToken();                                                    // 43 characters
QByteArray headerOf(const ServiceRequest& request, const QByteArray& name);  // empty when there is none
ServiceReply fileReply(const ServiceRequest& request, const QByteArray& bytes,
                       const QByteArray& type);  // or the part that was asked for
inline QString asText(Instant time) { return time.toUtc().toString(); }

bool sharedWith(const ServiceState& state, const QString& babyId, const QString& accountId);
const CloudBaby& ownBaby(const ServiceState& state, const QString& id, const QString& accountId);
bool mayRead(const ServiceState& state, const CloudJournal& entry, const QString& accountId);
void eraseMediaOf(ServiceState& state, const ServiceEntry& entry);
const CloudJournal& keep(ServiceState& state, CloudJournal entry);  // as its next version
void announce(ServiceState& state, const QString& entryId, const QStringList& accounts);

// Gives the reply when the program's own reader takes it: a fault of ours must not look like one of the
// program.
template<class Reader>
Json proven(Json reply, Reader read) {
  try {
    read(reply);
  } catch (const UserFailure& failure) {
    qFatal("the service would answer wrongly: %s", qPrintable(writeJson(reply)));
  }
  return reply;
}

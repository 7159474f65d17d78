#pragma once
#include <QUrlQuery>
#include <list>
#include <random>

#include "cloud/service_state.h"
#include "core/cloud/cloud_session.h"
#include "core/cloud/cloud_transport.h"

struct ServiceRequest {
  QByteArray method;
  QString path;
  QUrlQuery query;
  CloudHeaders headers;  // names in lower case
  QByteArray body;
};

struct ServiceReply {
  int status = 200;
  CloudHeaders headers{{"Content-Type", "application/json"}};
  QByteArray body;

  // How it travels.
  std::chrono::milliseconds delay{};
  bool lost = false;             // the connection breaks instead
  std::optional<qsizetype> cut;  // it breaks after so many bytes of the body
  qsizetype drip = 0;            // so many bytes a second

  static ServiceReply ofProxy(int status) {  // which stands before the service, and has pages of its own
    return {.status = status, .headers = {{"Content-Type", "text/html"}}, .body = "<html>"};
  }
};

struct ServiceRoute;
struct ServiceCall;

// Thrown by a route.
struct Refusal {
  int status;
  const char* code;
};

// What a test has happen to one request.
class NextRequest {
 public:
  NextRequest& refuse(int status, const char* code);
  NextRequest& answer(ServiceReply reply);  // instead of ours
  NextRequest& change(std::function<void(Json& reply)> edit);
  NextRequest& delay(std::chrono::milliseconds time);
  NextRequest& loseReply();                          // done, but nobody hears of it
  NextRequest& loseRequest();                        // it never comes to the service
  NextRequest& twice();                              // it comes to the service a second time
  NextRequest& during(std::function<void()> event);  // before the answer has arrived
  NextRequest& cut(qsizetype bytes);
  NextRequest& drip(qsizetype bytes = 1);

 private:
  friend class CloudService;
  QByteArray start;
  std::vector<std::function<void(ServiceReply&)>> steps;
  bool instead = false, comesAgain = false;
};

// A small cloud service for trying the program's cloud features: as strict as a real one, kept in memory. It
// neither waits nor knows a network: ServiceTransport and ServiceServer carry its replies.
//
//   service.next("GET /v1/knowledge/").delay(5s).cut(1000);
class CloudService {
 public:
  static constexpr const char *region = "tandri-staging", *emailCode = "000000";
  static constexpr const char* password = "one for all tests";  // of accounts that nobody registered

  CloudService();

  ServiceReply handle(const ServiceRequest& request);
  NextRequest& next(const QByteArray& start);  // the next request that begins so, and only that one

  // From now on nobody hears of a request before it comes a second time.
  void loseFirstReplies() { unheard.emplace(); }

  // All of these at random, until it is calm again. Whoever waits for delays moves the clock.
  void storm(unsigned seed);
  void calm();

  void restore(ServiceState backup);  // the service has lost what came after this copy of its state

  void forget(const QString& careRecord) { state.forgottenCareRecords.insert(careRecord); }  // a deleted one

  // One more device of the account, which is made when there is none.
  CloudSession signIn(const QString& email, const QString& deviceName = "Windows PC");

  // As if another device had done it.
  CloudJournal writeEntry(const QString& email, const QString& body);
  CloudJournal changeEntry(const QString& id, const Json& changes);  // members of its map

  QString addMedia(const QString& email,
                   const QByteArray& bytes);  // a PNG or an MP4, processed; gives its id

  // What others have written in the community: everything in community.json, or one post, whose id it gives.
  void openCommunity();
  QString post(const QString& author, const QString& body, int photos = 0);

  // What only a faulty program does; empty at the end of each test.
  const QStringList& complaints() const { return faults; }
  void complain(const QString& fault);

  ServiceState state;
  QString origin = "https://service.example";
  std::vector<ServiceRequest> requests;  // all that came

 private:
  ServiceReply answer(const ServiceRequest& request);
  ServiceReply answerOnce(const ServiceRequest& request, const ServiceRoute& route, const ServiceCall& call);

  NextRequest inStorm(const ServiceRequest& request);

  std::list<NextRequest> script;
  std::optional<std::set<QByteArray>> unheard;  // what came already
  std::optional<std::mt19937> weather;
  std::list<ServiceRequest> astray;
  QStringList faults;
};

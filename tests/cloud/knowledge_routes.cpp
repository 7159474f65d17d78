/*
 * Loads the guides in three languages into ServiceState and answers with those of one locale and
 * the catalog revision. loadGuides() must run before the first request, since a locale that is not
 * in state.guides is refused.
 */
#include <QFile>

#include "cloud/routes.h"
#include "features/knowledge/models/stage_guide.h"
#include "support/test_app.h"

void loadGuides(ServiceState& state) {
  for (const char* language : {"zh-Hans", "zh-Hant", "en"}) {
    QFile file(testsFolder() + "/cloud/guides/" + language + ".json");
    if (!file.open(QFile::ReadOnly)) qFatal("no guides in %s", qPrintable(file.fileName()));
    Json& guides = state.guides[language] = parseJson(file.readAll());
    for (Json& guide : guides) {
      guide["locale"] = guide["resolved_locale"] = language;
      StageGuide::fromMap(guide);  // a fault of ours must not look like one of the program
    }
  }
}

static Json knowledgeBundle(ServiceState& state, const ServiceCall& call) {
  const QUrlQuery& query = call.request.query;
  const auto guides = state.guides.find(query.queryItemValue("locale"));
  if (guides == state.guides.end()) throw Refusal{400, "invalid_locale"};
  qint64 known = 0;
  if (query.hasQueryItem("since_revision")) {
    known = query.queryItemValue("since_revision").toLongLong();
    // Text that is no number becomes 0 and is refused here too.
    if (known <= 0) throw Refusal{400, "invalid_revision"};
  }
  // With revision 4 in force, since_revision 4 gives an empty list; 3 gives the whole list, not
  // just the differences.
  const bool unchanged = known == state.catalogRevision;
  return {{"catalog_revision", state.catalogRevision},
          {"unchanged", unchanged},
          {"articles", unchanged ? Json::array() : guides->second}};
}

std::vector<ServiceRoute> knowledgeRoutes() {
  return {{"GET /v1/knowledge/bundle", knowledgeBundle, For::nobody}};
}

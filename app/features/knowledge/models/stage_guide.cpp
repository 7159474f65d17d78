/*
 * Reads stage guides from JSON, writes them back under the same keys, and picks the guide for a
 * day. Each fromMap wraps its object in Members, which throws StageGuideError with the error
 * string of that type when the object or one of its members does not fit. A guide reads its nested
 * lists through the fromMap of their elements, so one bad element fails the whole guide and
 * nothing half read comes out.
 */
#include "features/knowledge/models/stage_guide.h"

namespace {

// Reads the members of one object. Null counts as missing.
struct Members {
  // Only a reference, so the object that is read has to outlive this.
  const Json& map;
  const char* error;

  Members(const Json& map, const char* error) : map(map), error(error) { require(map.is_object()); }

  void require(bool valid) const {
    if (!valid) throw StageGuideError(error);
  }
  const Json* find(const char* key) const {
    const auto found = map.find(key);
    return found == map.end() || found->is_null() ? nullptr : &*found;
  }
  // The fallback serves a missing member only: one of another type throws even where a fallback is
  // given. An empty string passes, unlike in filledText.
  QString text(const char* key, const std::optional<QString>& otherwise = {}) const {
    const Json* value = find(key);
    require(value ? value->is_string() : otherwise.has_value());
    return value ? value->get<QString>() : *otherwise;
  }
  QString filledText(const char* key) const {
    const QString value = text(key);
    require(!value.isEmpty());
    return value;
  }
  // A number with a fraction part, even 3.0, is not taken as an integer and throws.
  qint64 integer(const char* key, std::optional<qint64> otherwise = {}) const {
    const Json* value = find(key);
    require(value ? value->is_number_integer() : otherwise.has_value());
    return value ? value->get<qint64>() : *otherwise;
  }
  // A missing list is read as an empty one, while anything else that is no array throws. What an
  // element throws passes through with its own error, such as invalid_care_point inside a guide.
  template<class T>
  QList<T> list(const char* key, T (*read)(const Json&)) const {
    const Json* value = find(key);
    require(!value || value->is_array());
    QList<T> list;
    if (value)
      for (const Json& element : *value) list += read(element);
    return list;
  }
  // Elements that are no strings do not throw here but are kept as their JSON text, so the number
  // 5 becomes "5".
  QStringList texts(const char* key) const {
    return list<QString>(key, [](const Json& element) {
      return element.is_string() ? element.get<QString>() : writeJson(element);
    });
  }
};

template<class T>
Json listOf(const QList<T>& elements) {
  Json list = Json::array();
  for (const T& element : elements) {
    // Has to be decided when compiling, as QString has no toMap for the other branch.
    if constexpr (std::is_same_v<T, QString>)
      list.push_back(element);
    else
      list.push_back(element.toMap());
  }
  return list;
}

}  // namespace

StageCarePoint StageCarePoint::fromMap(const Json& map) {
  const Members from(map, "invalid_care_point");
  return {from.text("category"), from.text("title"), from.text("body")};
}
Json StageCarePoint::toMap() const { return {{"category", category}, {"title", title}, {"body", body}}; }

StageChecklistItem StageChecklistItem::fromMap(const Json& map) {
  const Members from(map, "invalid_checklist_item");
  return {from.filledText("id"), from.filledText("label")};
}
Json StageChecklistItem::toMap() const { return {{"id", id}, {"label", label}}; }

StageSourceRef StageSourceRef::fromMap(const Json& map) {
  const Members from(map, "invalid_source_ref");
  return {from.filledText("name"), from.text("url", "")};
}
Json StageSourceRef::toMap() const {
  Json map{{"name", name}};
  // Left out when empty, which fromMap reads back as the same empty string.
  if (!url.isEmpty()) map["url"] = url;
  return map;
}

StageGuide StageGuide::fromMap(const Json& map) {
  const Members from(map, "invalid_stage_guide");
  return {.slug = from.text("slug"),
          .stage = from.text("stage"),
          .minDay = from.integer("min_day"),
          .maxDay = from.integer("max_day"),
          .sortOrder = from.integer("sort_order", 0),
          .version = from.integer("version", 1),
          .locale = from.text("locale", "zh-Hans"),
          .resolvedLocale = from.text("resolved_locale", "zh-Hans"),
          .stageLabel = from.text("stage_label"),
          .title = from.text("title"),
          .summary = from.text("summary"),
          .sizeAnalogy = from.text("size_analogy", ""),
          .babyChanges = from.texts("baby_changes"),
          .carePoints = from.list("care_points", StageCarePoint::fromMap),
          .checklist = from.list("checklist", StageChecklistItem::fromMap),
          .redFlags = from.texts("red_flags"),
          .actionDeeplink = from.text("action_deeplink", ""),
          .tags = from.texts("tags"),
          .sources = from.list("sources", StageSourceRef::fromMap),
          .reviewedAt = from.text("reviewed_at", "")};
}

Json StageGuide::toMap() const {
  Json map{{"slug", slug},
           {"stage", stage},
           {"min_day", minDay},
           {"max_day", maxDay},
           {"sort_order", sortOrder},
           {"version", version},
           {"locale", locale},
           {"resolved_locale", resolvedLocale},
           {"stage_label", stageLabel},
           {"title", title},
           {"summary", summary}};
  if (!sizeAnalogy.isEmpty()) map["size_analogy"] = sizeAnalogy;
  map["baby_changes"] = listOf(babyChanges);
  map["care_points"] = listOf(carePoints);
  map["checklist"] = listOf(checklist);
  map["red_flags"] = listOf(redFlags);
  map["action_deeplink"] = actionDeeplink;
  map["tags"] = listOf(tags);
  map["sources"] = listOf(sources);
  map["reviewed_at"] = reviewedAt;
  return map;
}

// The first guide whose range holds the day wins, both ends included. With ranges 0 to 6, 7 to 13
// and 20 to 27, day 13 gets the second and day 30 the last, while day 15, in the gap, gets the
// first, as does a day below 0. This counts on guides sorted by day.
std::optional<StageGuide> matchStageGuide(const QList<StageGuide>& guides, std::optional<qint64> day) {
  if (guides.isEmpty()) return {};
  if (!day) return guides.first();
  for (const auto& guide : guides)
    if (guide.minDay <= day && day <= guide.maxDay) return guide;
  return day >= guides.first().minDay && day > guides.last().maxDay ? guides.last() : guides.first();
}

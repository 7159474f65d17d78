/*
 * Turns a mode into versioned JSON text and back. Decoding takes a cloud mode only with both scope
 * and baby filled, and throws a UserFailure for other modes or versions.
 */
#include "features/profile/models/app_mode.h"

#include "core/json/json.h"
#include "core/l10n/app_text.h"
#include "core/runtime/failure.h"

QString AppMode::encode() const {
  Json json{{"version", 1}, {"mode", cloud() ? "cloud" : "local"}};
  if (cloud()) {
    json["scope"] = *scope;
    json["baby"] = baby.value_or(QString());
  }
  return writeJson(json);
}

AppMode AppMode::decode(const QString& text) {
  const Json json = parseJson(text);
  // The object test comes first because value() throws on other JSON types. A missing version
  // becomes null, which is not 1.
  if (json.is_object() && json.value("version", Json()) == 1) {
    const Json mode = json.value("mode", Json());
    if (mode == "local") return {};
    const auto filled = [&](const char* key) {
      const auto found = json.find(key);
      return found != json.end() && found->is_string() && !found->get_ref<const std::string&>().empty();
    };
    if (mode == "cloud" && filled("scope") && filled("baby"))
      return {json.at("scope").get<QString>(), json.at("baby").get<QString>()};
  }
  throw UserFailure(AppText::translate("模式设置无法读取"));
}

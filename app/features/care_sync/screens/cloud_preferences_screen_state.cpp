/*
 * Lets the user compare the settings of this machine with those in the cloud and keep one of the
 * two sets. The waiting conflict is parsed into both sets, and the rows and the number of
 * differences come from comparing the texts the user would read. The choice is handed to the sync
 * together with the conflict it was made for.
 */
#include "features/care_sync/screens/cloud_preferences_screen_state.h"

#include "features/account/widgets/cloud_error.h"
#include "features/care_sync/providers/cloud_preferences_provider.h"
#include "features/care_sync/services/care_preferences.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"

CloudPreferencesScreenState::CloudPreferencesScreenState()
    : LoadingScreenState(cloudPreferencesConflictProvider) {
  // Switching `showsAll` emits this signal as well, so the rows follow both the conflict and the
  // switch.
  connect(this, &ScreenState::changed, this, &CloudPreferencesScreenState::showRows);
  showRows();
}

bool CloudPreferencesScreenState::locked() { return !watch(cloudPreferencesSyncProvider); }

std::optional<CloudPreferencesSync::Conflict> CloudPreferencesScreenState::seen() {
  return watch(cloudPreferencesConflictProvider).valueOr({});
}

bool CloudPreferencesScreenState::missing() {
  const auto conflict = seen();
  return conflict && conflict->cloud == CloudPreferencesSync::historyMissing;
}

// --- The two sets

static QString textOf(const CarePreference& setting, const Json& value) {
  const std::string_view key = setting.key;
  if (value.is_boolean()) return value.get<bool>() ? AppText::translate("开启") : AppText::translate("关闭");
  if (key == "baby_gender")
    return value == "boy"    ? AppText::translate("男宝宝")
           : value == "girl" ? AppText::translate("女宝宝")
                             : AppText::translate("未设置");
  // Must stay before the next case, which takes whatever is not 0 for the second choice: a missing
  // value would look as if it had been chosen.
  if (value.is_null() || value == "") return AppText::translate("未设置");  // a contact that was cleared
  if (key == "tandri_home_destination")
    return value == 0 ? AppText::translate("回忆") : AppText::translate("今天");
  return value.is_string() ? value.get<QString>() : writeJson(value);
}

struct CloudPreferencesScreenState::Sets {
  Json here = Json::object(), cloud;  // null when the cloud has none

  Json valueHere(const CarePreference& setting) const { return here.value(setting.key, Json()); }
  Json valueInCloud(const CarePreference& setting) const {
    return cloud.is_object() ? cloud.value(setting.key, Json()) : Json();
  }
  bool differ(const CarePreference& setting) const {  // for the user: not set is as good as not known
    return textOf(setting, valueHere(setting)) != textOf(setting, valueInCloud(setting));
  }
};

CloudPreferencesScreenState::Sets CloudPreferencesScreenState::sets() {
  // Both sets stay empty then, so no setting differs. This also keeps the marker for a missing
  // history from being parsed as if it were a record.
  if (!choosing()) return {};
  const auto conflict = seen();
  const Json record = parseJson(conflict->cloud);
  // If the cloud's side is not an object, its set stays null: cloudUsable() is false, and its
  // settings read as not set.
  return {parseJson(conflict->local), record.is_object() ? record.at("payload") : Json()};
}

int CloudPreferencesScreenState::all() const { return int(carePreferences.size()); }
bool CloudPreferencesScreenState::cloudUsable() { return sets().cloud.is_object(); }

int CloudPreferencesScreenState::different() {
  const Sets both = sets();
  return int(std::ranges::count_if(carePreferences, [&](const auto& one) { return both.differ(one); }));
}

void CloudPreferencesScreenState::showRows() {
  const Sets both = sets();
  std::vector<ListRows::Row> next;
  for (const auto& setting : carePreferences)
    if (showsAll || both.differ(setting))
      next.push_back({QString(setting.key), [both, setting] {
                        return QVariantMap{{"title", AppText::translate(setting.label)},
                                           {"here", textOf(setting, both.valueHere(setting))},
                                           {"cloud", textOf(setting, both.valueInCloud(setting))}};
                      }});
  rows.show(std::move(next));
}

// --- The choice

Job<> CloudPreferencesScreenState::resolve(bool useRemote) {
  // The copied pointer keeps this sync alive during the wait, even if the provider makes another
  // one meanwhile.
  const auto sync = read(cloudPreferencesSyncProvider);
  const auto shown = seen();
  if (working() || !sync || !shown) co_return;
  const auto work = startWork();
  try {
    co_await sync->run(CloudPreferencesSync::Choice{useRemote, *shown});
    // Reached only when the choice went through; a failure skips it and is shown instead.
    holderOf(cloudAutoSyncProvider).schedule();
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}

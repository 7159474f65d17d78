/*
 * Reads the shared settings from the preferences of this machine, and turns such settings into a
 * text that can be compared, both by walking one fixed list of keys.
 */
#include "features/care_sync/services/care_preferences.h"

#include "core/runtime/preferences.h"

const std::array<CarePreference, 16> carePreferences{{
    {"baby_name", QT_TR_NOOP("宝宝昵称")},
    {"baby_gender", QT_TR_NOOP("宝宝性别")},
    {"baby_birth_date", QT_TR_NOOP("出生日期")},
    {"due_date", QT_TR_NOOP("预产期")},
    {"hospital_name", QT_TR_NOOP("医院")},
    {"hospital_phone", QT_TR_NOOP("医院电话")},
    {"postpartum_start_date", QT_TR_NOOP("产后开始日期")},
    {"postpartum_visit_reminder_enabled", QT_TR_NOOP("产后复诊提醒")},
    {"reminder_enabled", QT_TR_NOOP("固定胎动提醒")},
    {"reminder_hour", QT_TR_NOOP("提醒小时")},
    {"reminder_minute", QT_TR_NOOP("提醒分钟")},
    {"smart_enabled", QT_TR_NOOP("智能提醒")},
    {"abnormal_enabled", QT_TR_NOOP("异常提醒")},
    {"abnormal_hour", QT_TR_NOOP("异常提醒小时")},
    {"pattern_enabled", QT_TR_NOOP("规律提醒")},
    {"tandri_home_destination", QT_TR_NOOP("启动页面")},
}};

Json storedCarePreferences() {
  const auto& preferences = Preferences::instance();
  Json settings = Json::object();
  for (const auto& [key, label] : carePreferences) {
    // The ending of the key decides: one such as due_date is read as a date and given as an ISO
    // day, or as null when there is none.
    if (QLatin1String(key).endsWith(QLatin1String("_date"))) {
      const auto date = preferences.date(key);
      settings[key] = date ? Json(date->toString(Qt::ISODate)) : Json();
    } else {
      settings[key] = preferences.value(key);
    }
  }
  return settings;
}

QString carePreferencesText(const Json& settings) {
  Json all = Json::object();
  // Keys outside the list are dropped and absent ones become null, so {} and {"due_date": null}
  // give the same text.
  for (const auto& [key, label] : carePreferences) all[key] = settings.value(key, Json());
  return writeJson(all);
}

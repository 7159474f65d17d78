#pragma once

// Under which kind the rows of each record table travel as cloud records.
struct CloudCareTableKind {
  const char* table;
  const char* kind;
};
inline constexpr CloudCareTableKind cloudCareTableKinds[] = {
    {"session", "fetal_movement"},
    {"fetal_growth_record", "fetal_growth"},
    {"baby_feeding_record", "feeding"},
    {"baby_diaper_record", "diaper"},
    {"baby_sleep_check_record", "sleep_check"},
    {"mother_care_record", "mother_care"},
    {"baby_sleep_record", "sleep"},
    {"baby_measurement_record", "measurement"},
    {"baby_daily_record", "daily"},
    {"baby_supplement_plan", "supplement_plan"},
};

/*
 * Holds two fixed lists of dishes, one for pregnancy and one for the time after birth, as
 * constants that need no loading.
 */
#pragma once
#include <array>

#include "core/l10n/app_text.h"

// Simple dishes for the mother.
struct MotherRecipe {
  // Both are source texts marked with QT_TR_NOOP; they must go through a translation when shown.
  const char* title;
  const char* description;
};

inline constexpr std::array<MotherRecipe, 4> pregnancyRecipes{{
    {QT_TR_NOOP("番茄牛肉豆腐汤"), QT_TR_NOOP("牛肉提供铁和蛋白质，豆腐补充钙，番茄让口味更清爽。")},
    {QT_TR_NOOP("三文鱼蔬菜糙米饭"), QT_TR_NOOP("适合想补充优质蛋白和 DHA 的一餐，鱼类要充分加热。")},
    {QT_TR_NOOP("菠菜鸡蛋全麦面"), QT_TR_NOOP("叶酸、蛋白质和碳水都有，胃口一般时也比较好入口。")},
    {QT_TR_NOOP("酸奶燕麦水果杯"), QT_TR_NOOP("偏轻食，适合加餐；如血糖管理中，水果量按医生建议调整。")},
}};

inline constexpr std::array<MotherRecipe, 4> postpartumRecipes{{
    {QT_TR_NOOP("鸡肉青菜小米粥"), QT_TR_NOOP("温和、容易入口，补充蛋白质和水分，适合恢复期清淡一餐。")},
    {QT_TR_NOOP("鲫鱼豆腐蔬菜汤"), QT_TR_NOOP("偏补水和蛋白质，汤不必过油，哺乳期先观察宝宝和妈妈反应。")},
    {QT_TR_NOOP("牛肉时蔬面"), QT_TR_NOOP("补充铁、蛋白质和碳水，适合需要体力恢复的一餐。")},
    {QT_TR_NOOP("燕麦鸡蛋牛奶羹"), QT_TR_NOOP("适合作为早餐或加餐，兼顾蛋白质、钙和膳食纤维。")},
}};

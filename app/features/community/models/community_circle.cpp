#include "features/community/models/community_circle.h"

#include "core/l10n/app_text.h"

QString communityCircleForStage(const QString& stage, std::optional<qint64> babyDay) {
  if (stage == "pregnancy") return "pregnancy";
  if (stage == "postpartum") return "mother";
  return babyDay >= 365 ? "toddler" : babyDay >= 90 ? "infant" : "newborn";
}

QString communityCircleLabel(const QString& circle) {
  static constexpr std::pair<const char*, const char*> labels[]{
      {"pregnancy", QT_TR_NOOP("孕期圈")}, {"newborn", QT_TR_NOOP("新生儿")},
      {"infant", QT_TR_NOOP("小月龄")},    {"toddler", QT_TR_NOOP("大宝宝")},
      {"mother", QT_TR_NOOP("妈妈身心")},  {"night_treehole", QT_TR_NOOP("深夜树洞")}};
  for (const auto& [id, label] : labels)
    if (circle == id) return AppText::translate(label);
  return AppText::translate("全部");
}

/*
 * Checks words for circles and tags against the lists in the header, chooses a circle for a stage,
 * and gives both kinds of word a label to show.
 */
#include "features/community/models/community_circle.h"

#include <algorithm>

#include "core/l10n/app_text.h"

bool isCommunityCircle(const QString& circle) {
  return std::ranges::find(communityCircles, circle) != communityCircles.end();
}
bool isCommunityTag(const QString& tag) {
  return std::ranges::find(communityTags, tag) != communityTags.end();
}

QString communityCircleForStage(const QString& stage, std::optional<qint64> babyDay) {
  if (stage == "pregnancy") return "pregnancy";
  if (stage == "postpartum") return "mother";
  // An empty optional is less than any number, so an unknown day gives "newborn". Day 89 is still
  // "newborn", 90 to 364 are "infant", and 365 is the first of "toddler".
  return babyDay >= 365 ? "toddler" : babyDay >= 90 ? "infant" : "newborn";
}

using Label = std::pair<const char*, const char*>;

template<size_t n>
static QString labelOf(const QString& word, const Label (&labels)[n], const char* otherwise) {
  for (const auto& [id, label] : labels)
    if (word == id) return AppText::translate(label);
  // Reached by "all", by the empty tag and by any unknown word, as none of them is in the tables.
  return AppText::translate(otherwise);
}

QString communityCircleLabel(const QString& circle) {
  // The macro only marks the texts for translation; `labelOf()` translates at each call.
  static constexpr Label labels[]{
      {"pregnancy", QT_TR_NOOP("孕期圈")}, {"newborn", QT_TR_NOOP("新生儿")},
      {"infant", QT_TR_NOOP("小月龄")},    {"toddler", QT_TR_NOOP("大宝宝")},
      {"mother", QT_TR_NOOP("妈妈身心")},  {"night_treehole", QT_TR_NOOP("深夜树洞")}};
  return labelOf(circle, labels, QT_TR_NOOP("全部"));
}

QString communityTagLabel(const QString& tag) {
  static constexpr Label labels[]{{"experience", QT_TR_NOOP("经验分享")},
                                  {"question", QT_TR_NOOP("求助问答")},
                                  {"treehole", QT_TR_NOOP("心情树洞")},
                                  {"feeding", QT_TR_NOOP("喂养辅食")},
                                  {"gear", QT_TR_NOOP("好物避坑")}};
  return labelOf(tag, labels, QT_TR_NOOP("不限标签"));
}

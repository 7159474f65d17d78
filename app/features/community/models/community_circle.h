#pragma once
#include <QString>
#include <array>
#include <optional>

// What a post belongs to, and of which kind it is, in the order in which they are offered.
inline constexpr auto communityCircles = std::to_array<const char*>(
    {"all", "pregnancy", "newborn", "infant", "toddler", "mother", "night_treehole"});
inline constexpr auto communityTags =
    std::to_array<const char*>({"", "experience", "question", "treehole", "feeding", "gear"});

bool isCommunityCircle(const QString& circle);
bool isCommunityTag(const QString& tag);

QString communityCircleForStage(const QString& stage, std::optional<qint64> babyDay);
QString communityCircleLabel(const QString& circle);
QString communityTagLabel(const QString& tag);

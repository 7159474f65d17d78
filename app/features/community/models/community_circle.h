#pragma once
#include <QString>
#include <optional>

// The circles of the community: "pregnancy", "newborn", "infant", "toddler", "mother", "night_treehole", and
// "all" of them.

QString communityCircleForStage(const QString& stage, std::optional<qint64> babyDay);
QString communityCircleLabel(const QString& circle);

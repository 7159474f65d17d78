#pragma once
#include <QString>

// An idea for a text may bring a milestone along, which goes with it when another idea is chosen. What the
// user has typed stays.
class SuggestedMilestone {
 public:
  QString next(const QString& now, const QString& suggested) {
    if (!now.trimmed().isEmpty() && now != given) return now;
    return given = suggested;
  }

 private:
  QString given;
};

#pragma once
#include <QString>
#include <optional>

// How this installation is used: locally, or bound to one cloud workspace and one cloud baby.
struct AppMode {
  std::optional<QString> scope, baby;

  bool cloud() const { return scope.has_value(); }
  QString encode() const;
  static AppMode decode(const QString& text);  // fails on anything but a mode

  bool operator==(const AppMode&) const = default;
};

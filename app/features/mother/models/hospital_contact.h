#pragma once
#include <QString>

// The hospital or obstetrics contact that the user keeps at hand.
struct HospitalContact {
  QString name, phone;  // as entered, empty when not set

  QString displayName() const;
  QString normalizedPhone() const;  // as it is dialled
  bool hasPhone() const { return !normalizedPhone().isEmpty(); }
  bool operator==(const HospitalContact&) const = default;
};

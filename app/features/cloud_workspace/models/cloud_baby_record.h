#pragma once
#include "core/cloud/cloud_baby.h"
#include "core/cloud/cloud_write.h"
#include "core/db/column_map.h"

// A baby's profile in the workspace, and the request for it that the service has not confirmed yet.
struct CloudBabyRecord {
  CloudBaby baby;  // with a request: as it will be, still with the version before
  std::optional<CloudWrite> request;
  std::optional<QString> error;  // why the service refused the request

  static CloudBabyRecord creating(const CloudBaby& baby);
  static CloudBabyRecord editing(const CloudBaby& baby);
  static CloudBabyRecord fromRow(const Columns& row);

  bool isCreate() const { return request && request->method == "POST"; }
  bool isRefusedCreation() const { return isCreate() && error; }
  // Refused for what it says, so that another request may do: after a version conflict the user chooses
  // first.
  bool wantsEditing() const { return error && (isCreate() || error != "version_conflict"); }

  bool operator==(const CloudBabyRecord&) const = default;
};

#pragma once
#include "core/db/local_records_notifier.h"
#include "features/care_sync/services/cloud_preferences_sync.h"

// For the workspace and the baby with which the program is used. Empty while it is used locally, or while the
// account signed in is another one. Who waits for it keeps a copy of the pointer.
extern const DerivedProvider<std::shared_ptr<CloudPreferencesSync>> cloudPreferencesSyncProvider;

// What waits for the user to choose, if anything does.
class CloudPreferencesConflictNotifier
    : public DatabaseNotifier<std::optional<CloudPreferencesSync::Conflict>> {
 public:
  CloudPreferencesConflictNotifier() : DatabaseNotifier({"cloud_mode_preferences"}) {}

 private:
  std::optional<CloudPreferencesSync::Conflict> readDatabase() override;
};
extern const Provider<CloudPreferencesConflictNotifier> cloudPreferencesConflictProvider;

#pragma once
#include "core/state/async_notifier.h"
#include "features/profile/models/care_stage.h"

// A request to show the tab 0 to 4. The shell takes it and empties the slot, so the same request works twice.
inline const StateProvider<std::optional<int>> shellTabProvider;

inline const StateProvider<int> recordsSubTabProvider{0};
inline const StateProvider<std::optional<QString>> communityJumpCircleProvider;

// None until a stage has been chosen.
class CareStageNotifier : public AsyncNotifier<std::optional<CareStage>> {
 public:
  void save(CareStage stage);

 protected:
  Job<std::optional<CareStage>> load() override;
};
extern const Provider<CareStageNotifier> careStageProvider;

// Where the shell opens: 1 on "今天", 0 on "回忆".
class HomeDestinationNotifier : public AsyncNotifier<int> {
 public:
  void save(int destination);

 protected:
  Job<int> load() override;
};
extern const Provider<HomeDestinationNotifier> homeDestinationProvider;

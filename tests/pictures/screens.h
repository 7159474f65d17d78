#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_workspace/models/cloud_journal.h"
#include "features/profile/models/care_stage.h"

// The screens of which pictures are taken, filled as a user would fill them. A new one joins by a line in the
// file of its feature. Where the screen has a property "press", the button with that text is pressed first.
using Screens = QList<QPair<const char*, std::function<std::unique_ptr<ScreenState>()>>>;

Screens shellScreens();
Screens pregnancyScreens();
Screens motherScreens();
Screens parentingScreens();
Screens journalScreens();
Screens accountScreens();
Screens syncScreens();
Screens cloudCareScreens();
Screens cloudModeScreens();
Screens cloudMediaScreens();
Screens familyScreens();
Screens exportScreens();
Screens writingScreens();
Screens communityScreens();

// What several of them begin with.
std::unique_ptr<ScreenState> shell(std::optional<CareStage> stage, int tab = 0);
void storeSession(int kicks);
void storeGuides();
const CloudJournal& signInToAlbum();  // to a service whose account has written this entry with photos

// Holds a value in place of what would be loaded.
template<class Notifier, class T>
void give(const Provider<Notifier>& provider, T value) {
  struct Given : Notifier {
    explicit Given(T value) { this->setData(std::move(value)); }
    void make() override {}
  };
  Container::root().override(provider, [value] { return std::make_unique<Given>(value); });
}

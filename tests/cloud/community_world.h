#pragma once
#include "cloud/service_transport.h"
#include "core/cloud/cloud_sign_in.h"
#include "core/runtime/app_lifecycle.h"
#include "features/community/screens/community_composer_state.h"
#include "support/test_app.h"
#include "support/test_clock.h"

// The program of one member of the community, without a window, and the service that it talks to. At the end
// the service must have nothing to complain of.
struct CommunityWorld {
  CommunityWorld();
  ~CommunityWorld();

  TestClock clock{"2025-03-01T03:30"};
  TestApp app;
  CloudService service;
  std::shared_ptr<CloudSignIn> cloud;     // of the member
  AppLifecycle::DesktopDialog elsewhere;  // is the focus: there is no window for it

  void until(const std::function<bool()>& condition);  // time passes when nothing else happens
  void settle();                                       // until nothing happens any more
  QString question() const;                            // the title of the one that is asked; else empty
  void answer(bool agree);
  void choose(const QStringList& files);  // in the dialog for files

  // Opens a page as the program does; it lives as long as its route.
  template<class State, class... Values>
  State& open(Values&&... values) {
    auto screen = std::make_unique<State>(std::forward<Values>(values)...);
    State& state = *screen;
    app.navigator.showSheet(std::move(screen));
    return state;
  }
  CommunityComposerState& compose();  // once its draft is there
};

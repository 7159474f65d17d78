#pragma once
#include "core/navigation/navigator.h"

// The pages that show what is in the cloud. Their routes are named "/cloud/…".
struct CloudRouteObserver {
  static bool hasCloudRoutes();
  static std::vector<Route*> endingRoutes();  // what goes with the session: the account page stays
  static void closeCloudRoutes();
};

/*
 * Finds the open cloud pages by route name and closes them with whatever lies above them.
 */
#include "features/account/services/cloud_route_observer.h"

#include <algorithm>

static bool isCloudRoute(const Route* route) { return route->name.startsWith("/cloud/"); }

bool CloudRouteObserver::hasCloudRoutes() {
  return std::ranges::any_of(Navigator::instance().routes(), isCloudRoute);
}

// Also what was opened on top of them.
std::vector<Route*> CloudRouteObserver::endingRoutes() {
  const auto& routes = Navigator::instance().routes();
  auto first = std::ranges::find_if(routes, isCloudRoute);
  // Of "/home", "/cloud/account", "/cloud/x" only the last is returned. Without a cloud route the
  // result is empty.
  if (first != routes.end() && ((*first)->name == "/cloud/account" || (*first)->first())) ++first;
  return {first, routes.end()};
}

void CloudRouteObserver::closeCloudRoutes() {
  const auto routes = endingRoutes();
  // From the top down, over a copy that closing cannot disturb.
  for (auto route = routes.rbegin(); route != routes.rend(); ++route) (*route)->close();
}

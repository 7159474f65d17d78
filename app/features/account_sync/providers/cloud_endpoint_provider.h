#pragma once
#include <QUrl>
#include <optional>

#include "core/state/provider.h"

struct CloudEndpoint {
  QUrl base;
  QString region;

  bool operator==(const CloudEndpoint&) const = default;
};

// None: this build knows no cloud service.
inline const StateProvider<std::optional<CloudEndpoint>> cloudEndpointProvider;

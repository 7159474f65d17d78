#pragma once
#include "core/cloud/cloud_api.h"

// None: this build knows no cloud service.
extern const StateProvider<std::optional<CloudEndpoint>> cloudEndpointProvider;

// Empty without an endpoint. Who waits for its answers keeps a copy of the pointer.
extern const DerivedProvider<std::shared_ptr<CloudApi>> cloudApiProvider;

#pragma once
#include "cloud/cloud_service.h"

// One file for each family of routes. A route gives what it answers, or throws a Refusal.
Json knowledgeBundle(ServiceState& state, const ServiceRequest& request);

void loadGuides(ServiceState& state);

#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_family/models/cloud_family_operation.h"

// Changes a family and tells on this page how that ended; whether it is confirmed. It goes on without the
// page.
Job<bool> runFamilyAction(ViewState& page, CloudFamilyOperation operation);
Job<bool> retryFamilyAction(ViewState& page, QString key);  // the change that is kept

// Only one change is kept at a time: whoever wants the next one is told before a form for it is filled in.
bool mayChangeFamily(const ViewState& page);

// Tells on this page that something to do with families has failed; nobody when the account has gone
// meanwhile.
void tellFamilyFailure(const ViewState& page, const std::exception& failure);

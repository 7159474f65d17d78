#pragma once
#include <QVariant>

#include "core/async/job.h"

// Signs the user in and brings the records into the cloud; done when its pages are closed.
Job<QVariant> openCloudModeSetup();

// Whether it does the second part already. Until then no text promises that signing in starts the sync.
inline constexpr bool setupStartsSync = false;

#pragma once
#include <QVariantMap>

#include "features/parenting/services/parenting_repository.h"

// A day's sleep and feeds for the day strip: { spans, feeds, events }. Moments are fractions of the day as
// the clock shows them, also on a day of 23 or 25 hours.
QVariantMap babyRhythm(const ParentingData& data, QDate day, Instant now);

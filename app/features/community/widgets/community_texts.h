#pragma once
#include "features/community/models/cloud_community.h"

// An account's name there, on one line. One that nobody could see counts as none.
QString communityName(QString chosen);

// How views name whoever has written something, and when: { author, initial, date }.
QVariantMap communityByline(const QString& authorName, Instant time);

// What they have written, all of it. Hundreds of empty or short lines would only push away what others have
// to say.
QString communityBody(QString text);

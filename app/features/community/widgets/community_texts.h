#pragma once
#include "features/community/models/cloud_community.h"

// How views name whoever has written something, and when: { author, initial, date }.
QVariantMap communityByline(const QString& authorName, Instant time);

// What they have written. Hundreds of empty lines would only push away what others have to say.
QString communityBody(QString text);

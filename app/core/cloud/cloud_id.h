#pragma once
#include <QString>

// Whether this is an id as the cloud writes them: a UUID in lower case that is not all zeros.
bool cloudID(const QString& text);
QString newCloudID();

#pragma once
#include <QStringList>

// Whether this is an id as the cloud writes them: a UUID in lower case that is not all zeros.
bool cloudID(const QString& text);
QString newCloudID();
// The same wherever the same is named, in the form of a new one.
QString cloudIDOf(const QStringList& names);

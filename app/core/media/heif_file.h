#pragma once
#include "core/media/picture_file.h"

// HEIC and AVIF, as phones write them.
bool isHeifFile(const QByteArray& bytes);
Picture readHeifFile(const QByteArray& bytes);

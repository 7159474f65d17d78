#pragma once
#include "core/media/picture_file.h"

// The pixels of a photo that the user has chosen, as readPicture() gives them. One that cannot be taken is
// Refused. Takes time, beside the UI thread.
Picture readChosenPhoto(QByteArray bytes, QSize needed = {});

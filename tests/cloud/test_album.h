#pragma once
#include "cloud/cloud_service.h"

// Adds an entry with photos of some hills and a video at its end, as another device of the account would.
CloudJournal writeAlbum(CloudService& service, const QString& email, int photos = 3,
                        const QString& body = "![鸭子](media:1)\n早上在公园，她一直笑。\n![](media:2)");

#pragma once
#include <QString>

// What the program needs of the machine before anything else can start. Throws when something is missing.
void initializeDesktopRuntime();

QString applicationFolder();  // of the user's data
QString databasesFolder();

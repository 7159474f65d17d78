#pragma once

// What the program needs of the machine before anything else can start. Throws when something is missing.
void initializeDesktopRuntime();

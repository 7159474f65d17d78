#pragma once
#include "engine/engine.h"

// Gives the application library the native services of the desktop.
void registerPlugins(Engine& registry);

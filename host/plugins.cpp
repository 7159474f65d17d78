/*
 * Asks the engine for a registrar under each native service's fixed name and hands it to the
 * function that registers that service.
 */
#include "plugins.h"

#include "engine/plugins.h"

void registerPlugins(Engine& registry) {
  registerFileDialogs(registry.registrarFor("FileDialogs"));
  registerSecureStorage(registry.registrarFor("SecureStorage"));
  registerVideoLibraries(registry.registrarFor("VideoLibraries"));
  registerVideoOutput(registry.registrarFor("VideoOutput"));
  registerSharing(registry.registrarFor("Sharing"));
  registerUrlOpening(registry.registrarFor("UrlOpening"));
}

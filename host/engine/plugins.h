#pragma once

// The native services of the desktop. The application library reaches all of them through Qt, so there is
// nothing to register here.
struct PluginRegistrar {};

inline void registerFileDialogs(PluginRegistrar) {}
inline void registerSecureStorage(PluginRegistrar) {}
inline void registerVideoLibraries(PluginRegistrar) {}
inline void registerVideoOutput(PluginRegistrar) {}
inline void registerSharing(PluginRegistrar) {}
inline void registerUrlOpening(PluginRegistrar) {}

/*
 * Defines the one provider object, whose address keys its holder.
 */
#include "core/runtime/preferences_provider.h"

const Provider<PreferencesHolder> preferencesProvider;

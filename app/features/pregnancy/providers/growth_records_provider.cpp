/*
 * Defines the shared provider through which the growth records are reached.
 */
#include "features/pregnancy/providers/growth_records_provider.h"

const Provider<GrowthRecordsNotifier> growthRecordsProvider;

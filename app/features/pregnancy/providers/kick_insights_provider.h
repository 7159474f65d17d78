/*
 * Declares the insights, which are as asynchronous as the sessions behind them.
 */
#pragma once
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/services/kick_insights_service.h"

extern const DerivedProvider<AsyncValue<KickInsights>> kickInsightsProvider;

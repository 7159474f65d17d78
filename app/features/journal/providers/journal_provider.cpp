#include "features/journal/providers/journal_provider.h"

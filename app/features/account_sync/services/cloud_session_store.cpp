/*
 * Answers that no session is stored; saving and clearing finish at once and change nothing.
 */
#include "features/account_sync/services/cloud_session_store.h"

QString cloudInstallationId() { return {}; }
Job<std::optional<CloudSession>> CloudSessionStore::read(CloudEndpoint, IsCurrent) { co_return std::nullopt; }
Job<> CloudSessionStore::save(CloudSession, IsCurrent) { co_return; }
Job<> CloudSessionStore::clear(std::optional<CloudSession>) { co_return; }
const Provider<CloudSessionStore> cloudSessionStoreProvider;

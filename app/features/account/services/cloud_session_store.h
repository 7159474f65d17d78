#pragma once
#include "core/async/turns.h"
#include "core/cloud/cloud_session.h"
#include "core/state/provider.h"

// Known to the service as this installation's name; made once.
QString cloudInstallationId();

// Not before the first sign-in. Until then the keyring holds nothing of ours, and nobody is asked to open it.
bool hasCloudInstallationId();

// Whether a session should be in the keyring, perhaps that of another program: no keyring is asked.
bool expectsCloudSession();

// Keeps the session in the system's keyring, bound to this installation and to one service. One that was to
// be removed never comes back: the removal is announced in the preferences first. Operations take their turn.
class CloudSessionStore : public Node {
 public:
  using IsCurrent = std::function<bool()>;  // whether whoever asked still wants it

  Job<std::optional<CloudSession>> read(CloudEndpoint endpoint, IsCurrent isCurrent);
  Job<> save(CloudSession session, IsCurrent isCurrent);
  Job<> clear(std::optional<CloudSession> only = {});  // none: whatever is kept

 private:
  void make() override {}
  Job<> replace(CloudSession session, IsCurrent isCurrent);
  Job<> wipe();

  Turns turns;
};
extern const Provider<CloudSessionStore> cloudSessionStoreProvider;

#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/state/provider.h"

// Sends the pieces of photos and videos, over no other network than the user allows. This platform cannot
// promise that, so it sends none; one that can puts its own exchange here.
class CloudChunkExchange : public Node {
 public:
  virtual Job<Json> send(std::shared_ptr<CloudSignIn> cloud, CloudCall piece, bool allowCellular);

 private:
  void make() override {}
};
extern const Provider<CloudChunkExchange> cloudChunkExchangeProvider;

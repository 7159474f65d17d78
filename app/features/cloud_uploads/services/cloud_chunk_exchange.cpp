/*
 * Fails every call at once with "upload_network_unsupported", before a byte goes out.
 */
#include "features/cloud_uploads/services/cloud_chunk_exchange.h"

Job<Json> CloudChunkExchange::send(std::shared_ptr<CloudSignIn>, CloudCall, bool) {
  throw CloudFailure("upload_network_unsupported");
}
const Provider<CloudChunkExchange> cloudChunkExchangeProvider;

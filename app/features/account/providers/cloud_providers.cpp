/*
 * Supplies the endpoint this build was given and the client that talks to it. An origin that does
 * not validate leaves the endpoint empty, and then there is no client either. Sessions the client
 * reports as rejected go on to the account provider, which ends them.
 */
#include "features/account/providers/cloud_providers.h"

#include "core/cloud/cloud_build.h"
#include "features/account/providers/cloud_account_provider.h"

static std::optional<CloudEndpoint> endpointOfBuild() {
  try {
    return CloudEndpoint::validate(CloudBuild::givenOrigin, "tandri-staging");
  } catch (const CloudFailure&) {
    return {};
  }
}
const StateProvider<std::optional<CloudEndpoint>> cloudEndpointProvider{endpointOfBuild()};

const DerivedProvider<std::shared_ptr<CloudApi>> cloudApiProvider{[](Observer& reader) {
  const auto endpoint = reader.watch(cloudEndpointProvider);
  if (!endpoint) return std::shared_ptr<CloudApi>();
  const auto api = std::make_shared<CloudApi>(
      *endpoint, holderOf(cloudTransportProvider),
      CloudApi::Options{.sendsDeviceDetails = true, .checksRestoreGeneration = true});
  // With the holder as context, the connection ends with whichever of the two goes first.
  QObject::connect(api.get(), &CloudApi::sessionRejected, &holderOf(cloudAccountProvider),
                   [](const CloudSession& session, const CloudFailure& failure) {
                     holderOf(cloudAccountProvider).rejectSession(session, failure);
                   });
  return api;
}};

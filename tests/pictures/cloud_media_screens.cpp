/*
 * Builds the pictures of the full-size cloud media page from one album on a service inside the
 * test. signInToAlbum() is also usable from elsewhere; it writes the album once and signs in anew
 * on each call. page() then collects the attachments of the album and opens the screen at the
 * wanted index.
 */
#include "cloud/service_transport.h"
#include "cloud/test_album.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_media/screens/cloud_media_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "pictures/screens.h"

static constexpr auto address = "mei@example.com";
// Created on first use and kept until the program ends, so the pictures here share its state.
static CloudService& service() {
  static CloudService service;
  return service;
}

const CloudJournal& signInToAlbum() {
  static const CloudJournal album = writeAlbum(service(), address, 4);
  goOnline(service());
  give(cloudAccountProvider, CloudAccountState{.session = service().signIn(address), .verified = true});
  return album;
}

static std::unique_ptr<ScreenState> page(int index, const char* refused = nullptr) {
  const CloudJournal& album = signInToAlbum();
  std::vector<CloudAttachment> media;
  // Keeps the order of mediaIds, which the index relies on. An id that the service does not know
  // makes at() throw.
  for (const QString& id : album.mediaIds) media.push_back(*service().state.media.at(id).attachment);
  // Has to be prepared before the screen is constructed and can send its request.
  if (refused) service().next("POST /v1/media/").refuse(404, refused);
  return std::make_unique<CloudMediaScreenState>(read(cloudWorkspaceProvider)->scope.scope, album, media,
                                                 index);
}

Screens cloudMediaScreens() {
  return {
      {"cloud_photo", [] { return page(1); }},
      {"cloud_photo_refused", [] { return page(2, "not_found"); }},
      {"cloud_video", [] { return page(4); }},
  };
}

/*
 * Builds the named pictures of the cloud account page: signed out, registering, busy, signed in,
 * being deleted and with leftover credentials. The builders differ in the account state, the
 * receipt and the text for "press" that they hand to page(). It puts the endpoint, account and
 * receipt into shared providers and then constructs the screen, which therefore meets them from
 * its first read. Nothing is set up until the function of a picture is called.
 */
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/screens/cloud_account_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "pictures/screens.h"

static constexpr auto accountId = "3f0c9a52-7d1e-4b86-9a53-5d2f8c417e90";
// A negative count lies in the future: hoursAgo(-24 * 30) is 30 days from now, which keeps the
// session from being expired.
static Instant hoursAgo(int hours) { return Instant::now() - std::chrono::hours(hours); }

// The receipt has three cases: none at all, one without a status (a default CloudDeletionReceipt)
// and one with a status.
static std::unique_ptr<ScreenState> page(CloudAccountState account, const char* press = nullptr,
                                         std::optional<CloudDeletionReceipt> receipt = {}) {
  cloudEndpointProvider.set(CloudEndpoint::validate("https://cloud.example", "here"));
  give(cloudAccountProvider, std::move(account));
  // Given even when it is empty, so a receipt from an earlier picture does not stay in the shared
  // provider.
  give(cloudDeletionReceiptProvider, std::move(receipt));
  auto screen = std::make_unique<CloudAccountScreenState>();
  screen->setProperty("press", press);
  return screen;
}

static CloudAccountState signedIn() {
  const CloudSession session{accountId, QString(43, 'a'), "here", "https://cloud.example",
                             hoursAgo(-24 * 30)};
  return {.session = session, .verified = true};
}

static std::unique_ptr<ScreenState> filledAccount() {
  // One baby belongs to the signed-in account and one to somebody else, so the page has both kinds
  // to show.
  give(cloudBabiesProvider, std::vector<CloudBaby>{{.id = "1", .ownerId = accountId, .name = "豆豆"},
                                                   {.id = "2", .ownerId = "another", .name = "小满"}});
  give(cloudDeviceSessionsProvider, std::vector<CloudDeviceSession>{
                                        {"1", "Windows PC", "unknown", "1.0.0+13", hoursAgo(0), true},
                                        {"2", "妈妈的平板", "android", "1.0.0+13", hoursAgo(30), false},
                                    });
  return page(signedIn(), "设备与会话");
}

static std::unique_ptr<ScreenState> anotherAccount() {
  // Saved before filledAccount() constructs the screen. The stored scope is just 64 letters,
  // chosen apart from the account that signs in.
  holderOf(appModeProvider).save({.scope = QString(64, 'a'), .baby = accountId});
  return filledAccount();
}

static std::unique_ptr<ScreenState> deletion() {
  // The times follow each other: requested five hours ago, live data cleaned one hour ago, and the
  // purge still 100 hours ahead because its count is negative.
  return page({.locked = true}, nullptr,
              CloudDeletionReceipt{.status = CloudDeletionStatus{.accountId = accountId,
                                                                 .state = "processing",
                                                                 .requestedAt = hoursAgo(5),
                                                                 .purgeAfter = hoursAgo(-100),
                                                                 .liveDataCleanedAt = hoursAgo(1)}});
}

Screens accountScreens() {
  return {
      {"account_signed_out",
       [] { return page({.message = [] { return CloudFailure("email_credentials_invalid").message(); }}); }},
      {"account_register", [] { return page({}, "注册账户"); }},
      {"account_busy", [] { return page({.busy = true}); }},
      {"account_signed_in", filledAccount},
      {"account_another", anotherAccount},
      {"account_deletion", deletion},
      {"account_deletion_unanswered", [] { return page({.locked = true}, nullptr, CloudDeletionReceipt()); }},
      {"account_residue", [] { return page({.locked = true, .credentialResidue = true}); }},
  };
}

/*
 * Shows the devices signed in to the account and signs them out on request. Each change runs
 * show(), which builds the rows from known(). Both revoking methods ask the user, send the request
 * and then call retry(), which invalidates the provider so that the list is read again. The
 * revoking flag makes busy() true for that time, and this holds the shown list still.
 */
#include "features/account/widgets/device_sessions.h"

#include "features/account/providers/cloud_account_provider.h"
#include "ui/dialogs/message_dialog_state.h"

// The list is read anew whenever somebody looks at it.
DeviceSessions::DeviceSessions() {
  // Only a list left from an earlier look is dropped; without a value there is nothing out of
  // date.
  if (read(cloudDeviceSessionsProvider).value) retry();
  connect(this, &ViewState::changed, this, &DeviceSessions::show);
  show();
}

bool DeviceSessions::busy() { return revoking || watch(cloudAccountProvider).valueOr({}).busy; }
bool DeviceSessions::loading() { return watch(cloudDeviceSessionsProvider).loading || busy(); }

QString DeviceSessions::failure() {
  const auto devices = watch(cloudDeviceSessionsProvider);
  if (!devices.failed()) return {};
  try {
    // The provider holds the failure as an exception pointer, so it is thrown again to get at its
    // message.
    std::rethrow_exception(devices.error);
  } catch (const std::exception& failure) {
    return AppText::translate("设备列表暂时无法读取：{0}", {messageOf(failure, tr("操作未完成，请重试"))});
  }
}

// What was read last stays in view while something is being done with the account.
const std::vector<CloudDeviceSession>& DeviceSessions::known() {
  const auto devices = watch(cloudDeviceSessionsProvider);
  // Without a value, or while busy, the earlier copy is returned. The reference is to a member
  // that a later call may overwrite.
  if (!busy() && devices.value) last = *devices.value;
  return last;
}

// An empty list gives false, since all_of holds for no elements. The current device alone gives
// false too, and one more device gives true.
bool DeviceSessions::hasOthers() { return !std::ranges::all_of(known(), &CloudDeviceSession::isCurrent); }

static QVariantMap content(const CloudDeviceSession& device) {
  return {{"id", device.id},
          {"name", device.deviceName},
          {"title",
           device.isCurrent ? AppText::translate("{0}（当前设备）", {device.deviceName}) : device.deviceName},
          {"details",
           AppText::translate("{0} · {1}\n最近活动 {2}", {device.platform, device.appVersion,
                                                          device.lastSeenAt.toString("yyyy-MM-dd HH:mm")})},
          {"current", device.isCurrent}};
}

void DeviceSessions::show() {
  std::vector<ListRows::Row> next;
  // A failure empties the rows, though last keeps its devices. Each row's function holds its own
  // copy of the device, because last may change before it is called.
  if (failure().isEmpty())
    for (const auto& device : known()) next.push_back({device.id, [device] { return content(device); }});
  rows.show(std::move(next));
}

void DeviceSessions::retry() { invalidate(cloudDeviceSessionsProvider); }

void DeviceSessions::setRevoking(bool on) {
  revoking = on;
  emit changed();
}

void DeviceSessions::tellFailure(const std::exception& failure) {
  setRevoking(false);
  snackBars()->show(messageOf(failure, tr("操作未完成，请重试")));
  const auto* told = dynamic_cast<const CloudFailure*>(&failure);
  if (told && told->code == "session_not_found") retry();  // it is gone: the list is out of date
}

Job<> DeviceSessions::revoke(QString id, QString name) {
  // Taken before the question, so the request goes out with the session that was there when the
  // user chose to revoke.
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  const auto api = read(cloudApiProvider);
  if (!api || !session) co_return;
  const bool agreed = co_await confirm([name] {
    return Question{tr("退出此设备？"),
                    AppText::translate("将撤销“{0}”上的登录凭证。该设备重新使用前需要再次登录。", {name}),
                    tr("退出")};
  });
  if (!agreed) co_return;
  setRevoking(true);
  try {
    co_await api->revokeDeviceSession(*session, id);
    // Before retry(), because known() takes no new list while revoking is set.
    setRevoking(false);
    retry();
    snackBars()->show(tr("该设备已退出登录。"));
  } catch (const std::exception& failure) {
    tellFailure(failure);
  }
}

Job<> DeviceSessions::revokeOthers() {
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  const auto api = read(cloudApiProvider);
  if (!api || !session) co_return;
  const bool agreed = co_await confirm([] {
    return Question{tr("退出其他设备？"), tr("其他已登录设备会立即失去云端访问权限，当前设备保持登录。"),
                    tr("退出其他设备")};
  });
  if (!agreed) co_return;
  setRevoking(true);
  try {
    // No ids are sent. The service returns how many were signed out, and that number goes into the
    // message.
    const qint64 count = co_await api->revokeOtherDeviceSessions(*session);
    setRevoking(false);
    retry();
    snackBars()->show(AppText::translate("已退出 {0} 台其他设备。", {count}));
  } catch (const std::exception& failure) {
    tellFailure(failure);
  }
}

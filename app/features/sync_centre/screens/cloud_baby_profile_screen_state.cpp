/*
 * Shows one baby's profile from the workspace data and lets its owner change it, send a waiting
 * request again, or settle a version conflict. A conflict takes two steps: readCloudProfile
 * fetches the service's profile and ties it to the request it was read for, then resolve applies
 * the user's choice to that pair. The cloud sync provider is run once a change is stored that has
 * to be sent.
 */
#include "features/sync_centre/screens/cloud_baby_profile_screen_state.h"

#include "core/cloud/cloud_failure.h"
#include "core/navigation/navigator.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/sync_centre/screens/cloud_baby_dialog_state.h"
#include "ui/dialogs/message_dialog_state.h"

std::optional<CloudBabyRecord> CloudBabyProfileScreenState::record() { return data().baby(babyId); }

// --- What it shows

bool CloudBabyProfileScreenState::own() {
  // The store is reached only after a record was found. Callers that test own() first rely on this
  // when they use their record without a check.
  const auto known = record();
  return known && known->baby.ownerId == store()->scope.accountId;
}

static QVariantMap textsOf(const std::optional<CloudBaby>& baby) {
  if (!baby) return {};
  const QString none = AppText::translate("未设置");
  return {{"name", baby->name},
          {"gender", baby->gender == "boy"    ? AppText::translate("男孩")
                     : baby->gender == "girl" ? AppText::translate("女孩")
                                              : none},
          {"birthDate", baby->birthDate.value_or(none)},
          {"dueDate", baby->dueDate.value_or(none)}};
}

QVariantMap CloudBabyProfileScreenState::profile() {
  const auto known = record();
  return textsOf(known ? std::optional(known->baby) : std::nullopt);
}

QString CloudBabyProfileScreenState::pending() {
  const auto known = record();
  if (!known || !known->request) return {};
  return known->error ? CloudFailure(*known->error).message() : tr("档案待同步，原请求已保留。");
}

bool CloudBabyProfileScreenState::editable() {
  const auto known = record();
  // A waiting request blocks editing unless the record itself wants it.
  return own() && (!known->request || known->wantsEditing());
}
bool CloudBabyProfileScreenState::sendable() {
  const auto known = record();
  // A request without an error passes too, as an empty optional differs from the text. A version
  // conflict has to be resolved instead.
  return own() && known->request && known->error != "version_conflict";
}
bool CloudBabyProfileScreenState::conflicting() {
  const auto known = record();
  return own() && known->error == "version_conflict" && !known->isCreate();
}

// None once that request has been replaced: the choice would be about another one.
std::optional<CloudBaby> CloudBabyProfileScreenState::current() {
  const auto known = record();
  const bool fits = lastRead && known && known->request && known->request->key == lastRead->requestKey;
  return fits ? std::optional(lastRead->baby) : std::nullopt;
}
QVariantMap CloudBabyProfileScreenState::cloudProfile() { return textsOf(current()); }

// --- What can be done

Job<> CloudBabyProfileScreenState::edit() {
  const auto known = record();
  if (!known) co_return;
  const QVariant stored =
      co_await Navigator::instance().showDialog(std::make_unique<CloudBabyDialogState>(scope, known->baby));
  if (stored.toBool()) holderOf(cloudSyncProvider).run();
}

void CloudBabyProfileScreenState::sendAgain() {
  if (perform([this](auto& store) { CloudBabyStore(store).retryBaby(babyId); }))
    holderOf(cloudSyncProvider).run();
}

Job<> CloudBabyProfileScreenState::readCloudProfile() {
  const auto known = record();
  if (busy() || !known || !known->request) co_return;
  // Lives until the coroutine ends, also when the call throws.
  const auto work = startWork();
  try {
    const auto babies = co_await cloud().api->babies(cloud().session);
    const auto found = std::ranges::find(babies, babyId, &CloudBaby::id);
    if (found == babies.end()) throw CloudFailure("not_found");
    // The key is that of the request seen before the wait. If another has taken its place
    // meanwhile, current() gives nothing and the profile just read is not offered.
    lastRead = {*found, known->request->key};
  } catch (const std::exception& failure) {
    if (!locked()) cloudError(*this, failure);
  }
}

Job<> CloudBabyProfileScreenState::resolve(bool keepLocal) {
  // Both are copied before the question, so what gets resolved is what the user saw, even if the
  // data changes while the dialog is open.
  const auto known = record();
  const auto chosen = current();
  if (!known || !chosen) co_return;
  const bool agreed = co_await confirm([keepLocal] {
    return keepLocal
               ? Question{tr("提交本机这份档案？"),
                          tr("使用刚查看的云端版本再次提交；如果家人又有修改，会再次提示冲突。")}
               : Question{tr("采用云端档案？"), tr("放弃这份尚未提交的档案修改。日记与照护记录不会删除。")};
  });
  const bool resolved = agreed && perform([&](auto& store) {
                          CloudBabyStore(store).resolveBabyEdit(*known, *chosen, keepLocal);
                        });
  // Adopting the cloud's profile gives up the local change, so no run is started for it.
  if (resolved && keepLocal) holderOf(cloudSyncProvider).run();
}

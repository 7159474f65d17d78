/*
 * Finds the baby in the cloud to which the records of this machine belong, and carries out the
 * move. decide() reads the babies and goes straight on to begin() once a selection is settled;
 * otherwise the page asks, and activate() takes over from there. begin() wraps move(), which does
 * the steps in order, and turns a failure into a text and a selection for the next try. They share
 * selection, which the page shows, and babyId, with which the running move works.
 */
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/cloud_import/services/cloud_import_store.h"
#include "features/cloud_mode/models/same_baby.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/providers/due_date_provider.h"

CloudModeSetupScreenState::CloudModeSetupScreenState() : nickname(read(babyProfileProvider).displayName()) {
  decide();
}

// --- Which baby

// A session of an earlier start is checked first: without an answer, nobody knows which babies there are. Nor
// without the workspace, which is away while the account is being checked.
Job<std::vector<CloudBaby>> CloudModeSetupScreenState::ask() {
  const auto cloud = cloudSignIn();
  require(cloud != nullptr, "session_expired");
  co_await cloud->api->verify(cloud->session);
  const auto babies = co_await cloud->api->babies(cloud->session);
  require(read(cloudWorkspaceProvider) != nullptr, "session_changed");
  co_return babies;
}

std::vector<CloudBaby> CloudModeSetupScreenState::own() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  // Without a value from the cloud this is empty, and only babies stored on this machine are
  // found.
  std::vector<CloudBaby> all = watch(inCloud).valueOr({});
  // The cloud's list is the base. A stored baby that it lacks is added, and one with an open
  // request replaces the cloud's, which does not have that change yet. Without a request the
  // cloud's stands.
  for (const auto& record : CloudBabyStore(*store).babies())
    if (record.isRefusedCreation())
      continue;  // it is written anew
    else if (const auto known = std::ranges::find(all, record.baby.id, &CloudBaby::id); known == all.end())
      all.push_back(record.baby);
    else if (record.request)
      *known = record.baby;
  // Babies of other accounts are not offered, as confirmBaby would refuse them.
  std::erase_if(all, [&](const CloudBaby& baby) { return baby.ownerId != store->scope.accountId; });
  return all;
}

// The service has refused to make it.
bool CloudModeSetupScreenState::isGone(const QString& id) {
  return read(cloudWorkspaceProvider) &&
         std::ranges::none_of(own(), [&](const CloudBaby& baby) { return baby.id == id; });
}

// The date tells apart what has the same name, and says why there is a question at all.
static QString labelOf(const CloudBaby& baby) {
  if (baby.birthDate) return baby.name + " · " + *baby.birthDate;
  return baby.dueDate ? baby.name + " · " + AppText::translate("预产期") + ' ' + *baby.dueDate : baby.name;
}

QVariantList CloudModeSetupScreenState::options() {
  QVariantList options;
  for (const auto& baby : own()) options += QVariantMap{{"value", baby.id}, {"label", labelOf(baby)}};
  return options << QVariantMap{{"value", newBaby}, {"label", tr("建立宝宝档案")}};
}

QString CloudModeSetupScreenState::reason() {
  if (doubtful) return tr("账户里宝宝的昵称或日期与这台设备上的不同，请确认是不是同一位。");
  // When the page asks with one baby or none, and no doubt about it, a reading or a move has
  // failed: there is nothing to choose, only to try again.
  return own().size() > 1 ? tr("检测到账户下已有多个宝宝档案，选好后所有记录会自动同步。")
                          : tr("同步暂未完成，本机记录仍安全保留，请重试。");
}

// None: only the user knows.
std::optional<QString> CloudModeSetupScreenState::obvious() {
  // An earlier binding decides alone, since checkBinding would refuse the move with any other
  // baby.
  if (const auto binding = careBinding()) return binding->babyId;
  const auto babies = own();
  if (babies.empty()) return newBaby;
  // One baby that fits is taken. One that does not fit, or two and more, give no answer, and the
  // page asks.
  const bool same = babies.size() == 1 && canBeSameBaby(babies.front(), read(babyProfileProvider).name,
                                                        read(babyBirthDateProvider), read(dueDateProvider));
  return same ? std::optional(babies.front().id) : std::nullopt;
}

Job<> CloudModeSetupScreenState::decide() {
  error = nullptr;
  emit changed();
  bool known = true;
  try {
    inCloud.refresh();
    co_await inCloud.settled();
    // Both start empty, so the first run fills them in. Once the user has picked something else
    // they differ, and his choice survives another reading.
    if (selection == suggestion) selection = suggestion = obvious().value_or(QString());
    doubtful = selection.isEmpty() && own().size() == 1;
  } catch (const std::exception&) {
    known = false;  // the page offers to try again
  }
  // An empty selection means that obvious() had no answer. After a failed reading the page asks
  // even if a selection is left from before.
  asking = !known || selection.isEmpty();
  emit changed();
  if (!asking) {
    co_await begin();
  }
}

// --- The move

bool CloudModeSetupScreenState::ready() {
  const auto account = watch(cloudAccountProvider).valueOr({});
  // working() keeps a second press from starting another move. decide() goes to begin() without
  // asking here, which is why move() checks the account itself.
  return watch(inCloud).value && !reading() && !unread() && !selection.isEmpty() && !working() &&
         account.usable();
}

// Another machine may have made the baby since this one was suggested.
Job<> CloudModeSetupScreenState::activate() {
  if (ready()) {
    co_await (named() && selection == suggestion ? decide() : begin());
  }
}

Job<> CloudModeSetupScreenState::begin() {
  auto work = startWork();
  error = nullptr;
  babyId = selection;
  try {
    co_await move();
    work.dismiss();  // it goes as it stands
    co_return close();
  } catch (const std::exception& failure) {
    asking = true;
    // If the new baby was already stored, babyId holds its id by now, and the next try goes on
    // with it instead of making a second one. If that baby is gone, or none was stored yet,
    // newBaby is selected.
    selection = isGone(babyId) ? newBaby : babyId;  // perhaps with another name
    const auto* told = dynamic_cast<const CloudFailure*>(&failure);
    if (!told) qWarning("the move into the cloud: %s", typeid(failure).name());
    // The failure ends with this block, but the text is asked for later, so a copy of it is kept.
    error = [told = told ? std::optional(*told) : std::nullopt] {
      return told ? told->message() : tr("同步暂未完成，本机记录仍安全保留，请重试。");
    };
  }
  // Reached only after a failure, as success has returned above.
  step = nullptr;
  progress = -1;
  setup.reset();
}

Job<> CloudModeSetupScreenState::move() {
  const auto store = read(cloudWorkspaceProvider);
  const auto cloud = cloudSignIn();
  require(store && cloud && read(cloudAccountProvider).valueOr({}).usable(), "session_changed");
  const auto mode = read(appModeProvider).valueOr({});
  // A machine already used with one workspace cannot be moved into another.
  require(!mode || !mode->scope || mode->scope == store->scope.scope, "care_binding_conflict");

  step = [] { return tr("正在同步宝宝档案与记录…"); };
  emit changed();
  // Held in a member, since its coroutines work on it across the waits below.
  setup = std::make_unique<CloudModeSetup>(store, cloud);
  // Comes before anything is written. While babyId is still newBaby, any existing binding is a
  // conflict.
  setup->checkBinding(babyId);
  if (const auto status = store->status(); !status.enabled || !status.motherConsent)
    store->configure(true, true);
  if (named()) {
    const auto text = [](std::optional<QDate> date) {
      return date ? std::optional(date->toString(Qt::ISODate)) : std::nullopt;
    };
    const BabyProfile here = read(babyProfileProvider);
    // The real id replaces newBaby before the first wait, so that a failure from here on leaves it
    // to begin() for the next try.
    babyId = CloudBabyStore(*store)
                 .createBaby({nickname, storedText(here.gender), text(read(babyBirthDateProvider)),
                              text(read(dueDateProvider))})
                 .baby.id;
    if (nickname != here.displayName())  // else the one known here would soon take its place
      holderOf(babyProfileProvider).save({nickname, here.gender});
  }
  // No record is copied before the cloud has confirmed the baby.
  co_await setup->confirmBaby(babyId);

  step = [] { return tr("正在同步本机历史记录与草稿…"); };
  emit changed();
  co_await setup->copyHistory(babyId, Progress(this, [this](double part) {
                                progress = part;
                                emit progressed();
                              }));
  // The binding and the mode follow only after the copying: if that fails, the program stays in
  // the mode it had, and the move can be repeated.
  setup->bind(babyId);
  cloud->guard();
  holderOf(appModeProvider).save({.scope = store->scope.scope, .baby = babyId});
  CloudImportStore(*store).importLocalDrafts(babyId);  // last: they leave the local journal
}

/*
 * Checks that the cloud workspace follows the signed-in account, that a long journal is loaded in
 * the background and then kept current, and which status line a replica gets. A fake account
 * notifier returns whatever state a test hands it, so signing in, being busy and signing out are
 * plain calls on the Workspace fixture. A test builds its Workspace first and reads the providers
 * afterwards, because the fixture replaces the account provider and sets the endpoint.
 */
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

#include <QtTest>

#include "features/account/providers/cloud_account_provider.h"
#include "features/account/providers/cloud_providers.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "support/test_app.h"

static const QString account = "11111111-1111-4111-8111-111111111111",
                     relative = "22222222-2222-4222-8222-222222222222";

class TestAccount : public CloudAccountNotifier {
 public:
  void show(const CloudAccountState& next) {
    // The state is stored before the refresh, since load answers with whatever is held at that
    // moment.
    state = next;
    refresh();
  }

 private:
  Job<CloudAccountState> load() override { co_return state; }

  CloudAccountState state;
};

// The default argument is evaluated for each call, so entries made without an id do not share one.
static CloudJournal entry(const QString& id = newCloudID()) {
  return {.id = id,
          .authorId = account,
          .babyId = relative,
          .kind = "baby",
          .body = "a",
          .eventDate = "2025-02-28",
          .timezoneName = "UTC"};
}

struct Workspace : QObject {
  // The order matters: show casts the holder to TestAccount without a check, which holds only
  // after the override, and signIn dereferences the endpoint.
  Workspace() {
    app.container.override(cloudAccountProvider, [] { return std::make_unique<TestAccount>(); });
    cloudEndpointProvider.set(CloudEndpoint::validate("https://cloud.test", "tandri-staging"));
    signIn(account);
  }

  void show(const CloudAccountState& state) {
    static_cast<TestAccount&>(holderOf(cloudAccountProvider)).show(state);
  }
  void signIn(const QString& id, bool busy = false) {
    const auto endpoint = *read(cloudEndpointProvider);
    show({.session = CloudSession{.accountId = id,
                                  .dataRegion = endpoint.region,
                                  .origin = endpoint.origin(),
                                  .expiresAt = Instant::now() + std::chrono::hours(1)},
          .busy = busy});
  }
  void save(const std::vector<CloudJournal>& entries) {
    const auto store = read(cloudWorkspaceProvider);
    // One transaction spans the whole list, so the entries are committed together.
    Transaction transaction(store->database());
    for (const auto& entry : entries) store->save(entry, 0);
    transaction.commit();
  }

  TestApp app;
};

class CloudWorkspaceProviderTest : public QObject {
  Q_OBJECT

 private slots:
  void theWorkspaceIsTheOneOfTheAccount() {
    Workspace workspace;
    const auto store = read(cloudWorkspaceProvider);
    QCOMPARE(store->scope.accountId, account);
    workspace.signIn(account, true);
    // A busy account has no workspace, even though the session is the same.
    QVERIFY(!read(cloudWorkspaceProvider));
    workspace.signIn(account);
    QCOMPARE(read(cloudWorkspaceProvider), store);  // with all that it has read
    workspace.signIn(relative);
    QCOMPARE(read(cloudWorkspaceProvider)->scope.accountId, relative);
    workspace.show({});
    QVERIFY(!read(cloudWorkspaceProvider));
    // The outer value must be there and hold nothing: being signed out is a finished answer, not a
    // wait.
    QVERIFY(!read(cloudWorkspaceDataProvider).value.value());
  }

  void aLongJournalIsReadBitByBitAndThenFollowed() {
    Workspace workspace;
    const auto store = read(cloudWorkspaceProvider);
    std::vector<CloudJournal> entries(1201);
    std::ranges::generate(entries, [] { return entry(); });
    workspace.save(entries);
    QVERIFY(read(cloudWorkspaceDataProvider).loading);
    // Saved while the first read is still loading; the count below, 1201 + 1 = 1202, shows that it
    // is not lost.
    workspace.save({entry()});  // meanwhile
    const auto data = [] { return read(cloudWorkspaceDataProvider).valueOr({}); };
    QTRY_VERIFY(data());
    QCOMPARE(data()->pending(), 1202);
    const CloudFamily family{.id = newCloudID(), .babyId = relative, .role = "owner"};
    CloudDraftStore(*store).openDraft(relative, {.family = family});
    // Compared without waiting: from here on a change in the store shows at once.
    QCOMPARE(data()->drafts.size(), 1);

    int published = 0;
    listen(&workspace, cloudWorkspaceDataProvider, [&](const auto&, const auto&) { ++published; });
    store->configure(true, false);
    QVERIFY(data()->status.enabled);
    // Counted after configure, so that only the lease can raise the number. Running the events
    // lets a late publication show itself.
    const int before = published;
    const auto lease = *store->acquire();
    store->renew(lease);
    QCoreApplication::processEvents();
    QCOMPARE(published, before);  // a lease is nothing to show

    CloudErasureStore(*store).applyErasure(lease, entries[0].id);
    QCOMPARE(data()->pending(), 1201);
    QCOMPARE(read(cloudErasedIdsProvider(store->scope.scope)).valueOr({}), QSet{entries[0].id});
  }

  void eachEntrySaysHowItStands() {
    const auto status = [](const CloudReplica& replica, const CloudSyncStatus& status = {.enabled = true}) {
      return cloudRecordStatus(replica, status);
    };
    // The cases alter this one replica step by step, so their order matters.
    CloudReplica replica{.desired = entry(), .localRevision = 1, .dirty = true};
    QCOMPARE(status(replica), "已保存 · 待同步");
    QCOMPARE(status(replica, {}), "已保存 · 同步暂停");
    QCOMPARE(status(replica, {.recovering = true}), "云端重新核对中 · 本机内容已保留");
    replica.desired.kind = "mother";
    QCOMPARE(status(replica, {}), "妈妈日记待授权");
    replica.dirty = false;
    // Clean but without a remote copy means that it is only on this device.
    QCOMPARE(status(replica), "仅保存在此设备");
    replica.remote = replica.desired;
    QCOMPARE(status(replica), "已同步到云端");
    // The remote copy still equals the desired one here, so a block outranks being in sync, and a
    // conflict in turn outranks the block.
    replica.blocked = "cloud_record_missing";
    QCOMPARE(status(replica), "云端未找到这条记录，已保留本机副本，需单独确认。");
    replica.conflict = "version_conflict";
    QCOMPARE(status(replica), "有两份修改，待确认");
    replica.conflict = "cloud_history_changed";
    QCOMPARE(status(replica), "云端历史版本发生变化，请对照两份内容。");
  }
};

QTEST_MAIN(CloudWorkspaceProviderTest)
#include "cloud_workspace_provider_test.moc"

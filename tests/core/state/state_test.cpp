/*
 * Tests how values that depend on others stay up to date: derived ones are worked out when read,
 * listeners are called at once, and of several loads the newest wins. The loads wait on
 * Completers, which are appended to a list as they are asked for. A test can so finish them by
 * index, in an order of its choice.
 */
#include <QtTest>

#include "core/navigation/loading_screen_state.h"
#include "core/state/page_value.h"
#include "support/test_app.h"

static const StateProvider<int> numberProvider{1};
static int worked = 0;
static const DerivedProvider<int> doubledProvider{[](Observer& reader) {
  ++worked;
  return reader.watch(numberProvider) * 2;
}};

class SlowNotifier : public AsyncNotifier<int> {
 public:
  std::vector<Completer<int>> loads;
  void save(int value) { setData(value); }

 protected:
  // Watching the number makes a change of it load again. A negative answer stands for a failed
  // load.
  Job<int> load() override {
    watch(numberProvider);
    const int value = co_await loads.emplace_back().job();
    if (value < 0) throw std::runtime_error("negative");
    co_return value;
  }
};
static const Provider<SlowNotifier> slowProvider;

// A page with a list of its own.
class MembersState : public LoadingScreenState {
 public:
  MembersState() { needs(members); }
  QStringList names() { return watch(members).valueOr({}); }
  Job<> rename() {
    // Held until the coroutine ends, which keeps working() true while the answer is awaited.
    const auto work = startWork();
    members.set(co_await answers.emplace_back().job());
  }

  // Declared before members, whose loader appends to it.
  std::vector<Completer<QStringList>> answers;
  PageValue<QStringList> members{[this] { return answers.emplace_back().job(); }};
};

class StateTest : public QObject {
  Q_OBJECT

 private slots:
  void aDerivedValueIsWorkedOutOnceAndOnlyWhenNeeded() {
    TestApp app;
    worked = 0;
    QCOMPARE(read(doubledProvider), 2);
    numberProvider.set(2);
    numberProvider.set(3);
    // Two changes without a read cost nothing; the next read works once, from the last number, 3 *
    // 2.
    QCOMPARE(worked, 1);
    QCOMPARE(read(doubledProvider), 6);
    QCOMPARE(worked, 2);
  }

  void aListenerHearsTheOldAndTheNewValueAtOnce() {
    TestApp app;
    QList<QPair<int, int>> heard;
    auto owner = std::make_unique<QObject>();
    listen(owner.get(), numberProvider, [&](int before, int now) { heard.append({before, now}); });
    numberProvider.set(5);
    // There is no waiting in between: the listener was called within set().
    QCOMPARE(heard, (QList<QPair<int, int>>{{1, 5}}));
    owner.reset();
    numberProvider.set(6);
    QCOMPARE(heard.size(), 1);
  }

  void onlyTheNewestLoadPublishesAndTheOldValueStays() {
    TestApp app;
    auto& slow = holderOf(slowProvider);
    QVERIFY(slow.value().loading);
    slow.loads[0].complete(10);
    QTRY_VERIFY(!slow.value().loading);

    numberProvider.set(2);  // loads again
    // The old value stays readable while the new one loads.
    QCOMPARE(slow.value().value, 10);
    QVERIFY(slow.value().loading);
    slow.invalidate();
    QVERIFY(slow.value().loading);
    // loads[1] came from the changed number and loads[2] from invalidate(). The newer one is
    // answered first, so the late 20 must be dropped.
    slow.loads[2].complete(30);
    QTRY_COMPARE(slow.value().value, 30);
    slow.loads[1].complete(20);
    QTest::qWait(1);
    QCOMPARE(slow.value().value, 30);

    slow.invalidate();
    QVERIFY(slow.value().loading);
    slow.loads[3].complete(-1);
    QTRY_VERIFY(slow.value().error);
    // A failed load reports its error but leaves the last good value.
    QCOMPARE(slow.value().value, 30);
  }

  void aPageLoadsWhatOnlyItShows() {
    TestApp app;
    auto page = std::make_unique<MembersState>();
    QVERIFY(page->answers.empty());
    // Asking is what starts the load: there was no request before this line, and answers[0] exists
    // after it.
    QVERIFY(page->loading());
    QSignalSpy changes(page.get(), &ScreenState::changed);
    page->answers[0].complete({"mother"});
    QVERIFY(changes.wait());
    QVERIFY(!page->loading());
    QCOMPARE(page->names(), QStringList{"mother"});

    // The refresh takes answers[1] and the rename answers[2], so the refresh is the older request
    // although it is answered last.
    page->members.refresh();
    page->rename();
    QVERIFY(page->working());
    page->answers[2].complete({"mama"});
    QTRY_VERIFY(!page->working());
    page->answers[1].complete({"mother"});  // it was asked for before
    QTest::qWait(1);
    QCOMPARE(page->names(), QStringList{"mama"});

    page->members.refresh();
    page->rename();
    // A refresh and a rename are both still open when the page goes.
    page.reset();  // nobody is left to hear of it
    QTest::qWait(1);
  }
};

QTEST_MAIN(StateTest)
#include "state_test.moc"

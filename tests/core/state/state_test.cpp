#include <QtTest>

#include "core/state/async_notifier.h"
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
  Job<int> load() override {
    watch(numberProvider);
    const int value = co_await loads.emplace_back().job();
    if (value < 0) throw std::runtime_error("negative");
    co_return value;
  }
};
static const Provider<SlowNotifier> slowProvider;

class StateTest : public QObject {
  Q_OBJECT

 private slots:
  void aDerivedValueIsWorkedOutOnceAndOnlyWhenNeeded() {
    TestApp app;
    worked = 0;
    QCOMPARE(read(doubledProvider), 2);
    numberProvider.set(2);
    numberProvider.set(3);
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
    QCOMPARE(slow.value().value, 10);
    QVERIFY(slow.value().loading);
    slow.invalidate();
    QVERIFY(slow.value().loading);
    slow.loads[2].complete(30);
    QTRY_COMPARE(slow.value().value, 30);
    slow.loads[1].complete(20);
    QTest::qWait(1);
    QCOMPARE(slow.value().value, 30);

    slow.invalidate();
    QVERIFY(slow.value().loading);
    slow.loads[3].complete(-1);
    QTRY_VERIFY(slow.value().error);
    QCOMPARE(slow.value().value, 30);
  }
};

QTEST_MAIN(StateTest)
#include "state_test.moc"

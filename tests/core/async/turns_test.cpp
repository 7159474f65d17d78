/*
 * Checks that Turns admits its callers one by one in the order they asked, and that a turn passes
 * on however its holder ends: normally, by an exception or by being deleted. The length of the log
 * shows when the next one has entered.
 */
#include "core/async/turns.h"

#include <QtTest>

class Worker : public QObject {
 public:
  Worker(Turns& turns, QStringList& log, const QString& name) : turns(turns), log(log), name(name) {}

  Job<> work(Job<bool> until) {
    // Held until the coroutine's frame is gone, which is what lets the next in line begin.
    const auto turn = co_await turns.next();
    log += name;
    if (!co_await std::move(until)) throw std::runtime_error("no");
    log += name + " done";
  }

 private:
  Turns& turns;
  QStringList& log;
  const QString name;
};

class TurnsTest : public QObject {
  Q_OBJECT

 private slots:
  void oneAfterTheOther() {
    Turns turns;
    QStringList log;
    Worker a(turns, log, "a"), b(turns, log, "b"), c(turns, log, "c"), d(turns, log, "d");
    auto gone = std::make_unique<Worker>(turns, log, "gone"),
         going = std::make_unique<Worker>(turns, log, "going");
    Completer<bool> ofA, ofGoing, ofB, ofC, ofD;
    a.work(ofA.job());
    going->work(ofGoing.job());
    // Shares an answer with b, which does no harm as this worker is deleted before its turn.
    gone->work(ofB.job());
    const auto failing = b.work(ofB.job());
    c.work(ofC.job());
    QTest::qWait(1);
    QCOMPARE(log, QStringList("a"));

    gone.reset();  // while it waits
    ofA.complete(true);
    // "a", "a done" and "going": the deleted waiter was passed over.
    QTRY_COMPARE(log.size(), 3);
    going.reset();  // during its turn
    ofGoing.complete(true);
    // Only "b" is new, as a deleted worker cannot note that it is done.
    QTRY_COMPARE(log.size(), 4);
    // Makes b throw, so "c" follows without a "b done".
    ofB.complete(false);
    QTRY_COMPARE(log.size(), 5);
    QVERIFY(failing.done());
    ofC.complete(true);
    QTRY_COMPARE(log.size(), 6);
    ofD.complete(true);
    d.work(ofD.job());  // nobody is before it
    QTRY_COMPARE(log, QStringList({"a", "a done", "going", "b", "c", "c done", "d", "d done"}));
  }

  void theQueueEndsWhileOthersWait() {
    auto turns = std::make_unique<Turns>();
    QStringList log;
    Worker a(*turns, log, "a"), b(*turns, log, "b");
    Completer<bool> ofA, ofB;
    a.work(ofA.job());
    const auto waiting = b.work(ofB.job());
    // At this point a holds the turn and b still waits for one; both must be able to finish.
    turns.reset();
    ofA.complete(true);
    ofB.complete(true);
    QTRY_VERIFY(waiting.done());
    QCOMPARE(log, QStringList({"a", "a done", "b", "b done"}));
  }
};

QTEST_MAIN(TurnsTest)
#include "turns_test.moc"

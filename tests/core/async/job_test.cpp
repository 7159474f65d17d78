/*
 * Checks how Job coroutines go on, and how they end when their object, the one who should answer,
 * or the work itself fails them. Worker's coroutines write to a list owned by the test, so what
 * they noted can still be read once the worker is deleted.
 */
#include <QCoroTimer>
#include <QtTest>

#include "core/async/job.h"
#include "support/test_app.h"

// Stands for a screen's state: its coroutines note how far they came.
class Worker : public QObject {
  Q_OBJECT

 public:
  explicit Worker(QStringList& n) : notes(n) {}

  Job<> waitFor(Job<int> answer) {
    // The guard holds the address of the list rather than the worker, which may already be
    // destroyed when it runs.
    const auto end = qScopeGuard([log = &notes] { *log += "end"; });  // runs also when the worker is gone
    notes += QString::number(co_await twice(std::move(answer)));
  }
  Job<int> twice(Job<int> answer) { co_return 2 * co_await std::move(answer); }
  Job<> sleep() {
    co_await QCoro::sleepFor(std::chrono::milliseconds(1));
    notes += "woke";
  }
  Job<int> fail() {
    co_await QCoro::sleepFor(std::chrono::milliseconds(1));
    throw std::runtime_error("personal content");
  }
  Job<> rescue() {
    try {
      co_await fail();
    } catch (const std::runtime_error& failure) {
      notes += "caught";
    }
  }

  // What a call is given lives until the wait for it has ended.
  Job<> ask(QString name) {
    // The temporaries given to greet live until the whole expression ends, and that includes the
    // time the coroutine is suspended.
    const auto answer = co_await greet("dear " + name, {{"and", name + "s"}});
    notes += co_await twice(1) == 2 && !name.isEmpty() ? co_await greet(answer, {}) : QString();
  }
  Job<int> twice(int number) {
    co_await QCoro::sleepFor(std::chrono::milliseconds(1));
    co_return 2 * number;
  }

  QStringList& notes;

 private:
  // Not a coroutine itself: it makes the text and a shared copy of the map before it returns, so
  // greeting depends on no reference.
  Job<QString> greet(const QString& whom, const std::map<QString, QString>& others) {
    return greeting("hello " + whom, std::make_shared<const std::map<QString, QString>>(others));
  }
  Job<QString> greeting(QString text, std::shared_ptr<const std::map<QString, QString>> others) {
    co_await QCoro::sleepFor(std::chrono::milliseconds(1));
    for (const auto& [word, name] : *others) text += " " + word + " " + name;
    co_return text;
  }
};

class JobTest : public QObject {
  Q_OBJECT

 private slots:
  void goesOnFromTheEventLoop() {
    QStringList notes;
    Worker worker(notes);
    Completer<int> answer;
    worker.waitFor(answer.job());
    answer.complete(21);
    // Completing does not resume the waiting coroutine on the spot; that takes a turn of the event
    // loop.
    QCOMPARE(notes, QStringList());
    QTRY_COMPARE(notes, (QStringList{"42", "end"}));
  }

  void waitsForACallInOneLine() {
    QStringList notes;
    auto worker = std::make_unique<Worker>(notes);
    worker->ask("bear");
    // The first answer is "hello dear bear and bears"; greeting it once more puts another hello in
    // front.
    QTRY_COMPARE(notes, QStringList("hello hello dear bear and bears"));
    worker->ask("cat");
    worker.reset();
    // Long enough for the timers of 1 ms to run out, so a coroutine that outlived its worker would
    // have added a second note.
    QTest::qWait(5);
    QCOMPARE(notes.size(), 1);
  }

  void endsWhenItsObjectIsGone() {
    QStringList notes;
    auto worker = std::make_unique<Worker>(notes);
    Completer<int> answer;
    worker->waitFor(answer.job());
    worker->sleep();
    // The answer is there before the worker goes, but the coroutine has not resumed yet, so "42"
    // is never noted.
    answer.complete(21);
    worker.reset();
    QTRY_COMPARE(notes, QStringList("end"));
    QTest::qWait(5);
    QCOMPARE(notes, QStringList("end"));
  }

  void endsWhenNobodyCanAnswerAnyMore() {
    QStringList notes;
    Worker worker(notes);
    {
      // Leaving the block destroys the completer unanswered, which ends the wait without a number.
      Completer<int> answer;
      worker.waitFor(answer.job());
    }
    QTRY_COMPARE(notes, QStringList("end"));
  }

  void failuresReachWhoeverWaitsOrAreLoggedWithoutContent() {
    QStringList notes;
    Worker worker(notes);
    const Warnings warnings;
    worker.rescue();
    QTRY_COMPARE(notes, QStringList("caught"));
    QCOMPARE(Warnings::all(), QStringList());
    // Nobody waits for this job, so its failure is logged, without the exception's text.
    worker.fail();
    QTRY_COMPARE(Warnings::all().size(), 1);
    QVERIFY(!Warnings::all().first().contains("personal"));
  }
};

QTEST_MAIN(JobTest)
#include "job_test.moc"

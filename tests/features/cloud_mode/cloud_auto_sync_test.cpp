#include <QtTest>

#include "cloud/cloud_program.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

using namespace std::chrono_literals;
using Phase = CloudAutoSyncPhase;

struct Program : CloudProgram {
  using CloudProgram::CloudProgram;

  qsizetype requests(const QByteArray& method, const QString& path) const {
    return std::ranges::count_if(
        service.requests, [&](const auto& one) { return one.method == method && one.path.startsWith(path); });
  }
  qsizetype passes() const { return requests("GET", "/v1/me"); }
};

class CloudAutoSyncTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsRecordedIsInTheCloudWithinSeconds() {
    TestClock clock("2025-03-01T08:30");
    CloudService service;
    Program program(clock, service);
    QCOMPARE(program.settle().phase, Phase::synced);
    const Instant before = Instant::now();
    program.feed("a");
    QCOMPARE(read(cloudAutoSyncProvider).phase, Phase::waiting);
    clock.pass(500ms);
    program.feed("b");
    Preferences::instance().save("baby_name", "小满");
    const auto passes = program.passes();
    QCOMPARE(program.settle().phase, Phase::synced);
    QCOMPARE(service.state.careRecords.size(), 3);  // with the settings
    QCOMPARE(service.state.babies.at(program.babyId).name, "小满");
    QVERIFY(Instant::now() - before < 10s);
    QVERIFY(program.passes() - passes <= 3);
    QCOMPARE(service.complaints(), QStringList());
  }

  void aPassThatChangesNothingWritesNothingButItsLeases() {
    TestClock clock("2025-03-01T08:30");
    CloudService service;
    Program program(clock, service);
    program.feed("a");
    program.settle();
    ChangedRows written;
    connect(&program.database(), &SqliteDatabase::changed, this, [&](const ChangedRows& rows) {
      for (const auto& table : rows.keys()) written[table] += rows[table];
    });
    const auto passes = program.passes();
    for (int i = 0; i < 3; ++i) program.nextPass();
    QCOMPARE(program.passes() - passes, 3);
    const QSet<QByteArray> leases{"cloud_sync_scope", "cloud_care_state"};
    QCOMPARE(QSet(written.keyBegin(), written.keyEnd()), leases);
  }
};

QTEST_MAIN(CloudAutoSyncTest)
#include "cloud_auto_sync_test.moc"

/*
 * Tests how the volumes of a cloud export are fetched in parts, taken up again after breaks and
 * checked, and that their files do not outlive the download. ReadyExport fills the simulated
 * service and has an export packed; Setting adds a signed-in device and a download to it. Mishaps
 * are queued with service.next() before or during a fetch, and Fetched records how it ended. Most
 * cases run on the test clock without a network, one uses a real server.
 */
#include <sys/resource.h>

#include <QAbstractEventDispatcher>
#include <QRandomGenerator>
#include <QtTest>
#include <csignal>

#include "cloud/service_server.h"
#include "cloud/test_device.h"
#include "core/files/private_folder.h"
#include "features/cloud_exports/services/cloud_export_download.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static constexpr auto email = "mei@example.com";

// The fixed seed gives the same bytes on each call. Only whole groups of four are filled: of 10
// bytes, the last two stay zero.
static QByteArray noise(qsizetype bytes) {
  QByteArray result(bytes, 0);
  QRandomGenerator(1).generate(reinterpret_cast<quint32*>(result.data()),
                               reinterpret_cast<quint32*>(result.data() + bytes / 4 * 4));
  return result;
}

static QStringList temporaryFiles() {
  // Hidden entries count too, so a partial file cannot escape the checks by a name that begins
  // with a dot.
  return QDir(PrivateFolder::path()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
}

// An export that is ready, each of its volumes with one video of that size.
struct ReadyExport {
  explicit ReadyExport(CloudService& service, int volumes, qsizetype bytes) : service(service) {
    // With one entry to a volume, the number of entries written below is also the number of
    // volumes.
    service.state.exportVolumeEntries = 1;
    for (int i = 0; i < volumes; ++i) {
      // Keeps the id of the last entry, which a test changes later to make the export out of date.
      entry = service.writeEntry(email, QString::number(i)).id;
      service.changeEntry(entry, {{"media_ids", Json::array({service.addMedia(email, noise(bytes))})}});
    }
  }
  CloudExportJob pack(CloudSignIn& cloud) {
    const QString id = newCloudID();
    const CloudExportScope scope{.babyId = service.state.babies.begin()->first,
                                 .fromDate = "2025-03-01",
                                 .toDate = "2025-03-01",
                                 .includeMedia = true};
    Json body = {{"id", id}};
    body.update(scope.toMap());
    resultOf(cloud.write(CloudWrite::make("POST", "/v1/exports", body)));
    while (!resultOf(exportJob(cloud, id)).ready()) continue;
    return resultOf(exportJob(cloud, id));
  }
  // Gives access to the export as the service holds it, so a change made here shows in what it
  // sends from then on. pack() must have run before.
  ServiceExport& job() { return service.state.exports.begin()->second; }

  CloudService& service;
  QString entry;
};

// What became of a download: "" or the code of its failure.
struct Fetched : QObject {
  explicit Fetched(CloudExportDownload& download, const CloudExportVolumes& list) {
    wait(download.fetch(list.volumes));
  }
  Job<> wait(Job<> fetching) {
    try {
      co_await std::move(fetching);
      outcome = "";
    } catch (const CloudFailure& failure) {
      outcome = failure.code;
    } catch (const Abandoned&) {
      outcome = "abandoned";
    }
  }
  std::optional<QString> outcome;
};

class CloudExportDownloadTest : public QObject {
  Q_OBJECT

  struct Setting {
    explicit Setting(qsizetype bytes, int volumes = 1) : ready(service, volumes, bytes) {}

    // Until it has ended; when nothing happens, time passes.
    QString outcomeOf(const Fetched& fetched) {
      while (!fetched.outcome)
        if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) clock.pass(1s);
      return *fetched.outcome;
    }
    std::vector<QByteArray> asked(const char* header) const {
      std::vector<QByteArray> values;
      for (const auto& request : service.requests)
        if (const auto found = request.headers.find(header); found != request.headers.end())
          values.push_back(found->second);
      return values;
    }
    qsizetype grants() const {
      return std::ranges::count_if(service.requests, [](auto& it) { return it.path.endsWith("/access"); });
    }

    // The order matters, since members are initialised from top to bottom: the job needs the
    // export and the sign-in, the list needs the job. The download comes last and is therefore
    // destroyed first.
    TestClock clock{"2025-03-01T08:30"};
    TestApp app;
    CloudService service;
    ReadyExport ready;
    TestDevice device{service};
    const std::shared_ptr<CloudSignIn> cloud = device.signIn(service.signIn(email));
    const CloudExportJob job = ready.pack(*cloud);
    const CloudExportVolumes list = resultOf(exportVolumes(*cloud, job));
    std::unique_ptr<CloudExportDownload> download = std::make_unique<CloudExportDownload>(cloud, job);
  };

 private slots:
  // Over a real connection, which breaks every two megabytes.
  void tenVolumesComeOverABadLine() {
    TestClock clock("2025-03-01T08:30");
    TestApp app;
    CloudService service;
    const ServiceServer server(service);
    ReadyExport ready(service, 10, 5'000'000);
    const CloudSession session = service.signIn(email);
    const auto api = std::make_shared<CloudApi>(CloudEndpoint::validate(service.origin, CloudService::region),
                                                holderOf(cloudTransportProvider), CloudApi::Options());
    const auto cloud = std::make_shared<CloudSignIn>(api, session, [] { return true; });
    const CloudExportJob job = ready.pack(*cloud);
    const auto list = resultOf(exportVolumes(*cloud, job));
    QCOMPARE(list.volumes.size(), 10u);

    // A volume has more than 5'000'000 bytes, so it needs at least three replies that are cut like
    // this, and all ten need thirty or more.
    for (int i = 0; i < 100; ++i) service.next("GET /v1/exports/").cut(2'000'000);
    auto download = std::make_unique<CloudExportDownload>(cloud, job);
    const QSignalSpy progress(download.get(), &CloudExportDownload::progressed);
    const Fetched fetched(*download, list);
    while (!fetched.outcome) {
      // A real connection needs real time, so this waits for it and moves the test clock along by
      // ten milliseconds each time.
      QTest::qWait(1);
      clock.pass(10ms);
    }
    QCOMPARE(*fetched.outcome, "");
    QCOMPARE(download->received(), job.bytes);
    // More than 50 million bytes arrive, so progress may be told only once for about 50'000 bytes
    // or more on average, not for each small piece.
    QVERIFY(progress.size() < 1000);
    const auto paths = download->paths();
    for (size_t i = 0; i < 10; ++i) {
      QFile file(paths[qsizetype(i)]);
      QCOMPARE(QFileInfo(file).fileName(), QString("tandri-growth-v%1.zip").arg(i + 1));
      QVERIFY(file.open(QFile::ReadOnly) && file.readAll() == ready.job().volumes[i].zip);
    }
    // Ten finished files and nothing else: no partial file may remain beside them. They belong to
    // the download and go when it is destroyed.
    QCOMPARE(temporaryFiles().size(), 10);
    download.reset();
    QCOMPARE(temporaryFiles(), QStringList());
  }

  void aVolumeIsAskedForInParts() {
    Setting all(9'000'000);
    const Fetched fetched(*all.download, all.list);
    QCOMPARE(all.outcomeOf(fetched), "");
    // Both ends of a byte range are inclusive, hence the minus one. Parts have 4194304 bytes, so
    // the third begins at 8388608 and takes what is left.
    const auto end = QByteArray::number(all.job.bytes - 1);
    QCOMPARE(all.asked("range"),
             (std::vector<QByteArray>{"bytes=0-4194303", "bytes=4194304-8388607", "bytes=8388608-" + end}));
  }

  void aGrantIsRenewedInTime() {
    Setting all(1'000'000);
    // Eight late replies stretch the download over at least 160 seconds, for which one grant is
    // not enough. Each brings 100'000 bytes, and the remainder comes in a reply that is not cut.
    for (int i = 0; i < 8; ++i) all.service.next("GET /v1/exports/").delay(20s).cut(100'000);
    const Fetched fetched(*all.download, all.list);
    QCOMPARE(all.outcomeOf(fetched), "");
    QCOMPARE(all.grants(), 3);  // the last one asks whether the export still stands
  }

  void howeverItEndsNothingIsLeft_data() {
    QTest::addColumn<std::function<void(Setting&)>>("mishap");  // when the second part is on its way
    QTest::addColumn<QString>("outcome");
    const auto add = [](const char* name, const char* outcome, std::function<void(Setting&)> mishap) {
      QTest::newRow(name) << mishap << outcome;
    };
    add("stopped", "export_cancelled", [](auto& all) { all.download->stop(); });
    add("page closed", "abandoned", [](auto& all) { all.download.reset(); });
    add("signed out", "session_expired", [](auto& all) { all.service.state.sessions.clear(); });
    add("an entry was changed", "export_not_ready",
        [](auto& all) { all.service.changeEntry(all.ready.entry, {{"body", "later"}}); });
    // This byte lies beyond 8388608, in the third part, which has not been sent yet. The damage
    // therefore reaches the client, which has to find it by checking the content.
    add("damaged", "export_corrupt", [](auto& all) { all.ready.job().volumes[0].zip[8'700'000] ^= 1; });
    // The bytes stay as they were; only the checksum the service states differs from the one in
    // the list.
    add("another file", "invalid_response",
        [](auto& all) { all.ready.job().volumes[0].checksum = QString(64, 'a'); });
    add("no connection", "network_unavailable", [](auto& all) {
      // Three lost replies in a row end the download; the short break further down loses two and
      // is survived.
      for (int i = 0; i < 3; ++i) all.service.next("GET /v1/exports/").loseReply();
    });
    add("no answer", "timeout", [](auto& all) {
      for (int i = 0; i < 3; ++i) all.service.next("GET /v1/exports/").delay(40s);
    });
    add("a short break", "", [](auto& all) {
      for (int i = 0; i < 2; ++i) all.service.next("GET /v1/exports/").loseReply();
    });
    add("the service starts anew behind its proxy", "", [](auto& all) {
      for (int i = 0; i < 2; ++i) all.service.next("GET /v1/exports/").answer(ServiceReply::ofProxy(502));
    });
    add("a break after the last byte", "", [](auto& all) {
      // The remainder is the length of the last part, at least 611'392 bytes here. The connection
      // breaks when all bytes have come, and that must not count as a failure.
      all.service.next("GET /v1/exports/").cut(all.job.bytes % CloudExportOptions::chunkBytes);
    });
  }
  void howeverItEndsNothingIsLeft() {
    QFETCH(std::function<void(Setting&)>, mishap);
    QFETCH(const QString, outcome);
    Setting all(9'000'000);
    // Lets the first part pass untouched, so that the next line applies to the second.
    all.service.next("GET /v1/exports/");
    all.service.next("GET /v1/exports/").during([&] {
      // The timer puts the mishap off until the event loop runs again. One of them destroys the
      // download, which must not happen in the middle of its own request.
      QTimer::singleShot(0, &all.app.navigator, [&] { mishap(all); });
    });
    const Fetched fetched(*all.download, all.list);
    QCOMPARE(all.outcomeOf(fetched), outcome);
    all.download.reset();
    QCOMPARE(temporaryFiles(), QStringList());
  }

  void whatHasComeNeedNotComeAgain_data() {
    QTest::addColumn<std::function<void(Setting&)>>("mishap");  // in the middle of the second volume
    QTest::newRow("the user has left") << std::function([](Setting& all) { all.download->pause(); });
    QTest::newRow("no connection") << std::function([](Setting& all) {
      for (int i = 0; i < 3; ++i) all.service.next("GET /v1/exports/").loseReply();
    });
  }
  void whatHasComeNeedNotComeAgain() {
    QFETCH(std::function<void(Setting&)>, mishap);
    Setting all(5'000'000, 2);
    // Each volume takes two parts, so these two are the whole first volume. The third request
    // opens the second volume and is cut within it.
    for (int i = 0; i < 2; ++i) all.service.next("GET /v1/exports/");
    all.service.next("GET /v1/exports/").cut(1'000'000).during([&] {
      QTimer::singleShot(0, &all.app.navigator, [&] { mishap(all); });
    });
    const Fetched fetched(*all.download, all.list);
    QVERIFY(!all.outcomeOf(fetched).isEmpty());
    QVERIFY(all.download->canGoOn());
    const qint64 before = all.download->received();
    QVERIFY(before > 5'000'000);

    // Forgets the earlier requests, so the first range found below is the first one of the second
    // fetch.
    all.service.requests.clear();
    const Fetched rest(*all.download, all.list);
    QCOMPARE(all.outcomeOf(rest), "");
    // What was received beyond the first volume is where the second one goes on. With 1'000'000
    // bytes of it on disk the range starts at 1000000, and the first volume is not asked for
    // again.
    QVERIFY(all.asked("range").at(0).startsWith(
        "bytes=" + QByteArray::number(before - all.list.volumes[0].bytes) + '-'));
    QCOMPARE(all.download->received(), all.job.bytes);
    QCOMPARE(temporaryFiles().size(), 2);
  }

  void aFullDiskIsTold() {
    Setting all(1'000'000);
    // Writing past the file size limit raises this signal, which by default would end the program.
    // When it is ignored, the write returns an error.
    signal(SIGXFSZ, SIG_IGN);  // writing fails instead
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered. The hard one stays, as the process could not otherwise be
    // sure to raise the limit again.
    const rlimit full{100'000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const Fetched fetched(*all.download, all.list);
    const QString outcome = all.outcomeOf(fetched);
    // Comes before the comparison, because a failing QCOMPARE returns at once and would leave the
    // limit in force for the rest of the program.
    setrlimit(RLIMIT_FSIZE, &usual);
    QCOMPARE(outcome, "local_storage_failed");
    all.download.reset();
    QCOMPARE(temporaryFiles(), QStringList());
  }
};

QTEST_MAIN(CloudExportDownloadTest)
#include "cloud_export_download_test.moc"

// The test service for trying the program by hand: starts the program, on as many devices as wanted, and
// serves until all have ended. `help` says what can be typed meanwhile.
#include <QCoreApplication>
#include <QDir>
#include <QLoggingCategory>
#include <QProcess>
#include <QSocketNotifier>
#include <iostream>

#include "cloud/service_server.h"
#include "cloud/test_album.h"

static constexpr auto help = R"(What happens to the next request that begins so:
  METHOD /path  delay SECONDS | refuse STATUS CODE | loseRequest | loseReply | twice | cut BYTES | drip BYTES
  storm SEED             all of these at random, until: calm
What happens to the service:
  write EMAIL TEXT       another device of this account adds a journal entry
  album EMAIL            the same with photos and a video
  backup                 keeps a copy of everything, to which it falls back with: restore
)";

using Words = QStringList;

// Each gets the words after its own name. Absent or unreadable numbers count as 0, except that
// `drip` takes at least 1 byte. "GET /a refuse 503" refuses with 503 and "server_error", as no
// code was given.
static const std::map<QString, void (*)(NextRequest& next, const Words& words)> troubles{
    {"delay", [](auto& next, auto& words) { next.delay(std::chrono::seconds(words.value(0).toInt())); }},
    {"refuse",
     [](auto& next, auto& words) {
       next.refuse(words.value(0).toInt(), words.value(1, "server_error").toUtf8());
     }},
    {"loseRequest", [](auto& next, auto&) { next.loseRequest(); }},
    {"loseReply", [](auto& next, auto&) { next.loseReply(); }},
    {"twice", [](auto& next, auto&) { next.twice(); }},
    {"cut", [](auto& next, auto& words) { next.cut(words.value(0).toInt()); }},
    {"drip", [](auto& next, auto& words) { next.drip(std::max(1, words.value(0).toInt())); }},
};

// Held in memory only, and replaced by each `backup`.
static ServiceState backup;

// These concern the whole service and get the words after the first. `write` joins its text again
// with single spaces, however many were typed.
static const std::map<QString, void (*)(CloudService& service, const Words& words)> events{
    {"storm", [](auto& service, auto& words) { service.storm(words.value(0).toUInt()); }},
    {"calm", [](auto& service, auto&) { service.calm(); }},
    {"write", [](auto& service, auto& words) { service.writeEntry(words.value(0), words.mid(1).join(' ')); }},
    {"album", [](auto& service, auto& words) { writeAlbum(service, words.value(0), 8); }},
    {"backup", [](auto& service, auto&) { backup = service.state; }},
    {"restore", [](auto& service, auto&) { service.restore(backup); }},
};

// The first word is looked up among the events, then the third among the troubles. "POST /a delay
// 3" is no event, so `delay` gets the request "POST /a" and the word "3". An empty line or an
// unknown word prints the help.
static void obey(CloudService& service, const Words& words) {
  if (const auto event = events.find(words.value(0)); event != events.end())
    event->second(service, words.mid(1));
  else if (const auto trouble = troubles.find(words.value(2)); trouble != troubles.end())
    trouble->second(service.next(words.mid(0, 2).join(' ').toUtf8()), words.mid(3));
  else
    std::cerr << help;
}

// Each device has folders of its own.
static void start(const QString& home, const QStringList& command) {
  // Shared by all calls and by the handler below, which counts it down.
  static int running = 0;
  auto* program = new QProcess(qApp);
  auto environment = QProcessEnvironment::systemEnvironment();
  for (const QString kind : {"data", "cache"}) {
    QDir().mkpath(home + '/' + kind);
    // Gives XDG_DATA_HOME and XDG_CACHE_HOME, so that devices on one computer don't share their
    // files.
    environment.insert("XDG_" + kind.toUpper() + "_HOME", home + '/' + kind);
  }
  program->setProcessEnvironment(environment);
  program->setProcessChannelMode(QProcess::ForwardedChannels);
  // The state also falls back to NotRunning when a program can't be started, where finished()
  // would not come. Such a device therefore doesn't keep the service running.
  QObject::connect(program, &QProcess::stateChanged, qApp, [](QProcess::ProcessState state) {
    if (state == QProcess::NotRunning && --running == 0) QCoreApplication::quit();
  });
  // Counted before the start, so that a change of state within start() already finds it.
  running++;
  program->start(command[0], command.mid(1));
}

int main(int argc, char** argv) {
  const QCoreApplication application(argc, argv);
  const QStringList arguments = application.arguments();
  if (arguments.size() < 5) {
    std::cerr << "cloud_server port folder devices program [arguments]\n";
    return 1;
  }
  QLoggingCategory::setFilterRules("tandri.cloud=true");
  CloudService service;
  service.state.catalogRevision = QDateTime::currentSecsSinceEpoch();  // the guides may have been edited
  service.openCommunity();
  const QString folder = arguments[2];
  const ServiceServer server(service, arguments[1].toUShort(), folder + "/service.pem");

  // The notifier watches the descriptor, not the buffer of stdin. Lines read ahead into the buffer
  // would lie there until something more is typed.
  std::setbuf(stdin, nullptr);  // else several lines at once count as one
  QSocketNotifier typed(0, QSocketNotifier::Read);
  QObject::connect(&typed, &QSocketNotifier::activated, &application, [&] {
    std::string line;
    // At the end of the input the descriptor stays readable and would wake the notifier without
    // end. Switching it off leaves the service running.
    if (!std::getline(std::cin, line)) return typed.setEnabled(false);
    obey(service, QString::fromStdString(line).split(' ', Qt::SkipEmptyParts));
  });

  // Devices count from 1, and their folders keep their names, so a later run with the same folder
  // finds what each had stored.
  for (int device = 1; device <= arguments[3].toInt(); device++)
    start(QString("%1/device-%2").arg(folder).arg(device), arguments.mid(4));
  return QCoreApplication::exec();
}

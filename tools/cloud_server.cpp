// The test service for trying the program by hand: serves until the program, which it starts, has ended. What
// is typed happens to the next request that begins so:  GET /v1/knowledge/ delay 5
#include <QCoreApplication>
#include <QLoggingCategory>
#include <QProcess>
#include <QSocketNotifier>
#include <iostream>

#include "cloud/service_server.h"

static bool plan(CloudService& service, const QStringList& words) {
  const QString what = words.value(2), number = words.value(3);
  const QByteArray start = words.mid(0, 2).join(' ').toUtf8();
  if (what == "refuse")
    service.next(start).refuse(number.toInt(), words.value(4, "server_error").toUtf8());
  else if (what == "delay")
    service.next(start).delay(std::chrono::seconds(number.toInt()));
  else if (what == "cut")
    service.next(start).cut(number.toInt());
  else if (what == "loseReply")
    service.next(start).loseReply();
  else if (what == "drip")
    service.next(start).drip();
  else
    return false;
  return true;
}

int main(int argc, char** argv) {
  const QCoreApplication application(argc, argv);
  const QStringList arguments = application.arguments();
  if (arguments.size() < 4) {
    std::cerr << "cloud_server port certificate-file program [arguments]\n";
    return 1;
  }
  QLoggingCategory::setFilterRules("tandri.cloud=true");
  CloudService service;
  service.state.catalogRevision = QDateTime::currentSecsSinceEpoch();  // the guides may have been edited
  const ServiceServer server(service, arguments[1].toUShort(), arguments[2]);

  std::setbuf(stdin, nullptr);  // else several lines at once count as one
  QSocketNotifier typed(0, QSocketNotifier::Read);
  QObject::connect(&typed, &QSocketNotifier::activated, &application, [&] {
    std::string line;
    if (!std::getline(std::cin, line)) return typed.setEnabled(false);
    if (!plan(service, QString::fromStdString(line).split(' ', Qt::SkipEmptyParts)))
      std::cerr << "METHOD /path  delay SECONDS | refuse STATUS CODE | cut BYTES | loseReply | drip\n";
  });

  QProcess program;
  program.setProcessChannelMode(QProcess::ForwardedChannels);
  QObject::connect(&program, &QProcess::finished, &application, &QCoreApplication::exit);
  QObject::connect(&program, &QProcess::errorOccurred, &application, [] { QCoreApplication::exit(1); });
  program.start(arguments[3], arguments.mid(4));
  return QCoreApplication::exec();
}

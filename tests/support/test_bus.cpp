/*
 * Starts a private dbus-daemon and makes it the session bus of this process and its children. It
 * has to run before anything connects to the session bus, since a connection once made stays with
 * its old address.
 */
#include "support/test_bus.h"

#include <sys/prctl.h>

#include <QTemporaryFile>
#include <csignal>

static constexpr auto settings = R"(<busconfig>
  <type>session</type>
  <listen>unix:tmpdir=/tmp</listen>
  <policy context="default">
    <allow send_destination="*" eavesdrop="true"/>
    <allow eavesdrop="true"/>
    <allow own="*"/>
  </policy>
</busconfig>
)";

QString TestBus::start() {
  QTemporaryFile file;
  if (!file.open() || file.write(settings) < 0 || !file.flush()) qFatal("no settings for the bus");
  daemon.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });  // also when a test crashes
  daemon.start("dbus-daemon", {"--config-file=" + file.fileName(), "--nofork", "--print-address"});
  // The daemon has read its settings by the time it prints the address, so the temporary file may
  // go when start returns.
  if (!daemon.waitForReadyRead()) qFatal("no bus");
  const QByteArray address = daemon.readLine().trimmed();
  qputenv("DBUS_SESSION_BUS_ADDRESS", address);
  return address;
}

TestBus::~TestBus() {
  daemon.terminate();
  daemon.waitForFinished();
}

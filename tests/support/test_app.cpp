/*
 * Gives a test the surroundings of a program that has just started. The constructor first clears
 * away what the test before left, then points the XDG variables into the home, and only then
 * starts the runtime and reads the preferences, which look for their folders there. Warnings puts
 * its own message handler before Qt's and gathers texts in variables of the whole file, so one
 * object at a time can use it.
 */
#include "support/test_app.h"

#include <QtGui/private/qguiapplication_p.h>
#include <QtGui/qpa/qplatformaccessibility.h>
#include <QtGui/qpa/qplatformintegration.h>

#include <QDir>

#include "core/db/database.h"
#include "core/files/own_folders.h"
#include "core/runtime/desktop_runtime_io.h"
#include "core/runtime/preferences.h"

// Where the desktop says that the user keeps documents.
static void writeUserFolders(const QString& home) {
  QDir().mkpath(home + "/config");
  QFile folders(home + "/config/user-dirs.dirs");
  if (!folders.open(QFile::WriteOnly)) qFatal("no folder for the user's documents");
  folders.write("XDG_DOCUMENTS_DIR=\"" + home.toUtf8() + "/Documents\"\n");
}

void startPreferencesIn(const QString& home) {
  qputenv("XDG_DATA_HOME", home.toUtf8() + "/data");
  QDir().mkpath(applicationFolder());
  QFile none(Preferences::path());
  // NewOnly fails when the file is there, so preferences left by an earlier run stay as they are
  // and are read. Otherwise an empty object stands in for them during the reload and goes again
  // afterwards.
  const bool isFirst = none.open(QFile::WriteOnly | QFile::NewOnly) && none.write("{}") && none.flush();
  Preferences::instance().reload();
  if (isFirst) none.remove();
}

TestApp::TestApp() : TestApp(QString()) {}

TestApp::TestApp(const QString& given) {
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);  // pages of the test before
  const QByteArray home = (given.isEmpty() ? folder.path() : given).toUtf8();
  AppDatabase::close();  // that of the test before
  qputenv("XDG_DATA_HOME", home + "/data");
  qputenv("XDG_CACHE_HOME", home + "/cache");
  qputenv("XDG_CONFIG_HOME", home + "/config");
  writeUserFolders(home);
  initializeDesktopRuntime();
  startPreferencesIn(home);
}

// What the window has left to be deleted, and answers that have just come: later, what their readers need
// would be gone.
TestApp::~TestApp() {
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  QCoreApplication::sendPostedEvents(QCoreApplication::instance(), QEvent::MetaCall);
}

static QStringList warnings;
static QtMessageHandler printer;

Warnings::Warnings() {
  warnings.clear();
  before = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
    // QtInfoMsg has a higher number than QtWarningMsg, though it is less grave, so the comparison
    // alone would let it in.
    if (type >= QtWarningMsg && type != QtInfoMsg) warnings += text;
    if (printer) printer(type, context, text);
  });
  printer = before;
}

Warnings::~Warnings() { qInstallMessageHandler(before); }

QStringList Warnings::all() { return warnings; }

void startScreenReader() { QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true); }

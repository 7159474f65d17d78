// Starts the program in real windows, on a desktop of its own.
#include <sys/prctl.h>

#include <QDBusConnection>
#include <QDBusVariant>
#include <QtTest>
#include <csignal>

#include "support/test_bus.h"

// Runs the built program against a private X display, window manager and session bus, and looks at
// it from outside with the usual X tools. HostTest starts this desktop once; each test then puts a
// copy of the program into a folder of its own, starts it, and judges its window, output and exit
// code. The display has to be up before anything that draws on it, and it is the last to go. Since
// windows and settings change in their own time, most checks are repeated until they hold or the
// patience runs out.
static constexpr int patience = 30000;  // on a busy machine

// Blocks until the tool has ended and gives its trimmed output. A tool that fails or finds nothing
// mostly leaves an empty string, which callers can simply ask for again.
static QString ask(const QString& program, const QStringList& arguments) {
  QProcess process;
  process.start(program, arguments);
  process.waitForFinished();
  return process.readAllStandardOutput().trimmed();
}

// The program in a folder with a library of the test's choice.
struct Program {
  // Paths are relative to the working directory that initTestCase sets. An empty library leaves
  // data without an app.so.
  explicit Program(const QString& library = TALKING_APP) {
    QFile::copy("tandri", folder.filePath("tandri"));
    for (const char* name : {"data", "home"}) QDir(folder.path()).mkdir(name);
    if (!library.isEmpty()) QFile::copy(library, folder.filePath("data/app.so"));
    // LC_ALL and LANGUAGE would outrank the LANG a test sets, and QT_FONT_DPI the resolution that
    // comes from the desktop.
    for (const char* choice : {"LC_ALL", "LANGUAGE", "QT_FONT_DPI"}) environment.remove(choice);
    // The tools used here can see nothing but X windows, so the program must not choose another
    // platform.
    environment.insert("QT_QPA_PLATFORM", "xcb");
    environment.insert("XDG_RUNTIME_DIR", folder.path());
    for (const char* place : {"XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME"})
      environment.insert(place, folder.filePath("home"));
  }
  // The program has to be gone before the members are destroyed, as the temporary folder is
  // deleted with them.
  ~Program() {
    process.kill();
    process.waitForFinished();
  }

  // The arguments are words of a shell.
  void start(const QString& arguments = {}) {
    process.setProcessEnvironment(environment);
    // The path after the script becomes $0. With exec the program takes the place of the shell and
    // keeps its process id, which the window search and the signals rely on.
    process.start("sh", {"-c", "exec \"$0\" " + arguments, folder.filePath("tandri")});
  }
  void open(const QString& arguments = {}) {
    start(arguments);
    const QStringList search{"search", "--onlyvisible", "--pid", QString::number(process.processId())};
    // The window id is assigned inside the condition, so it is filled in by the first search that
    // finds something.
    QTRY_VERIFY_WITH_TIMEOUT(!(window = ask("xdotool", search)).isEmpty(), patience);
  }
  // Asks the window to close as its title bar would, so the program can still object.
  void close() {
    ask("wmctrl", {"-i", "-c", window});
    QVERIFY(process.waitForFinished());
  }
  // In pixels of the screen and without the frame; 0 x 0 if the tool has given no numbers.
  QSize size() const {
    static const QRegularExpression numbers("WIDTH=(\\d+)\nHEIGHT=(\\d+)");
    const auto found = numbers.match(ask("xdotool", {"getwindowgeometry", "--shell", window}));
    return {found.captured(1).toInt(), found.captured(2).toInt()};
  }

  QString property(const char* name) const { return ask("xprop", {"-id", window, name}).section(" = ", 1); }
  // Reading empties the pipe, so everything is collected in said and a repeated check sees the
  // earlier lines too.
  QString output() { return said += process.readAllStandardOutput(); }

  QTemporaryDir folder;
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  QProcess process;
  QString window, said;
};

// A desktop's portal with one setting.
class Portal : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.Settings")

 public slots:
  // Answers every question alike, whatever group and key are asked for. In the portal's colour
  // scheme 1 means dark and 2 light.
  QDBusVariant Read(const QString&, const QString&) {  // dark, wrapped twice
    return QDBusVariant(QVariant::fromValue(QDBusVariant(1U)));
  }

 signals:
  void SettingChanged(const QString& group, const QString& key, const QDBusVariant& value);
};

class HostTest : public QObject {
  Q_OBJECT

 private slots:
  // The order counts: the window manager finds the display through DISPLAY, and programs started
  // later inherit the variable. The window manager must have announced itself before the first
  // window opens, or that window would get no frame.
  void initTestCase() {
    QDir::setCurrent(QCoreApplication::applicationDirPath() + "/..");
    qputenv("DISPLAY", startDisplay(display));
    bus.start();
    startWithUs(windowManager, "openbox", {});
    QTRY_VERIFY_WITH_TIMEOUT(ask("wmctrl", {"-m"}).contains("Openbox"), patience);
  }
  // Ends the display last, since the other two are its clients. The settings daemon runs only if
  // its test has started it.
  void cleanupTestCase() {
    for (QProcess* process : {&desktopSettings, &windowManager, &display}) {
      process->terminate();
      process->waitForFinished();
    }
  }

  void theWindowHasItsTitleAndSizes_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QString>("title");
    QTest::addColumn<QString>("scale");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<QSize>("smallest");
    // The sizes are 1100 x 780 and at least 360 x 480 in logical units, times the scale: 1.25
    // gives 1375 x 975 and 450 x 600, 1.5 gives 1650 x 1170 and 540 x 720.
    QTest::newRow("Simplified Chinese")
        << "zh_CN.UTF-8" << "岚栖" << "1" << QSize(1100, 780) << QSize(360, 480);
    QTest::newRow("Traditional Chinese")
        << "zh_HK.UTF-8" << "岚栖" << "1.25" << QSize(1375, 975) << QSize(450, 600);
    QTest::newRow("English") << "en_GB.UTF-8" << "Tandri" << "1.5" << QSize(1650, 1170) << QSize(540, 720);
  }
  void theWindowHasItsTitleAndSizes() {
    QFETCH(const QString, language);
    QFETCH(const QString, scale);
    Program program;
    program.environment.insert("LANG", language);
    program.environment.insert("QT_SCALE_FACTOR", scale);
    program.open();
    // QTEST compares with the column of that name in the current row.
    QTEST(ask("xdotool", {"getwindowname", program.window}), "title");
    QTEST(program.size(), "size");
    // The output ends in a geometry such as 1100x780+450+10, so the part after the last plus is
    // the distance from the top. At a scale of 1.25 it should be 12.5 and may come out as 12 or
    // 13.
    const QString place = ask("xwininfo", {"-frame", "-id", program.window}).section('+', -1);
    QVERIFY(qAbs(place.toDouble() - 10 * scale.toDouble()) <= 1);  // whole logical units are not whole pixels
    // Far too small on purpose; the window must stop at its smallest size.
    ask("xdotool", {"windowsize", program.window, "100", "100"});
    QFETCH(const QSize, smallest);
    QTRY_COMPARE_WITH_TIMEOUT(program.size(), smallest, patience);
  }

  void neverOpensLargerThanTheFreePartOfTheScreen_data() {
    QTest::addColumn<QString>("scale");
    QTest::newRow("2200 x 1560 of 2000 x 1400") << "2";
    // 480 · 3 = 1440 pixels, so even the smallest height does not fit into the 1400 of the screen.
    QTest::newRow("lower than the smallest window") << "3";
  }
  void neverOpensLargerThanTheFreePartOfTheScreen() {
    QFETCH(const QString, scale);
    Program program;
    program.environment.insert("QT_SCALE_FACTOR", scale);
    program.open();
    // The four widths of the frame come in the order left, right, top, bottom.
    const auto frame =
        ask("xprop", {"-id", program.window, "_NET_FRAME_EXTENTS"}).section(" = ", 1).split(", ");
    QCOMPARE(frame.size(), 4);
    const QSize around(frame[0].toInt() + frame[1].toInt(), frame[2].toInt() + frame[3].toInt());
    // Three pixels are one logical unit at the largest scale used here.
    const QRect screen(0, 0, 2000 + 3, 1400 + 3);  // whole logical units are not whole pixels
    QTRY_VERIFY(screen.contains(QRect({}, program.size() + around)));
    // It must also fill the screen nearly, or a tiny window would pass as well.
    QVERIFY(program.size().width() > 1950 && program.size().height() > 1300);
    QVERIFY(ask("xwininfo", {"-frame", "-id", program.window}).endsWith("+0+0"));
  }

  void theEndOfAWindowOrSessionEndsEverythingInOrder_data() {
    QTest::addColumn<int>("signal");
    // No signal has the number 0, so it can stand for closing the window.
    QTest::newRow("the window is closed") << 0;
    QTest::newRow("SIGTERM") << SIGTERM;
    QTest::newRow("SIGHUP") << SIGHUP;
    QTest::newRow("SIGINT") << SIGINT;
  }
  void theEndOfAWindowOrSessionEndsEverythingInOrder() {
    QFETCH(const int, signal);
    Program program;
    // Words that break easily on the way: one with a space, an empty one, one with a backslash and
    // a Chinese character, and a byte that is not valid UTF-8.
    program.open(R"sh(a 'b c' '' 'd\ 岚' "$(printf '\377')")sh");
    // The end must come while a dialog is open, so the test waits for it first.
    QTRY_VERIFY_WITH_TIMEOUT(program.output().contains("a dialog is open"), patience);
    if (signal) {
      ::kill(pid_t(program.process.processId()), signal);
      QVERIFY(program.process.waitForFinished());
    } else {
      program.close();
    }
    // The whole output is compared, so a line that is missing, doubled or out of order shows. The
    // empty last entry comes from the final line break.
    QCOMPARE(program.output().split('\n'),
             QStringList({"arguments: a|b c||d\\ 岚|", "deleted later", "a dialog is open", "about to quit",
                          "the view is gone", "the application is gone", "the desktop is left", ""}));
    QCOMPARE(program.process.exitCode(), 0);
  }

  void unsavedInputDoesNotHoldBackTheEndOfTheSession() {
    Program program;
    program.open("unsaved");
    ask("wmctrl", {"-i", "-c", program.window});
    // Half a second after the request to close, the program must still be running, held by the
    // unsaved input. The signal that follows does not wait for that input.
    QVERIFY(!program.process.waitForFinished(500));
    ::kill(pid_t(program.process.processId()), SIGTERM);
    QVERIFY(program.process.waitForFinished());
    QVERIFY(program.output().contains("about to quit"));
    QCOMPARE(program.process.exitCode(), 0);
  }

  void aLostDisplayEndsTheApplicationWithoutACrash() {
    // A second display for this program alone, since the shared one is still needed by the other
    // tests. It is declared first and so outlives the program.
    QProcess lost;
    Program program;
    program.environment.insert("DISPLAY", startDisplay(lost));
    program.start();
    QTRY_VERIFY_WITH_TIMEOUT(program.output().contains("a dialog is open"), patience);
    lost.kill();
    lost.waitForFinished();
    QVERIFY(program.process.waitForFinished());
    // The view may not get to say goodbye any more, but the application is still told that it is
    // about to quit.
    QVERIFY(program.output().endsWith("about to quit\n"));
    QCOMPARE(program.process.exitStatus(), QProcess::NormalExit);
    const auto said = program.process.readAllStandardError();
    // At most one line of complaint; the text is shown if there are more.
    QVERIFY2(said.count('\n') <= 1, said);
  }

  void whoeverNoticesTheLossOfTheDisplayWhatIsRecordedIsKept() {
    Program program;
    // Started without waiting for a window, because the program ends by itself here.
    program.start("lost");
    QVERIFY(program.process.waitForFinished());
    QVERIFY(program.output().endsWith("about to quit\n"));
    QCOMPARE(program.process.exitStatus(), QProcess::NormalExit);
  }

  void followsTheScaleAndTheFontsOfTheDesktop() {
    Program program;
    // Rewrites the whole file. It is closed at the end of the call, so the daemon finds it
    // complete when it is told to read it.
    const auto setScale = [&](const char* dpi) {
      QFile settings(program.folder.filePath("settings"));
      QVERIFY(settings.open(QFile::WriteOnly));
      settings.write(QByteArray("Xft/DPI ") + dpi + '\n');
    };
    setScale("98304");  // 96 · 1024
    startWithUs(desktopSettings, "xsettingsd", {"-c", program.folder.filePath("settings")});
    program.open();
    QCOMPARE(program.size(), QSize(1100, 780));
    // 147456 / 1024 = 144, which is 1.5 times 96, so 1100 x 780 grows to 1650 x 1170 while the
    // program runs.
    setScale("147456");
    // Without a running process the id would be 0, and kill would send the signal to the test's
    // own process group.
    QCOMPARE(desktopSettings.state(), QProcess::Running);
    ::kill(pid_t(desktopSettings.processId()), SIGHUP);  // read again
    QTRY_COMPARE_WITH_TIMEOUT(program.size(), QSize(1650, 1170), patience);

    // XDG_DATA_HOME points to home, so this is where the user's own fonts are looked for. The
    // folder appears while the program is already running.
    QVERIFY(QDir(program.folder.path()).mkdir("home/fonts"));
    QVERIFY(QFile::copy(":/assets/fonts/TandriSymbols.ttf", program.folder.filePath("home/fonts/new.ttf")));
    QTRY_VERIFY_WITH_TIMEOUT(program.output().contains("other fonts"), patience);
  }

  void theTitleBarIsDarkWhereTheDesktopIs() {
    auto connection = QDBusConnection::sessionBus();
    Portal portal;
    // Registered before the program starts, so that its first question already finds dark. The
    // portal answers from this process's event loop, which runs between the repeated checks.
    QVERIFY(connection.registerObject("/org/freedesktop/portal/desktop", &portal,
                                      QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals));
    QVERIFY(connection.registerService("org.freedesktop.portal.Desktop"));

    Program program;
    program.open();
    QTRY_COMPARE_WITH_TIMEOUT(program.property("_GTK_THEME_VARIANT"), "\"dark\"", patience);
    emit portal.SettingChanged("org.freedesktop.appearance", "color-scheme", QDBusVariant(2U));
    QTRY_COMPARE_WITH_TIMEOUT(program.property("_GTK_THEME_VARIANT"), "\"light\"", patience);
  }

  void withoutASoundLibraryThereIsOneLineAndNoWindow_data() {
    QTest::addColumn<QString>("library");
    // An empty name means that no library is copied at all.
    QTest::newRow("missing") << "";
    QTest::newRow("text") << "CMakeCache.txt";
    // A library that is whole and loads, but is not the application.
    QTest::newRow("another library") << QLibraryInfo::path(QLibraryInfo::LibrariesPath) + "/libQt6Core.so.6";
    QTest::newRow("copied in part") << "half.so";
  }
  void withoutASoundLibraryThereIsOneLineAndNoWindow() {
    QFile whole("data/app.so"), half("half.so");
    QVERIFY(whole.open(QFile::ReadOnly) && half.open(QFile::WriteOnly));
    half.write(whole.read(whole.size() / 2));
    // Closed before Program copies it, or part of the half could still be in the buffer.
    half.close();

    QFETCH(const QString, library);
    Program program(library);
    program.start();
    QVERIFY(program.process.waitForFinished());
    QCOMPARE(program.process.exitCode(), 1);
    const auto said = program.process.readAllStandardError();
    // Counting line breaks makes sure that nothing else is said, for instance by the loader.
    QVERIFY(said.startsWith("tandri: the application could not be started: ") && said.count('\n') == 1);
  }

 private:
  static void startWithUs(QProcess& process, const QString& program, const QStringList& arguments) {
    // Runs in the child before the program is loaded, and so has to be set before start. The
    // kernel then sends SIGTERM when the parent goes.
    process.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });  // also when a test crashes
    process.start(program, arguments);
  }

  // By itself it begins anew when its last client leaves, and throws out whoever is just coming.
  static QByteArray startDisplay(QProcess& process) {
    // With -displayfd 1 the server chooses a free number itself and writes it to its standard
    // output, so displays do not get in each other's way.
    startWithUs(process, "Xvfb",
                {"-displayfd", "1", "-screen", "0", "2000x1400x24", "-nolisten", "tcp", "-noreset"});
    // The number is written once the server accepts clients, so waiting for it also waits for the
    // display. A 7 becomes ":7".
    process.waitForReadyRead();
    return ":" + process.readLine().trimmed();
  }

  QProcess display, windowManager, desktopSettings;
  TestBus bus;
};

// The test itself runs without a window system, as the display does not exist before initTestCase.
QTEST_GUILESS_MAIN(HostTest)
#include "host_test.moc"

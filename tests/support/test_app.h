#pragma once
#include <QQmlEngine>
#include <QTemporaryDir>

#include "core/navigation/navigator.h"
#include "core/state/provider.h"
#include "support/test_keyring.h"

// What the running program has around every screen, with folders of its own. One for each test.
struct TestApp {
  TestApp();
  explicit TestApp(const QString& home);  // with what an earlier one left there
  ~TestApp();

  QTemporaryDir folder;  // unused with a given home
  Container container;
  TestKeyring keyring;
  Navigator navigator{nullptr};
};

// As in a program that starts there: it knows what it finds, and nothing of the one before it.
void startPreferencesIn(const QString& home);

// The warnings of Qt and QML since the object was made; they are printed too.
class Warnings {
 public:
  Warnings();
  ~Warnings();
  static QStringList all();

 private:
  QtMessageHandler before;
};

QString testsFolder();  // where the sources of the tests lie, with the files that they read

// As if a screen reader ran: without one, items make no names and states for it.
void startScreenReader();

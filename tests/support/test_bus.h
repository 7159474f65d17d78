#pragma once
#include <QProcess>

// A bus on which nothing is but what the test puts there. On one of the usual kind the first call to a portal
// or a keyring would start that of the desktop.
class TestBus {
 public:
  ~TestBus();

  QString start();  // its address, which also stands in the environment from now on

 private:
  QProcess daemon;
};

#pragma once
#include <QObject>
#include <QTimer>

// Tells whether the user is with the program: one of its windows has the focus.
class AppLifecycle : public QObject {
  Q_OBJECT

 public:
  static AppLifecycle& instance();

  bool foreground() const { return isForeground; }
  void setForeground(bool on);  // tests say it themselves

  // Lives as long as a dialog of the desktop that we opened: it takes the focus, but the user has not left.
  class DesktopDialog {
   public:
    DesktopDialog() { ++instance().dialogs; }
    DesktopDialog(const DesktopDialog&) = delete;
    ~DesktopDialog() {
      if (--instance().dialogs == 0) instance().look.start();
    }
  };

 signals:
  void left();  // also when the program ends
  void resumed();

 private:
  AppLifecycle();

  bool isForeground = true;  // the user has just started the program
  int dialogs = 0;
  QTimer look;  // between two windows of ours the focus is nowhere for a moment
};

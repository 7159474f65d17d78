#pragma once
#include "core/navigation/screen_state.h"

// Hands all sessions to the user, for the doctor.
class KickExport : public QObject, Observer {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(bool possible READ possible NOTIFY changed)  // there is something to export

 public:
  explicit KickExport(QObject* parent = nullptr) : QObject(parent) {}

  bool busy() const { return running; }
  bool possible();
  Q_INVOKABLE Job<> run(SnackBars* messages);

 signals:
  void changed();

 private:
  void workOut() override;

  bool running = false;
};

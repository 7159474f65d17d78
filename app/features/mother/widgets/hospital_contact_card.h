#pragma once
#include "core/navigation/screen_state.h"

// The stored contact of the hospital, and the ways to use it.
class HospitalContactCard : public QObject, Observer {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(QString phone READ phone NOTIFY changed)  // as entered; empty when it cannot be dialled

 public:
  explicit HospitalContactCard(QObject* parent = nullptr);

  QString name();
  QString phone();

  Q_INVOKABLE Job<> dial(SnackBars* messages);
  Q_INVOKABLE void copy(SnackBars* messages);
  Q_INVOKABLE void openSettings();

 signals:
  void changed();

 private:
  Job<bool> hasDialler();
  void workOut() override;
};

#pragma once
#include <QObject>

// Lets a companion of the program, such as a launcher with shortcuts, ask for an action by its id:
//   gdbus call --session -d tandri.companion -o /tandri/companion -m tandri.companion.performAction count_ten
class TandriCompanionBridge : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "tandri.companion")

 public:
  TandriCompanionBridge();

 public slots:
  Q_SCRIPTABLE void performAction(const QString& id);

 signals:
  void actionAsked(const QString& id);  // once the companion has its answer
};

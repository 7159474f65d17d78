#pragma once
#include <QObject>
#include <QVariant>

struct TandriShortcutItem {
  QString id, title, subtitle;
  QString icon;  // the name of a symbol of the companion's system
};

// Lets a companion of the program, such as a launcher, see its shortcuts and ask for one by its id:
//   gdbus call --session -d tandri.companion -o /tandri/companion -m tandri.companion.performAction count_ten
class TandriCompanionBridge : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "tandri.companion")
  Q_PROPERTY(QVariantList shortcuts MEMBER shortcuts)

 public:
  TandriCompanionBridge();
  void syncShortcuts(const std::vector<TandriShortcutItem>& items);

 public slots:
  Q_SCRIPTABLE void performAction(const QString& id);

 signals:
  void actionAsked(const QString& id);  // once the companion has its answer

 private:
  QVariantList shortcuts;
};

#pragma once
#include <QObject>

class QDBusVariant;

// Asks the desktop portal for the desktop's looks, follows their changes and tells SystemLooks.
// Without a portal nothing is told: the look is the day's, with the designed contrast and sizes.
class DesktopPortal : public QObject {
  Q_OBJECT

 public:
  DesktopPortal();

 private slots:
  void settingChanged(const QString& group, const QString& key, const QDBusVariant& value);

 private:
  void ask(const QString& group, const QString& key);
};

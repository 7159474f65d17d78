#pragma once
#include <QObject>
#include <functional>

class QDBusMessage;

// Asks the desktop's portal for one of its settings and follows it. Without a portal nothing is told.
class PortalSetting : public QObject {
  Q_OBJECT

 public:
  using Listener = std::function<void(const QVariant& value)>;
  PortalSetting(const QString& group, const QString& key, Listener listener, QObject* parent = nullptr);

 private slots:
  void settingChanged(const QDBusMessage& change);

 private:
  void tell(const QVariant& value);

  const QString group, key;
  const Listener listener;
};

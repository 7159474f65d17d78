#pragma once
#include <QQmlEngine>

// What the day strip tells about a moment. Moments are fractions of the day: 0.5 is noon.
class DayRhythm : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  // The label of the event at the moment or nearest to it, else the time of day with `nothing`.
  Q_INVOKABLE static QString labelAt(qreal moment, const QVariantList& events, const QString& nothing);

  // Where looking through the day begins with the keyboard: at its latest event.
  Q_INVOKABLE static qreal latest(const QVariantList& events);
};

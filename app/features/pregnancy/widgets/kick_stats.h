#pragma once
#include <QQmlEngine>

#include "core/db/records.h"
#include "core/navigation/screen_state.h"
#include "features/pregnancy/services/kick_insights_service.h"

// What the kicks of the last days say, as KickSummaryHero and KickTrendSection show it.
class KickStats : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString latest READ latest NOTIFY changed)
  Q_PROPERTY(int total READ total NOTIFY changed)  // of seven days, like the next ones
  Q_PROPERTY(int goalDays READ goalDays NOTIFY changed)
  Q_PROPERTY(QString daily READ daily NOTIFY changed)
  Q_PROPERTY(QVariantList bars READ bars NOTIFY changed)  // the next ones are for the TandriChart
  Q_PROPERTY(QVariantList dates READ dates NOTIFY changed)
  Q_PROPERTY(qreal top READ top NOTIFY changed)
  Q_PROPERTY(QVariantList grid READ grid NOTIFY changed)

  Q_PROPERTY(QString timeToTarget READ timeToTarget NOTIFY changed)
  Q_PROPERTY(QString strength READ strength NOTIFY changed)
  Q_PROPERTY(QString activeHours READ activeHours NOTIFY changed)

 public:
  KickStats();

  QString latest();
  int total();
  int goalDays();
  QString daily();
  QVariantList bars();
  QVariantList dates();
  qreal top();
  QVariantList grid();

  QString timeToTarget();
  QString strength();
  QString activeHours();

 private:
  Records<KickSession> sessions();
  std::array<KickDay, 7> week();
  KickInsights insights();
};

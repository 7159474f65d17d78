#pragma once
#include "core/navigation/screen_state.h"

// The guide of one stage for today, in short.
class StageGuideCard : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString stage MEMBER stage NOTIFY changed)
  Q_PROPERTY(QVariantMap guide READ guide NOTIFY changed)

 public:
  QVariantMap guide();  // { label, progress, title, summary }; empty when there is none

  Q_INVOKABLE void open();

 private:
  QString stage;
};

#pragma once
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// A page with a list of entries, of which one is read beside it, or in its place.
class CloudReadingPageState : public CloudPageState {
  Q_OBJECT
  Q_PROPERTY(QString selected MEMBER selected NOTIFY changed)  // the id of the entry that is read, or none
  Q_PROPERTY(ScreenState* reading READ reading NOTIFY changed)

 public:
  using CloudPageState::CloudPageState;

  Q_INVOKABLE void select(const QString& id);

 protected:
  QSet<QString> erasedIds() { return watch(cloudErasedIdsProvider(scope)).valueOr({}); }

  QString selected;

 private:
  ScreenState* reading() const { return detail.get(); }

  std::unique_ptr<ScreenState> detail;
};

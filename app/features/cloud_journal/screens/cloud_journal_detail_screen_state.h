#pragma once
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// One entry of the cloud's journal as it is read.
class CloudJournalDetailScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool known READ known NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(QString media READ media NOTIFY changed)
  Q_PROPERTY(QVariantMap attribution READ attribution NOTIFY changed)
  Q_PROPERTY(bool conflicting READ conflicting NOTIFY changed)

 public:
  // With `onClose` it stands beside a list, or in its place.
  CloudJournalDetailScreenState(const QString& scope, const QString& entryId,
                                std::function<void()> onClose = {})
      : CloudEntryPageState(scope, entryId), onClose(std::move(onClose)) {}

  bool known() { return entry() != nullptr; }
  QString title();
  QString status();
  QString body();
  QString media();
  QVariantMap attribution();
  bool conflicting();

  Q_INVOKABLE void compare();
  Q_INVOKABLE void leave();

 private:
  const std::function<void()> onClose;
};

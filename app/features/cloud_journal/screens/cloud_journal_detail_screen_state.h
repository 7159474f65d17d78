#pragma once
#include "features/cloud_media/widgets/cloud_entry_media.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"
#include "features/journal/widgets/open_address.h"

// One entry of the cloud's journal as it is read.
class CloudJournalDetailScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool known READ known NOTIFY changed)
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(CloudEntryMedia* media READ entryMedia CONSTANT)
  Q_PROPERTY(QVariantMap attribution READ attribution NOTIFY changed)
  Q_PROPERTY(bool conflicting READ conflicting NOTIFY changed)
  Q_PROPERTY(bool missing READ missing NOTIFY changed)  // the cloud has lost it

 public:
  // With `onClose` it stands beside a list, or in its place.
  CloudJournalDetailScreenState(const QString& scope, const QString& entryId,
                                std::function<void()> onClose = {})
      : CloudEntryPageState(scope, entryId), onClose(std::move(onClose)) {}

  bool known() { return entry() != nullptr; }
  QString date();
  QString status();
  QString milestone();
  QString body();
  CloudEntryMedia* entryMedia() { return &media; }
  QVariantMap attribution();
  bool conflicting();
  bool missing();

  Q_INVOKABLE void compare();
  Q_INVOKABLE void saveAsNew();  // what the cloud has lost
  Q_INVOKABLE void openAddress(const QString& address) { ::openAddress(*this, address); }
  Q_INVOKABLE void leave();

 private:
  const std::function<void()> onClose;
  CloudEntryMedia media{*this, scope, [this]() -> std::optional<CloudJournal> {
                          if (const auto shown = entry()) return shown->desired;
                          return {};
                        }};
};

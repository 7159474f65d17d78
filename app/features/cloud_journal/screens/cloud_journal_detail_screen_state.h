#pragma once
#include "features/cloud_media/widgets/cloud_entry_media.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"
#include "features/journal/widgets/open_address.h"

// One entry of the cloud's journal as it is read, who reads it, and what its author can do with it.
class CloudJournalDetailScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString id READ id CONSTANT)
  Q_PROPERTY(bool known READ known NOTIFY changed)
  Q_PROPERTY(bool inPane READ inPane CONSTANT)  // it stands beside a list, or in its place
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QString about READ about NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(CloudEntryMedia* media READ entryMedia CONSTANT)
  Q_PROPERTY(QVariantMap attribution READ attribution NOTIFY changed)

  Q_PROPERTY(QVariantMap visibility READ visibility NOTIFY changed)  // see JournalVisibilityPanel
  Q_PROPERTY(QVariantMap audience READ audience NOTIFY changed)      // see JournalAudiencePreview
  Q_PROPERTY(QString family READ family NOTIFY changed)  // that can leave something on it; or none
  Q_PROPERTY(QString sharedFamily READ sharedFamily NOTIFY changed)  // as the cloud has it

  Q_PROPERTY(bool mine READ mine NOTIFY changed)
  Q_PROPERTY(bool ownBaby READ ownBaby NOTIFY changed)
  Q_PROPERTY(bool babyKnown READ babyKnown NOTIFY changed)  // perhaps that of somebody else in the family
  Q_PROPERTY(bool trashed READ trashed NOTIFY changed)
  Q_PROPERTY(bool conflicting READ conflicting NOTIFY changed)
  Q_PROPERTY(bool missing READ missing NOTIFY changed)  // the cloud has lost it
  Q_PROPERTY(bool recovering READ recovering NOTIFY changed)
  Q_PROPERTY(bool editable READ editable NOTIFY changed)
  Q_PROPERTY(bool shareable READ shareable NOTIFY changed)
  Q_PROPERTY(bool movable READ movable NOTIFY changed)  // into the recycle bin, or out of it
  Q_PROPERTY(bool erasable READ erasable NOTIFY changed)
  Q_PROPERTY(bool erasing MEMBER erasing NOTIFY changed)

 public:
  // With `onClose` it stands beside a list, or in its place.
  CloudJournalDetailScreenState(const QString& scope, const QString& entryId,
                                std::function<void()> onClose = {})
      : CloudEntryPageState(scope, entryId), onClose(std::move(onClose)) {}

  Q_INVOKABLE void openAddress(const QString& address) { ::openAddress(*this, address); }
  Q_INVOKABLE void leave();
  Q_INVOKABLE Job<> edit();
  Q_INVOKABLE void share();
  Q_INVOKABLE void openSync();
  Q_INVOKABLE void compare();
  Q_INVOKABLE Job<> saveAsNew();  // what the cloud has lost
  Q_INVOKABLE Job<> move();
  Q_INVOKABLE Job<> erase();
  Q_INVOKABLE Job<> copyText();

 private:
  QString id() const { return entryId; }
  bool known() { return entry() != nullptr; }
  bool inPane() const { return bool(onClose); }
  const CloudJournal& shown();  // an empty one while it is not known
  QString date() { return shown().eventDate; }
  QString about();
  QString milestone() { return shown().milestone; }
  QString body() { return shown().body; }
  CloudEntryMedia* entryMedia() { return &media; }
  QVariantMap attribution();
  QVariantMap visibility();
  QVariantMap audience();
  QString family();
  QString sharedFamily();
  bool mine();
  bool ownBaby();
  bool babyKnown();
  bool trashed() { return shown().deletedAt.has_value(); }
  bool conflicting();
  bool missing();
  bool inCloud();
  bool recovering() { return data().status.recovering; }
  bool editable() { return mine() && !conflicting() && !trashed(); }
  bool shareable();
  bool movable();
  bool erasable();

  const std::function<void()> onClose;
  bool opening = false, erasing = false;
  CloudEntryMedia media{*this, scope, [this]() -> std::optional<CloudJournal> {
                          if (const auto shown = entry()) return shown->desired;
                          return {};
                        }};
};

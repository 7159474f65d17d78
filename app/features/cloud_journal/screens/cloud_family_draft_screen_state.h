#pragma once
#include "features/cloud_media/widgets/cloud_entry_media.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"
#include "features/journal/widgets/open_address.h"

// A draft for a family as it will be read. Whoever goes on with it must still be allowed to write there, or
// keep it to himself.
class CloudFamilyDraftScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool inPlace READ inPlace NOTIFY changed)  // it is still a draft for that family
  Q_PROPERTY(bool exists READ exists NOTIFY changed)    // if not, then perhaps a draft of another kind
  Q_PROPERTY(bool published READ published NOTIFY changed)
  Q_PROPERTY(bool isNew READ isNew NOTIFY changed)  // its family has not read anything of it
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(CloudEntryMedia* media READ entryMedia CONSTANT)
  Q_PROPERTY(QVariantMap row READ row NOTIFY changed)  // as CloudEntryRow has it
  Q_PROPERTY(QVariantMap audience READ audience NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)

 public:
  CloudFamilyDraftScreenState(const QString& scope, const CloudJournal& draft)
      : CloudEntryPageState(scope, draft.id), familyId(draft.familyId), babyId(draft.babyId) {}

  Q_INVOKABLE void openAddress(const QString& address) { ::openAddress(*this, address); }
  Q_INVOKABLE Job<> resume();
  Q_INVOKABLE void copyText();  // for whoever cannot go on with it here
  Q_INVOKABLE void openPersonalDrafts();
  Q_INVOKABLE void openPublished();

 private:
  bool inPlace();
  bool exists() { return draft() != nullptr; }
  bool published();
  bool isNew();
  QString date();
  QString milestone();
  QString body();
  CloudEntryMedia* entryMedia() { return &media; }
  QVariantMap row();
  QVariantMap audience();
  QString message() const;

  std::shared_ptr<const CloudDraft> draft();
  Job<bool> keepToSelf();

  const std::optional<QString> familyId;
  const QString babyId;
  enum { Fine, NotAllowed, NotKnown } allowed = Fine;
  CloudEntryMedia media{*this, scope, [this]() -> std::optional<CloudJournal> {
                          if (const auto shown = draft()) return shown->journal;
                          return {};
                        }};
};

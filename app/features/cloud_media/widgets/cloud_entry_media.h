#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/navigation/screen_state.h"
#include "features/cloud_media/models/cloud_journal_media.h"
#include "features/cloud_media/services/cloud_media_showing.h"
#include "features/cloud_media/widgets/retry_timer.h"

// The photos and videos of an entry, for all views of a page that show them: who may see them, and which they
// are. The state of the page holds it:
//
//   CloudEntryMedia media{*this, scope, [this] { return theEntry(); }};
class CloudEntryMedia : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QVariantList ids READ ids NOTIFY changed)     // those that the entry names
  Q_PROPERTY(bool withheld READ withheld NOTIFY changed)   // nobody may see them now
  Q_PROPERTY(bool listing READ listing NOTIFY changed)     // what they are is still being asked
  Q_PROPERTY(QVariantList all READ all NOTIFY changed)     // { isVideo, ratio, label }; empty until known
  Q_PROPERTY(bool owned READ isOwned NOTIFY changed)       // their files are kept on this machine
  Q_PROPERTY(QString count READ count NOTIFY changed)      // how many of which kind
  Q_PROPERTY(QString error READ errorText NOTIFY changed)  // why they could not be listed

 public:
  using Entry = std::function<std::optional<CloudJournal>()>;  // none: there is nothing to show

  CloudEntryMedia(const ViewState& page, QString scope, Entry entry);
  CloudEntryMedia(QString scope, const CloudJournal& entry, std::vector<CloudAttachment> known,
                  bool owned = false);

  QVariantList ids() const;
  bool withheld() const { return shown && !signIn; }
  bool listing() const { return signIn && known.empty() && !error && !ids().isEmpty(); }
  QVariantList all() const;
  bool isOwned() const { return owned; }
  QString count() const;
  QString errorText() const { return error ? error->message() : QString(); }

  Q_INVOKABLE Job<> list();           // again, after an error
  Q_INVOKABLE Job<> open(int index);  // on a page of its own

  // For the view of one of them. The sign-in is another one as soon as it is about other photos or readers.
  const std::shared_ptr<CloudSignIn>& cloud() const { return signIn; }
  const std::vector<CloudAttachment>& attachments() const { return known; }
  std::unique_ptr<CloudMediaShowing> show(const CloudAttachment& attachment, bool preview) const;

 signals:
  void closed();  // that page

 private:
  void workOut() override;
  void follow();
  void arrange();
  bool mayBeSeen();
  Job<> find();
  Job<std::vector<CloudAttachment>> findOwned();

  const QString scope;
  const Entry entry;
  const bool isListed = false;  // by whoever opened the page

  std::optional<CloudJournal> shown;
  std::shared_ptr<CloudSignIn> signIn;  // under which they may be fetched; none while nobody may see them
  std::vector<CloudAttachment> known;
  bool owned = false;
  std::optional<CloudFailure> error;
  RetryTimer retry;  // while nothing answers
};

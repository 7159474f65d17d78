#pragma once
#include "core/async/cancellation.h"
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "core/state/page_value.h"
#include "core/time/clock.h"
#include "features/community/providers/community_feed.h"
#include "features/community/services/cloud_community_api.h"
#include "features/community/services/cloud_media_transfer.h"
#include "features/community/services/community_draft_store.h"

// Writes one post. What is typed or chosen is kept on this machine at once, and is there again the next time.
// The request that publishes it is kept before it is sent, and sent again as it was until its outcome is
// known; until then nothing can be changed. Closes with the post when it was published.
class CommunityComposerState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)  // still, as the one who began
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool unread READ unread NOTIFY changed)  // the draft cannot be read
  Q_PROPERTY(bool locked READ locked NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(bool unconfirmed READ unconfirmed NOTIFY changed)  // it was sent, and may be there
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(QString topic MEMBER topic CONSTANT)
  Q_PROPERTY(QString circle MEMBER circle NOTIFY changed)
  Q_PROPERTY(QString tag MEMBER tag NOTIFY changed)
  Q_PROPERTY(QVariantList circles READ circles NOTIFY changed)
  Q_PROPERTY(QVariantList tags READ tags NOTIFY changed)
  Q_PROPERTY(QString text READ text WRITE edit NOTIFY changed)
  Q_PROPERTY(ListRows* photos READ photoRows CONSTANT)  // { id, medium }
  Q_PROPERTY(bool takesPhotos READ takesPhotos NOTIFY changed)
  Q_PROPERTY(QString photosNote READ photosNote NOTIFY changed)
  Q_PROPERTY(QString step READ stepText NOTIFY changed)  // of what it is busy with
  Q_PROPERTY(double part MEMBER part NOTIFY changed)     // of it that is done; -1: nobody can say
  Q_PROPERTY(QString error READ error NOTIFY changed)
  Q_PROPERTY(bool filled READ filled NOTIFY changed)
  Q_PROPERTY(bool unkept READ unkept NOTIFY changed)  // the disk does not take it

 public:
  CommunityComposerState(std::shared_ptr<CloudSignIn> cloud, const CommunityChoice& place,
                         const QString& topic);
  ~CommunityComposerState() override;

  Q_INVOKABLE Job<> load();
  Q_INVOKABLE Job<> addPhotos();
  Q_INVOKABLE void removePhoto(const QString& id);
  Q_INVOKABLE Job<> publish();
  Q_INVOKABLE void keep();  // if anything is to be kept
  Q_INVOKABLE Job<> leave();
  Q_INVOKABLE Job<> discard();

  bool signedIn();
  bool loading() const { return state == Loading; }
  bool unread() const { return state == Unread; }
  bool busy() const { return working() || leaving; }
  bool locked() const { return busy() || loading() || unread() || publication; }
  bool unconfirmed() const { return publication && !working(); }
  QString status() const;
  QVariantList circles() const;
  QVariantList tags() const;
  QString text() const { return body; }
  void edit(const QString& text);
  ListRows* photoRows() { return &rows; }
  bool takesPhotos() { return watch(service).valueOr(false); }
  QString photosNote();
  QString stepText() const { return AppText::translate(step); }
  QString error() const { return failure ? failure() : QString(); }
  bool filled() const { return !photos.empty() || !body.trimmed().isEmpty(); }
  bool unkept() const { return state == Unkept; }

 signals:
  void opened();  // with what was there of the text

 private:
  using Photo = std::shared_ptr<CloudMediaSelection>;
  enum State { Loading, Unread, Opened, Restored, Changed, Kept, Unkept };

  void fail(const std::exception& why);
  void tell(const char* now, std::optional<double> done);

  void save();  // throws
  void showPhotos();

  Job<> upload();
  Job<> renew(Photo photo);
  void prepareRequest();
  Job<CloudCommunityPost> send();
  QStringList photoIds() const;

  const std::shared_ptr<CloudSignIn> cloud;
  const QString scope, topic;
  CommunityDraftStore& store;
  Timer asking;  // again, while nobody has said whether posts can have photos
  PageValue<bool> service{[this] { return communityTakesPhotos(*cloud); }};

  QString circle, tag, body;
  std::vector<Photo> photos;
  std::optional<CloudWrite> publication;
  std::optional<qint64> restoreGeneration;
  qint64 revision = 0;

  State state = Loading;
  bool leaving = false, finished = false;
  Timer pause;  // between the last letter and keeping it
  Cancellation sending;
  const char* step = "";
  double part = -1;
  std::function<QString()> failure;  // in the language of the moment; may be empty
  ListRows rows;
};

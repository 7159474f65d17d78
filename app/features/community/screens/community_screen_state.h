#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/community/providers/community_feed.h"
#include "features/community/services/cloud_community_api.h"

// What parents tell each other. Anybody may read; whoever wants to do more is asked to sign in first. It is a
// tab, and a page that can be opened from elsewhere.
class CommunityScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool connected READ connected NOTIFY changed)  // this build knows a community
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)
  Q_PROPERTY(QVariant nickname READ nickname NOTIFY changed)  // null until it is known
  Q_PROPERTY(bool nightInvites READ nightInvites NOTIFY changed)
  Q_PROPERTY(QString circle READ circle NOTIFY changed)
  Q_PROPERTY(QString tag READ tag NOTIFY changed)
  Q_PROPERTY(QVariantList circles READ circles NOTIFY changed)  // { value, label }
  Q_PROPERTY(QVariantList tags READ tags NOTIFY changed)
  Q_PROPERTY(QVariant topic READ topic NOTIFY changed)  // { badge, title, prompt }, or null
  Q_PROPERTY(QString heading READ heading NOTIFY changed)
  Q_PROPERTY(ListRows* posts READ posts CONSTANT)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(QString error READ error NOTIFY changed)
  Q_PROPERTY(int tries MEMBER tries NOTIFY changed)  // another one: photos that failed are read again

 public:
  CommunityScreenState();

  bool connected();
  bool signedIn();
  QVariant nickname();
  bool nightInvites();
  QString circle() const { return choice.circle; }
  QString tag() const { return choice.tag; }
  QVariantList circles();
  QVariantList tags() const;
  QVariant topic();
  QString heading() const;
  ListRows* posts() { return &rows; }
  bool loading();
  QString error();

  Q_INVOKABLE void selectCircle(const QString& circle);
  Q_INVOKABLE void selectTag(const QString& tag);  // the selected one again: none
  Q_INVOKABLE void refresh();
  Q_INVOKABLE Job<> signIn();
  Q_INVOKABLE Job<> editNickname();
  Q_INVOKABLE Job<> compose(bool onTopic = false);

  Q_INVOKABLE Job<> like(QString id);
  Q_INVOKABLE Job<> openComments(QString id);
  Q_INVOKABLE Job<> report(QString id);
  Q_INVOKABLE Job<> block(QString id);
  Q_INVOKABLE Job<> remove(QString id);

  Q_INVOKABLE Job<> loadMedia(QString id);
  Q_INVOKABLE void tryAgain();  // to read whatever photos are missing
  Q_INVOKABLE void openMedia(const QString& id, int index);

 private:
  struct Gallery {
    bool failed = false;
    std::optional<std::vector<CloudAttachment>> media;  // none while it loads
  };

  void follow();
  void showPosts();
  QVariantMap rowOf(const CloudCommunityPost& post, const std::optional<Gallery>& gallery) const;
  void takeJump(const std::optional<QString>& circle);
  std::optional<CloudCommunityPost> post(const QString& id);
  Job<std::shared_ptr<CloudSignIn>> member();  // empty: nobody has signed in
  void fail(const std::exception& failure);

  CommunityChoice choice;
  CommunityFeed feed;
  ListRows rows;
  int taps = 0;                          // on hearts
  std::map<QString, int> answeredTap;    // by post: the newest one
  std::map<QString, Gallery> galleries;  // by post; of those that were looked at
  QString galleriesFor;                  // the token of whoever looks
  int tries = 0;
};

#pragma once
#include "core/cloud/cloud_sign_in.h"

struct CommunityCommentDraft {
  QString text;
  bool sending = false;
  bool unconfirmed = false;          // it was sent, and nobody knows yet what became of it
  int published = 0;                 // how many have been, since the program started
  std::function<QString()> failure;  // of the last try, in the language of the moment; may be empty
};

// The comment that an account is writing on a post. It outlives the pages, so that one whose outcome is not
// known is sent again as it was, and never a second time.
class CommunityCommentNotifier : public Holder<CommunityCommentDraft> {
 public:
  using Place = std::pair<QString, QString>;  // the `scope` of the account, and the post
  explicit CommunityCommentNotifier(const Place& place) : postId(place.second) {}

  void edit(const QString& text);
  Job<> send(std::shared_ptr<CloudSignIn> cloud);
  void lookAgain();  // the user sees which comments there are

 private:
  Job<> publishComment(std::shared_ptr<CloudSignIn> cloud, QString text);
  void forgetRequest();
  void change(const std::function<void(CommunityCommentDraft& draft)>& edit);

  const QString postId;
  std::optional<CloudWrite> request;  // until its outcome is known
  qint64 restoreGeneration = 0;       // of the service, when that was first sent
  bool wasRestored = false;           // since then
};
extern const ProviderFamily<CommunityCommentNotifier, CommunityCommentNotifier::Place>
    communityCommentProvider;

#pragma once
#include "core/async/job.h"
#include "core/state/provider.h"
#include "features/community/models/cloud_community.h"

// Which posts a page shows.
struct CommunityChoice {
  QString circle = "all", tag;
  bool operator==(const CommunityChoice&) const = default;
};

struct CommunityFeedState {
  std::vector<CloudCommunityPost> posts;
  std::vector<CloudCommunityTopic> topics;
  std::optional<CloudCommunityProfile> profile;  // of the account; none while nobody is signed in
  bool loading = false;
  std::function<QString()> failure;  // of the last load, in the language of the moment; may be empty
};

// The posts of one page, for whoever is signed in or nobody. Only the newest load counts; what is there stays
// meanwhile, and after a failure, as long as it is what was asked for.
//
// The tab and the page from "我的" are two: what is done in one is loaded anew by the other.
class CommunityFeed : public Holder<CommunityFeedState> {
 public:
  CommunityFeed();

  void follow(const CommunityChoice& choice);  // loads, unless that was asked for already by the same account
  void refresh();

  // What an action has changed.
  void add(CloudCommunityPost post);
  void setLiked(const QString& id, bool liked, qint64 likes);
  void remove(const std::function<bool(const CloudCommunityPost& post)>& isGone);
  void setProfile(const CloudCommunityProfile& profile);

 private:
  Job<> load();
  template<class T>
  Job<T> answerTo(Job<T> question, int mine);  // an empty one after a failure
  void change(const std::function<void(CommunityFeedState& feed)>& edit);
  void correct(const std::function<void(CommunityFeedState& feed)>& edit);

  CommunityChoice choice;
  std::optional<QString> askedBy;  // the token of the account; empty: nobody
  int newest = 0;
  bool acting = false;
  std::exception_ptr failure;  // of the newest load
};

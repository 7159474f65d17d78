#pragma once
#include "core/navigation/screen_state.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/widgets/community_medium.h"

// The photos and the video of a post, one at a time, for the member who opened them.
class CommunityMediaScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)  // still, as that member
  Q_PROPERTY(int count READ count CONSTANT)
  Q_PROPERTY(int index MEMBER index NOTIFY changed)  // of the one that is seen

 public:
  CommunityMediaScreenState(QList<CommunityMedium> media, int index)
      : media(std::move(media)), index(index) {}

  bool signedIn() {
    watch(cloudAccountProvider);
    return cloud && cloud->isCurrent();
  }
  int count() const { return int(media.size()); }
  Q_INVOKABLE CommunityMedium shown(int page) const { return media.value(page); }

 private:
  const std::shared_ptr<CloudSignIn> cloud = cloudSignIn();
  const QList<CommunityMedium> media;
  int index;
};

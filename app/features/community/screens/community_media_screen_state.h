#pragma once
#include "core/navigation/screen_state.h"
#include "features/community/widgets/community_medium.h"

// The photos and the video of a post, one at a time.
class CommunityMediaScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(int count READ count CONSTANT)
  Q_PROPERTY(int index MEMBER index NOTIFY changed)  // of the one that is seen

 public:
  CommunityMediaScreenState(QList<CommunityMedium> media, int index)
      : media(std::move(media)), index(index) {}

  int count() const { return int(media.size()); }
  Q_INVOKABLE CommunityMedium shown(int page) const { return media.value(page); }

 private:
  const QList<CommunityMedium> media;
  int index;
};

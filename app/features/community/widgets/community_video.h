#pragma once
#include "core/async/cancellation.h"
#include "core/cloud/cloud_media_file.h"
#include "core/navigation/screen_state.h"
#include "features/community/widgets/community_medium.h"

// The file of a video from a post. It is fetched when it is first `shown` and lies on the disk as long as it
// is; whoever leaves the program meanwhile fetches it again by hand.
class CommunityVideo : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(CommunityMedium medium MEMBER medium NOTIFY wantedChanged)
  Q_PROPERTY(bool shown MEMBER shown NOTIFY wantedChanged)
  Q_PROPERTY(QString path READ path NOTIFY changed)  // empty until it is there
  Q_PROPERTY(bool failed MEMBER failed NOTIFY changed)

 public:
  explicit CommunityVideo(QObject* parent = nullptr);
  ~CommunityVideo() override { fetching.cancel(); }

  Q_INVOKABLE Job<> load();
  QString path() const { return file ? file->path() : QString(); }

 signals:
  void wantedChanged();

 private:
  void follow();

  CommunityMedium medium;
  bool shown = false, failed = false;
  bool begun = false;
  Cancellation fetching;
  std::shared_ptr<CloudMediaFile> file;
};

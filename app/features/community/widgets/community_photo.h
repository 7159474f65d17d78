#pragma once
#include <QQuickItem>
#include <stop_token>

#include "core/async/cancellation.h"
#include "core/async/job.h"
#include "features/community/widgets/community_medium.h"

// A photo of a post, or the first frame of a video. It is fetched while it is `wanted` and seen, and lives in
// memory alone: whoever scrolls on lets it go.
class CommunityPhoto : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(CommunityMedium medium MEMBER medium NOTIFY changed)
  Q_PROPERTY(bool wanted MEMBER wanted NOTIFY changed)
  Q_PROPERTY(bool full MEMBER full NOTIFY changed)    // in full size; else a small one is enough
  Q_PROPERTY(bool whole MEMBER whole NOTIFY changed)  // fits into its place; else it covers the place
  Q_PROPERTY(double radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(State status MEMBER status NOTIFY statusChanged)

 public:
  enum State { Loading, Ready, Failed, Broken };  // broken: it came, but is no picture
  Q_ENUM(State)

  explicit CommunityPhoto(QQuickItem* parent = nullptr);
  ~CommunityPhoto() override {
    fetching.cancel();
    unwanted.request_stop();
  }

  Q_INVOKABLE void retry();

 signals:
  void changed();
  void statusChanged();

 protected:
  void updatePolish() override;
  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  void letGo();
  void stop();
  Job<> fetch(Cancellation until);
  Job<> fit(QSize pixels);
  void show(const QImage& next, State now);

  CommunityMedium medium;
  bool wanted = true, full = false, whole = false;
  double radius = 0;
  State status = Loading;

  CommunityMedium held;  // what all below belongs to
  bool heldFull = false;
  Cancellation fetching;
  bool busy = false;          // with fetching
  QByteArray png;             // as it came
  QSize fitted;               // the place for which it is made
  std::stop_source unwanted;  // ends the making of what was asked for before
  QImage picture;             // as it is seen
  bool stale = false;         // the screen shows another one
};

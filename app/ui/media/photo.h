#pragma once
#include <QQuickItem>

#include "core/async/job.h"
#include "ui/media/photo_copy.h"

// A photo from a file of the user's, for lists of any length: it is read and scaled beside the UI thread,
// what is seen now before what was scrolled past, and is there at once while it is in memory. PhotoView says
// what the properties mean. CrispImage is for our own drawings.
class Photo : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString file MEMBER file NOTIFY changed)
  Q_PROPERTY(QString sha256 MEMBER sha256 NOTIFY changed)
  Q_PROPERTY(int copyWidth MEMBER copyWidth NOTIFY changed)
  Q_PROPERTY(bool whole MEMBER whole NOTIFY changed)
  Q_PROPERTY(double radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(int joined MEMBER joined NOTIFY changed)
  Q_PROPERTY(State status MEMBER status NOTIFY statusChanged)
  Q_PROPERTY(bool late MEMBER late NOTIFY statusChanged)  // it takes a while: time to say so

 public:
  enum State { Loading, Ready, Failed };
  Q_ENUM(State)

  explicit Photo(QQuickItem* parent = nullptr);
  ~Photo() override { unwanted.request_stop(); }

 signals:
  void changed();
  void statusChanged();

 protected:
  void updatePolish() override;
  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  PhotoView wanted() const;
  Job<> load(PhotoView view);
  void show(const QImage& next, bool failed);
  void setStatus(State now, bool takesLong);

  QString file, sha256;
  int copyWidth = 0, joined = 0;
  bool whole = false;
  double radius = 0;
  State status = Loading;
  bool late = false;

  PhotoView asked;
  std::stop_source unwanted;  // ends the reading of what was asked for before
  QImage source;              // the whole photo, where no small copy is kept
  QImage picture;             // as it is seen
  bool stale = false;         // the screen shows another one
};

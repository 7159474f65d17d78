#pragma once
#include <QImage>
#include <QQuickItem>

// So that views can hand pictures on.
struct PictureValue {
  Q_GADGET
  QML_FOREIGN(QImage)
  QML_ANONYMOUS
};

// A part of a photo, stretched over the item, in the light that is being chosen. It answers within a frame:
// only what is seen is made anew.
class PhotoEditorPicture : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QImage photo MEMBER photo NOTIFY changed)
  Q_PROPERTY(QRectF part MEMBER part NOTIFY changed)  // from 0 to 1 in each direction
  Q_PROPERTY(double brightness MEMBER brightness NOTIFY changed)
  Q_PROPERTY(double warmth MEMBER warmth NOTIFY changed)

 public:
  explicit PhotoEditorPicture(QQuickItem* parent = nullptr);

 signals:
  void changed();

 protected:
  void updatePolish() override;
  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  QSize seenSize() const;

  QImage photo;
  QRectF part{0, 0, 1, 1};
  double brightness = 0, warmth = 0;

  QImage fitted;  // the photo, not larger than it is seen
  QSize fittedTo;
  qint64 fittedFrom = 0;
  QImage adjusted;
  bool stale = true;  // the screen shows another one
};

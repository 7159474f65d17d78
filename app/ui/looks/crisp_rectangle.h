#pragma once
#include "ui/looks/crisp_item.h"

// The edge of a CrispRectangle, drawn inside it.
class CrispBorder : public QObject {
  Q_OBJECT
  QML_ANONYMOUS
  Q_PROPERTY(QColor color MEMBER color NOTIFY changed)
  Q_PROPERTY(qreal width MEMBER width NOTIFY changed)

 public:
  QColor color = Qt::transparent;
  qreal width = 1;

 signals:
  void changed();
};

// A rounded rectangle whose edge is sharp at every scale factor. With an `endColor` its fill runs from
// `color` at the top left to that at the bottom right. On its `joined` sides, such as Qt.TopEdge |
// Qt.LeftEdge, it runs on into its neighbours: the corners there are square.
class CrispRectangle : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QColor color MEMBER color NOTIFY changed)
  Q_PROPERTY(QColor endColor MEMBER endColor NOTIFY changed)
  Q_PROPERTY(qreal radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(int joined MEMBER joined NOTIFY changed)
  Q_PROPERTY(CrispBorder* border READ edge CONSTANT)

 public:
  explicit CrispRectangle(QQuickItem* parent = nullptr);
  CrispBorder* edge() { return &border; }

 protected:
  void paint(QPainter& painter, const QRectF& area) override;
  bool clear() const override;
  qreal rim() const override;

 private:
  QColor color = Qt::white, endColor;
  qreal radius = 0;
  int joined = 0;
  CrispBorder border;
};

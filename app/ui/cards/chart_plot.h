#pragma once
#include <QFont>
#include <QVariantAnimation>

#include "ui/cards/chart_shape.h"
#include "ui/looks/crisp_item.h"

// What TandriChart marks and tells: one point or bar, in the coordinates of the plot.
struct ChartSpot {
  Q_GADGET
  QML_VALUE_TYPE(chartSpot)
  Q_PROPERTY(QPointF at MEMBER at)
  Q_PROPERTY(QString tip MEMBER tip)
  Q_PROPERTY(QColor color MEMBER color)
  Q_PROPERTY(qreal barWidth MEMBER barWidth)

 public:
  QPointF at;
  QString tip;
  QColor color;
  qreal barWidth = 0;  // 0: a point
};

// The painted part of TandriChart, which says what the properties mean.
class ChartPlot : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qreal xFrom MEMBER xFrom NOTIFY edited)
  Q_PROPERTY(qreal xTo MEMBER xTo NOTIFY edited)
  Q_PROPERTY(qreal yFrom MEMBER yFrom NOTIFY edited)
  Q_PROPERTY(qreal yTo MEMBER yTo NOTIFY edited)
  Q_PROPERTY(QVariantList leftLabels MEMBER leftLabels NOTIFY edited)
  Q_PROPERTY(QVariantList bottomLabels MEMBER bottomLabels NOTIFY edited)
  Q_PROPERTY(bool verticalGrid MEMBER verticalGrid NOTIFY edited)
  Q_PROPERTY(QVariantList lines MEMBER lines NOTIFY edited)
  Q_PROPERTY(QVariantList bars MEMBER bars NOTIFY edited)
  Q_PROPERTY(qreal barWidth MEMBER barWidth NOTIFY edited)
  Q_PROPERTY(QVariantList marks MEMBER marks NOTIFY edited)

  Q_PROPERTY(QRectF area MEMBER area NOTIFY picked)     // within the axes
  Q_PROPERTY(int count READ count NOTIFY picked)        // of what can be picked
  Q_PROPERTY(int current MEMBER current NOTIFY picked)  // the one that is picked; -1: none
  Q_PROPERTY(ChartSpot spot READ spot NOTIFY picked)

 public:
  explicit ChartPlot(QQuickItem* parent = nullptr);

  int count() const { return int(shape.stops.size()); }
  ChartSpot spot() const;

  Q_INVOKABLE void pickNear(const QPointF& position);
  Q_INVOKABLE bool pickByKey(int key);  // whether the key meant anything

 signals:
  void edited();
  void picked();

 protected:
  void updatePolish() override;
  void paint(QPainter& painter, const QRectF& whole) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  struct Label {
    QPointF start;  // of its baseline
    QString text;
    QColor color;
  };

  struct Mark {
    qreal y;
    QColor color;
    QList<qreal> dashes;
  };

  void layOut();
  void placeLeftLabels();
  void placeBottomLabels();
  void placeMarks();
  qreal widest(const QVariantList& texts) const;
  QPointF onArea(const QPointF& fraction) const;
  qreal shownBarWidth() const;

  void paintGrid(QPainter& painter) const;
  void paintBar(QPainter& painter, const ChartBar& bar) const;
  void paintLine(QPainter& painter, const ChartLine& line) const;
  void paintDots(QPainter& painter, const ChartLine& line) const;
  void paintMarks(QPainter& painter) const;

  qreal xFrom = 0, xTo = 1, yFrom = 0, yTo = 1, barWidth = 22;
  QVariantList leftLabels, bottomLabels, lines, bars, marks;
  bool verticalGrid = false;

  bool stale = true;  // the shape is older than the data
  ChartShape shape, before;
  QVariantAnimation change;  // from `before` to `shape`
  int current = -1;

  QFont font;
  qreal letter = 11;  // the height of the labels' font
  QRectF area;
  std::vector<qreal> rows, columns;  // of the grid
  std::vector<Mark> markLines;
  std::vector<Label> labels;
};

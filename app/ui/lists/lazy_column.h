#pragma once
#include <QAbstractItemModel>
#include <QPointer>
#include <QQmlComponent>
#include <QQuickItem>
#include <QTimer>
#include <memory>
#include <optional>
#include <vector>

class QQuickFlickable;

struct ItemModelInQml {  // qmllint must know it
  Q_GADGET
  QML_FOREIGN(QAbstractItemModel)
  QML_ANONYMOUS
};

// The rows of a long list in the middle of a page that scrolls as one, where a ListView cannot stand:
//
//   LazyColumn {
//       Layout.fillWidth: true
//       model: root.screen.days // a ListRows
//       delegate: DayCard { required property var row }
//   }
//
// A row is made when it comes into view; each may have its own height. What is in view keeps its place while
// rows above it are inserted, removed or first measured. Tab reaches every row, from top to bottom.
class LazyColumn : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QAbstractItemModel* model READ model WRITE setModel NOTIFY modelChanged)
  Q_PROPERTY(QQmlComponent* delegate MEMBER delegate NOTIFY delegateChanged)

 public:
  explicit LazyColumn(QQuickItem* parent = nullptr);
  ~LazyColumn() override;

  QAbstractItemModel* model() const { return source; }
  void setModel(QAbstractItemModel* model);

  // Call it while an item of a row still lies there but is about to go: the focus that it has moves to what
  // follows it in this list, else to what precedes it. Whole rows do so by themselves.
  Q_INVOKABLE void passFocusOn(QQuickItem* leaving);

  // For lists in which the arrow keys go from row to row, first to the first. False when there is none to go
  // to.
  Q_INVOKABLE bool moveFocus(int rows);

 signals:
  void modelChanged();
  void delegateChanged();

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void updatePolish() override;

 private:
  struct Row {
    qreal height = -1;  // the last one seen; none before the row has existed
    QQuickItem* item = nullptr;
  };
  struct Span {
    qreal top = 0, bottom = 0;
    bool meets(qreal from, qreal to) const { return to > top && from < bottom; }
    bool meets(const QQuickItem& item) const { return meets(item.y(), item.y() + item.height()); }
  };
  struct Anchor {  // the row that stays in its place
    size_t row;
    qreal y;
  };

  void reset();
  void move(int first, int last, int to);
  void moveFocusOut(size_t first, size_t last);  // of rows that are about to go

  bool canShow() const;
  void followPage();
  Span inView() const;
  Anchor anchor(const Span& view);
  void fill(const Span& view, Anchor held);
  void keepNear(const Span& view, Anchor held);
  void place(Anchor held);
  void settle();
  void straighten();

  void make(size_t row);
  void discard(Row& row);
  QVariantMap content(size_t row, const QObject& item) const;

  std::optional<size_t> focusedRow() const;
  qreal heightOf(size_t row) const { return rows[row].height < 0 ? guess : rows[row].height; }
  qreal topOf(size_t row) const;

  QPointer<QAbstractItemModel> source;
  QQmlComponent* delegate = nullptr;
  std::vector<Row> rows;
  qreal guess = 0;  // the height of a row that has never existed: that of the others on average
  qreal slip = 0;  // where the first row lies while the page moves: the sum of the corrections above the view
  Span shown;      // what was in view the last time
  bool arranging = false;
  QTimer rest;

  QList<QQuickItem*> above;  // from here to the page that scrolls
  QPointer<QQuickFlickable> page;
  std::unique_ptr<QObject> following;
};

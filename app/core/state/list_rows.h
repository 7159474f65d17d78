#pragma once
#include <QAbstractListModel>
#include <QQmlEngine>
#include <QSet>
#include <concepts>
#include <functional>
#include <memory>
#include <vector>

// The rows of a list in a view, each a `required property var row` of its delegate. What is shown anew
// changes in place: a row keeps its delegate, and with it focus and place, as long as its key is there.
//
//   connect(this, &ScreenState::changed, this, &NotesState::showRows);  // and once at the start
//   void NotesState::showRows() {
//     std::vector<ListRows::Row> next;
//     for (const auto& note : watch(notesProvider).valueOr({}))
//       next.push_back({note->id, [note] { return QVariantMap{{"title", note->title}}; }});
//     rows.show(std::move(next));
//   }
class ListRows : public QAbstractListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(int count READ count NOTIFY countChanged)

 public:
  // The id of what a row shows, a number or a text.
  struct Key {
    Key(std::integral auto number) : number(qint64(number)) {}
    Key(const QString& text) : text(text) {}
    bool operator==(const Key&) const = default;
    friend size_t qHash(const Key& key, size_t seed = 0) { return qHashMulti(seed, key.number, key.text); }

    qint64 number = 0;
    QString text;
  };
  struct Row {
    Key key;                            // of this row alone
    std::function<QVariant()> content;  // asked only for rows that come into view
  };

  void show(std::vector<Row> next);

  int count() const { return int(rows.size()); }
  int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : count(); }
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "row"}}; }

 signals:
  void countChanged();

 private:
  struct Shown : Row {
    explicit Shown(Row row) : Row(std::move(row)) {}
    mutable QVariant known;  // the content, once a view has asked for it
  };

  void removeMissing(const QSet<Key>& staying);
  void insert(int place, std::vector<Row>::iterator first, std::vector<Row>::iterator last);
  void moveUp(const Key& key, int place);
  void replace(int place, Row row);

  std::vector<std::unique_ptr<Shown>> rows;  // light to move: a search takes every other one of thousands out
};

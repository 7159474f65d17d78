/*
 * Checks that ListRows turns its present rows into the ones given to show(), and signals no more
 * than has changed. The helpers build rows from keys and read their texts back through the model.
 * One test makes random changes under Qt's model tester, the other counts the signals of a single
 * change.
 */
#include "core/state/list_rows.h"

#include <QAbstractItemModelTester>
#include <QRandomGenerator>
#include <QSignalSpy>
#include <QtTest>

class ListRowsTest : public QObject {
  Q_OBJECT

  static QVariantList contents(const ListRows& rows) {
    QVariantList all;
    for (int i = 0; i < rows.count(); ++i) all += rows.data(rows.index(i), Qt::UserRole);
    return all;
  }
  static void show(ListRows& rows, const QVariantList& keys, const QString& suffix = {}) {
    std::vector<ListRows::Row> next;
    for (const auto& key : keys) {
      // Odd keys stay numbers and even ones become texts, so a list mixes both kinds: 3 and "4".
      const int number = key.toInt();  // some ids are texts
      next.push_back({number % 2 ? ListRows::Key(number) : ListRows::Key(key.toString()),
                      [text = key.toString() + suffix] { return QVariant(text); }});
    }
    rows.show(std::move(next));
  }

 private slots:
  void everyChangeEndsInTheNewRows() {
    ListRows rows;
    const QAbstractItemModelTester tester(&rows, QAbstractItemModelTester::FailureReportingMode::QtTest);
    // The fixed seed repeats the same rounds in each run.
    QRandomGenerator random(7);
    for (int round = 0; round < 300; ++round) {
      QVariantList keys, expected;
      // Each key has a chance of two in three and lands at a random place, so a round can remove,
      // insert and move rows at once.
      for (int key = 0; key < 12; ++key)
        if (random.bounded(3)) keys.insert(random.bounded(int(keys.size()) + 1), key);
      const QString suffix = random.bounded(2) ? "a" : "b";
      for (const auto& key : keys) expected += key.toString() + suffix;
      show(rows, keys, suffix);
      QCOMPARE(contents(rows), expected);
    }
  }

  void touchesOnlyWhatDiffers() {
    ListRows rows;
    show(rows, {1, 2, 3, 4});
    contents(rows);
    QSignalSpy removed(&rows, &ListRows::rowsRemoved), inserted(&rows, &ListRows::rowsInserted),
        moved(&rows, &ListRows::rowsMoved), altered(&rows, &ListRows::dataChanged);
    // 2 goes in one removal, and 5 and 6 come in one insertion. 1, 3 and 4 keep their order, so
    // they count as neither moved nor altered.
    show(rows, {5, 6, 1, 3, 4});
    QCOMPARE(removed.size(), 1);
    QCOMPARE(inserted.size(), 1);
    QCOMPARE(moved.size() + altered.size(), 0);
  }
};
QTEST_GUILESS_MAIN(ListRowsTest)
#include "list_rows_test.moc"

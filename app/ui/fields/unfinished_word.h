#pragma once
#include <QElapsedTimer>
#include <QQuickItem>

// The word that an input method composes in a field. When the field is left, what was seen there stays:
// - ibus and Qt 6.4 then commit also a word that was deleted while it was composed: it goes again.
// - ibus and Qt 6.8 take away the one that is still being composed: it comes back.
// - So do ibus and fcitx5 when another window is used, and Qt tells only 0.1 s later that this one is left.
// Some input methods take away each word before they commit it, but then the field is not left at once.
class UnfinishedWord : public QObject {
 public:
  void follow(const QQuickItem& field, const QInputMethodEvent& input);  // which is about to arrive there
  void settle(QQuickItem& field, Qt::FocusReason reason);                // for which it is left

 private:
  enum Fate { Usual, TakenAway, CommittedAfterwards };

  QString word;  // as it was composed last
  Fate fate = Usual;
  bool justNow = false;  // in this turn of the event loop
  QElapsedTimer since;
};

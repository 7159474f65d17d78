/*
 * Remembers the last word composed and how its composition ended, so that leaving the field can
 * put the text right. follow() must see an input method event before the field does; settle() then
 * removes a word that was committed late or commits again one that was taken away.
 */
#include "ui/fields/unfinished_word.h"

#include <QInputMethodEvent>

void UnfinishedWord::follow(const QQuickItem& field, const QInputMethodEvent& input) {
  if (!input.preeditString().isEmpty()) {
    word = input.preeditString();
    fate = Usual;
    return;
  }
  // The field has not handled this event yet, so its preeditText still tells whether a word was
  // being composed.
  if (!input.commitString().isEmpty())
    fate = fate == TakenAway && input.commitString() == word ? CommittedAfterwards : Usual;
  else if (!field.property("preeditText").toString().isEmpty())
    fate = TakenAway;
  else
    return;  // nothing was composed any more
  since.start();
  justNow = true;
  QMetaObject::invokeMethod(this, [this] { justNow = false; }, Qt::QueuedConnection);
}

void UnfinishedWord::settle(QQuickItem& field, Qt::FocusReason reason) {
  const bool windowLeft = reason == Qt::ActiveWindowFocusReason && !since.hasExpired(300);
  const Fate last = std::exchange(fate, Usual);
  if (last == CommittedAfterwards && justNow) {
    // The caret stands behind the word: with the caret at 7 and a word of 2, 5 to 7 goes.
    const int end = field.property("cursorPosition").toInt();
    QMetaObject::invokeMethod(&field, "remove", Q_ARG(int, end - int(word.size())), Q_ARG(int, end));
  } else if (last == TakenAway && (justNow || windowLeft)) {
    QInputMethodEvent back;
    back.setCommitString(word);
    QCoreApplication::sendEvent(&field, &back);
  }
}

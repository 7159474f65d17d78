#include "core/runtime/composed_word.h"

#include <QGuiApplication>
#include <QQuickItem>

// Not every input method hears QInputMethod::commit(), but none keeps a word when its field loses the focus.
void takeInComposedWord() {
  auto* field = qobject_cast<QQuickItem*>(QGuiApplication::focusObject());
  if (!field || !field->property("inputMethodComposing").toBool()) return;
  field->setFocus(false);
  field->setFocus(true);
}

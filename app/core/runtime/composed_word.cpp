/*
 * Finds the focused item that has an unfinished word and makes the input method hand it over.
 * takeInComposedWord() does this first and only then sends begins().
 */
#include "core/runtime/composed_word.h"

#include <QtGui/private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>
#include <QGuiApplication>
#include <QQuickItem>

static QQuickItem* composingField() {
  auto* const field = qobject_cast<QQuickItem*>(QGuiApplication::focusObject());
  // An item without this property gives an invalid variant, which reads as false.
  return field && field->property("inputMethodComposing").toBool() ? field : nullptr;
}

bool isWordComposed() { return composingField(); }

TextReading& TextReading::instance() {
  static TextReading only;
  return only;
}

void takeInComposedWord() {
  commitComposedWord();
  emit TextReading::instance().begins();
}

// Not every input method hears QInputMethod::commit(), but none keeps a word when its field loses the focus.
void commitComposedWord() {
  auto* const field = composingField();
  if (!field) return;
  field->setFocus(false);
  field->setFocus(true);
}

bool composes(const QKeyEvent& key) {
  // Asks the platform's input context directly; without one, no key is taken.
  auto* const method = QInputMethodPrivate::get(QGuiApplication::inputMethod())->platformInputContext();
  return method && method->filterEvent(&key);
}

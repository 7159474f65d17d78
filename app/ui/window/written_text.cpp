#include "ui/window/written_text.h"

#include "core/navigation/navigator.h"
#include "core/navigation/screen_view.h"
#include "core/runtime/composed_word.h"

static bool isButton(const QQuickItem* item) { return item && item->inherits("QQuickAbstractButton"); }
static bool isClicked(const QQuickItem* item) {
  return isButton(item) && item->property("focusReason").toInt() == Qt::MouseFocusReason;
}

static bool writes(const QKeyEvent& key) {
  return !key.text().isEmpty() && key.text()[0].isPrint() &&
         !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
}

// As a memory does beside the list and its search: there the next keys scroll it.
static bool standsBeside(QQuickItem* item, const QQuickItem* text) {
  while (item && !qobject_cast<ScreenView*>(item)) item = item->parentItem();
  return item && !item->isAncestorOf(text);
}

static bool canWrite(const QQuickItem* text) { return text && text->isVisible() && text->isEnabled(); }

void WrittenText::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window)
    connect(data.window, &QQuickWindow::activeFocusItemChanged, this, &WrittenText::followFocus);
  QQuickItem::itemChange(change, data);
}

// What has the focus on this route, if anything has.
QQuickItem* WrittenText::focusedHere() const {
  auto* const focused = window() ? window()->activeFocusItem() : nullptr;
  const bool here = focused && Navigator::routeOf(focused) == Navigator::routeOf(parentItem());
  return here ? focused : nullptr;
}

void WrittenText::followFocus() {
  auto* const focused = focusedHere();
  if (!focused || isClicked(focused))
    lent = true;
  else if (!focused->isFocusScope())
    lent = false;
  if (focused && focused->flags() & ItemAcceptsInputMethod) remember(focused);
  QMetaObject::invokeMethod(this, [this] { writeOn(false); }, Qt::QueuedConnection);
}

void WrittenText::remember(QQuickItem* written) {
  if (written == text) return;
  if (text) text->disconnect(this);
  text = written;
  selected.clear();
  // Some rest while the page is saved.
  connect(text, &QQuickItem::enabledChanged, this, [this] { writeOn(false); }, Qt::QueuedConnection);
}

QQuickItem* WrittenText::pagesChoice() const {
  auto* const page = qobject_cast<ScreenView*>(parentItem())->view();
  return page ? page->property("typesOn").value<QQuickItem*>() : nullptr;
}

// The text has taken in by now what the button has done with it. A button that has gone or was disabled
// leaves the focus to no part of the page, and so does a click beside a sheet that a question has followed.
void WrittenText::writeOn(bool clicked) {
  auto* const focused = focusedHere();
  auto* const chosen = pagesChoice();
  auto* const next = chosen ? chosen : left ? nullptr : text.data();
  if (pressing || !canWrite(next) || !focused) return;
  const bool onButton = isClicked(focused) || (clicked && isButton(focused));
  if (!onButton && !((clicked || lent) && focused->isFocusScope())) return;
  if (standsBeside(focused, next)) return;
  next->forceActiveFocus(Qt::MouseFocusReason);  // the page stays where it is until a key is pressed
  // Where the page has chosen it, the next blank would take the place of the selected words.
  if (chosen || selected.isEmpty() || window()->activeFocusItem() != text) return;
  const auto cursor = text->property("cursorPosition");
  QMetaObject::invokeMethod(text, "select", Q_ARG(int, from), Q_ARG(int, to));
  if (text->property("selectedText") != selected) text->setProperty("cursorPosition", cursor);
}

void WrittenText::press() {
  pressing = true;
  const auto* const focused = window()->activeFocusItem();
  if (text && text->hasActiveFocus()) {
    left = false;
    selected = text->property("selectedText").toString();
    from = text->property("selectionStart").toInt();
    to = text->property("selectionEnd").toInt();
    if (to - from != selected.size()) selected.clear();  // Qt 6.4 has forgotten its place after an undo
  } else if (!lent && focused && focused->isFocusScope()) {
    left = true;
  }
}

void WrittenText::release() {
  pressing = false;
  const bool clicked = isButton(window()->mouseGrabberItem()) || pagesChoice();
  QMetaObject::invokeMethod(this, [=, this] { writeOn(clicked); }, Qt::QueuedConnection);
}

// Who has typed Tab in a note and goes on wanted a gap, and who has clicked beside it still writes there. A
// page that needs the keys itself has no use for letters.
bool WrittenText::isMeantForText(const QQuickItem* focused) const {
  if (!canWrite(text) || !text->property("lineCount").isValid()) return false;
  return isButton(focused) ? isClicked(focused) || pagesChoice() || text->nextItemInFocusChain() == focused
                           : focused->isFocusScope();
}

// Whether nobody else hears of the letter.
bool WrittenText::write(const QKeyEvent& letter) {
  auto* const focused = focusedHere();
  if (!focused || (isButton(focused) && letter.key() == Qt::Key_Space)) return false;
  if (isMeantForText(focused)) {
    QMetaObject::invokeMethod(text, "deselect");  // who has left it does not mean to replace these words
    text->forceActiveFocus(Qt::OtherFocusReason);
    return composes(letter);
  }
  if (isClicked(focused)) focused->setFocus(false);  // each blank between the words would press it
  return false;
}

bool WrittenText::hear(QEvent* event) {
  const auto type = event->type();
  if (type == QEvent::MouseButtonPress) press();
  if (type == QEvent::MouseButtonRelease || type == QEvent::TouchEnd) release();
  return type == QEvent::KeyPress && writes(*static_cast<QKeyEvent*>(event)) &&
         write(*static_cast<QKeyEvent*>(event));
}

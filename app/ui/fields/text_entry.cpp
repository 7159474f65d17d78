#include "ui/fields/text_entry.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QQuickWindow>
#include <QRegularExpression>
#include <QTextBoundaryFinder>
#include <QTimer>

#include "core/runtime/composed_word.h"
#include "ui/fields/chinese_word.h"

static qsizetype visibleCharacters(const QString& text) {
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
  qsizetype count = 0;
  while (finder.toNextBoundary() != -1) ++count;
  return count;
}

qsizetype TextEntry::sizeOf(const QString& text) const {
  return countsCodePoints ? text.toUcs4().size() : visibleCharacters(text);
}

// Whole visible characters, whatever is counted.
QString TextEntry::firstOf(const QString& text, qsizetype most) const {
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
  qsizetype end = 0;
  while (finder.toNextBoundary() != -1 && sizeOf(text.left(finder.position())) <= most)
    end = finder.position();
  return text.left(end);
}

void TextEntry::setInput(QQuickItem* item) {
  if (item == field) return;
  if (field) {
    field->removeEventFilter(this);
    field->disconnect(this);
  }
  field = item;
  if (field) {
    held = field->hasActiveFocus();
    field->setKeepMouseGrab(false);  // else the first flick of a finger does not scroll the page
    field->installEventFilter(this);
    connect(field, SIGNAL(textChanged()), this, SLOT(report()));
    takeModel();
  }
  emit inputChanged();
}

void TextEntry::setModel(const QString& text) {
  if (text == modelText) return;
  modelText = text;
  if (!edited && !composing) takeModel();
  emit modelChanged();
}

bool TextEntry::manyLines() const { return field->property("lineCount").isValid(); }

int TextEntry::length() const { return int(sizeOf(shownText)); }

// When a menu closes, Qt tells the input method last that no field has the focus.
void TextEntry::setMenuOpen(bool open) {
  menuOpen = open;
  emit optionsChanged();
  if (!open && field && field->hasActiveFocus()) emit field->window()->focusObjectChanged(field);
}

void TextEntry::takeModel() {
  if (!field || text() == modelText) return;
  taking = true;
  show(modelText);
  taking = false;
}

// Until the mouse is let go, which may be where the field hears nothing of it, release() comes again.
bool TextEntry::waitsForClick() {
  const bool waits = searches && !taking && QGuiApplication::mouseButtons() != Qt::NoButton;
  if (waits) QTimer::singleShot(20, this, &TextEntry::release);
  return waits;
}

// Once the model has taken in the last change.
void TextEntry::release() {
  if (waitsForClick()) return;
  composing = false;
  if (searches) report();
  if (held) return;
  // Many models drop a blank at the end, but who has only clicked on a button types on after it.
  if (modelText.isEmpty() || text().trimmed() != modelText) takeModel();
  if (field) field->setProperty("cursorVisible", false);  // a word that was taken in has shown it again
}

void TextEntry::report() {
  const QString now = text();
  if (now == shownText || (composing && !taking) || waitsForClick()) return;
  shownText = now;
  emit lengthChanged();
  if (taking) return;
  edited = held;
  emit changed(now);
}

// What is committed like an input method's text replaces the selection and can be undone.
void TextEntry::type(const QString& text) {
  if (!field || text.isEmpty()) return;
  QInputMethodEvent event;
  event.setCommitString(text);
  QCoreApplication::sendEvent(field, &event);
}

void TextEntry::copy(bool cuts) { QMetaObject::invokeMethod(field, cuts ? "cut" : "copy"); }

void TextEntry::paste(bool selection) {
  commitComposedWord();  // else it comes after what is pasted
  endUndoStep();
  type(QGuiApplication::clipboard()->text(selection ? QClipboard::Selection : QClipboard::Clipboard));
  endUndoStep();
}

// In one line, all that was typed is one step up to where the cursor is moved.
void TextEntry::endUndoStep() {
  if (!field || manyLines() || !field->property("selectedText").toString().isEmpty()) return;
  const int caret = field->property("cursorPosition").toInt();
  for (const int place : {caret ? 0 : int(text().size()), caret}) field->setProperty("cursorPosition", place);
}

// The page follows the cursor, but what is pressed with the mouse stays under it.
void TextEntry::setGuidedByMouse(bool on) {
  if (on || field->property("focusReason").toInt() == Qt::MouseFocusReason)
    field->setProperty("focusReason", on ? Qt::MouseFocusReason : Qt::OtherFocusReason);
}

// It takes no more digits, and who clicks on it wants to type another one. A further click sets the caret.
void TextEntry::click() {
  if (std::exchange(clicked, true)) return;
  QMetaObject::invokeMethod(this, &TextEntry::selectFullNumber, Qt::QueuedConnection);  // it has set it then
}

void TextEntry::selectFullNumber() {
  if (held && digitsOnly && length() == maxLength && field->property("selectedText").toString().isEmpty())
    selectAll();
}

// Qt takes the digits beside a decimal point for a word of their own.
bool TextEntry::isNumber() const {
  return field->property("inputMethodHints").value<Qt::InputMethodHints>() & Qt::ImhFormattedNumbersOnly;
}

// Qt takes the space above the letters of a line for its beginning.
QPointF TextEntry::lettersAt(QQuickItem* text, const QPointF& place) {
  if (!text->property("lineCount").isValid()) return place;
  int letter = 0;
  QRectF line;
  QMetaObject::invokeMethod(text, "positionAt", Q_RETURN_ARG(int, letter), Q_ARG(qreal, place.x()),
                            Q_ARG(qreal, place.y()));
  QMetaObject::invokeMethod(text, "positionToRectangle", Q_RETURN_ARG(QRectF, line), Q_ARG(int, letter));
  return {place.x(), std::max(place.y(), line.y() + 1)};
}

// Other keys may come late from an input method, when the next word has begun.
static bool isShortcut(const QKeyEvent& key) {
  const bool modifier = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock;
  return !modifier && key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
}

bool TextEntry::eventFilter(QObject*, QEvent* event) {
  switch (event->type()) {
    case QEvent::MouseButtonPress:
      commitComposedWord();  // else it goes where the mouse is
      setGuidedByMouse(true);
      if (held) click();
      return false;
    case QEvent::MouseButtonDblClick:
      if (isNumber()) QMetaObject::invokeMethod(field, "selectAll", Qt::QueuedConnection);
      return false;
    case QEvent::KeyPress: {
      auto& key = *static_cast<QKeyEvent*>(event);
      if (isShortcut(key)) commitComposedWord();  // else it stays behind where the cursor leaves it
      setGuidedByMouse(false);
      return handle(key);
    }
    case QEvent::InputMethod: {
      auto& input = *static_cast<QInputMethodEvent*>(event);
      if (endsNumber(input.commitString()))
        QMetaObject::invokeMethod(this, [this] { moveFocus(true); }, Qt::QueuedConnection);
      cut(input);
      word.follow(*field, input);
      if (!input.preeditString().isEmpty() || !input.commitString().isEmpty()) setGuidedByMouse(false);
      // The selected text goes when composing begins, but it is not yet known what takes its place.
      if (std::exchange(composing, !input.preeditString().isEmpty() && input.commitString().isEmpty()))
        QMetaObject::invokeMethod(this, &TextEntry::report, Qt::QueuedConnection);  // it may end with nothing
      return false;
    }
    case QEvent::FocusIn: {
      held = true;
      const auto reason = static_cast<QFocusEvent*>(event)->reason();
      const bool opened = !std::exchange(visited, true) && reason == Qt::OtherFocusReason;  // with its dialog
      const bool reached = reason == Qt::TabFocusReason || reason == Qt::BacktabFocusReason;
      if (!manyLines() && (opened || (reached && !lent))) selectAll();
      if (reason == Qt::MouseFocusReason) click();
      return false;
    }
    case QEvent::FocusOut: {
      const auto reason = static_cast<QFocusEvent*>(event)->reason();
      word.settle(*field, reason);
      if (menuOpen || reason == Qt::ActiveWindowFocusReason) return false;  // it comes back
      lent = reason == Qt::OtherFocusReason &&
             QGuiApplication::mouseButtons() == Qt::NoButton;  // else it went where somebody clicks
      held = edited = clicked = false;
      QMetaObject::invokeMethod(this, &TextEntry::release, Qt::QueuedConnection);
      return false;
    }
    default:
      return false;
  }
}

bool TextEntry::handle(QKeyEvent& key) {
  const bool plain = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
  const bool shift = key.modifiers() & Qt::ShiftModifier;
  switch (key.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
      if (manyLines() && plain && (shift || enterKey == Qt::EnterKeyReturn)) {
        type("\n");
      } else if (!key.isAutoRepeat()) {
        // A dialog takes it for its main button, unless it was opened by the key that is still held.
        key.setAccepted(enterKey != Qt::EnterKeyDone);
        if (enterKey == Qt::EnterKeyNext) moveFocus(true);
        emit submitted();
      }
      return true;
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
      if (!manyLines() || !plain) return false;  // many lines would take it for a character
      moveFocus(key.key() == Qt::Key_Tab);
      return true;
    case Qt::Key_Escape:
      if (leavesOnEscape) emit left();
      return leavesOnEscape;
    case Qt::Key_F10:
      if (!shift) return false;
      [[fallthrough]];
    case Qt::Key_Menu:
      emit menuRequested(field->property("cursorRectangle").toRectF().bottomLeft());
      return true;
    case Qt::Key_Y:  // Qt knows only Ctrl+Shift+Z here
      if (key.modifiers() != Qt::ControlModifier) return refuses(key);
      QMetaObject::invokeMethod(field, "redo");
      return true;
    default:
      if (stepsOverWord(key)) return true;
      return key.matches(QKeySequence::Paste) ? (paste(), true) : refuses(key);
  }
}

// Ctrl with an arrow or a key that deletes: Qt would take a whole Chinese paragraph.
bool TextEntry::stepsOverWord(const QKeyEvent& key) {
  using Keys = QKeySequence;
  const auto isOneOf = [&](auto... keys) { return (key.matches(keys) || ...); };
  const bool back = isOneOf(Keys::MoveToPreviousWord, Keys::SelectPreviousWord, Keys::DeleteStartOfWord),
             forward = isOneOf(Keys::MoveToNextWord, Keys::SelectNextWord, Keys::DeleteEndOfWord);
  const int from = field->property("cursorPosition").toInt();
  const auto to =
      back || forward ? stepOverChineseWord(field->property("text").toString(), from, forward) : std::nullopt;
  if (!to) return false;
  if (isOneOf(Keys::MoveToPreviousWord, Keys::MoveToNextWord)) {
    field->setProperty("cursorPosition", *to);
  } else if (isOneOf(Keys::SelectPreviousWord, Keys::SelectNextWord)) {
    QMetaObject::invokeMethod(field, "moveCursorSelection", Q_ARG(int, *to));
  } else {
    if (!field->property("selectedText").toString().isEmpty()) return false;
    QMetaObject::invokeMethod(field, "remove", Q_ARG(int, from), Q_ARG(int, *to));
  }
  return true;
}

void TextEntry::moveFocus(bool forward) {
  field->nextItemInFocusChain(forward)->forceActiveFocus(forward ? Qt::TabFocusReason
                                                                 : Qt::BacktabFocusReason);
}

// One step back would take everything since the cursor was last moved, be it a whole page.
bool TextEntry::beginsWord(const QString& typed) const {
  const int from = field->property("selectionStart").toInt();
  if (!manyLines() || from == 0 || typed[0].isSpace()) return false;
  QString before;
  QMetaObject::invokeMethod(field, "getText", Q_RETURN_ARG(QString, before), Q_ARG(int, from - 1),
                            Q_ARG(int, from));
  return !before.isEmpty() && before[0].isSpace();
}

// Who types 18:05 has come to the minutes, and who types 28+5 to the days.
bool TextEntry::endsNumber(const QString& typed) const {
  return digitsOnly && enterKey == Qt::EnterKeyNext && length() > 0 && typed.size() == 1 &&
         QStringView(u":：.+").contains(typed[0]);
}

// A character that does not fit as it is never arrives.
bool TextEntry::refuses(const QKeyEvent& key) {
  const auto command = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
  const bool altGr = command == (Qt::ControlModifier | Qt::AltModifier);
  const QString text = key.text();
  if (text.isEmpty() || (!text[0].isPrint() && !text[0].isSurrogate()) || (command && !altGr)) return false;
  if (endsNumber(text)) {
    moveFocus(true);
    return true;
  }
  const int from = field->property("selectionStart").toInt(), to = field->property("selectionEnd").toInt();
  const QString typed = fitting(text, from, to);
  // Who types 1805 has come to the minutes with the 0.
  if (digitsOnly && enterKey == Qt::EnterKeyNext && typed.isEmpty() && text[0].isDigit() &&
      from == length()) {
    moveFocus(true);
    QKeyEvent next(QEvent::KeyPress, key.key(), key.modifiers(), text);
    QCoreApplication::sendEvent(field->window()->activeFocusItem(), &next);
    return true;
  }
  const bool asItIs = typed == text && !beginsWord(typed);
  if (!asItIs) type(typed);
  return !asItIs;
}

void TextEntry::cut(QInputMethodEvent& input) const {
  if (input.commitString().isEmpty()) return;
  auto from = field->property("selectionStart").toInt(), to = field->property("selectionEnd").toInt();
  if (input.replacementLength() > 0) {
    from = std::max(0, field->property("cursorPosition").toInt() + input.replacementStart());
    to = from + input.replacementLength();
  }
  const QString fits = fitting(input.commitString(), from, to);
  if (fits != input.commitString())
    input.setCommitString(fits, input.replacementStart(), input.replacementLength());
}

// The part of a typed or pasted text that the limits let in, in place of the characters between two
// positions.
QString TextEntry::fitting(const QString& typed, qsizetype from, qsizetype to) const {
  static const QRegularExpression lineBreaks("[\\n\\r\\x{2028}\\x{2029}]+");
  QString accepted = typed;
  if (!manyLines() && accepted.contains(lineBreaks)) accepted = accepted.trimmed().replace(lineBreaks, " ");
  if (digitsOnly) {
    accepted.clear();
    for (const QChar character : typed)
      if (character.digitValue() >= 0) accepted += QChar('0' + character.digitValue());
  }
  if (maxLength <= 0) return accepted;
  const QString before = text().left(from), after = text().mid(to);
  if (sizeOf(before + accepted + after) <= maxLength) return accepted;
  return firstOf(accepted, maxLength - sizeOf(before + after));
}

#include "features/journal/widgets/rich_note_text_editing_controller.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QQuickTextDocument>
#include <QRegularExpression>
#include <QStyleHints>
#include <QTextBlock>
#include <QTimer>

#include "core/runtime/composed_word.h"
#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_lines.h"
#include "features/journal/widgets/rich_note_highlighter.h"
#include "ui/fields/chinese_word.h"

RichNoteTextEditingController::RichNoteTextEditingController() {
  connect(this, &TextEntry::inputChanged, this, &RichNoteTextEditingController::begin);
  connect(this, &TextEntry::changed, this, &RichNoteTextEditingController::followChange,
          Qt::QueuedConnection);  // undo moves the cursor afterwards
  connect(this, &RichNoteTextEditingController::lineHeightChanged, this,
          &RichNoteTextEditingController::layOutLines);
}

void RichNoteTextEditingController::begin() {
  if (!document()) return;
  new RichNoteHighlighter(document());
  layOutLines();
  input()->setProperty("cursorPosition", written().size());  // where writing goes on
  connect(input(), SIGNAL(cursorPositionChanged()), this, SLOT(leaveEmptyMarks()));
  leaving.setSingleShot(true);
  connect(&leaving, &QTimer::timeout, this, [this] {
    if (emptyMarks.isNull() || document()->isRedoAvailable()) return;
    QGuiApplication::mouseButtons() == Qt::NoButton ? followCursor() : leaveEmptyMarks();
  });
  connect(document(), &QTextDocument::contentsChange, this, [this](int from, int, int added) {
    changedFrom = from;
    changedTo = from + added;
  });
  connect(&TextReading::instance(), &TextReading::begins, this,
          &RichNoteTextEditingController::dropEmptyMarks);
  connect(input(), &QQuickItem::enabledChanged, this, &RichNoteTextEditingController::dropEmptyMarks);
}

QTextDocument* RichNoteTextEditingController::document() const {
  auto* const own = input() ? input()->property("textDocument").value<QQuickTextDocument*>() : nullptr;
  return own ? own->textDocument() : nullptr;
}

// The `text` of an input turns some kinds of blanks into others.
QString RichNoteTextEditingController::written() const {
  return document() ? document()->toRawText().replace(QChar::ParagraphSeparator, '\n') : QString();
}

QString RichNoteTextEditingController::text() const {
  const QString now = written();
  return now == writtenThen ? shown : now;
}

void RichNoteTextEditingController::show(const QString& text) {
  const int caret = input()->property("cursorPosition").toInt();
  const bool atEnd = caret == written().size();  // there writing goes on
  TextEntry::show(text);
  layOutLines();
  shown = text;
  writtenThen = written();
  const int end = int(writtenThen.size());
  input()->setProperty("cursorPosition", atEnd ? end : std::min(caret, end));
}

// It must not become a step of undo, so there is nothing to undo afterwards.
void RichNoteTextEditingController::layOutLines() {
  auto* const lines = document();
  if (!lines) return;
  lines->setUndoRedoEnabled(false);
  QTextBlockFormat line;
  line.setLineHeight(lineHeight, QTextBlockFormat::MinimumHeight);
  QTextCursor all(lines);
  all.select(QTextCursor::Document);
  all.mergeBlockFormat(line);
  lines->setUndoRedoEnabled(true);
}

TypedText RichNoteTextEditingController::typed() const {
  const int start = input()->property("selectionStart").toInt(),
            end = input()->property("selectionEnd").toInt();
  const int caret = input()->property("cursorPosition").toInt();
  return {written(), caret == start ? end : start, caret};
}

void RichNoteTextEditingController::change(const TextChange& change, bool joins) {
  const QString before = written();
  const QString after = before.left(change.from) + change.text + before.mid(change.to);
  if (!fits(after) && after.size() > before.size()) return;
  // Only what is new, or undo would carry a cursor along that stands beside it.
  auto from = change.from, to = change.to;
  QStringView added = change.text;
  const auto isKept = [](QChar now, QChar then) { return now == then && !now.isSurrogate(); };
  for (; from < to && !added.isEmpty() && isKept(added.front(), before[from]); ++from)
    added = added.sliced(1);
  for (; from < to && !added.isEmpty() && isKept(added.back(), before[to - 1]); --to) added.chop(1);
  QTextCursor range(document());
  range.setPosition(input()->property("cursorPosition").toInt());  // undo leads back there
  joins ? range.joinPreviousEditBlock() : range.beginEditBlock();
  range.setPosition(int(from));
  range.setPosition(int(to), QTextCursor::KeepAnchor);
  range.insertText(added.toString());
  range.endEditBlock();
  typedAt = -1;
  select(change.anchor, change.caret);
}

void RichNoteTextEditingController::select(qsizetype anchor, qsizetype caret) {
  QMetaObject::invokeMethod(input(), "select", Q_ARG(int, int(anchor)), Q_ARG(int, int(caret)));
}

// What a key or an input method is about to add to a line.
static QString addedWords(const QEvent& event) {
  QString added;
  if (event.type() == QEvent::InputMethod) {
    const auto& input = static_cast<const QInputMethodEvent&>(event);
    added = input.commitString() + input.preeditString();
  } else if (event.type() == QEvent::KeyPress) {
    const auto& key = static_cast<const QKeyEvent&>(event);
    if (!(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier))) added = key.text();
  }
  return added.isEmpty() || added[0].category() == QChar::Other_Control ? QString() : added;
}

static bool deletes(const QEvent& event) {
  if (event.type() != QEvent::KeyPress) return false;
  const auto& key = static_cast<const QKeyEvent&>(event);
  return key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete;
}

bool RichNoteTextEditingController::eventFilter(QObject* item, QEvent* event) {
  if (const QString added = addedWords(*event); !added.isEmpty()) {
    makeRoomFor(added);
    if (added == " " && typeBlankBeforeMark()) return true;
  }
  if (event->type() == QEvent::KeyPress) {
    const auto& key = *static_cast<QKeyEvent*>(event);
    takesStep = key.matches(QKeySequence::Undo) || key.matches(QKeySequence::Redo) ||
                (key.key() == Qt::Key_Y && key.modifiers() == Qt::ControlModifier);
    const bool cuts = key.matches(QKeySequence::Cut);
    if (cuts || key.matches(QKeySequence::Copy)) {
      copy(cuts);
      return true;
    }
  }
  if (event->type() == QEvent::FocusOut) keepSelection();
  if (deletes(*event)) {
    const auto& key = *static_cast<QKeyEvent*>(event);
    followCursor();
    if (!selectWholePhotos(false)) return true;
    if (deleteSelected(false) || deleteBesideMark(key)) return true;
  }
  return TextEntry::eventFilter(item, event);
}

// Else Qt forgets what was selected by keys, and the button that was clicked on marks nothing.
void RichNoteTextEditingController::keepSelection() {
  const auto now = typed();
  if (now.anchor != now.caret) select(now.anchor, now.caret);
}

// What is typed neither parts the signs of a photo or a mark nor stands beside them where they need a line,
// or a word, of their own.
void RichNoteTextEditingController::makeRoomFor(const QString& added) {
  const bool hasLines = added.contains('\n');
  followCursor();
  if (hasLines) leaveCaption();
  selectWholePhotos(true);
  deleteSelected(!hasLines && !added[0].isSpace());
  leavePhotoMark(!hasLines);
  if (added != "\n") leavePhotoLine();
  if (added != "\n" && hasLines) dropEmptyMarks();  // they cannot hold several lines
  leaveMark();
  leaveLineMark(!QStringView(u"\n#->").contains(added[0]));
  const auto now = typed();
  typedAt = hasLines ? -1 : std::min(now.anchor, now.caret);
}

static int endOf(const QTextBlock& line) { return line.position() + line.length() - 1; }

// A photo, or a dividing line, which stays as whole as one. Words may still begin with dashes that are typed.
bool RichNoteTextEditingController::standsAlone(const QTextBlock& line) const {
  if (JournalMediaLine::read(line.text())) return true;
  const bool isDivider =
      JournalRichDoc::parseLines(line.text()).first().kind == JournalTextBlockKind::divider;
  return isDivider && endOf(line) != typedAt && endOf(line) != typedAt + 1;
}

// Whether the caption of a photo is written there.
static bool isInCaption(const QTextBlock& photo, qsizetype caret) {
  const auto place = caret - photo.position();
  return place >= 2 && place <= photo.text().lastIndexOf("](");
}

// It has one line, also when its words are selected.
void RichNoteTextEditingController::leaveCaption() {
  const auto now = typed();
  const auto line = document()->findBlock(int(now.caret));
  if (standsAlone(line) && isInCaption(line, now.anchor) && isInCaption(line, now.caret))
    select(now.caret, now.caret);
}

// Who has clicked on the signs that stand for a photo writes its caption, or goes on behind them: with
// anything else between them they are read as text.
void RichNoteTextEditingController::leavePhotoMark(bool writesWords) {
  const auto now = typed();
  const auto line = document()->findBlock(int(now.caret));
  if (now.anchor != now.caret || now.caret == line.position()) return;
  if (writesWords && isInCaption(line, now.caret)) return;
  if (standsAlone(line)) select(endOf(line), endOf(line));
}

// A photo stands in a line of its own, often the last one: with words beside it, its mark is read as text.
void RichNoteTextEditingController::leavePhotoLine() {
  const auto now = typed();
  const auto line = document()->findBlock(int(now.caret));
  const bool before = now.caret == line.position(), behind = now.caret == endOf(line);
  if (now.anchor != now.caret || !(before || behind) || !standsAlone(line)) return;
  const auto caret = now.caret + (behind ? 1 : 0);
  change({now.caret, now.caret, "\n", caret, caret});
}

// With a sign less, or words in its line, a photo would be read as text: who deletes up to it only gets to it
// first, and who deletes one of its signs takes away all of it.
bool RichNoteTextEditingController::goToPhoto(int key) {
  const auto now = typed();
  const bool back = key == Qt::Key_Backspace;
  if (now.anchor != now.caret || !(back || key == Qt::Key_Delete)) return false;
  const auto line = document()->findBlock(int(now.caret)), other = back ? line.previous() : line.next();
  const bool leaves = now.caret == (back ? line.position() : endOf(line));
  const bool inCaption = isInCaption(line, now.caret) && isInCaption(line, now.caret + (back ? -1 : 1));
  if (!leaves && !inCaption && standsAlone(line)) select(line.position(), endOf(line));
  const bool joins = leaves && line.length() > 1 && other.length() > 1;
  if (!joins || !(standsAlone(line) || standsAlone(other))) return false;
  const int place = back ? endOf(other) : other.position();
  select(place, place);
  return true;
}

// Nor does a selection that is deleted or replaced part the signs of a photo, or join its line with words.
// Returns false when nothing is left of it: it was only the line break beside a photo.
bool RichNoteTextEditingController::selectWholePhotos(bool addsWords) {
  const auto now = typed();
  auto from = std::min(now.anchor, now.caret), to = std::max(now.anchor, now.caret);
  const auto first = document()->findBlock(int(from)), last = document()->findBlock(int(to));
  if (from == to || !(standsAlone(first) || standsAlone(last))) return true;
  if (first == last && isInCaption(first, from) && isInCaption(first, to)) return true;
  if (standsAlone(first) && from < endOf(first)) from = first.position();
  if (standsAlone(last) && to > last.position()) to = endOf(last);
  const bool staysBefore = addsWords || from > first.position(), staysBehind = addsWords || to < endOf(last);
  if (standsAlone(last) && to == last.position() && staysBefore) --to;
  if (standsAlone(first) && from == endOf(first) && staysBehind) from = std::min(from + 1, to);
  select(from, to);
  return from < to;
}

// Who goes on behind a marked word by one press of a key, or by a click, is between its two stars.
void RichNoteTextEditingController::leaveMark() {
  const auto now = typed();
  if (emptyMarks.position() == now.caret || typedAt + 1 == now.caret) return;
  const auto anchor = besideMark(now.text, now.anchor), caret = besideMark(now.text, now.caret);
  if (anchor != now.anchor || caret != now.caret) select(anchor, caret);
}

// Who goes on at the very start of an item, or has clicked on its box, means its first word.
void RichNoteTextEditingController::leaveLineMark(bool addsWords) {
  const auto now = typed();
  const auto place = behindLineMark(now.text, now.caret);
  const bool isInside = now.caret > document()->findBlock(int(now.caret)).position();
  if (now.anchor == now.caret && now.caret < place && (isInside || addsWords)) select(place, place);
}

// Before a blank a star is read as that of a sum.
bool RichNoteTextEditingController::typeBlankBeforeMark() {
  leaveFirstWord();
  const auto now = typed();
  const auto start = std::min(now.anchor, now.caret), end = std::max(now.anchor, now.caret);
  const auto place = beforeMark(now.text, start);
  if (place == start) return false;
  change({place, end, " " + now.text.sliced(place, start - place), start + 1, start + 1}, isMarkEmpty());
  return true;
}

// Returns whether more than the selection had to go, or less.
bool RichNoteTextEditingController::deleteSelected(bool isReplaced) {
  const auto rest = ::deleteSelected(typed(), isReplaced);
  if (rest) change(*rest);
  return rest.has_value();
}

bool RichNoteTextEditingController::removeSelected() {
  const auto now = typed();
  if (now.anchor == now.caret) return false;
  const auto start = std::min(now.anchor, now.caret);
  if (!deleteSelected(false)) change({start, std::max(now.anchor, now.caret), {}, start, start});
  waitForFirstWord();
  return true;
}

// Who corrects the last marked word has mostly left it by its button already. Another word may be typed in
// place of its last letter.
bool RichNoteTextEditingController::deleteBesideMark(const QKeyEvent& key) {
  const bool back = key.key() == Qt::Key_Backspace;
  if (typed().anchor != typed().caret) return false;
  if (back && blanksBehindStar(written(), typed().caret)) dropEmptyMarks();
  leaveMark();
  const auto now = typed();
  if (isMarkEmpty()) {
    dropEmptyMarks();
    return true;
  }
  QTextCursor next(document());
  next.setPosition(int(pastMarks(now.text, now.caret, back)));
  const auto from = next.position();
  select(from, from);
  if (goToPhoto(key.key())) return true;
  const auto words = behindLineMark(now.text, from);
  const bool isWord =
      key.matches(QKeySequence::DeleteStartOfWord) || key.matches(QKeySequence::DeleteEndOfWord);
  const bool isLineMark = back && from == words && from > next.block().position();
  if (isLineMark)
    next.movePosition(QTextCursor::StartOfBlock, QTextCursor::KeepAnchor);
  else if (isWord)
    next.movePosition(back ? QTextCursor::PreviousWord : QTextCursor::NextWord, QTextCursor::KeepAnchor);
  else
    next.movePosition(back ? QTextCursor::PreviousCharacter : QTextCursor::NextCharacter,
                      QTextCursor::KeepAnchor);
  if (const auto word = stepOverChineseWord(now.text, from, !back); word && isWord && !isLineMark)
    next.setPosition(*word, QTextCursor::KeepAnchor);
  const TypedText gone{now.text, next.anchor(), next.position()};
  if (!isWord && marksAround(gone) > 0) {
    const auto place = next.selectionStart();
    change({place, next.selectionEnd(), {}, place, place});
    waitForWord(1);
    return true;
  }
  if (isLineMark) {
    next.removeSelectedText();
    return true;
  }
  const auto rest = ::deleteSelected(gone, false);
  if (rest) change(*rest);
  return rest.has_value();
}

// Nothing was typed yet where it was begun, or nothing is left.
bool RichNoteTextEditingController::isMarkEmpty() const {
  const auto now = typed();
  return now.anchor == now.caret && emptyMarks.position() == now.caret && marksAround(now) > 0;
}

// A single star may belong to a sum, unless a button has put it there.
void RichNoteTextEditingController::waitForWord(int shortest) {
  const auto now = typed();
  if (now.anchor != now.caret || marksAround(now) < shortest) return;
  emptyMarks = QTextCursor(document());
  emptyMarks.setPosition(int(now.caret));
}

// Another one may be typed in place of the one that was deleted.
void RichNoteTextEditingController::waitForFirstWord() {
  const auto now = typed();
  if (now.anchor != now.caret || !blanksBehindStar(now.text, now.caret)) return;
  emptyMarks = QTextCursor(document());
  emptyMarks.setPosition(int(now.caret));
}

// What stands there in its place without their mark goes before that.
bool RichNoteTextEditingController::leaveFirstWord() {
  const auto now = typed();
  if (emptyMarks.position() != now.caret || !blanksBehindStar(now.text, now.caret)) return false;
  dropEmptyMarks();
  select(now.caret - 1, now.caret - 1);
  return true;
}

// Redo leaves the cursor behind all that it has brought back, also behind marks that wait for a word.
void RichNoteTextEditingController::followChange() {
  if (!std::exchange(takesStep, false)) {
    if (changedFrom == changedTo) waitForFirstWord();
    return waitForWord(2);
  }
  const QString text = written();
  for (int place = changedFrom; place <= changedTo; ++place) {
    if (!emptyMarksAt(text, place)) continue;
    select(place, place);
    waitForWord(1);
  }
}

// Under the mouse no letter moves, also between two clicks, and what was undone can be brought back until
// something is typed.
void RichNoteTextEditingController::leaveEmptyMarks() {
  const bool clicks = QGuiApplication::mouseButtons() != Qt::NoButton;
  leaving.start(clicks ? QGuiApplication::styleHints()->mouseDoubleClickInterval() : 0);
}

void RichNoteTextEditingController::followCursor() {
  const auto now = typed();
  if (now.anchor != now.caret || emptyMarks.position() != now.caret) dropEmptyMarks();
}

// Who goes on elsewhere, or saves, without a word between them would find stars in the memory.
void RichNoteTextEditingController::dropEmptyMarks() {
  if (emptyMarks.isNull() || !input()->property("preeditText").toString().isEmpty()) return;
  const auto place = std::exchange(emptyMarks, {}).position();
  if (takeBackMarks()) return;
  QTextCursor range(document());
  range.setPosition(place);
  if (const auto blanks = blanksBehindStar(written(), place)) {
    range.joinPreviousEditBlock();
    range.setPosition(int(place + blanks), QTextCursor::KeepAnchor);
    range.removeSelectedText();
    range.setPosition(place - 1);
    range.insertText(QString(blanks, ' '));
    range.endEditBlock();
    return;
  }
  if (!emptyMarksAt(written(), place)) return;
  // The words around them may have parted their own marks for them.
  while (const auto marks = marksAround({written(), range.position(), range.position()})) {
    range.setPosition(int(range.position() - marks));
    range.setPosition(int(range.position() + 2 * marks), QTextCursor::KeepAnchor);
    range.joinPreviousEditBlock();  // one step of undo with what has emptied them
    range.removeSelectedText();
    range.endEditBlock();
  }
}

// Nothing has come of them: a word in which they were put is whole again, with its own marks.
bool RichNoteTextEditingController::takeBackMarks() {
  if (std::exchange(begun, -1) != document()->revision()) return false;
  document()->undo();
  return true;
}

void RichNoteTextEditingController::apply(JournalRichCommand::Name command) {
  followCursor();
  if (leaveFirstWord() && command == JournalRichCommand::Italic) return;
  const bool divides = command == JournalRichCommand::Divider, replaces = divides && removeSelected();
  if (divides) dropEmptyMarks();
  const bool marksWords = command == JournalRichCommand::Bold || command == JournalRichCommand::Italic ||
                          command == JournalRichCommand::Highlight;
  const bool joins = replaces || (marksWords && isMarkEmpty());
  const bool isBegun = marksWords && (!joins || begun == document()->revision());  // else a word was deleted
  leavePhotoMark(false);
  leavePhotoLine();
  leaveMark();
  leaveLineMark(command != JournalRichCommand::Divider);
  change(applyRichCommand(typed(), command), joins);
  waitForWord(1);
  if (isBegun && (joins || isMarkEmpty())) begun = document()->revision();
  if (joins && !isMarkEmpty()) takeBackMarks();  // the same button once more
}

void RichNoteTextEditingController::insertOwnLine(const QString& line) {
  dropEmptyMarks();
  select(typed().caret, typed().caret);
  leavePhotoMark(false);
  leaveMark();
  leaveLineMark(false);
  change(::insertOwnLine(typed(), line));
}

void RichNoteTextEditingController::replaceAll(const QString& text) {
  change({0, written().size(), text, text.size(), text.size()});
}

void RichNoteTextEditingController::copy(bool cuts) {
  followCursor();
  if (cuts && !selectWholePhotos(false)) return;
  const auto now = typed();
  if (now.anchor == now.caret) return;
  QGuiApplication::clipboard()->setText(selectedText(now));
  if (cuts) removeSelected();
}

// In a list that was copied while reading, or from a word processor, a tab stands behind each sign.
static QString withOwnMarks(QString text) {
  static const QRegularExpression bullet("(?m)^•\\t"), number("(?m)^([0-9]+\\.)\\t");
  return text.replace(bullet, "- ").replace(number, "\\1 ");
}

// Here and not when the text has changed: undo and redo bring line breaks back too.
void RichNoteTextEditingController::type(const QString& text) {
  if (text.isEmpty()) return;  // a picture was to be pasted
  makeRoomFor(text);
  const auto now = typed();
  const QString before = now.text.first(std::min(now.anchor, now.caret)),
                after = now.text.sliced(std::max(now.anchor, now.caret));
  QString added = withOwnMarks(text);
  if (added.size() > 1) added = apart(before, added) + added + apart(added, after);
  TextEntry::type(added);
  if (const auto next = continueRichListOnEnter(before + after, typed())) change(*next, true);
}

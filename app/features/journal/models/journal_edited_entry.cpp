/*
 * Holds an entry as texts with attachments between them and writes each change back into the
 * draft. Changes of the text go to `doc` and `media` first and reach the draft through commit().
 * `keys` runs parallel to the texts, so whatever adds, removes or swaps texts has to do the same
 * there. Removing and moving compare the texts before and after, and carry() finds the writer's
 * new place by counting letters.
 */
#include "features/journal/models/journal_edited_entry.h"

#include "features/journal/models/journal_text_lines.h"

// A text alone keeps its first and last blanks: some begin with an indent.
JournalEditedEntry::JournalEditedEntry(const JournalEntry& entry)
    : draft(entry), doc(JournalRichDoc::parse(entry.body, int(entry.media.size()))) {
  if (!entry.media.isEmpty()) take(doc, entry.media);
  // Keys start at 1 and only grow, so a new text is never taken for one that has gone.
  for (int i = 0; i < texts().size(); ++i) keys += ++lastKey;
}

// One index serves both `doc.media` and `media`, so the two are replaced together and in the same
// order.
void JournalEditedEntry::take(const JournalRichDoc& next, const QList<JournalMedia>& attachments) {
  const auto ordered = JournalRichDoc::normalizeMediaOrder(next, attachments);
  doc = ordered.doc;
  media = ordered.attachments;
}

// A draft without a milestone gets an empty one here, not null.
void JournalEditedEntry::commit() {
  draft = draft.edit(
      {.body = doc.serialize(), .media = media, .milestone = draft.milestone.value_or(QString(""))});
}

bool JournalEditedEntry::setText(int text, const QString& value) {
  // value() gives an empty text for an index out of range, so emptying a text that is not there
  // changes nothing.
  if (texts().value(text) == value) return false;
  doc = doc.updateSegment(text, value);
  commit();
  return true;
}

bool JournalEditedEntry::setCaption(int attachment, const QString& value) {
  if (caption(attachment) == value) return false;
  doc = doc.updateCaption(attachment, value);
  commit();
  return true;
}

bool JournalEditedEntry::setMilestone(const QString& value) {
  if (draft.milestone.value_or(QString()) == value) return false;
  draft = draft.edit({.milestone = value});
  commit();
  return true;
}

// Compares kind and date alone and leaves out commit(), so the stored body stays as it is. A body
// or attachments passed in here would not reach `doc` and `media`.
bool JournalEditedEntry::set(const JournalEntry::Changes& changes) {
  if (changes.kind.value_or(draft.kind) == draft.kind &&
      changes.eventDate.value_or(draft.eventDate) == draft.eventDate)
    return false;
  draft = draft.edit(changes);
  return true;
}

int JournalEditedEntry::insert(const QList<JournalMedia>& added, int text, qsizetype cursor) {
  const auto [next, position] = doc.insertMediaAtCursor(int(added.size()), cursor, text);
  // The text above the new attachments keeps its key. Two photos at position 0 turn the keys [1]
  // into [1, 3, 2], and the text after them is number 2.
  for (int i = 0; i < added.size(); ++i) keys.insert(position + 1, ++lastKey);
  take(next, media.mid(0, position) + added + media.mid(position));
  commit();
  return position + int(added.size());
}

static qsizetype lettersIn(QStringView text) {
  return std::ranges::count_if(text, [](QChar character) { return !character.isSpace(); });
}

// The texts beside an attachment that moves or goes keep their letters, but not all blanks. The writer stays
// behind the same letter and the blanks typed after it; at the beginning of a line, before the next letter,
// or in a paragraph of its own after the last.
JournalCursor JournalEditedEntry::carry(JournalCursor writer, const QStringList& before, int attachment) {
  if (!writer.isBeside(attachment) || texts() == before) return writer;
  const auto written = QStringView(before[writer.text]).left(writer.place);
  const auto line = written.sliced(written.lastIndexOf(u'\n') + 1);
  const auto blanks = line.sliced(withoutBlanksAtEnd(line).size());
  const bool begins = blanks.size() == line.size();
  // Letters are counted from the beginning of the upper text. If "ab" and "cd" join and the writer
  // stood behind the "c", that makes 2 + 1 = 3, and the loop below stops behind the third letter,
  // whatever blanks lie between.
  auto letters = lettersIn(written) + (writer.text > attachment ? lettersIn(before[attachment]) : 0);

  int text = attachment;
  const auto above = lettersIn(texts()[text]);
  // After a move there are still two texts, and more letters than the upper one holds lead into
  // the lower one. If the numbers are equal, only a writer at the beginning of a line goes there.
  if (texts().size() == before.size() && (letters > above || (letters == above && begins))) {
    letters -= above;
    ++text;
  }
  QString now = texts()[text];
  qsizetype place = 0;
  while (letters > 0) letters -= !now[place++].isSpace();
  if (begins) {
    while (place < now.size() && now[place].isSpace()) ++place;
    if (place < now.size() || place == 0 || now.endsWith('\n')) return {text, place};
    now += "\n\n";
    setText(text, now);
    return {text, now.size()};
  }
  // Blanks just typed may have been tidied away; they are put back unless they are still there.
  if (!QStringView(now).sliced(place).startsWith(blanks)) setText(text, now.insert(place, blanks));
  return {text, place + blanks.size()};
}

JournalEditedEntry::Removed JournalEditedEntry::remove(int attachment, JournalCursor writer) {
  const QStringList before = texts();
  Removed removed{media[attachment],
                  caption(attachment),
                  withTidyEnd(texts()[attachment]).toString(),
                  withoutBlanksAtStart(texts()[attachment + 1]).toString(),
                  keys[attachment],
                  {}};
  auto rest = media;
  rest.removeAt(attachment);
  if (rest.isEmpty()) {  // the text that is left loses its first and last blanks
    removed.above = tidied(removed.above);
    removed.below = tidied(removed.below);
  }
  // The joined text goes on under the key of the upper one, by which putBack() finds it.
  keys.removeAt(attachment + 1);
  take(doc.removeMediaBlockAt(attachment), rest);
  commit();
  removed.writer = writer.isBeside(attachment) ? carry(writer, before, attachment)
                                               : JournalCursor{attachment, removed.above.size()};
  return removed;
}

// Something may have been written there meanwhile.
int JournalEditedEntry::putBack(const Removed& removed) {
  const auto place = keys.indexOf(removed.key);
  const int text = int(place < 0 ? keys.size() - 1 : place);
  const QString& now = texts()[text];
  // With "ab" above, "cd" below and "ab\n\nxcd" there now, the cut is at 7 - 2 = 5, so the new "x"
  // stays above. An empty text below fits at once and puts the cut at the end.
  const auto cursor = now.endsWith(removed.below)     ? now.size() - removed.below.size()
                      : now.startsWith(removed.above) ? removed.above.size()
                                                      : now.size();
  keys[text] = ++lastKey;  // the field that shows them together goes, even from under the cursor
  const int next = insert({removed.media}, text, cursor);
  setCaption(next - 1, removed.caption);
  return next;
}

JournalCursor JournalEditedEntry::move(int attachment, bool up, JournalCursor writer) {
  const QStringList before = texts();
  take(up ? doc.moveMediaUp(attachment) : doc.moveMediaDown(attachment), media);
  commit();
  const auto now = carry(writer, before, attachment);
  if (now.text != writer.text)
    keys.swapItemsAt(attachment, attachment + 1);  // the field goes with the writer
  return now;
}

// The first or last attachment has no neighbour to pass, but can still move through the text on
// that side if it is not blank.
bool JournalEditedEntry::canMove(int attachment, bool up) const {
  const bool last = up ? attachment == 0 : attachment == media.size() - 1;
  return !last || !texts()[up ? attachment : attachment + 1].trimmed().isEmpty();
}

QString JournalEditedEntry::keyOfAttachment(int attachment) const {
  const QString& id = media[attachment].id;
  return firstIds.value(id, id);
}

void JournalEditedEntry::follow(const JournalEntry& stored) {
  // With the draft's attachments put into the stored entry, equal snapshots mean that nothing else
  // differs, not even the version.
  const bool onlyPhotos = stored.media.size() == draft.media.size() &&
                          stored.edit({.media = draft.media}).snapshotText() == draft.snapshotText();
  if (onlyPhotos) {
    for (int i = 0; i < media.size(); ++i) {
      // Has to be read before `media[i]` is replaced, as it is looked up by the old id.
      const QString key = keyOfAttachment(i);
      // `stored.media` is matched to `draft.media` by position, while `media` may be in another
      // order; hence the way through the id.
      const auto place = std::ranges::find(draft.media, media[i].id, &JournalMedia::id) - draft.media.begin();
      media[i] = stored.media[place];
      firstIds[media[i].id] = key;
    }
    draft = stored;
    return;
  }
  // New keys are raised above all old ones: after a last key of 5, the keys 1 and 2 become 6 and
  // 7.
  const int known = lastKey;
  *this = JournalEditedEntry(stored);
  for (int& key : keys) key += known;
  lastKey += known;
}

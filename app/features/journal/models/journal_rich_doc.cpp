/*
 * Cuts a body at its media lines into segments and blocks, changes them and joins them into one
 * text again. The code needs one segment more than there are blocks: parse sets this up, the edits
 * return copies that keep it, and serialize builds on it. A block counts its attachment from 0,
 * its line in the text from 1. After a move the numbers may no longer follow the order of the
 * lines, until ordered gives new ones and tells which old attachment belongs to each.
 */
#include "features/journal/models/journal_rich_doc.h"

#include <QRegularExpression>

#include "features/journal/models/journal_rich_command.h"
#include "features/journal/models/journal_text_lines.h"

static const QString blankLine = "\n\n";

static QString withoutBreaksAtStart(QStringView text) {
  while (text.startsWith(u'\n')) text = text.sliced(1);
  return text.toString();
}
static QString withoutBreaksAtEnd(QStringView text) {
  while (text.endsWith(u'\n')) text.chop(1);
  return text.toString();
}

// Empty parts go first, else they would leave extra blank lines: "a", "" and "b" give "a\n\nb".
static QString joined(QStringList parts) {
  parts.removeAll(QString());
  return parts.join(blankLine);
}

static QStringList paragraphsOf(const QString& text) {
  // The line between may hold blanks, and several empty lines part only once: "a\n \n\nb" is two
  // paragraphs.
  static const QRegularExpression between("\n\\s*\n", QRegularExpression::UseUnicodePropertiesOption);
  return text.split(between);
}

JournalRichDoc JournalRichDoc::parse(const QString& body, int attachments) {
  JournalRichDoc doc;
  if (attachments < 1) {
    // The body stays as it is here: even a line that looks like a media line remains text.
    doc.segments = {body};
    return doc;
  }
  doc.segments.clear();
  QStringList pending;
  // Ends the segment before a media line or at the end of the body. With "a\n\n![x](media:1)\n\nb"
  // the pending lines are first "a\n", then "\nb", and the segments become "a" and "b".
  const auto closeSegment = [&] {
    // One blank line on each side belongs to the media line; the first segment has none above it.
    auto text = pending.join('\n');
    if (doc.segments.isEmpty())
      text = withoutBreaksAtStart(text);
    else if (text.startsWith('\n'))
      text.remove(0, 1);
    if (text.endsWith('\n')) text.chop(1);
    doc.segments += text;
    pending.clear();
  };

  std::vector<bool> placed(size_t(attachments), false);
  // Each attachment is shown once. A second line with its number, or a number beyond the
  // attachments, is kept as text, so nothing that was written gets lost.
  const auto isFree = [&](int number) {
    return number >= 1 && number <= attachments && !placed[size_t(number) - 1];
  };
  for (const QString& line : linesOf(body)) {
    const auto found = JournalMediaLine::read(line);
    if (!found || !isFree(found->number)) {
      pending += line;
      continue;
    }
    placed[size_t(found->number) - 1] = true;
    closeSegment();
    doc.media += JournalNoteMediaBlock{found->number - 1, found->caption};
  }
  closeSegment();

  // Each attachment that no line has named brings an empty segment along, which keeps the segments
  // one ahead of the blocks.
  for (int index = 0; index < attachments; ++index)
    if (!placed[size_t(index)]) {
      doc.media += JournalNoteMediaBlock{index, {}};
      doc.segments += QString();
    }
  return doc;
}

QString JournalRichDoc::serialize() const {
  if (media.isEmpty()) return segments.value(0);
  QStringList parts;
  for (qsizetype i = 0; i < media.size(); ++i) {
    // A missing segment reads as empty, and joined leaves out the empty ones, so blocks in a row
    // have just one blank line between them.
    parts += tidied(segments.value(i));
    parts += JournalMediaLine{media[i].caption, media[i].mediaIndex + 1}.toString();
  }
  parts += tidied(segments.last());
  return joined(parts);
}

JournalRichDoc JournalRichDoc::updateSegment(int index, const QString& text) const {
  JournalRichDoc next = *this;
  if (index >= 0 && index < segments.size()) next.segments[index] = text;
  return next;
}

JournalRichDoc JournalRichDoc::updateCaption(int index, const QString& caption) const {
  JournalRichDoc next = *this;
  if (index >= 0 && index < media.size()) next.media[index].caption = caption;
  return next;
}

// Splits the segment at the cursor and puts the new blocks between its halves. The position
// returned is the number of the first new attachment. This expects blocks that are numbered in
// their order, as ordered leaves them.
JournalRichDoc::Inserted JournalRichDoc::insertMediaAtCursor(int count, qsizetype cursor, int segment) const {
  if (count < 1) return {*this, int(media.size())};
  const int at = std::clamp(segment, 0, int(segments.size()) - 1);
  cursor = besideMark(segments[at], std::clamp(cursor, qsizetype(0), segments[at].size()));
  cursor = behindMarks(segments[at], cursor);
  const auto lineBreak = insertLines(segments[at], cursor, "\n");
  const QString text = lineBreak.applyTo(segments[at]).text;
  // Where the cursor parts marked words, closing marks come before the break. So the place to cut
  // is looked up in the changed text.
  cursor = text.indexOf('\n', lineBreak.from);

  JournalRichDoc next = *this;
  next.segments[at] = withoutBreaksAtEnd(QStringView(text).first(cursor));
  next.segments.insert(at + 1, withoutBreaksAtStart(QStringView(text).sliced(cursor)));
  // The blocks behind make room in the attachments: with blocks 0 and 1, one photo put into
  // segment 1 becomes 1, and the old 1 becomes 2.
  for (auto block = next.media.begin() + at; block != next.media.end(); ++block) block->mediaIndex += count;
  for (int i = 0; i < count; ++i) {
    next.media.insert(at + i, {at + i, {}});
    // The first new block stands between the two halves; each further one needs an empty segment
    // before it. Three photos between "a" and "b" give "a", "", "", "b".
    if (i > 0) next.segments.insert(at + i, QString());
  }
  return {next, at};
}

JournalRichDoc JournalRichDoc::removeMediaBlockAt(int index) const {
  if (index < 0 || index >= media.size()) return *this;
  JournalRichDoc next = *this;
  const int removed = next.media.takeAt(index).mediaIndex;
  // The caller takes the attachment out of the list, so those behind it move down by one.
  for (auto& block : next.media)
    if (block.mediaIndex > removed) --block.mediaIndex;
  // The segments on both sides become one. Only the ends that meet are trimmed; the outer ends
  // stay as typed.
  next.segments[index] =
      joined({withTidyEnd(segments[index]).toString(), withoutBlanksAtStart(segments[index + 1]).toString()});
  next.segments.removeAt(index + 1);
  return next;
}

// The block keeps its place in the list, and the last paragraph above it goes below: "a\n\nb",
// block, "c" becomes "a", block, "b\n\nc". With no text above, it changes places with the block
// before; the first block then stays.
JournalRichDoc JournalRichDoc::moveMediaUp(int index) const {
  if (index < 0 || index >= media.size()) return *this;
  JournalRichDoc next = *this;
  if (const auto above = tidied(segments[index]); !above.isEmpty()) {
    auto paragraphs = paragraphsOf(above);
    const auto passed = tidied(paragraphs.takeLast());
    next.segments[index] = tidied(paragraphs.join(blankLine));
    next.segments[index + 1] = joined({passed, tidied(segments[index + 1])});
  } else if (index > 0) {
    next.media.swapItemsAt(index, index - 1);
  }
  return next;
}

// The mirror of moveMediaUp: the first paragraph below goes above the block, or the block changes
// places with the next one.
JournalRichDoc JournalRichDoc::moveMediaDown(int index) const {
  if (index < 0 || index >= media.size()) return *this;
  JournalRichDoc next = *this;
  if (const auto below = tidied(segments[index + 1]); !below.isEmpty()) {
    auto paragraphs = paragraphsOf(below);
    const auto passed = tidied(paragraphs.takeFirst());
    next.segments[index] = joined({tidied(segments[index]), passed});
    next.segments[index + 1] = tidied(paragraphs.join(blankLine));
  } else if (index + 1 < media.size()) {
    next.media.swapItemsAt(index, index + 1);
  }
  return next;
}

JournalRichDoc JournalRichDoc::ordered(qsizetype attachments, QList<int>& order) const {
  JournalRichDoc next;
  if (attachments == 0 || media.isEmpty()) {
    QStringList parts;
    for (const auto& segment : segments) parts += tidied(segment);
    next.segments = {joined(parts)};
    return next;
  }
  // The size of the order before the append is the new number, so order[new number] is the old
  // index.
  const auto place = [&](int index, const QString& caption) {
    next.media += JournalNoteMediaBlock{int(order.size()), caption};
    order += index;
  };
  // Blocks without an attachment are dropped, and attachments without a block follow at the end.
  for (const auto& block : media)
    if (block.mediaIndex >= 0 && block.mediaIndex < attachments) place(block.mediaIndex, block.caption);
  for (int index = 0; index < attachments; ++index)
    if (!order.contains(index)) place(index, {});

  const auto last = next.media.size();  // also the place of the last segment
  // Fits the segments to the new blocks. Too few are filled up with empty ones; where blocks were
  // dropped, the texts left over are joined into the last segment, so no words are lost.
  next.segments = segments.first(std::min(last, segments.size()));
  while (next.segments.size() < last) next.segments += QString();
  next.segments += joined(segments.mid(last));
  return next;
}

/*
 * Turns a month of entries into a list of pieces, each a stretch of HTML with at most one photo
 * behind it, and then writes them one after the other in the background. All texts are composed
 * before that work starts. Photos are read, checked and, where too large, shrunk when their piece
 * is written, so they are not all in memory at once. Text is added to the last piece; a photo
 * completes that piece and opens an empty one.
 */
#include "features/journal/services/journal_keepsake_page.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QSaveFile>

#include "core/async/background.h"
#include "core/files/plain_file.h"
#include "core/files/private_folder.h"
#include "core/media/picture_file.h"
#include "core/runtime/failure.h"
#include "features/journal/models/journal_rich_doc.h"

// On paper the bar with the print button disappears, the cover takes a page of its own, and a
// sheet is kept from breaking across pages where the browser can manage it.
static constexpr auto style = R"(:root { color-scheme: light }
body { margin: 0; padding: 32px 18px 64px; background: #FAF9F5; color: #2D2C29; font-family: -apple-system, "PingFang SC", "Noto Sans SC", "Microsoft YaHei", serif; line-height: 1.8 }
.book { max-width: 720px; margin: 0 auto }
.print-bar { display: flex; justify-content: space-between; align-items: center; background: #FFFEFC; border: 1px solid #E5EAE2; border-radius: 999px; padding: 10px 18px; margin-bottom: 24px; font-size: 13px; color: #6E6C66 }
.print-bar button { background: #C97A8A; color: #fff; border: none; border-radius: 999px; padding: 7px 16px; font-weight: 700; cursor: pointer }
.cover { background: linear-gradient(155deg, #F7E8EC 0%, #FFFEFC 65%, #EAF2EC 100%); border: 1px solid #E5EAE2; border-radius: 28px; padding: 44px 32px; text-align: center; margin-bottom: 28px }
.cover .eyebrow { color: #C97A8A; font-weight: 700; font-size: 13px; letter-spacing: 0.08em }
.cover h1 { margin: 10px 0 8px; font-size: 28px }
.cover .stats { color: #6E6C66; font-size: 13.5px }
.sheet { background: #FFFEFC; border: 1px solid #E5EAE2; border-radius: 24px; padding: 26px 28px; margin-bottom: 22px; break-inside: avoid; overflow-wrap: anywhere }
.sheet header { display: flex; justify-content: space-between; align-items: baseline; border-bottom: 1px solid #EEF1EC; padding-bottom: 10px; margin-bottom: 14px }
.sheet .date { font-size: 18px; font-weight: 800 }
.sheet .meta { font-size: 12.5px; color: #6E6C66 }
.milestone { display: inline-block; background: #FAF2DC; color: #946B1D; border-radius: 999px; padding: 4px 12px; font-size: 13px; font-weight: 700; margin-bottom: 12px }
h2 { font-size: 20px; margin: 12px 0 6px }
h3 { font-size: 17px; margin: 10px 0 4px }
p { margin: 6px 0; font-size: 15.5px }
mark { background: #FAF2DC; color: #2D2C29; padding: 1px 4px; border-radius: 4px }
blockquote { margin: 10px 0; padding: 8px 14px; background: #F3F5F0; border-left: 3px solid #5B856A; border-radius: 0 10px 10px 0; color: #5C5B57; font-style: italic }
figure { margin: 14px 0; text-align: center }
figure img { max-width: 100%; max-height: 420px; border-radius: 16px; object-fit: contain }
figcaption { font-size: 12.5px; color: #6E6C66; font-style: italic; margin-top: 6px }
hr { border: none; border-top: 1px solid #E5EAE2; margin: 16px 0 }
@media print {
body { background: #fff; padding: 0 }
.print-bar { display: none }
.cover { page-break-after: always }
}
)";

namespace {
// A stretch of the page: its text, and the photo that follows it.
struct Piece {
  // Already escaped and tagged, and written as it stands.
  QString html;
  JournalMedia photo;
  QString path, caption;  // of the photo; no path without one
};
}  // namespace

// --- The texts

static QString escaped(const QString& text) {
  // Goes beyond toHtmlEscaped() by the single quote and the slash. The ampersand is replaced
  // first, inside toHtmlEscaped(), so the entities added here are not escaped again.
  return text.toHtmlEscaped().replace('\'', "&#39;").replace('/', "&#47;");
}

static QString element(const char* name, const QString& content) {
  // The content is joined on rather than passed to arg(), so a "%1" in a user's text stays as it
  // is. It must be escaped already, since it may hold tags.
  return QString("<%1>").arg(name) + content + QString("</%1>").arg(name);
}

static QString element(const char* name, const char* kind, const QString& content) {
  return QString("<%1 class=\"%2\">").arg(name, kind) + content + QString("</%1>").arg(name);
}

// Escapes each span before it is wrapped, so only the tags made here are live. The marks nest from
// the inside out: "hi" in bold and italic becomes <em><strong>hi</strong></em>.
static QString inlineHtml(const QString& text) {
  QString html;
  for (const auto& span : parseJournalInlineSpans(text)) {
    QString run = escaped(span.text);
    if (span.bold) run = element("strong", run);
    if (span.italic) run = element("em", run);
    if (span.highlight) run = element("mark", run);
    if (span.strike) run = element("del", run);
    html += run;
  }
  return html;
}

// Headings move down a level, as the cover holds the h1 of the page. Bullets, numbers and boxes
// are plain characters in a paragraph, so no list has to be opened or closed across lines.
static QString lineHtml(const JournalParsedLine& line) {
  using enum JournalTextBlockKind;
  const QString content = inlineHtml(line.text);
  switch (line.kind) {
    case paragraph:
      // An empty paragraph gives nothing, and segmentHtml() then adds no line for it.
      return line.text.trimmed().isEmpty() ? QString() : element("p", content);
    case heading1:
      return element("h2", content);
    case heading2:
      return element("h3", content);
    case bullet:
      return element("p", "bullet", "• " + content);
    case numbered:
      return element("p", "bullet", QString::number(line.number.value_or(1)) + ". " + content);
    case checklist:
      return element("p", "check", (line.checked ? "☑ " : "☐ ") + content);
    case quote:
      return element("blockquote", content);
    case divider:
      return "<hr />";
  }
  return {};
}

static QString segmentHtml(const QString& text) {
  QString html;
  if (text.trimmed().isEmpty()) return html;
  for (const auto& line : JournalRichDoc::parseLines(text))
    if (const QString block = lineHtml(line); !block.isEmpty()) html += block + '\n';
  return html;
}

// Gives a piece without a path for a video or for a photo whose file cannot be named; addEntry()
// takes that as no photo. The file itself is not opened until the page is written.
static Piece photoPiece(const JournalMedia& media, const QString& caption, const JournalMediaStore& store) {
  if (media.kind != JournalMediaKind::photo) return {};
  try {
    return {.photo = media, .path = store.fileFor(media), .caption = escaped(caption.trimmed())};
  } catch (const UserFailure&) {
    return {};
  }
}

// Leaves the article's end in the last piece. In a page with one empty piece, an entry with text,
// photo, text gives two: the header and first text with the photo, then the second text with the
// closing tags.
static void addEntry(QList<Piece>& page, const JournalEntry& entry, std::optional<QDate> birth,
                     const JournalMediaStore& store) {
  page.back().html += "<article class=\"sheet\">\n" +
                      element("header", element("span", "date", escaped(journalDate(entry.eventDate))) +
                                            element("span", "meta", escaped(entry.about(birth)))) +
                      '\n';
  if (entry.hasMilestone())
    page.back().html += element("div", "milestone", "✦ " + escaped(entry.milestone->trimmed())) + '\n';
  page.back().html += "<div class=\"content\">\n";
  // The number of media is passed in because mediaIndex is used below without another check.
  const auto doc = JournalRichDoc::parse(entry.body, int(entry.media.size()));
  for (int i = 0; i < doc.segments.size(); ++i) {
    page.back().html += segmentHtml(doc.segments[i]);
    // Text behind the last photo has none to go with it, and reading on would run past the list.
    if (i >= doc.media.size()) continue;
    const Piece photo = photoPiece(entry.media[doc.media[i].mediaIndex], doc.media[i].caption, store);
    // Without a photo the piece stays open, and the next segment continues in it.
    if (photo.path.isEmpty()) continue;
    page.back().photo = photo.photo;
    page.back().path = photo.path;
    page.back().caption = photo.caption;
    // The photo is written after the HTML of its piece, so what follows it needs a new one.
    page += Piece();
  }
  page.back().html += "</div>\n</article>\n";
}

// Opens the book's div, body and html, which write() closes behind the last entry.
static QString beginning(const JournalKeepsake& keepsake) {
  const auto tr = [](const char* text) { return AppText::translate(text); };
  const QString month = escaped(keepsake.month);
  return "<!DOCTYPE html>\n<html lang=\"zh-CN\">\n<head>\n<meta charset=\"utf-8\" />\n"
         "<meta name=\"viewport\" content=\"width=device-width, initial-scale=1\" />\n" +
         element("title", escaped(keepsake.name) + " · " + month + ' ' + tr("月度纪念册")) + "\n<style>\n" +
         style + "</style>\n</head>\n<body>\n<div class=\"book\">\n" +
         element(
             "div", "print-bar",
             element("span", tr("岚栖") + " · " + tr("打开浏览器菜单选择「打印 / 存为 PDF」即可排版珍藏")) +
                 "<button onclick=\"window.print()\">" + tr("打印 / 存为 PDF") + "</button>") +
         '\n' +
         element("section", "cover",
                 element("div", "eyebrow", "TANDRI KEEPSAKE · " + month) +
                     element("h1", escaped(keepsake.heading())) +
                     element("div", "stats", escaped(keepsake.counts()))) +
         '\n';
}

// --- The photos, beside the UI thread

static QByteArray smallerJpeg(const QByteArray& bytes) {
  constexpr int side = JournalKeepsakePage::longestSide;
  const QImage photo = readPicture(bytes, {side, side}).image;
  if (photo.isNull()) return {};
  // Bounding by the photo's own size keeps small ones from being enlarged: 1200 × 800 stays as it
  // is, while 4000 × 3000 fits into 2000 × 2000 as 2000 × 1500.
  const QSize most = photo.size().boundedTo({side, side});
  const QImage small = photo.scaled(most, Qt::KeepAspectRatio, Qt::SmoothTransformation);
  // JPEG has no transparency, so clear parts are laid on white first to match paper.
  QImage onWhite(small.size(), QImage::Format_RGB32);
  onWhite.fill(Qt::white);
  QPainter(&onWhite).drawImage(0, 0, small);
  QBuffer jpeg;
  return onWhite.save(&jpeg, "JPEG", 85) ? jpeg.data() : QByteArray();
}

// What an image element takes as its source; empty when the photo is missing or damaged.
static QByteArray embedded(const JournalMedia& photo, const QString& path) {
  QFile file;
  // The size is compared before the file is read, which spares loading and hashing one that cannot
  // match.
  if (!openPlainFile(file, path) || file.size() != photo.byteSize) return {};
  QByteArray bytes = file.readAll();
  if (!hasSha256(bytes, photo.sha256)) return {};
  QBuffer buffer(&bytes);
  // Asks for the dimensions without decoding the pixels. When they cannot be told they are
  // negative, and the weight alone decides whether the photo is made smaller.
  const QSize size = QImageReader(&buffer).size();
  QByteArray type = photo.mimeType.toHtmlEscaped().toUtf8();
  if (std::max(size.width(), size.height()) > JournalKeepsakePage::longestSide ||
      bytes.size() > JournalKeepsakePage::mostBytes) {
    bytes = smallerJpeg(bytes);
    type = "image/jpeg";
  }
  // Base64 in a data URL keeps the photo inside the page, at about a third more than its bytes. An
  // empty result from smallerJpeg() stays empty, so the photo is left out.
  return bytes.isEmpty() ? bytes : "data:" + type + ";base64," + bytes.toBase64();
}

static void writePiece(QIODevice& file, const Piece& piece) {
  const auto write = [&](const QByteArray& text) {
    // A short write, as on a full disk, throws before commit() is reached.
    if (file.write(text) != text.size()) throw std::runtime_error("keepsake page not written");
  };
  write(piece.html.toUtf8());
  const QByteArray source = piece.path.isEmpty() ? QByteArray() : embedded(piece.photo, piece.path);
  // The text is already written, so a photo that fails its check takes only its figure and caption
  // with it.
  if (source.isEmpty()) return;
  write("<figure><img src=\"");
  write(source);
  write("\" alt=\"\" />");
  if (!piece.caption.isEmpty()) write(element("figcaption", piece.caption).toUtf8());
  write("</figure>\n");
}

QCoro::Task<QString> JournalKeepsakePage::write(const JournalKeepsake& keepsake,
                                                const JournalMediaStore& store, std::stop_token cancelled,
                                                Progress progress) {
  QList<Piece> page{{.html = beginning(keepsake)}};
  for (const auto& entry : keepsake.entries) addEntry(page, *entry, keepsake.birth, store);
  page.back().html += "</div>\n</body>\n</html>\n";
  // The name depends on the month alone, so a new page for the same month replaces the earlier one
  // once it is committed.
  const QString path = PrivateFolder::path() + "/tandri_keepsake_" + keepsake.month + ".html";
  // Holds its own copies of the pieces, the path and the token; the keepsake and the store are not
  // used any more.
  return inBackground([=] {
    QSaveFile file(path);  // so a page that fails leaves none behind
    if (!file.open(QFile::WriteOnly)) throw std::runtime_error("no keepsake page");
    for (qsizetype i = 0; i < page.size(); ++i) {
      // Looked at once for each piece, so a photo that is being prepared is finished first.
      if (cancelled.stop_requested()) throw std::runtime_error("keepsake page cancelled");
      writePiece(file, page[i]);
      progress(double(i + 1) / double(page.size()));
    }
    if (!file.commit()) throw std::runtime_error("keepsake page not written");
    return path;
  });
}

#include "features/pregnancy/services/pdf_document.h"

#include <stdexcept>

static constexpr float pageWidth = 595.28f, pageHeight = 841.89f, margin = 56.69f;
static constexpr float columnGap = 12, cellPadding = 4;
static constexpr float black = 0.13f, muted = 0.4f, hairline = 0.85f;

struct PdfStyle {
  float size, lineHeight, grey;
  bool bold = false;
};
static constexpr PdfStyle titleStyle{22, 26, black, true}, labelStyle{11, 17, muted},
    valueStyle{11, 17, black, true}, columnStyle{9.5f, 13, black, true}, cellStyle{9.5f, 13, black};

// Without a handler of ours, the library keeps its first error and does nothing from then on.
PdfDocument::PdfDocument(const QByteArray& title)
    : pdf(HPDF_New(nullptr, nullptr), &HPDF_Free),
      regular(HPDF_GetFont(pdf.get(), "Helvetica", "WinAnsiEncoding")),
      bold(HPDF_GetFont(pdf.get(), "Helvetica-Bold", "WinAnsiEncoding")) {
  HPDF_SetCompressionMode(pdf.get(), HPDF_COMP_ALL);
  HPDF_SetInfoAttr(pdf.get(), HPDF_INFO_TITLE, title);
  nextPage();
  write(title, margin, titleStyle);
  top -= titleStyle.lineHeight;
}

void PdfDocument::line(const QByteArray& label, const QByteArray& value) {
  write(label, margin, labelStyle);
  write(value, margin + width(label, labelStyle), valueStyle);
  top -= labelStyle.lineHeight;
}

void PdfDocument::table(QList<Column> columns, const QList<QByteArrayList>& rows) {
  float left = pageWidth - 2 * margin + columnGap;
  QByteArrayList titles;
  for (const Column& column : std::as_const(columns)) {
    left -= column.width;
    titles += column.title;
  }
  columns.last().width += left;

  const auto header = [&] {
    tableLine(titles, columns, columnStyle);
    tableRule(black);
  };
  header();
  const float lineHeight = cellStyle.lineHeight;
  const float fullPage = pageHeight - 2 * margin - columnStyle.lineHeight - 2 * cellPadding;
  for (const auto& row : rows) {
    const auto lines = linesOf(row, columns);
    // A row stays together, unless it is longer than a page.
    float needed = float(lines.size()) * lineHeight + cellPadding;
    if (needed > fullPage) needed = lineHeight + cellPadding;
    for (const auto& line : lines) {
      if (top - needed < margin) {
        nextPage();
        header();
      }
      tableLine(line, columns, cellStyle);
      needed = lineHeight + cellPadding;
    }
    tableRule(hairline);
  }
}

QByteArray PdfDocument::content() const {
  HPDF_SaveToStream(pdf.get());
  QByteArray bytes(HPDF_GetStreamSize(pdf.get()), Qt::Uninitialized);
  auto size = HPDF_UINT32(bytes.size());
  HPDF_ReadFromStream(pdf.get(), reinterpret_cast<HPDF_BYTE*>(bytes.data()), &size);
  if (const auto error = HPDF_GetError(pdf.get()))
    throw std::runtime_error("could not make a PDF document: " + std::to_string(error));
  return bytes;
}

void PdfDocument::nextPage() {
  page = HPDF_AddPage(pdf.get());
  HPDF_Page_SetWidth(page, pageWidth);
  HPDF_Page_SetHeight(page, pageHeight);
  top = pageHeight - margin;
}

void PdfDocument::write(const QByteArray& text, float x, const PdfStyle& style) {
  const float baseline = top - (style.lineHeight + 0.72f * style.size) / 2;  // capitals stand in the middle
  HPDF_Page_SetFontAndSize(page, style.bold ? bold : regular, style.size);
  HPDF_Page_SetGrayFill(page, style.grey);
  HPDF_Page_BeginText(page);
  HPDF_Page_TextOut(page, x, baseline, text);
  HPDF_Page_EndText(page);
}

void PdfDocument::tableLine(const QByteArrayList& cells, const QList<Column>& columns,
                            const PdfStyle& style) {
  float x = margin;
  for (int i = 0; i < columns.size(); ++i) {
    if (!cells[i].isEmpty())
      write(cells[i], columns[i].number ? x + columns[i].width - columnGap - width(cells[i], style) : x,
            style);
    x += columns[i].width;
  }
  top -= style.lineHeight;
}

void PdfDocument::tableRule(float grey) {
  top -= cellPadding;
  HPDF_Page_SetLineWidth(page, 0.5f);
  HPDF_Page_SetGrayStroke(page, grey);
  HPDF_Page_MoveTo(page, margin, top);
  HPDF_Page_LineTo(page, pageWidth - margin, top);
  HPDF_Page_Stroke(page);
  top -= cellPadding;
}

float PdfDocument::width(const QByteArray& text, const PdfStyle& style) const {
  const auto* bytes = reinterpret_cast<const HPDF_BYTE*>(text.data());
  const auto font = style.bold ? bold : regular;
  return float(HPDF_Font_TextWidth(font, bytes, HPDF_UINT(text.size())).width) * style.size / 1000;
}

QList<QByteArrayList> PdfDocument::linesOf(const QByteArrayList& row, const QList<Column>& columns) const {
  QList<QByteArrayList> lines;
  for (int column = 0; column < columns.size(); ++column) {
    const auto parts = wrapped(row[column], columns[column].width - columnGap);
    while (lines.size() < parts.size()) lines += QByteArrayList(columns.size());
    for (int i = 0; i < parts.size(); ++i) lines[i][column] = parts[i];
  }
  return lines;
}

// Broken at spaces; a word that is wider than the column is broken anywhere.
QByteArrayList PdfDocument::wrapped(const QByteArray& text, float width) const {
  QByteArrayList lines;
  qsizetype start = 0;
  do {
    const auto* rest = reinterpret_cast<const HPDF_BYTE*>(text.data()) + start;
    const auto fitting = [&](HPDF_BOOL words) {
      return HPDF_Font_MeasureText(regular, rest, HPDF_UINT(text.size() - start), width, cellStyle.size, 0, 0,
                                   words, nullptr);
    };
    HPDF_UINT length = fitting(HPDF_TRUE);
    if (!length) length = qMax(fitting(HPDF_FALSE), 1u);
    lines += text.mid(start, length).trimmed();
    start += length;
  } while (start < text.size());
  return lines;
}

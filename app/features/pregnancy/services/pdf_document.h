#pragma once
#include <hpdf.h>

#include <QByteArrayList>
#include <memory>

struct PdfStyle;

// A plain document for printing: a title, lines and tables that flow over A4 pages. Its font is the one that
// every reader brings along, so all text must be ASCII.
class PdfDocument {
 public:
  struct Column {
    QByteArray title;
    float width = 0;  // with the gap to the next one; the last takes what is left
    bool number = false;
  };

  explicit PdfDocument(const QByteArray& title);

  void gap(float height) { top -= height; }
  void line(const QByteArray& label, const QByteArray& value);
  void table(QList<Column> columns, const QList<QByteArrayList>& rows);

  QByteArray content() const;

 private:
  void nextPage();
  void write(const QByteArray& text, float x, const PdfStyle& style);
  void tableLine(const QByteArrayList& cells, const QList<Column>& columns, const PdfStyle& style);
  void tableRule(float grey);
  float width(const QByteArray& text, const PdfStyle& style) const;
  QList<QByteArrayList> linesOf(const QByteArrayList& row, const QList<Column>& columns) const;
  QByteArrayList wrapped(const QByteArray& text, float width) const;

  const std::unique_ptr<_HPDF_Doc_Rec, decltype(&HPDF_Free)> pdf;
  const HPDF_Font regular, bold;
  HPDF_Page page = nullptr;
  float top = 0;  // where the page goes on, from its lower edge
};

#pragma once
#include <QColor>
#include <QQmlEngine>

class TandriPalette;

// The named styles of texts: `TandriText { textStyle: TextStyle.TitleLarge }`.
namespace TextStyle {
Q_NAMESPACE
QML_ELEMENT
enum Name {
  HeadlineMedium,
  HeadlineSmall,
  TitleLarge,
  TitleMedium,
  BodyLarge,
  BodyMedium,
  BodySmall,
  LabelLarge,
};
Q_ENUM_NS(Name)
}  // namespace TextStyle

struct TextLook {
  Q_GADGET
  QML_VALUE_TYPE(textLook)
  Q_PROPERTY(qreal size MEMBER size)
  Q_PROPERTY(int weight MEMBER weight)
  Q_PROPERTY(qreal lineFactor MEMBER lineFactor)
  Q_PROPERTY(bool muted MEMBER muted)

 public:
  static TextLook of(int style);

  qreal size = 14;
  int weight = 400;
  qreal lineFactor = 1.5;
  bool muted = false;
};

// The looks of buttons: `TandriButton { variant: ButtonVariant.Destructive }`.
namespace ButtonVariant {
Q_NAMESPACE
QML_ELEMENT
enum Name { Primary, Secondary, Destructive, Outline, Ghost, Link };
Q_ENUM_NS(Name)
}  // namespace ButtonVariant

struct ButtonLook {
  Q_GADGET
  QML_VALUE_TYPE(buttonLook)
  Q_PROPERTY(QColor fill MEMBER fill)
  Q_PROPERTY(QColor hoverFill MEMBER hoverFill)
  Q_PROPERTY(QColor pressFill MEMBER pressFill)
  Q_PROPERTY(QColor foreground MEMBER foreground)
  Q_PROPERTY(QColor outline MEMBER outline)
  Q_PROPERTY(qreal radius MEMBER radius)

 public:
  static ButtonLook of(int variant, const TandriPalette& palette);

  QColor fill, hoverFill, pressFill, foreground;
  qreal radius = 14;
  QColor outline = Qt::transparent;
};

// The card at the head of a page: rose, gold or green, as the caller's tint says.
struct HeroLook {
  Q_GADGET
  QML_VALUE_TYPE(heroLook)
  Q_PROPERTY(QColor start MEMBER start)  // of the gradient, at the top left
  Q_PROPERTY(QColor end MEMBER end)
  Q_PROPERTY(QColor outline MEMBER outline)

 public:
  static HeroLook of(const QColor& tint, const TandriPalette& palette);

  QColor start, end, outline;
};

#pragma once
#include <QFont>
#include <QPointF>

#include "core/theme/tandri_palette.h"

// The look in force, in QML as `Theme`: `color: Theme.palette.primary`.
class KindovaTheme : public QObject {
  Q_OBJECT
  QML_NAMED_ELEMENT(Theme)
  QML_SINGLETON
  Q_PROPERTY(TandriPalette* palette READ palette NOTIFY changed)
  Q_PROPERTY(qreal textFactor READ textFactor NOTIFY changed)
  Q_PROPERTY(bool highContrast READ highContrast NOTIFY changed)
  Q_PROPERTY(QString fontFamily READ fontFamily NOTIFY changed)
  Q_PROPERTY(int duration MEMBER duration CONSTANT)

 public:
  static KindovaTheme& instance();
  static KindovaTheme* create(QQmlEngine*, QJSEngine*);

  TandriPalette* palette() const { return night ? TandriPalette::night() : TandriPalette::day(); }
  void setNight(bool on);
  qreal textFactor() const;  // how much larger than designed the user wants texts
  bool highContrast() const;

  QString fontFamily() const;  // each language has its own forms of the shared characters

  Q_INVOKABLE static TextLook text(int style) { return TextLook::of(style); }
  Q_INVOKABLE static qreal points(qreal pixels);  // whole pixels are too coarse for sizes such as 12.5
  // The padding above (x) and below (y) a text that puts its letters in the middle of lines of this height,
  // at the same place in every font.
  Q_INVOKABLE static QPointF linePadding(const QFont& font, qreal pixels, qreal lineHeight);
  Q_INVOKABLE static qreal textWidth(const QString& text, const QFont& font);  // on one line
  // The factor by which a text of this size has to shrink, so that its longest word fits into the width.
  Q_INVOKABLE qreal wordFit(const QString& text, qreal pixels, int weight, qreal width) const;
  Q_INVOKABLE static QString symbol(const QString& name);  // the character of a symbol in the icon fonts

  int duration = 200;  // of a change of colour or place, in ms; tests set 0

 signals:
  void changed();

 private:
  KindovaTheme();

  bool night = false;
};

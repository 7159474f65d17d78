#pragma once
#include <QColor>
#include <QObject>
#include <QQmlEngine>

#include "core/theme/looks.h"

// The named colours of one look. Screens often pass fixed day colours; the adapt functions give their
// counterparts at night and leave them alone by day.
class TandriPalette : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("use Theme.palette")
  Q_PROPERTY(bool isNight MEMBER isNight CONSTANT)
  Q_PROPERTY(QColor background MEMBER background CONSTANT)
  Q_PROPERTY(QColor sidebar MEMBER sidebar CONSTANT)
  Q_PROPERTY(QColor card MEMBER card CONSTANT)
  Q_PROPERTY(QColor muted MEMBER muted CONSTANT)
  Q_PROPERTY(QColor mutedStrong MEMBER mutedStrong CONSTANT)
  Q_PROPERTY(QColor glass MEMBER glass CONSTANT)
  Q_PROPERTY(QColor scrim MEMBER scrim CONSTANT)
  Q_PROPERTY(QColor primary MEMBER primary CONSTANT)
  Q_PROPERTY(QColor onPrimary MEMBER onPrimary CONSTANT)
  Q_PROPERTY(QColor primarySoft MEMBER primarySoft CONSTANT)
  Q_PROPERTY(QColor primaryFaint MEMBER primaryFaint CONSTANT)
  Q_PROPERTY(QColor primaryMuted MEMBER primaryMuted CONSTANT)
  Q_PROPERTY(QColor secondary MEMBER secondary CONSTANT)
  Q_PROPERTY(QColor onSecondary MEMBER onSecondary CONSTANT)
  Q_PROPERTY(QColor secondarySoft MEMBER secondarySoft CONSTANT)
  Q_PROPERTY(QColor secondaryFaint MEMBER secondaryFaint CONSTANT)
  Q_PROPERTY(QColor secondaryMuted MEMBER secondaryMuted CONSTANT)
  Q_PROPERTY(QColor tertiaryMuted MEMBER tertiaryMuted CONSTANT)
  Q_PROPERTY(QColor tertiarySoft MEMBER tertiarySoft CONSTANT)
  Q_PROPERTY(QColor tertiaryFaint MEMBER tertiaryFaint CONSTANT)
  Q_PROPERTY(QColor tertiary MEMBER tertiary CONSTANT)
  Q_PROPERTY(QColor onTertiary MEMBER onTertiary CONSTANT)
  Q_PROPERTY(QColor text MEMBER text CONSTANT)
  Q_PROPERTY(QColor textMuted MEMBER textMuted CONSTANT)
  Q_PROPERTY(QColor borderStrong MEMBER borderStrong CONSTANT)
  Q_PROPERTY(QColor border MEMBER border CONSTANT)
  Q_PROPERTY(QColor outline MEMBER outline CONSTANT)
  Q_PROPERTY(QColor alert MEMBER alert CONSTANT)
  Q_PROPERTY(QColor onAlert MEMBER onAlert CONSTANT)
  Q_PROPERTY(QColor alertSoft MEMBER alertSoft CONSTANT)
  Q_PROPERTY(QColor cardShadow READ cardShadow CONSTANT)

 public:
  static TandriPalette* day();
  static TandriPalette* night();

  Q_INVOKABLE QColor adaptSurface(const QColor& colour) const;
  Q_INVOKABLE QColor adaptForeground(const QColor& colour) const;
  Q_INVOKABLE QColor adaptCardSurface(const QColor& colour) const;  // whatever is no page surface is a card
  Q_INVOKABLE QColor adaptTileSurface(const QColor& colour) const;  // a white tile stays visible on a card

  Q_INVOKABLE ButtonLook button(int variant) const { return ButtonLook::of(variant, *this); }
  Q_INVOKABLE HeroLook hero(const QColor& tint) const { return HeroLook::of(tint, *this); }

  QColor cardShadow() const;                                   // 5 below the card, blurred by 18
  Q_INVOKABLE QColor heroShadow(const QColor& surface) const;  // 8 below the header, blurred by 24

  const bool isNight;
  const QColor background;      // page and scaffold background, app bar
  const QColor sidebar;         // side navigation and side bars
  const QColor card;            // cards, dialogs, sheets, snack bars, navigation bar
  const QColor muted;           // raised muted surface, input fill, chips
  const QColor mutedStrong;     // stronger muted surface, disabled switch track
  const QColor glass;           // translucent card surface
  const QColor scrim;           // barrier behind dialogs
  const QColor primary;         // primary rose accent
  const QColor onPrimary;       // text and icons on `primary`
  const QColor primarySoft;     // soft rose container, selection, indicators
  const QColor primaryFaint;    // faint rose surface
  const QColor primaryMuted;    // muted rose
  const QColor secondary;       // secondary green accent, default icon colour
  const QColor onSecondary;     // text and icons on `secondary`
  const QColor secondarySoft;   // soft green container, progress track
  const QColor secondaryFaint;  // faint green surface
  const QColor secondaryMuted;  // muted green
  const QColor tertiaryMuted;   // mid gold accent
  const QColor tertiarySoft;    // soft gold container, warning banners
  const QColor tertiaryFaint;   // faint gold surface
  const QColor tertiary;        // deep gold text and icons
  const QColor onTertiary;      // text on `tertiary`
  const QColor text;            // primary text
  const QColor textMuted;       // secondary and muted text
  const QColor borderStrong;    // stronger border, drag handles, snack-bar outline
  const QColor border;          // hairline border of cards, dividers
  const QColor outline;         // outline of inputs and outlined buttons
  const QColor alert;           // error and alert text
  const QColor onAlert;         // text on `alert`
  const QColor alertSoft;       // soft alert surface

 private:
  explicit TandriPalette(bool isNight);
};

/*
 * Writes the theme colours as day and night pairs and builds two constant palettes from them, each
 * on first use. The adapt functions recognise a caller's colour by its value in the day palette
 * and answer with the same field of the palette they are called on. Changing a day value here
 * therefore also changes which incoming colours are matched. The shadow functions pick their tint
 * by look and surface.
 */
#include "core/theme/tandri_palette.h"

#include <array>

// fromRgba keeps the top byte as alpha, which the QColor constructor for a QRgb ignores; glass,
// scrim and the shadows depend on it.
static QColor argb(QRgb value) { return QColor::fromRgba(value); }

// The day colour, then the night colour.
TandriPalette::TandriPalette(bool night)
    : isNight(night),
      background(argb(night ? 0xFF131417 : 0xFFFAF9F5)),
      sidebar(argb(night ? 0xFF17191D : 0xFFF3F2EC)),
      card(argb(night ? 0xFF1D1F24 : 0xFFFFFEFC)),
      muted(argb(night ? 0xFF262930 : 0xFFF3F5F0)),
      mutedStrong(argb(night ? 0xFF30343D : 0xFFE7EBE4)),
      glass(argb(night ? 0xEB272A32 : 0xE8FFFEFC)),
      scrim(argb(night ? 0x80090A0C : 0x38121A15)),
      primary(argb(night ? 0xFFF0A8B8 : 0xFF945568)),
      onPrimary(argb(night ? 0xFF260F15 : 0xFFFFFFFF)),
      primarySoft(argb(night ? 0xFF2B2329 : 0xFFF7E8EC)),
      primaryFaint(argb(night ? 0xFF231E24 : 0xFFFCF3F5)),
      primaryMuted(argb(night ? 0xFFD893A4 : 0xFFC48D9C)),
      secondary(argb(night ? 0xFF96CFAF : 0xFF4D6B57)),
      onSecondary(argb(night ? 0xFF0E2116 : 0xFFFFFFFF)),
      secondarySoft(argb(night ? 0xFF202B27 : 0xFFEAF2EC)),
      secondaryFaint(argb(night ? 0xFF1C2422 : 0xFFF3F8F4)),
      secondaryMuted(argb(night ? 0xFF7EB598 : 0xFF8EA894)),
      tertiaryMuted(argb(night ? 0xFFECCE82 : 0xFFD5B66A)),
      tertiarySoft(argb(night ? 0xFF2B271F : 0xFFFAF2DC)),
      tertiaryFaint(argb(night ? 0xFF23211B : 0xFFFDF9ED)),
      tertiary(argb(night ? 0xFFF3D892 : 0xFF7A6122)),
      onTertiary(argb(night ? 0xFF241B07 : 0xFFFFFFFF)),
      text(argb(night ? 0xFFF2F2EE : 0xFF313C35)),
      textMuted(argb(night ? 0xFFA8ADB8 : 0xFF58655C)),
      borderStrong(argb(night ? 0xFF363A44 : 0xFFD6DDD3)),
      border(argb(night ? 0xFF2B2E36 : 0xFFE5EAE2)),
      outline(argb(night ? 0xFF8A909E : 0xFF76857C)),
      alert(argb(night ? 0xFFF5A6AE : 0xFFAB4149)),
      onAlert(argb(night ? 0xFF290E11 : 0xFFFFFFFF)),
      alertSoft(argb(night ? 0xFF2E2225 : 0xFFFBEAEC)) {
  // Both palettes are function statics without a parent, so a JavaScript engine that owned one
  // could try to delete static storage.
  QJSEngine::setObjectOwnership(this, QJSEngine::CppOwnership);
}

TandriPalette* TandriPalette::day() {
  static TandriPalette palette(false);
  return &palette;
}

TandriPalette* TandriPalette::night() {
  static TandriPalette palette(true);
  return &palette;
}

using Role = const QColor TandriPalette::*;

// The first field whose day value is the colour, else the colour itself.
template<size_t N>
static QColor mapDay(const TandriPalette& palette, const QColor& colour, const std::array<Role, N>& roles) {
  // Equality is exact: at night 0xFFF3F5F0, the day muted, becomes 0xFF262930, while a shade one
  // step off stays as it is. If two roles shared a day value, the earlier one in the list would
  // win.
  for (const Role role : roles)
    if (colour == TandriPalette::day()->*role) return palette.*role;
  return colour;
}

QColor TandriPalette::adaptSurface(const QColor& colour) const {
  if (!isNight) return colour;
  // Pure white is not the day card, which is 0xFFFFFEFC, so the search below would miss it and
  // leave a white surface at night.
  if (colour == argb(0xFFFFFFFF)) return card;
  if (colour == argb(0xFFE5BAC7)) return primarySoft;
  static constexpr std::array<Role, 12> surfaces{
      &TandriPalette::card,         &TandriPalette::muted,         &TandriPalette::mutedStrong,
      &TandriPalette::background,   &TandriPalette::sidebar,       &TandriPalette::primarySoft,
      &TandriPalette::primaryFaint, &TandriPalette::secondarySoft, &TandriPalette::secondaryFaint,
      &TandriPalette::tertiarySoft, &TandriPalette::tertiaryFaint, &TandriPalette::alertSoft};
  return mapDay(*this, colour, surfaces);
}

QColor TandriPalette::adaptForeground(const QColor& colour) const {
  if (!isNight) return colour;
  static constexpr std::array<Role, 12> foregrounds{
      &TandriPalette::text,          &TandriPalette::textMuted, &TandriPalette::primary,
      &TandriPalette::primaryMuted,  &TandriPalette::secondary, &TandriPalette::secondaryMuted,
      &TandriPalette::tertiaryMuted, &TandriPalette::tertiary,  &TandriPalette::alert,
      &TandriPalette::borderStrong,  &TandriPalette::border,    &TandriPalette::outline};
  return mapDay(*this, colour, foregrounds);
}

// Colours that are already night values are accepted too. Accent surfaces such as primarySoft
// become card, and so does the alert shade returned here if it is passed in a second time.
QColor TandriPalette::adaptCardSurface(const QColor& colour) const {
  if (!isNight) return colour;
  for (const Role role : {&TandriPalette::background, &TandriPalette::sidebar, &TandriPalette::muted,
                          &TandriPalette::mutedStrong})
    if (colour == day()->*role || colour == this->*role) return this->*role;
  if (colour == day()->alertSoft || colour == alertSoft) return argb(0xFF241E21);
  return card;
}

QColor TandriPalette::adaptTileSurface(const QColor& colour) const {
  // adaptSurface would turn these into card, the same colour as the card beneath; muted is a
  // little lighter at night.
  if (isNight && (colour == day()->card || colour == argb(0xFFFFFFFF) || colour == card)) return muted;
  return adaptSurface(colour);
}

QColor TandriPalette::cardShadow() const { return argb(isNight ? 0x4C000000 : 0x0B28342C); }

QColor TandriPalette::heroShadow(const QColor& surface) const {
  if (isNight) return argb(0x60000000);
  // The surface may come from either palette. Rose gets the day primary at alpha 0x12, about 7
  // percent; other surfaces, gold included, get the day secondary at that alpha.
  const bool rose = surface == day()->primarySoft || surface == TandriPalette::night()->primarySoft;
  return argb(rose ? 0x12945568 : 0x124D6B57);
}

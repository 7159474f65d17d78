/*
 * Turns a style, a button variant or a tint into a ready set of sizes or colours. Nothing is kept
 * between calls: the colours come from the palette that is handed in, so a caller has to ask again
 * when the palette changes.
 */
#include "core/theme/looks.h"

#include "core/theme/tandri_palette.h"

TextLook TextLook::of(int style) {
  switch (style) {
    case TextStyle::HeadlineMedium:
      return {28, 700, 1.35};
    case TextStyle::HeadlineSmall:
      return {24, 700, 1.35};
    case TextStyle::TitleLarge:
      return {20, 700, 1.4};
    case TextStyle::TitleMedium:
      return {16, 600, 1.45};
    case TextStyle::BodyLarge:
      return {16, 400, 1.6};
    case TextStyle::BodySmall:
      return {12, 400, 1.5, true};
    case TextStyle::LabelLarge:
      return {15, 600, 1.45};
  }
  // Also the answer for any number that isn't listed above, so an unknown style still gives
  // readable text.
  return {14, 400, 1.5};
}

static QColor faded(QColor color, float opacity) {
  color.setAlphaF(opacity);
  return color;
}

ButtonLook ButtonLook::of(int variant, const TandriPalette& p) {
  // Fully transparent, but with the colour of primarySoft, so that a blend between the two changes
  // only the opacity.
  const QColor noSoft = faded(p.primarySoft, 0), pressed = p.isNight ? 0xD28E9F : 0x7E4757;
  switch (variant) {
    case ButtonVariant::Primary:
      return {p.primary, faded(p.primary, 0.9f), pressed, p.onPrimary, 16};
    case ButtonVariant::Secondary:
      return {p.secondarySoft, faded(p.secondarySoft, 0.8f), faded(p.secondarySoft, 0.8f), p.secondary};
    case ButtonVariant::Destructive:
      return {p.alert, faded(p.alert, 0.9f), faded(p.alert, 0.9f), p.onAlert};
    case ButtonVariant::Outline:
      return {p.card, p.primarySoft, p.primarySoft, p.primary, 16, p.borderStrong};
    case ButtonVariant::Link:
      return {noSoft, noSoft, noSoft, p.primary, 0};
  }
  // Any variant not listed above ends here.
  return {noSoft, p.primarySoft, p.primarySoft, p.primary, 12};
}

HeroLook HeroLook::of(const QColor& tint, const TandriPalette& p) {
  if (p.isNight) return {0x22252D, p.card, p.borderStrong};
  // The tint may come from either palette, so both are compared; the colours given back are those
  // of p.
  const TandriPalette &day = *TandriPalette::day(), &night = *TandriPalette::night();
  if (tint == day.primarySoft || tint == night.primarySoft)
    return {p.primarySoft, p.primaryFaint, faded(p.primary, 42 / 255.f)};
  if (tint == day.tertiarySoft || tint == night.tertiarySoft)
    return {p.tertiarySoft, p.tertiaryFaint, faded(p.tertiary, 42 / 255.f)};
  // Any other tint is kept as it is and paired with the secondary colours.
  return {tint, p.secondaryFaint, faded(p.secondary, 42 / 255.f)};
}

#pragma once
#include <QList>
#include <QRect>
#include <QSizeF>
#include <array>

#include "core/json/json.h"

// A part of a photo, from 0 to 1 in each direction. Four sides, as they are stored: QRectF keeps widths, and
// gives back another right side than it was given.
struct PhotoArea {
  double left = 0, top = 0, right = 1, bottom = 1;

  bool isValid() const;
  bool operator==(const PhotoArea&) const = default;
};

// Areas lie in the turned photo; masks are placed on it whatever part of it remains.
struct PhotoEditValues {
  int quarterTurns = 0;  // clockwise
  PhotoArea crop{};
  double brightness = 0, warmth = 0;  // from -1 to 1
  QList<PhotoArea> masks{};
};

// One edit of a photo, from the version before it to the one that keeps the recipe. An impossible one cannot
// be made: it fails with a UserFailure.
class PhotoEditRecipe {
 public:
  static constexpr int mostMasks = 8;
  static constexpr QRgb maskColor = 0xff292d2b;

  PhotoEditRecipe() = default;  // changes nothing
  explicit PhotoEditRecipe(const PhotoEditValues& values);
  static PhotoEditRecipe fromMap(const Json& map);
  Json toMap() const;

  const PhotoEditValues* operator->() const { return &values; }
  PhotoEditValues copy() const { return values; }  // to be changed and made into another recipe

  bool isIdentity() const;
  PhotoEditRecipe rotateClockwise() const;  // areas stay on what they show

  std::array<double, 20> colorMatrix() const;  // 4 rows: what of red, green, blue, alpha, and 0 to 255 more
  QSizeF rotatedSize(QSize source) const;
  static QRect pixels(const PhotoArea& area, QSize picture);  // covers the area

 private:
  PhotoEditValues values;
};

/*
 * Checks the edit of a photo, stores it as JSON and reads it back, and works out the numbers to
 * draw it with. fromMap and rotateClockwise both end in the constructor that takes values, so its
 * check holds for their results too. fromMap itself looks only at the version, the mask colour and
 * the types, and leaves the ranges to that constructor. Members that toMap writes are demanded by
 * fromMap, so the two belong together.
 */
#include "features/journal/models/photo_edit_recipe.h"

#include <algorithm>
#include <cmath>

#include "core/l10n/app_text.h"
#include "core/runtime/failure.h"

// fromMap refuses any other version, so a new number here shuts out the recipes stored before.
static constexpr int version = 1;
// maskColor as text. It is compared on reading, so both must stay the same.
static constexpr auto storedMaskColor = "ff292d2b";

bool PhotoArea::isValid() const {
  const bool finite =
      std::isfinite(left) && std::isfinite(top) && std::isfinite(right) && std::isfinite(bottom);
  return finite && left >= 0 && top >= 0 && right <= 1 && bottom <= 1 && right > left && bottom > top;
}

static bool isLevel(double value) { return std::abs(value) <= 1; }  // never true for what is no number

PhotoEditRecipe::PhotoEditRecipe(const PhotoEditValues& values) : values(values) {
  const bool valid = values.quarterTurns >= 0 && values.quarterTurns <= 3 && values.crop.isValid() &&
                     isLevel(values.brightness) && isLevel(values.warmth) &&
                     values.masks.size() <= mostMasks &&
                     std::ranges::all_of(values.masks, &PhotoArea::isValid);
  if (!valid) throw UserFailure(AppText::translate("照片编辑参数无效"));
}

static Json toArray(const PhotoArea& area) {
  return Json::array({area.left, area.top, area.right, area.bottom});
}

// The sides come in the order in which toArray writes them: left, top, right, bottom.
static PhotoArea areaFrom(const Json& json) {
  if (!json.is_array() || json.size() != 4 || !std::ranges::all_of(json, &Json::is_number))
    throw UserFailure(AppText::translate("照片编辑区域无效"));
  return {json[0].get<double>(), json[1].get<double>(), json[2].get<double>(), json[3].get<double>()};
}

PhotoEditRecipe PhotoEditRecipe::fromMap(const Json& map) {
  // A missing member, or a map that is no object, gives null, which fails the checks below: the
  // caller gets a UserFailure instead of an error from the JSON library.
  const auto member = [&](const char* name) { return map.is_object() ? map.value(name, Json()) : Json(); };
  const Json turns = member("quarter_turns"), brightness = member("brightness"), warmth = member("warmth"),
             masks = member("masks");
  if (member("version") != version || member("mask_color") != storedMaskColor || !turns.is_number_integer() ||
      !brightness.is_number() || !warmth.is_number() || !masks.is_array())
    throw UserFailure(AppText::translate("不支持的照片编辑版本"));

  // Clamped before it becomes an int, else a huge number could wrap round to one from 0 to 3. What
  // is out of range ends as -1 or 4 at the nearest, which the constructor refuses.
  PhotoEditValues values{.quarterTurns = int(std::clamp(turns.get<qint64>(), qint64(-1), qint64(4))),
                         .crop = areaFrom(member("crop")),
                         .brightness = brightness.get<double>(),
                         .warmth = warmth.get<double>()};
  for (const Json& mask : masks) values.masks += areaFrom(mask);
  return PhotoEditRecipe(values);
}

Json PhotoEditRecipe::toMap() const {
  Json masks = Json::array();
  for (const auto& mask : values.masks) masks.push_back(toArray(mask));
  return {{"version", version},           {"quarter_turns", values.quarterTurns},
          {"crop", toArray(values.crop)}, {"brightness", values.brightness},
          {"warmth", values.warmth},      {"masks", masks},
          {"mask_color", storedMaskColor}};
}

bool PhotoEditRecipe::isIdentity() const {
  return values.quarterTurns == 0 && values.crop == PhotoArea() && values.brightness == 0 &&
         values.warmth == 0 && values.masks.isEmpty();
}

PhotoEditRecipe PhotoEditRecipe::rotateClockwise() const {
  // A quarter turn clockwise makes the bottom side the left one. The area 0, 0, 0.5, 0.25 at the
  // top left becomes 0.75, 0, 1, 0.5 at the top right. The full area stays full, so four turns of
  // an untouched photo change nothing.
  const auto turned = [](const PhotoArea& area) {
    return PhotoArea{1 - area.bottom, area.left, 1 - area.top, area.right};
  };
  auto next = values;
  next.quarterTurns = (values.quarterTurns + 1) % 4;
  next.crop = turned(values.crop);
  std::ranges::transform(values.masks, next.masks.begin(), turned);
  return PhotoEditRecipe(next);
}

std::array<double, 20> PhotoEditRecipe::colorMatrix() const {
  // Brightness 1 adds 64 to red, green and blue. Warmth 1 makes red 1.2 times as strong and blue
  // 0.8 times; green and alpha keep their strength.
  const double light = 64 * values.brightness, tint = 0.2 * values.warmth;
  return {1 + tint, 0, 0,        0, light,  //
          0,        1, 0,        0, light,  //
          0,        0, 1 - tint, 0, light,  //
          0,        0, 0,        1, 0};
}

QSizeF PhotoEditRecipe::rotatedSize(QSize source) const {
  // An odd number of turns swaps the sides: 400 x 300 becomes 300 x 400.
  return values.quarterTurns % 2 ? source.transposed() : source;
}

// Rounds outwards, so pixels that are only partly covered belong to it: from 0.25 to 0.5 of 10
// columns is 2.5 to 5, which gives the columns 2, 3 and 4. The far side stays within the picture.
QRect PhotoEditRecipe::pixels(const PhotoArea& area, QSize picture) {
  const auto last = [](double side, int length) {
    return std::clamp(int(std::ceil(side * length)), 1, length);
  };
  const QPoint first(int(std::floor(area.left * picture.width())),
                     int(std::floor(area.top * picture.height())));
  return QRect(first, QSize(last(area.right, picture.width()) - first.x(),
                            last(area.bottom, picture.height()) - first.y()));
}

/*
 * Checks the rules of a photo edit recipe without a window. A recipe is written to JSON text and
 * read back. Damaged texts and impossible values must each be refused with the right message. The
 * rest works out by hand what a turn, a crop in pixels and the colour matrix should give, and
 * compares exactly.
 */
#include "features/journal/models/photo_edit_recipe.h"

#include <QtTest>
#include <limits>

#include "core/runtime/failure.h"

// The text of a recipe that changes nothing, with its keys in the order they are written. It is
// also the sound text from which the damaged ones are made, so each fragment to be replaced must
// occur in it letter for letter.
static const char* const untouched =
    R"({"version":1,"quarter_turns":0,"crop":[0.0,0.0,1.0,1.0],"brightness":0.0,"warmth":0.0,"masks":[],)"
    R"("mask_color":"ff292d2b"})";

// Gives the message of a UserFailure, or an empty text if the work went through. Exceptions of
// other kinds are not caught and end the test.
template<class Work>
static QString failureOf(Work work) {
  try {
    work();
  } catch (const UserFailure& failure) {
    return failure.message();
  }
  return {};
}

class PhotoEditRecipeTest : public QObject {
  Q_OBJECT

 private slots:
  void isStoredAsOneText() {
    QCOMPARE(writeJson(PhotoEditRecipe().toMap()), untouched);
    QVERIFY(PhotoEditRecipe::fromMap(parseJson(untouched)).isIdentity());
    // 0.1 + 0.6 is not 0.7: each side must come back as it was.
    const QString text =
        R"({"version":1,"quarter_turns":3,"crop":[0.1,0.2,0.7,1.0],"brightness":-1.0,"warmth":0.3,)"
        R"("masks":[[0.0,0.1,0.30000000000000004,0.8]],"mask_color":"ff292d2b"})";
    // 0.30000000000000004 is what 0.1 + 0.2 gives in doubles, so a number written with fewer
    // digits would fail here.
    QCOMPARE(writeJson(PhotoEditRecipe::fromMap(parseJson(text)).toMap()), text);
  }

  void refusesWhatItDoesNotKnow() {
    const QString version = "不支持的照片编辑版本", area = "照片编辑区域无效", values = "照片编辑参数无效";
    // A wrong key, type or spelling counts as an unknown version, an area that is not four numbers
    // as a bad area, and a number out of range as bad values. 4294967296 is 2 to the power of 32,
    // which would pass as 0 if it were cut to 32 bits. The last case shows that whole numbers are
    // accepted in an area.
    const QList<std::tuple<const char*, const char*, QString>> cases = {
        {R"("version":1)", R"("version":2)", version},
        {R"("quarter_turns":0)", R"("quarter_turns":1.0)", version},
        {R"("brightness":0.0,)", "", version},
        {"ff292d2b", "FF292D2B", version},
        {"[]", "{}", version},
        {"[0.0,0.0,1.0,1.0]", "[0,0,1]", area},
        {"[0.0,0.0,1.0,1.0]", R"([0,0,1,"1"])", area},
        {"[]", "[[0,0,1,1],1]", area},
        {"[0.0,0.0,1.0,1.0]", "[0,0,1,1.1]", values},
        {R"("quarter_turns":0)", R"("quarter_turns":4294967296)", values},
        {"[0.0,0.0,1.0,1.0]", "[0,0,1,1]", ""},
    };
    for (const auto& [sound, broken, message] : cases)
      QCOMPARE(
          failureOf([&] { PhotoEditRecipe::fromMap(parseJson(QString(untouched).replace(sound, broken))); }),
          message);
    QCOMPARE(failureOf([] { PhotoEditRecipe::fromMap(Json::array()); }), version);

    const double infinite = std::numeric_limits<double>::infinity();
    // The third has no width, as its left and right edge are both 0.5. NaN answers false to every
    // comparison, so a check that only asks whether a value is too large or too small would let it
    // through.
    const PhotoEditValues impossible[] = {{.quarterTurns = 4},        {.quarterTurns = -1},
                                          {.crop = {0.5, 0, 0.5, 1}}, {.crop = {-0.1, 0, 1, 1}},
                                          {.brightness = 1.5},        {.warmth = std::nan("")},
                                          {.warmth = infinite},       {.masks = QList<PhotoArea>(9)}};
    for (const auto& edit : impossible) QCOMPARE(failureOf([&] { PhotoEditRecipe{edit}; }), values);
    // The limits themselves are allowed. Eight default areas pass, so the nine above fail by their
    // number alone.
    PhotoEditRecipe({.brightness = -1, .warmth = 1, .masks = QList<PhotoArea>(8)});
  }

  void turnsWithAllThatLiesOnIt() {
    const PhotoEditRecipe recipe({.crop = {0.1, 0.2, 0.5, 0.6}, .masks = {{0, 0, 0.25, 0.5}}});
    const auto turned = recipe.rotateClockwise();
    QCOMPARE(turned->quarterTurns, 1);
    // Clockwise, the new left is 1 - bottom = 0.4, the new top is the old left 0.1, the new right
    // is 1 - top = 0.8 and the new bottom is the old right 0.5.
    QVERIFY(turned->crop == (PhotoArea{0.4, 0.1, 0.8, 0.5}));
    QVERIFY(turned->masks.first() == (PhotoArea{0.5, 0, 1, 0.25}));
    QCOMPARE(turned.rotateClockwise().rotateClockwise().rotateClockwise()->quarterTurns, 0);
    QCOMPARE(turned.rotatedSize({4000, 3000}), QSizeF(3000, 4000));
    QCOMPARE(recipe.rotatedSize({4000, 3000}), QSizeF(4000, 3000));
  }

  void coversPixelsAndColours() {
    QCOMPARE(PhotoEditRecipe::pixels({0.25, 0, 0.75, 1}, {4000, 3000}), QRect(1000, 0, 2000, 3000));
    // 0.0001 of 100 pixels is a hundredth of a pixel, yet a whole one is covered: an area never
    // shrinks to nothing.
    QCOMPARE(PhotoEditRecipe::pixels({0, 0, 0.0001, 0.0001}, {100, 100}), QRect(0, 0, 1, 1));
    const auto matrix = PhotoEditRecipe({.brightness = 0.5, .warmth = -1}).colorMatrix();
    // Four rows of five: the factors for red, green, blue and alpha, then what is added. Red is 1
    // - 0.2 = 0.8, blue 1 + 0.2 = 1.2, and the light is 64 * 0.5 = 32.
    QVERIFY(matrix ==
            (std::array<double, 20>{0.8, 0, 0, 0, 32, 0, 1, 0, 0, 32, 0, 0, 1.2, 0, 32, 0, 0, 0, 1, 0}));
  }
};
QTEST_GUILESS_MAIN(PhotoEditRecipeTest)
#include "photo_edit_recipe_test.moc"

#pragma once
#include <QImage>

#include "features/journal/models/journal_media.h"

// The pixels of edited photos. What the editor shows of a reduced photo is made by the same steps as the file
// that it saves. A whole photo takes time: for threads beside that of the UI.
namespace PhotoEditorRenderer {

// The photo in the file, as long as it is the one that was recorded; with `maxEdge`, no side is longer. Else
// it throws what has been Refused.
QImage decode(const QString& file, const JournalMedia& media, int maxEdge = 0);

QImage turn(QImage photo, int quarterTurns);
QImage adjust(QImage photo, const PhotoEditRecipe& recipe);  // its light and warmth
QImage render(QImage photo, const PhotoEditRecipe& recipe);  // all of the recipe, pixel for pixel

}  // namespace PhotoEditorRenderer

/*
 * Wraps media records as QVariant values for a view, and gives each a file path and a display
 * ratio.
 */
#include "features/journal/widgets/journal_attachment.h"

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"

QVariantList JournalAttachment::listOf(const QList<JournalMedia>& media) {
  QVariantList list;
  for (const auto& attachment : media) list += QVariant::fromValue(JournalAttachment(attachment));
  return list;
}

QString JournalAttachment::file() const {
  try {
    return read(journalMediaStoreProvider)->fileFor(media);
  } catch (const UserFailure&) {
    // An invalid path gives an empty string here, not an exception.
    return {};
  }
}

double JournalAttachment::ratio() const {
  const int width = media.width.value_or(4), height = media.height.value_or(3);
  // Bounds extreme shapes: 3000 x 1000 gives 2.2, not 3.
  return width < 1 || height < 1 ? 4. / 3 : std::clamp(double(width) / height, 0.75, 2.2);
}

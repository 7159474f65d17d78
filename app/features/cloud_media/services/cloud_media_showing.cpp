#include "features/cloud_media/services/cloud_media_showing.h"

#include <QtEndian>

using namespace std::chrono_literals;

// A picture is a PNG of the size that was agreed: other formats have readers of their own, which nobody needs
// to try on what comes from outside.
static bool isPicture(const QString& path, const CloudMediaVariant& agreed) {
  QFile file(path);
  if (!file.open(QFile::ReadOnly)) return false;
  const QByteArray head = file.read(24);
  return head.size() == 24 && head.startsWith("\x89PNG\r\n\x1a\n") &&
         qFromBigEndian<quint32>(head.data() + 16) == agreed.width &&
         qFromBigEndian<quint32>(head.data() + 20) == agreed.height;
}

CloudMediaShowing::CloudMediaShowing(std::shared_ptr<CloudSignIn> cloud, QString mediaId,
                                     CloudMediaVariant variant, CloudMediaReader reader, Kept kept)
    : cloud(std::move(cloud)),
      mediaId(std::move(mediaId)),
      variant(std::move(variant)),
      reader(std::move(reader)),
      kept(std::move(kept)) {
  connect(&renewal, &Timer::timeout, this, &CloudMediaShowing::askAgain);
}

Job<CloudMediaAccess> CloudMediaShowing::access() { return mediaAccess(*cloud, mediaId, variant, reader); }

Job<> CloudMediaShowing::fetch() {
  try {
    if (kept) {
      const auto found = co_await kept();
      require(found.has_value(), "media_corrupt");
      keptPath = *found;
      emit changed();
      co_return;
    }
    const auto granted = co_await access();
    file = co_await fetchMedia(*cloud, granted, until, [self = QPointer(this)](double now) {
      if (!self) return;
      self->part = now;
      emit self->changed();
    });
    require(variant.isVideo() || isPicture(file->path(), variant), "media_corrupt");
    co_await access();  // a long video may have been withdrawn meanwhile
    seen = true;
    renewal.once(45s);
    emit changed();
  } catch (const CloudFailure& failure) {
    emit failed(failure);
  }
}

Job<> CloudMediaShowing::askAgain() {
  try {
    co_await access();
    unheard = false;
    renewal.once(45s);
  } catch (const CloudFailure& failure) {
    if (failure.passes() && !std::exchange(unheard, true))
      renewal.once(10s);  // a line that breaks for a moment is no refusal
    else
      emit failed(failure);
  }
}

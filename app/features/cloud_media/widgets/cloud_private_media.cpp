/*
 * Brings one attachment of a CloudEntryMedia to a view. What the view sets, a change of the entry
 * and the retry timer lead to follow(), which ends a showing that no longer fits and loads a photo
 * by itself; a whole video waits for load(). The status is worked out from the sign-in, the error
 * and the showing.
 */
#include "features/cloud_media/widgets/cloud_private_media.h"

CloudPrivateMedia::CloudPrivateMedia() {
  // A view gives all of it bit by bit.
  connect(this, &CloudPrivateMedia::asked, this, [this] {
    // This runs again for each property that is set; without the unique connection one change of
    // the entry would call follow() several times.
    if (of) connect(of, &ViewState::changed, this, &CloudPrivateMedia::follow, Qt::UniqueConnection);
    workOutLater();
  });
  connect(&retry, &Timer::timeout, this, [this] {
    error.reset();
    follow();
  });
}

const CloudAttachment* CloudPrivateMedia::wanted() const {
  const bool there = of && place >= 0 && size_t(place) < of->attachments().size();
  return there ? &of->attachments()[size_t(place)] : nullptr;
}

void CloudPrivateMedia::follow() {
  const auto* const medium = wanted();
  if (medium && medium->id != mediaId) {
    end();
    error.reset();
    retry.stop();
    mediaId = medium->id;
  }
  // Out of view the sign-in counts as none, so the next line ends the showing, just as it does
  // after a new sign-in.
  const auto cloud = medium && seen ? of->cloud() : nullptr;
  if (showing && showing->cloud != cloud) end();
  if (preview && !seen) {  // whoever comes back to a small picture finds it tried again
    error.reset();
    retry.beginAnew();
  }
  if (cloud && !error && !isVideo()) load();
  emit changed();
}

void CloudPrivateMedia::load() {
  if (showing || !seen || !wanted() || !of->cloud()) return;
  error.reset();
  showing = of->show(*wanted(), preview);
  connect(showing.get(), &CloudMediaShowing::changed, this, &CloudPrivateMedia::changed);
  connect(showing.get(), &CloudMediaShowing::failed, this, &CloudPrivateMedia::fail);
  // Comes after both connections, so that no signal of the fetch is missed.
  showing->fetch();
  emit changed();
}

void CloudPrivateMedia::end() {
  // Taken out of the member first; the showing is destroyed on return, after its file was to be
  // removed.
  const auto ended = std::move(showing);
  if (ended && !ended->removeFile()) error = CloudFailure("media_cleanup_failed");
}

// `why` is a copy, because end() destroys the showing whose signal may have passed it.
void CloudPrivateMedia::fail(CloudFailure why) {
  end();
  // Set after end(), so that this reason replaces a failed removal of the file.
  error = why;
  retry.stop();
  // On a slow line a right can end while its photo waits behind others.
  if (!isVideo() && (why.passes() || why.code == "media_access_invalid")) retry.again();
  emit changed();
}

// Later: the view that has found it out may still be in the making.
void CloudPrivateMedia::giveUp() {
  const auto end = [this, id = mediaId] {
    // By then the view may have turned to another medium, which this failure is not about.
    if (id == mediaId) fail(CloudFailure("media_unreadable"));
  };
  QMetaObject::invokeMethod(this, end, Qt::QueuedConnection);
}

// --- What the view says

CloudPrivateMedia::Status CloudPrivateMedia::status() const {
  // The order counts: without a sign-in an earlier error is not shown, and an error goes before a
  // showing.
  if (!of || !of->cloud()) return Locked;
  if (error) return Failed;
  if (showing) return file().isEmpty() ? Loading : Ready;
  return isVideo() ? Offered : Loading;
}

bool CloudPrivateMedia::isVideo() const { return wanted() && variant().isVideo(); }

QString CloudPrivateMedia::errorText() const {
  if (!error) return {};
  const bool unplayable = isVideo() && error->code == "media_unreadable";
  return unplayable ? tr("视频播放失败，请重新打开。") : error->message();
}

QString CloudPrivateMedia::details() const {
  if (!wanted() || of->isOwned()) return {};
  // For example, 5,767,168 bytes read as 5.5 MB, and 12,500 ms are rounded to 13 seconds.
  if (!showing)
    return AppText::translate(
        "{0} MB · {1} 秒",
        {QString::number(double(variant().bytes) / (1 << 20), 'f', 1), (variant().durationMs + 500) / 1000});
  if (received() == 0) return tr("正在核对访问权限");
  return AppText::translate("读取中 {0}%", {qRound(100 * received())});
}

/*
 * Decides whether the photos and videos of one entry may be seen, finds out which they are, and
 * hands out the objects that load them. follow() compares the entry with the one before and gives,
 * keeps or drops the sign-in. A new sign-in leads to list() and find(), which look on this machine
 * first and then ask the cloud. The sign-in also tells requests apart: an answer that comes back
 * under another one is dropped. While signIn is set, shown is set too.
 */
#include "features/cloud_media/widgets/cloud_entry_media.h"

#include "core/navigation/navigator.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_media/screens/cloud_media_screen_state.h"
#include "features/cloud_media/services/cloud_journal_media_api.h"
#include "features/cloud_media/services/cloud_owned_media.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

CloudEntryMedia::CloudEntryMedia(const ViewState& page, QString scope, Entry entry)
    : scope(std::move(scope)), entry(std::move(entry)) {
  connect(&page, &ViewState::changed, this, &CloudEntryMedia::follow);
  connect(&retry, &Timer::timeout, this, &CloudEntryMedia::find);
  follow();
}

// The entry is a fixed copy here, and isListed keeps follow() from asking for the list that was
// handed in.
CloudEntryMedia::CloudEntryMedia(QString scope, const CloudJournal& entry, std::vector<CloudAttachment> known,
                                 bool owned)
    : scope(std::move(scope)),
      entry([entry] { return entry; }),
      isListed(true),
      known(std::move(known)),
      owned(owned) {
  follow();
}

void CloudEntryMedia::workOut() {
  if (sourcesChanged()) follow();
}

void CloudEntryMedia::follow() {
  const auto before = std::exchange(shown, entry());
  // False if either entry is missing. isKnown reads `before` unchecked, so it may be called only
  // after this has held.
  const bool same = shown && before && shown->id == before->id && shown->version == before->version;
  const auto isKnown = [&](const QString& id) { return before->mediaIds.contains(id); };
  if (!shown || !mayBeSeen()) {
    // It was withheld and still is, so the views need no signal.
    if (same && !signIn) return;
    signIn.reset();
  } else if (!same || !signIn || !signIn->isCurrent() || !std::ranges::all_of(shown->mediaIds, isKnown)) {
    // Another entry or version, or an id that was not there before, needs a new sign-in, which
    // also makes find() drop answers to the old one. The condition can be asked after this object
    // is gone, hence the QPointer.
    signIn = cloudSignIn([self = QPointer(this)] { return self && self->shown && self->mayBeSeen(); });
    if (!isListed) list();
  } else if (shown->mediaIds == before->mediaIds) {
    return;
  } else {  // moved or removed: what is known of the others stays
    arrange();
  }
  emit changed();
}

// As the entry has them by now.
void CloudEntryMedia::arrange() {
  const auto place = [this](const CloudAttachment& one) { return shown->mediaIds.indexOf(one.id); };
  // If `known` is a, b, c and the entry now names c, a, then b has the place -1 and goes, and the
  // rest is sorted to c, a.
  std::erase_if(known, [&](const auto& one) { return place(one) < 0; });
  std::ranges::sort(known, {}, place);
}

// What is one's own always. What another member has written only in the very version that this machine has,
// and as long as it is shared.
bool CloudEntryMedia::mayBeSeen() {
  // Needs `shown` to be set. Without the workspace of this scope, or once the entry is among the
  // erased ids, even one's own is withheld.
  const auto workspace = watch(cloudWorkspaceProvider);
  if (!workspace || workspace->scope.scope != scope ||
      watch(cloudErasedIdsProvider(scope)).valueOr({}).contains(shown->id))
    return false;
  if (shown->authorId == workspace->scope.accountId) return true;
  const auto entries = watch(cloudWorkspaceDataProvider).valueOr({}).value_or(CloudWorkspaceData()).entries;
  const auto here =
      std::ranges::find_if(entries, [&](const auto& one) { return one->desired.id == shown->id; });
  if (here == entries.end()) return false;
  const CloudJournal& now = (*here)->desired;
  return now.version == shown->version && now.familyId && !now.deletedAt && now.mediaIds == shown->mediaIds;
}

Job<> CloudEntryMedia::list() {
  // What is still of the entry keeps its place meanwhile, or the page would jump under the reader.
  if (!shown || !std::ranges::equal(known, shown->mediaIds, {}, &CloudAttachment::id)) known.clear();
  error.reset();
  // Failures that pass are then tried again after 10, 20, 40 and from there on 60 seconds, as
  // again() doubles the first 5 before it waits.
  retry.beginAnew();
  emit changed();
  co_await find();
}

Job<> CloudEntryMedia::find() {
  retry.stop();
  // Kept across the waits below: if signIn is another one afterwards, the result belongs to an
  // entry or a right that no longer counts.
  const auto cloud = signIn;
  if (!cloud || shown->mediaIds.isEmpty()) co_return;
  try {
    auto found = co_await findOwned();
    const bool here = !found.empty();
    // The search on this machine may have waited too, so the sign-in is compared before the cloud
    // is asked.
    if (!here && cloud == signIn) found = co_await journalAttachments(*cloud, *shown);
    if (cloud != signIn) co_return;
    known = found;
    owned = here;
    error.reset();
    // During the wait the entry may have lost or moved photos without getting a new sign-in.
    arrange();
  } catch (const CloudFailure& failure) {
    if (cloud != signIn) co_return;
    known.clear();
    error = failure;
    if (failure.passes()) retry.again();
  }
  emit changed();
}

// Only in the workspace with which the program is used do the files of uploads stay. Where they cannot be
// read, the cloud has them too.
Job<std::vector<CloudAttachment>> CloudEntryMedia::findOwned() {
  const auto mode = read(appModeProvider).valueOr({});
  const auto uploads = read(cloudUploadStoreProvider);
  const bool isOwn = shown->authorId == signIn->session.accountId;
  if (!isOwn || !mode || mode->scope != scope || !uploads) co_return std::vector<CloudAttachment>();
  try {
    // Awaited inside the try, as a failure of the job would otherwise not reach this catch.
    co_return co_await ownedMedia(*uploads, *shown);
  } catch (const std::exception&) {
    co_return std::vector<CloudAttachment>();
  }
}

std::unique_ptr<CloudMediaShowing> CloudEntryMedia::show(const CloudAttachment& attachment,
                                                         bool preview) const {
  // Needs shown and signIn. What another member wrote is read with the id of its entry, one's own
  // without.
  const bool isOwn = shown->authorId == signIn->session.accountId;
  const CloudMediaReader reader{.entryId = isOwn ? std::nullopt : std::optional(shown->id)};
  CloudMediaShowing::Kept kept;
  // The function captures the store, the entry's id and the medium's id, but not this object,
  // which the showing may outlive.
  if (owned)
    kept = [uploads = read(cloudUploadStoreProvider), entry = shown->id, id = attachment.id] {
      return localPublishedFile(*uploads, entry, id);
    };
  return std::make_unique<CloudMediaShowing>(signIn, attachment.id, attachment.variants[preview ? 1 : 0],
                                             reader, kept);
}

Job<> CloudEntryMedia::open(int index) {
  if (!signIn || !signIn->isCurrent()) co_return;
  auto page = std::make_unique<CloudMediaScreenState>(scope, *shown, known, index, owned);
  co_await Navigator::instance().push(std::move(page),
                                      {.name = owned ? "/cloud/local-media" : "/cloud/media"});
  emit closed();
}

// --- Texts

QVariantList CloudEntryMedia::ids() const {
  return shown ? QVariantList(shown->mediaIds.begin(), shown->mediaIds.end()) : QVariantList();
}

QVariantList CloudEntryMedia::all() const {
  QVariantList list;
  for (const auto& attachment : known) {
    const auto& still = attachment.variants.back();
    const QString kind = attachment.isVideo() ? tr("视频", "one") : tr("照片", "one");
    // A picture of 400 by 1200 gets 0.75 in place of 0.33, and one of 3000 by 1000 gets 2.2. The
    // list does not hold this item yet, so its size plus 1 numbers the labels from 1.
    list += QVariantMap{{"isVideo", attachment.isVideo()},
                        {"ratio", std::clamp(double(still.width) / double(still.height), 0.75, 2.2)},
                        {"label", AppText::translate("查看第 {0} 项{1}", {list.size() + 1, kind})}};
  }
  return list;
}

QString CloudEntryMedia::count() const {
  if (owned) return tr("影像已保存在本机");
  // Five known items with two videos among them give 3 photos and 2 videos.
  const qint64 videos = std::ranges::count_if(known, &CloudAttachment::isVideo);
  return AppText::translate("{0} 张照片 · {1} 段视频", {qint64(known.size()) - videos, videos});
}

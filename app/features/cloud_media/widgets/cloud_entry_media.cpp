#include "features/cloud_media/widgets/cloud_entry_media.h"

#include "core/navigation/navigator.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_media/screens/cloud_media_screen_state.h"
#include "features/cloud_media/services/cloud_journal_media_api.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

CloudEntryMedia::CloudEntryMedia(const ViewState& page, QString scope, Entry entry)
    : scope(std::move(scope)), entry(std::move(entry)) {
  connect(&page, &ViewState::changed, this, &CloudEntryMedia::follow);
  follow();
}

CloudEntryMedia::CloudEntryMedia(QString scope, const CloudJournal& entry, std::vector<CloudAttachment> known)
    : scope(std::move(scope)), entry([entry] { return entry; }), isListed(true), known(std::move(known)) {
  follow();
}

void CloudEntryMedia::workOut() {
  if (sourcesChanged()) follow();
}

void CloudEntryMedia::follow() {
  const auto before = std::exchange(shown, entry());
  const bool same = shown && before && shown->id == before->id && shown->version == before->version &&
                    shown->mediaIds == before->mediaIds;
  if (!shown || !mayBeSeen()) {
    signIn.reset();
  } else if (!same || !signIn || !signIn->isCurrent()) {
    signIn = cloudSignIn([self = QPointer(this)] { return self && self->shown && self->mayBeSeen(); });
    if (!isListed) list();
  }
  emit changed();
}

// What is one's own always. What another member has written only in the very version that this machine has,
// and as long as it is shared.
bool CloudEntryMedia::mayBeSeen() {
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
  const auto cloud = signIn;
  known.clear();
  error.reset();
  emit changed();
  if (!cloud || shown->mediaIds.isEmpty()) co_return;
  try {
    const auto found = co_await journalAttachments(*cloud, *shown);
    if (cloud == signIn) known = found;
  } catch (const CloudFailure& failure) {
    if (cloud == signIn) error = failure;
  }
  emit changed();
}

std::optional<QString> CloudEntryMedia::readEntryId() const {
  return shown->authorId == signIn->session.accountId ? std::nullopt : std::optional(shown->id);
}

void CloudEntryMedia::open(int index) {
  if (signIn && signIn->isCurrent())
    Navigator::instance().push(std::make_unique<CloudMediaScreenState>(scope, *shown, known, index),
                               {.name = "/cloud/media"});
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
    list += QVariantMap{{"isVideo", attachment.isVideo()},
                        {"ratio", std::clamp(double(still.width) / double(still.height), 0.75, 2.2)},
                        {"label", AppText::translate("查看第 {0} 项{1}", {list.size() + 1, kind})}};
  }
  return list;
}

QString CloudEntryMedia::count() const {
  const qint64 videos = std::ranges::count_if(known, &CloudAttachment::isVideo);
  return AppText::translate("{0} 张照片 · {1} 段视频", {qint64(known.size()) - videos, videos});
}

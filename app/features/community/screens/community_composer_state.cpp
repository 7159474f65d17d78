/*
 * Keeps one draft in step with the disk while it is written, given photos, left or thrown away.
 * Changes to the text wait for a short timer, changes to the photos are saved directly, and both
 * end in save(), which hands the store the last revision and takes the next one from it. The state
 * field tells how the draft stands to the disk, and keep() writes only when it says that something
 * is outstanding. While a draft loads, cannot be read, is being worked on or has a pending
 * publication, locked() turns changes away. Once finished is set, nothing is written any more, not
 * even by the destructor.
 */
#include "features/community/screens/community_composer_state.h"

#include "core/cloud/cloud_map.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/composed_word.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/models/community_circle.h"
#include "features/community/widgets/community_medium.h"
#include "features/journal/services/choose_journal_media.h"
#include "ui/dialogs/message_dialog_state.h"

using namespace std::chrono_literals;

// An unknown circle becomes "all" and an unknown tag becomes none. The scope is read from the
// cloud member, so cloud has to stay declared before scope in the class.
CommunityComposerState::CommunityComposerState(std::shared_ptr<CloudSignIn> signedIn,
                                               const CommunityChoice& place, const QString& topic)
    : cloud(std::move(signedIn)),
      scope(cloud->scope.scope),
      topic(topic),
      store(holderOf(communityDraftStoreProvider)),
      circle(isCommunityCircle(place.circle) ? place.circle : "all"),
      tag(isCommunityTag(place.tag) ? place.tag : "") {
  connect(&pause, &Timer::timeout, this, &CommunityComposerState::keep);
  // Every five seconds, but only a failed answer is asked for again, and only while the app is in
  // front and the account is still the one that began.
  connect(&asking, &Timer::timeout, this, [this] {
    const bool wanted = AppLifecycle::instance().foreground() && cloud->isCurrent();
    if (wanted && service.value().failed()) service.refresh();
  });
  asking.every(5s);
  // Does not wait for the pause timer, since the app may not come back to let it run out.
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] {
    sending.cancel();
    keep();
  });
  load();
}

// The program itself may close the page at any time.
CommunityComposerState::~CommunityComposerState() {
  // The save below would emit changed() and have a page read an object that is being destroyed.
  blockSignals(true);
  sending.cancel();
  keep();
}

// --- What is shown

bool CommunityComposerState::signedIn() {
  // The watched value is not used: it has this looked at again when the account changes, while the
  // answer comes from the sign-in the composer was given.
  watch(cloudAccountProvider);
  return cloud->isCurrent();
}

QString CommunityComposerState::status() const {
  switch (state) {
    case Loading:
    case Unread:
      return tr("正在读取草稿");
    case Opened:
      return tr("草稿仅保存在此设备");
    case Restored:
      return tr("已恢复上次的草稿");
    case Changed:
      return tr("正在保存草稿");
    case Kept:
      return tr("草稿已保存在此设备");
    case Unkept:
      break;
  }
  return tr("草稿尚未保存，请重试");
}

template<size_t n>
static QVariantList optionsOf(const std::array<const char*, n>& words, QString (*label)(const QString&)) {
  QVariantList options;
  for (const QString word : words) options += QVariantMap{{"value", word}, {"label", label(word)}};
  return options;
}

QVariantList CommunityComposerState::circles() const {
  return optionsOf(communityCircles, communityCircleLabel);
}
QVariantList CommunityComposerState::tags() const {
  return optionsOf(communityTags, [](const QString& tag) {
    return tag.isEmpty() ? CommunityComposerState::tr("不加标签") : communityTagLabel(tag);
  });
}

QString CommunityComposerState::photosNote() {
  // Three cases: a true answer gives the first note, a false one or an error the second, and no
  // answer yet gives no text.
  const auto known = watch(service);
  if (known.valueOr(false)) return tr("可添加照片；视频请在手机 App 中清理后发布。这里可以查看和播放。");
  return known.value || known.error ? tr("影像服务暂不可用，仍可发布文字。") : QString();
}

// Rows are keyed by the photo's id, so whoever changes an id, as renew() does, has to call this
// again.
void CommunityComposerState::showPhotos() {
  std::vector<ListRows::Row> next;
  for (const auto& photo : photos)
    next.push_back({photo->id, [photo] {
                      return QVariantMap{{"id", photo->id},
                                         {"medium", QVariant::fromValue(CommunityMedium(photo->bytes))}};
                    }});
  rows.show(std::move(next));
}

void CommunityComposerState::tell(const char* now, std::optional<double> done) {
  step = now;
  part = done.value_or(-1);
  emit changed();
}

void CommunityComposerState::fail(const std::exception& why) {
  // The exception ends with its catch block, so a copy is held. A CloudFailure is asked for its
  // message at each reading and follows a change of language; other texts are fixed here.
  if (const auto* known = dynamic_cast<const CloudFailure*>(&why))
    failure = [known = *known] { return known.message(); };
  else
    failure = [text = messageOf(why, tr("影像未能准备完成，请重试。"))] { return text; };
  emit changed();
}

// --- The draft

Job<> CommunityComposerState::load() {
  state = Loading;
  failure = nullptr;
  emit changed();
  try {
    const StoredCommunityDraft stored = co_await store.load(scope);
    const CommunityDraft& draft = stored.draft;
    revision = draft.revision;
    body = draft.body;
    publication = draft.publication;
    restoreGeneration = draft.restoreGeneration;
    if (publication) {  // it goes where it was sent, also after it has been corrected
      // Circle and tag are read back from the kept request: a missing circle means "all", a
      // missing tag none. Without a request, those given to the constructor stay.
      const Json sent = parseJson(publication->body);
      circle = CloudMap(sent).textOrNone("circle").value_or("all");
      tag = CloudMap(sent).textOrNone("tag").value_or("");
    }
    for (size_t i = 0; i < draft.photos.size(); ++i) {
      const auto& photo = draft.photos[i];
      photos.push_back(std::make_shared<CloudMediaSelection>(
          CloudMediaSelection{.id = photo.id, .bytes = stored.photos[i], .checksum = photo.checksum}));
      // With a request the attachments must stay, since it names these very photos, and upload()
      // passes over them. Without one, ended sends each photo through renew() and up again under a
      // new id.
      if (publication)
        photos.back()->attachment = photo.attachment;
      else
        photos.back()->ended = true;  // it may have begun to go up, and nobody knows its token any more
    }
    state = filled() ? Restored : Opened;
    showPhotos();
    emit changed();
    emit opened();
  } catch (const CloudFailure& why) {
    state = Unread;
    fail(why);
  }
}

// Each change starts the pause anew, so typing is saved 400 ms after it stops and not letter by
// letter.
void CommunityComposerState::edit(const QString& text) {
  if (text == body || locked()) return;
  body = text;
  state = Changed;
  pause.once(400ms);
  emit changed();
}

// Stops the timer because this save covers what it was waiting for. The revision moves on only
// when the store has taken the draft. A failure is thrown on after the state is set, so that
// publish() sends nothing and removePhoto() can put the photo back.
void CommunityComposerState::save() {
  pause.stop();
  CommunityDraft draft{
      .revision = revision, .body = body, .publication = publication, .restoreGeneration = restoreGeneration};
  for (const auto& photo : photos)
    draft.photos.push_back({photo->id, photo->bytes.size(), photo->checksum, photo->attachment});
  try {
    revision = store.save(scope, draft);
    state = Kept;
  } catch (...) {
    state = Unkept;
    emit changed();
    throw;
  }
  emit changed();
}

// Unkept counts as outstanding too, so each later call is another try. After finished a save would
// bring back a draft that was cleared or given up.
void CommunityComposerState::keep() {
  if (finished || (state != Changed && state != Unkept)) return;
  try {
    save();
  } catch (const CloudFailure&) {  // the status says so
  }
}

// The exchange lets a second call return at once, and leaving makes busy() true, which locks the
// draft meanwhile.
Job<> CommunityComposerState::leave() {
  if (std::exchange(leaving, true)) co_return;
  // Has to come before keep(), so that a word still being composed can reach the body before it is
  // saved.
  takeInComposedWord();
  sending.cancel();
  keep();
  if (state == Unkept) {
    // Agreeing sets finished, and the destructor will not try the disk again; refusing sets
    // leaving back to false and opens the draft for editing.
    finished = co_await confirm([] {
      return Question{.title = tr("草稿未能保存"),
                      .text = tr("如果现在关闭，上次保存之后的修改不会保留。"),
                      .agree = tr("不保存并关闭"),
                      .refuse = tr("继续编辑"),
                      .variant = ButtonVariant::Ghost};
    });
    leaving = finished;
    emit changed();
    if (!finished) co_return;
  }
  close();
}

Job<> CommunityComposerState::discard() {
  const bool agreed = !busy() && co_await confirm([] {
    return Question{.title = tr("清除此设备上的社区草稿？"),
                    .text = tr("仅清除这份草稿，不会删除原照片或视频，也不会撤回可能已经发布的内容。"),
                    .agree = tr("清除草稿")};
  });
  if (!agreed || busy()) co_return;
  try {
    // A draft that could not be read is cleared and loaded afresh with the composer still open.
    // Otherwise finished is set before close(), or the destructor could write the cleared draft
    // back.
    store.clear(scope);
    if (unread()) {
      load();
      co_return;
    }
    finished = true;
    close();
  } catch (const CloudFailure& why) {
    fail(why);
  }
}

// --- Its photos

Job<> CommunityComposerState::addPhotos() {
  if (locked()) co_return;
  const auto work = startWork();
  failure = nullptr;
  tell("", {});
  const QStringList chosen = co_await chooseJournalMedia(JournalMediaKind::photo);
  tell(QT_TR_NOOP("正在准备分享副本"), {});
  // The whole choice is refused, not cut short: if the limit were 9, seven photos and three more
  // would add none.
  if (qsizetype(photos.size()) + chosen.size() > CloudCommunityPost::mostPhotos)
    co_return fail(CloudFailure("community_media_limit"));
  for (const QString& path : chosen) {
    // Looked at between photos, because the user may leave while one is being prepared. Those
    // already added are saved.
    if (leaving) co_return;
    try {
      const auto photo = std::make_shared<CloudMediaSelection>(co_await CloudMediaTransfer::photo(path));
      // The bytes are stored before the draft names the photo, so a saved draft does not point to
      // bytes that were never written.
      co_await store.keepPhoto(scope, photo->id, photo->bytes);
      photos.push_back(photo);
      showPhotos();
      save();
    } catch (const UserFailure& why) {
      fail(why);  // the others come all the same
    }
  }
}

void CommunityComposerState::removePhoto(const QString& id) {
  if (locked()) return;
  // Copies the pointers, not the photos, and is enough to undo the removal if the disk refuses it.
  // The rows are rebuilt in either case.
  const auto before = photos;
  std::erase_if(photos, [&](const Photo& photo) { return photo->id == id; });
  try {
    save();
  } catch (const CloudFailure& why) {
    photos = before;
    fail(why);
  }
  showPhotos();
}

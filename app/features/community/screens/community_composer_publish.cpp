// How the composer's post comes into the community, once.
#include "features/community/screens/community_composer_state.h"
#include "ui/dialogs/message_dialog_state.h"

// Each step leaves something on the disk that a later try can build on: the draft, the photos that
// have arrived, then the request itself. When publication is still there from an earlier try, the
// question is skipped and that same request is sent again.
Job<> CommunityComposerState::publish() {
  if (busy() || loading() || unread() || !filled()) co_return;
  const bool agreed =
      publication || co_await confirm([count = photos.size()] {
        return Question{.title = tr("发布到社区？"),
                        .text = AppText::translate(
                            "本次文字、{0} 张照片和 {1} 段视频将对社区用户可见。不会自动公开其他日记或附件。"
                            "影像会生成去元数据的处理副本，原文件保留。",
                            {qulonglong(count), 0}),
                        .agree = tr("确认发布")};
      });
  // The question may have stayed open for long, so both conditions are looked at again before any
  // work starts.
  if (!agreed || busy() || !signedIn()) co_return;
  const auto work = startWork();
  sending = Cancellation();
  failure = nullptr;
  tell(QT_TR_NOOP("正在发布"), {});
  try {
    save();
    const qint64 now = co_await cloud->restoreGeneration();
    // A request kept from before may go out only under the generation it was saved with; a new one
    // takes whatever generation holds now.
    require(!publication || restoreGeneration == now, "community_publication_review_required");
    restoreGeneration = now;
    co_await upload();
    prepareRequest();
    tell(QT_TR_NOOP("正在发布"), {});
    const CloudCommunityPost post = co_await send();
    store.clear(scope, revision);
    finished = true;
    close(QVariant::fromValue(post));
  } catch (const std::exception& why) {
    fail(why);
  }
}

QStringList CommunityComposerState::photoIds() const {
  QStringList ids;
  for (const auto& photo : photos) ids += photo->id;
  return ids;
}

// One after another, and what has arrived is kept before the next begins.
Job<> CommunityComposerState::upload() {
  // Goes over a copy, because the loop is suspended at each co_await and must not depend on the
  // member vector staying as it was.
  for (const Photo& photo : std::vector(photos)) {
    if (photo->attachment) continue;
    if (photo->ended) co_await renew(photo);
    co_await CloudMediaTransfer::upload(*cloud, photo, sending, [self = QPointer(this)](auto now, auto done) {
      if (self) self->tell(now, done);
    });
    save();
  }
  require(!sending.cancelled(), "media_cancelled");
}

// As if it had only now been chosen.
Job<> CommunityComposerState::renew(Photo photo) {
  // The bytes are stored under the new id first, so if that throws the photo is unchanged.
  // Assigning the whole struct also puts attachment and ended back to their defaults, which makes
  // upload() treat it as new.
  const QString id = newCloudID();
  co_await store.keepPhoto(scope, id, photo->bytes);
  *photo = {.id = id, .bytes = photo->bytes, .checksum = photo->checksum};
  showPhotos();
  save();
}

// It is on the disk before it is sent, or it is not sent.
void CommunityComposerState::prepareRequest() {
  const bool isNew = !publication;
  if (isNew) publication = communityPublication(body, circle, tag, photoIds());
  try {
    save();
  } catch (const CloudFailure&) {
    // Only a request made just now is taken back. One from an earlier try may already have reached
    // the community and has to stay.
    if (isNew) publication.reset();
    throw;
  }
}

Job<CloudCommunityPost> CommunityComposerState::send() {
  Json reply;
  try {
    reply = co_await cloud->write(*publication);
  } catch (const CloudFailure& answer) {
    // After a final refusal the request is dropped, which unlocks the draft for editing; Changed
    // is set because keep() would otherwise write nothing. After other failures the request stays
    // and unconfirmed() becomes true.
    if (isFinalRefusal(answer)) {
      publication.reset();
      state = Changed;
      keep();
    }
    throw;
  }
  const auto post = CloudCommunityPost::fromMap(reply);
  // The text was trimmed for comparison: a body of " Hi " matches an answer of "Hi". If the answer
  // does not fit, publication is still kept, so the next try sends the same request.
  require(post.authorId == cloud->session.accountId && post.ownedByMe && post.body == body.trimmed() &&
              post.mediaIds == photoIds(),
          "invalid_response");
  co_return post;
}

/*
 * Sends the comment on one post and keeps its request until the outcome is known. `send()` guards
 * against a second run and turns exceptions into a message, while `publishComment()` talks to the
 * service and decides whether the request is kept for the next try.
 */
#include "features/community/providers/community_comment_provider.h"

#include "core/l10n/app_text.h"
#include "features/community/services/cloud_community_api.h"

void CommunityCommentNotifier::change(const std::function<void(CommunityCommentDraft&)>& edit) {
  CommunityCommentDraft next = current;
  edit(next);
  // Derived anew at each change, so `request` must be set or dropped before `change()` is called.
  next.unconfirmed = request.has_value();
  publish(std::move(next));
}

void CommunityCommentNotifier::edit(const QString& text) {
  // While a request is kept the text must stay as it was sent, since the reply is compared with
  // it.
  if (!current.sending && !request) change([&](auto& draft) { draft.text = text; });
}

void CommunityCommentNotifier::forgetRequest() {
  request.reset();
  wasRestored = false;
}

// After the service has come back from a backup, only the user can say whether the comment is there. One who
// has looked may send it anew.
void CommunityCommentNotifier::lookAgain() {
  if (!wasRestored || current.sending) return;
  forgetRequest();
  change([](auto& draft) { draft.failure = nullptr; });
}

Job<> CommunityCommentNotifier::send(std::shared_ptr<CloudSignIn> cloud) {
  const QString text = current.text.trimmed();
  if (current.sending || text.isEmpty()) co_return;
  change([](auto& draft) {
    draft.sending = true;
    draft.failure = nullptr;
  });
  std::function<QString()> failure;
  try {
    co_await publishComment(cloud, text);
  } catch (const CloudFailure& known) {
    failure = [known] { return known.message(); };
  } catch (const std::exception& other) {
    qWarning("a comment: %s", typeid(other).name());
    failure = [] { return AppText::translate("评论未发布，请重试。"); };
  }
  change([&](auto& draft) {
    draft.sending = false;
    draft.failure = failure;
    if (failure) return;
    draft.text.clear();
    draft.published++;
  });
}

Job<> CommunityCommentNotifier::publishComment(std::shared_ptr<CloudSignIn> cloud, QString text) {
  const qint64 now = co_await cloud->restoreGeneration();
  // Only a kept request can be in doubt. If the generation differs from the one it was sent under,
  // it is held back until `lookAgain()`.
  wasRestored = request && restoreGeneration != now;
  require(!wasRestored, "community_publication_review_required");
  // A kept request goes out again as it is; a new one is made only if there is none.
  if (!request)
    request = CloudWrite::make("POST", "/v1/community/posts/" + postId + "/comments", {{"body", text}});
  restoreGeneration = now;
  Json reply;
  try {
    reply = co_await cloud->write(*request);
  } catch (const CloudFailure& answer) {
    // After any other failure the comment may have arrived, so the request stays.
    if (isFinalRefusal(answer)) forgetRequest();
    throw;
  }
  const auto comment = CloudCommunityComment::fromMap(reply);
  // A reply that does not match throws before the request is forgotten, so the comment remains
  // unconfirmed.
  require(comment.authorId == cloud->session.accountId && comment.ownedByMe && comment.postId == postId &&
              comment.body == text,
          "invalid_response");
  forgetRequest();
}

const ProviderFamily<CommunityCommentNotifier, CommunityCommentNotifier::Place> communityCommentProvider;

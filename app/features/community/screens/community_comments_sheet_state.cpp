/*
 * Joins the comments on a post, which are loaded for this sheet, with the draft, which lives in a
 * provider and outlasts it. Without an account there is no draft and the list is asked for without
 * a session. A published comment makes the list load again.
 */
#include "features/community/screens/community_comments_sheet_state.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/community/widgets/community_texts.h"

CommunityCommentsSheetState::CommunityCommentsSheetState(const CloudCommunityPost& post,
                                                         std::shared_ptr<CloudSignIn> signedIn)
    : postId(post.id),
      cloud(std::move(signedIn)),
      api(::read(cloudApiProvider)),
      writing(cloud ? &communityCommentProvider({cloud->scope.scope, post.id}) : nullptr) {
  connect(this, &ScreenState::changed, this, &CommunityCommentsSheetState::showComments);
  // No signal has come yet, so the first rows are made by hand.
  showComments();
  if (!writing) return;
  listen(this, *writing, [this](const auto& before, const auto& now) {
    // The count rises only on success; typing, sending and failures end here.
    if (before.published == now.published) return;
    emit changed();
    emit published();
    list.refresh();
  });
}

Job<std::vector<CloudCommunityComment>> CommunityCommentsSheetState::ask() {
  const auto session = cloud ? std::optional(cloud->session) : std::nullopt;
  const auto comments = co_await communityComments(*api, session, postId);
  // Reached only when the comments have arrived. If asking fails, a request held back after a
  // restore stays held back.
  if (writing) holderOf(*writing).lookAgain();
  co_return comments;
}

bool CommunityCommentsSheetState::open() {
  // The value is not used: watching it has `open` asked again when the account changes.
  watch(cloudAccountProvider);
  return !cloud || cloud->isCurrent();
}

CommunityCommentDraft CommunityCommentsSheetState::draft() {
  return writing ? watch(*writing) : CommunityCommentDraft();
}

QString CommunityCommentsSheetState::error() {
  const auto failure = draft().failure;
  return failure ? failure() : QString();
}

void CommunityCommentsSheetState::edit(const QString& text) {
  holderOf(*writing).edit(text);
  emit changed();  // at once: a click on "Send" takes in the word that is being composed, maybe the only one
}

void CommunityCommentsSheetState::send() {
  // Nothing is sent once the account has changed. The job is not awaited, as its outcome shows in
  // the draft.
  if (open()) holderOf(*writing).send(cloud);
}

void CommunityCommentsSheetState::showComments() {
  std::vector<ListRows::Row> next;
  // Without a value there are no rows. Each function holds its own copy of the comment, so it does
  // not depend on the list that this loop reads.
  for (const auto& comment : watch(list).valueOr({}))
    next.push_back({comment.id, [comment] {
                      QVariantMap row = communityByline(comment.authorName, comment.createdAt);
                      row.insert({{"body", communityBody(comment.body)}, {"own", comment.ownedByMe}});
                      return row;
                    }});
  rows.show(std::move(next));
}

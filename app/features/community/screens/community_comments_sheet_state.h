#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "core/state/page_value.h"
#include "features/community/providers/community_comment_provider.h"
#include "features/community/services/cloud_community_api.h"

// The comments on a post, and the field for one's own. Closes with `true` when whoever reads it wants to sign
// in.
class CommunityCommentsSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool open READ open NOTIFY changed)  // still for the account that opened it
  Q_PROPERTY(bool member READ member CONSTANT)
  Q_PROPERTY(ListRows* comments READ comments CONSTANT)  // { author, initial, date, body, own }
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(QString text READ text NOTIFY changed)
  Q_PROPERTY(bool sending READ sending NOTIFY changed)
  Q_PROPERTY(bool unconfirmed READ unconfirmed NOTIFY changed)
  Q_PROPERTY(QString error READ error NOTIFY changed)

 public:
  CommunityCommentsSheetState(const CloudCommunityPost& post, std::shared_ptr<CloudSignIn> cloud);

  bool open();
  bool member() const { return cloud != nullptr; }
  ListRows* comments() { return &rows; }
  bool loading() { return !watch(list).value && !failed(); }
  bool failed() { return watch(list).failed(); }
  QString text() { return draft().text; }
  bool sending() { return draft().sending; }
  bool unconfirmed() { return draft().unconfirmed && !draft().sending; }
  QString error();

  Q_INVOKABLE void read() { list.refresh(); }
  Q_INVOKABLE void edit(const QString& text);
  Q_INVOKABLE void send();

 signals:
  void published();  // the field is empty now

 private:
  CommunityCommentDraft draft();
  Job<std::vector<CloudCommunityComment>> ask();
  void showComments();

  const QString postId;
  const std::shared_ptr<CloudSignIn> cloud;  // none: nobody is signed in
  const std::shared_ptr<CloudApi> api;
  const Provider<CommunityCommentNotifier>* const writing;  // with an account
  PageValue<std::vector<CloudCommunityComment>> list{[this] { return ask(); }};
  ListRows rows;
};

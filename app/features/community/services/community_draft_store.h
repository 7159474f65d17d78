#pragma once
#include <QSet>

#include "core/async/job.h"
#include "core/state/provider.h"
#include "features/community/models/community_draft.h"

struct StoredCommunityDraft {
  CommunityDraft draft;
  std::vector<QByteArray> photos;  // the bytes of each
};

// Keeps the draft of each account in the database, by the `scope` of its workspace; an account that has none
// has an empty one. What cannot be done is a CloudFailure.
//
// Saving takes no time. Only the bytes of photos do: they are written before the draft names them, in pieces,
// beside the UI thread and over a connection of their own.
class CommunityDraftStore : public Node {
 public:
  Job<StoredCommunityDraft> load(QString scope);
  Job<> keepPhoto(QString scope, QString id, QByteArray bytes);

  // Gives the new revision. Fails when another window has saved since this draft was read.
  qint64 save(const QString& scope, const CommunityDraft& draft);
  // Whatever is there, also what cannot be read. Of a published one only that: another window may have begun
  // the next.
  void clear(const QString& scope, std::optional<qint64> revision = {});

 private:
  void make() override {}
  void removeUnnamed(const QString& scope);
  Job<> remove(QString scope, QStringList photos);

  QSet<QString> unnamed;  // photos whose bytes are there, or on their way, but that no draft has named yet
};
extern const Provider<CommunityDraftStore> communityDraftStoreProvider;

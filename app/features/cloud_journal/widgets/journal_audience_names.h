#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_family/providers/cloud_family_provider.h"

// By whom an entry is read, for JournalAudiencePreview: { family, baby, readers }. Empty for one that its
// author keeps for himself, and for those of others.
QVariantMap journalAudience(const CloudJournal& entry, const QString& ownId);

// The names of those whom an audience has only as ids.
class JournalAudienceNames : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariantMap audience MEMBER audience WRITE setAudience NOTIFY changed)
  Q_PROPERTY(QString names READ names NOTIFY changed)
  Q_PROPERTY(bool reading READ reading NOTIFY changed)
  Q_PROPERTY(bool unavailable READ unavailable NOTIFY changed)

 public:
  JournalAudienceNames();

  void setAudience(const QVariantMap& next);
  Q_INVOKABLE void readAgain() { refreshFamilies(); }

 private:
  QString names();
  bool reading();
  bool unavailable();

  QStringList readers() const { return audience["readers"].toStringList(); }
  AsyncValue<std::optional<CloudFamily>> family();
  AsyncValue<std::vector<CloudFamilyMember>> members();
  QString nameOf(const QString& accountId);
  void seekFamily();

  QVariantMap audience;
  QString sought;  // a family that was not known, and has been asked for
  FamilyMembersNotifier known;
};

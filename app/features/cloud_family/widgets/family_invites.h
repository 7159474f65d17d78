#pragma once
#include <QVariant>

#include "core/time/clock.h"
#include "features/cloud_family/models/cloud_invite.h"

// How an invitation stands at a moment, for views: { role, details, status, waiting, care, expiry, number }.
QVariantMap familyInviteContent(const CloudInviteInfo& invite, Instant now);

// The end of its id, by which people tell invitations apart.
QString familyInviteNumber(const CloudInviteInfo& invite);

// Says when the next of these invitations has expired: what is shown of them is out of date then.
class FamilyInviteValidity : public QObject {
  Q_OBJECT

 public:
  FamilyInviteValidity();
  void follow(const std::vector<CloudInviteInfo>& invites, Instant now);

 signals:
  void passed();  // at the latest after a day

 private:
  Timer timer;
  std::optional<Instant> due;
};

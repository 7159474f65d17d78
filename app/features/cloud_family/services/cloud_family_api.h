#pragma once
#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_family/models/cloud_family_member.h"
#include "features/cloud_family/models/cloud_invite.h"

// What the service is asked about families. All that changes one is a CloudFamilyOperation.

Job<std::vector<CloudFamily>> cloudFamilies(CloudSignIn& cloud);  // of the account signed in
// The family as it is now, if the account may write entries about this baby for it.
Job<std::optional<CloudFamily>> writableFamily(CloudSignIn& cloud, QString familyId, QString babyId);
Job<std::vector<CloudFamilyMember>> familyMembers(CloudSignIn& cloud, QString familyId);
Job<CloudInvitePage> familyInvites(CloudSignIn& cloud, QString familyId, std::optional<QString> after);
Job<CloudInviteInfo> familyInvite(CloudSignIn& cloud, QString familyId, QString inviteId);
Job<CloudInvitePreview> previewInvite(CloudSignIn& cloud, QString token);

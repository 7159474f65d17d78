#pragma once
#include "core/cloud/cloud_media.h"
#include "core/cloud/cloud_sign_in.h"
#include "features/community/models/cloud_community.h"

// What anybody may read. With a session the answer also says what is the reader's own.
Job<std::vector<CloudCommunityPost>> communityFeed(CloudApi& api, std::optional<CloudSession> session,
                                                   QString circle, QString tag);
Job<std::vector<CloudCommunityTopic>> communityTopics(CloudApi& api, QString circle);
Job<std::vector<CloudCommunityComment>> communityComments(CloudApi& api, std::optional<CloudSession> session,
                                                          QString postId);

// --- For members

Job<CloudCommunityProfile> communityProfile(CloudSignIn& cloud);
Job<CloudCommunityProfile> saveCommunityProfile(CloudSignIn& cloud, CloudCommunityProfile profile,
                                                QString name);

Job<qint64> likeCommunityPost(CloudSignIn& cloud, QString postId, bool liked);  // how many do now
Job<> reportCommunityPost(CloudSignIn& cloud, QString postId, QString reason);
Job<> blockCommunityAuthor(CloudSignIn& cloud, QString postId);
Job<> deleteCommunityPost(CloudSignIn& cloud, QString postId);

Job<std::vector<CloudAttachment>> communityMedia(CloudSignIn& cloud, CloudCommunityPost post);
Job<bool> communityTakesPhotos(CloudSignIn& cloud);  // whether posts can have any at present

// Whether a write has ended with this answer to it: it was not done, and never will be. Anything else leaves
// it open, and it is sent again as it was.
bool isFinalRefusal(const CloudFailure& answer);

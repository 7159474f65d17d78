/*
 * Checks which community posts, pages and kept publications are accepted, with no service or
 * database involved. The cases start from one valid value and change a single part of it, so that
 * a failure points to that part. Faults are compared as codes through codeOf, where an empty
 * string means that nothing failed.
 */
#include <QtTest>

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "features/community/models/cloud_community.h"
#include "features/community/models/community_draft.h"
#include "support/job_result.h"

static const QString id = "3f0c9a52-7d1e-4b86-9a53-5d2f8c417e90";
static const QString moon = "🌙";  // one character, two units

// Replaces or adds one key; called without arguments it puts the id back in its place and gives
// the valid post.
static Json post(const char* key = "id", const Json& value = id) {
  Json map{{"id", id},
           {"author_id", id},
           {"author_name", ""},
           {"body", "醒着"},
           {"created_at", "2025-03-01T03:30:00+08:00"},
           {"like_count", 0},
           {"comment_count", 0},
           {"liked_by_me", false},
           {"owned_by_me", true}};
  map[key] = value;
  return map;
}

class CommunityModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void posts_data() {
    QTest::addColumn<QByteArray>("key");
    QTest::addColumn<QString>("value");  // as JSON
    QTest::addColumn<bool>("valid");
    const auto row = [](const char* name, const char* key, const Json& value, bool valid) {
      // The value travels through the table as JSON text and is parsed again in posts().
      QTest::newRow(name) << QByteArray(key) << writeJson(value) << valid;
    };
    row("as it is", "id", id, true);
    row("one more key", "title", "x", false);
    row("blank", "body", "   ", false);
    // The limit counts characters: 2000 moons are 4000 UTF-16 units and still fit. The name limit
    // of 40 works the same way.
    row("2000 characters", "body", moon.repeated(2000), true);
    row("2001 characters", "body", moon.repeated(2001), false);
    row("name of 40", "author_name", moon.repeated(40), true);
    row("name of 41", "author_name", moon.repeated(41), false);
    row("no circle", "circle", Json(), true);
    row("unknown circle", "circle", "elsewhere", false);
    row("no zone", "created_at", "2025-03-01T03:30:00", false);
    row("negative", "like_count", -1, false);
    // Whole in value, but a floating-point number in JSON, and a count has to be an integer.
    row("fraction", "like_count", 1.0, false);
    row("the same photo twice", "media_ids", {id, id}, false);
    row("a wrong id", "media_ids", {id.toUpper()}, false);
  }
  void posts() {
    QFETCH(const QByteArray, key);
    QFETCH(const QString, value);
    QFETCH(const bool, valid);
    const QString code = codeOf([&] { CloudCommunityPost::fromMap(post(key, parseJson(value))); });
    QCOMPARE(code, valid ? "" : "invalid_response");
  }

  void aPhotoNeedsNoWords() {
    Json map = post("body", "   ");
    map["media_ids"] = {id};
    // The blank body that was refused above is accepted beside a photo, and is kept untrimmed.
    QCOMPARE(CloudCommunityPost::fromMap(map).body, "   ");
  }

  void aPage() {
    const auto page = [](int posts, const Json& next) {
      // The parentheses matter: they make an array of that many copies of one post, where braces
      // would list the two arguments.
      return Json{{"posts", Json::array_t(size_t(posts), post())}, {"next_cursor", next}};
    };
    QCOMPARE(communityPostsIn(page(30, id)).size(), 30U);
    QCOMPARE(codeOf([&] { communityPostsIn(page(31, Json())); }), "invalid_response");
    QCOMPARE(codeOf([&] { communityPostsIn(page(1, "abc")); }), "invalid_response");
  }

  // What is kept to be sent again must be what the draft says.
  void publications() {
    const CloudAttachment photo{.id = id, .kind = "photo"};
    CommunityDraft draft{.body = " 醒着\n",
                         .photos = {{id, 5, QString(64, 'a'), photo}},
                         .publication = communityPublication(" 醒着\n", "newborn", "question", {id})};
    QCOMPARE(draft.publication->body,
             R"({"body":"醒着","circle":"newborn","tag":"question","media_ids":[")" + id + R"("]})");
    // The circle "all", an empty tag and an empty photo list are left out of the request
    // altogether.
    QCOMPARE(communityPublication("醒着", "all", "", {}).body, R"({"body":"醒着"})");
    const auto fault = [&] { return codeOf([&] { draft.validate(); }); };
    // The draft still has its spaces and line break while the publication is trimmed, and the two
    // count as equal.
    QCOMPARE(fault(), "");
    draft.body = "睡了";
    QCOMPARE(fault(), "community_draft_corrupt");
    // Matches the publication again, so that the missing attachment is the only fault left: the
    // request names a photo that the draft can no longer show as uploaded.
    draft.body = "醒着";
    draft.photos[0].attachment.reset();
    QCOMPARE(fault(), "community_draft_corrupt");
    // With nothing waiting to be sent again, a photo without an attachment is an ordinary draft.
    draft.publication.reset();
    QCOMPARE(fault(), "");
    draft.body = moon.repeated(2001);
    // Text that is too long has a code of its own, as it is a fault of the input and not of the
    // stored draft.
    QCOMPARE(fault(), "invalid_request");
  }
};

QTEST_MAIN(CommunityModelsTest)
#include "community_models_test.moc"

/*
 * Checks the journal's models as plain values, without a window or a database. The helpers build
 * photos, edits and videos that exist as records only; entries made of them are written to
 * snapshot text and read back, validated, titled and searched. `failureOf` turns a refusal into
 * its message, so a test can tell which rule has refused. Where the present moment matters, a
 * `TestClock` has to be made before the entry, because a new entry takes its times and date from
 * it.
 */
#include <QRandomGenerator>
#include <QtTest>

#include "core/runtime/failure.h"
#include "features/journal/models/journal_entry.h"
#include "features/journal/models/journal_text_query.h"
#include "support/test_clock.h"

// A time without an offset is local time. The expected snapshot shows the difference of 480
// minutes: 08:30 here is written as 00:30 with a Z.
static Instant at(const char* text) { return Instant::parse(text).value(); }

// An empty text means that nothing was refused. Other exceptions pass through and fail the test,
// so a programming error is not mistaken for a refusal.
template<class Work>
static QString failureOf(Work work) {
  try {
    work();
  } catch (const UserFailure& failure) {
    return failure.message();
  }
  return {};
}

static JournalMedia photo(const QString& id) {
  return {.id = id,
          .relativePath = id + ".png",
          .mimeType = "image/png",
          .byteSize = 12,
          .sha256 = QString(64, 'a'),
          .width = 4,
          .height = 3,
          .provenance = JournalProvenance::decodedPhoto,
          .createdAt = at("2024-05-01T08:30:00.123")};
}

// Starts as a photo with its own id and path and then links to a copy of its source. `source` and
// `sourceMediaId` must name the same photo, or reading it back is refused.
static JournalMedia edited(const JournalMedia& source, const QString& id) {
  JournalMedia next = photo(id);
  next.provenance = JournalProvenance::editedPhoto;
  next.source = std::make_shared<const JournalMedia>(source);
  next.sourceMediaId = source.id;
  next.recipe = PhotoEditRecipe({.quarterTurns = 1});
  return next;
}

// The id is the same for each video, so two of them in one entry are duplicates as well as one too
// many.
static JournalMedia video(std::optional<qint64> duration) {
  JournalMedia media = photo("v");
  media.kind = JournalMediaKind::video;
  media.durationMs = duration;
  media.provenance = JournalProvenance::copiedVideo;
  return media;
}

// Ids count up from "0", so a list of these breaks no rule about duplicates.
static QList<JournalMedia> photos(int count) {
  QList<JournalMedia> all;
  while (all.size() < count) all += photo(QString::number(all.size()));
  return all;
}

class JournalModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void aSnapshotIsWrittenLikeThis() {
    const TestClock clock("2024-05-01T08:30:00.123");
    auto entry = JournalEntry::empty({"author", "baby", "space"});
    // The id is random, so its kind is checked first; then a fixed one takes its place to make the
    // text comparable.
    QCOMPARE(QUuid(entry.id).version(), QUuid::Random);
    entry.id = "e";
    // The body holds what JSON has to escape (line break, quotation mark, backslash, control
    // character) beside curly quotes, which stay as they are.
    entry = entry.edit({.body = "“岚”\n\"a\\b\"\u0001", .media = {{edited(edited(photo("1"), "2"), "3")}}});
    // ' stands for a quotation mark here.
    const auto json = [](QString text) { return text.replace('\'', '"'); };
    // Backslashes go first. The other way round, those just put before the quotation marks would
    // be doubled too.
    const auto asText = [](QString text) { return text.replace("\\", "\\\\").replace("\"", "\\\""); };
    const QString recipe =
        asText(json("{'version':1,'quarter_turns':1,'crop':[0.0,0.0,1.0,1.0],'brightness':0.0,'warmth':0.0,"
                    "'masks':[],'mask_color':'ff292d2b'}"));
    const auto photoJson = [&](const char* id, const char* provenance, const char* source) {
      return json(QString("'id':'%1','relative_path':'%1.png','kind':'photo','mime_type':'image/png',"
                          "'byte_size':12,'sha256':'%4','width':4,'height':3,'duration_ms':null,"
                          "'provenance':'%2','source_media_id':%3,'created_at':'2024-05-01T00:30:00.123Z'")
                      .arg(id, provenance, source, QString(64, 'a')));
    };
    const QString first = "{" + photoJson("1", "local_decoded_no_metadata", "null") + "}";
    // Here the source is an object within the object and only the recipe is a text.
    const QString second = "{" + photoJson("2", "local_basic_edit_v1", "'1'") + json(",'source_snapshot':") +
                           first + json(",'edit_recipe':'") + recipe + "\"}";
    // The outermost photo holds its source as text, so all of `second` is escaped once more,
    // including its recipe, which was escaped already.
    const QString third = "{" + photoJson("3", "local_basic_edit_v1", "'2'") + json(",'source_snapshot':'") +
                          asText(second) + json("','edit_recipe':'") + recipe + "\"}";
    const QString text =
        json(
            "{'id':'e','baby_id':'baby','author_id':'author','space_id':'space','kind':'baby',"
            "'body':'“岚”\\n\\'a\\\\b\\'\\u0001','milestone':null,'event_date':'2024-05-01','event_time':"
            "null,"
            "'timezone_offset_minutes':480,'timezone_name':'CST','visibility':'private','version':0,"
            "'created_at':'2024-05-01T00:30:00.123Z','updated_at':'2024-05-01T00:30:00.123Z',"
            "'deleted_at':null,'sync_state':'local_only','media':[") +
        third + "]}";
    // Compared letter by letter, so the order of the keys and the form of the numbers count too,
    // such as 0.0 instead of 0.
    QCOMPARE(entry.snapshotText(), text);
    const auto read = JournalEntry::fromSnapshot(text);
    QCOMPARE(read.snapshotText(), text);
    QCOMPARE(read.media.first().photoVersions().last().id, "1");
  }

  void everySnapshotIsWrittenBackAsItWasRead() {
    // A fixed seed gives the same thousand entries in each run, so a failure can be repeated.
    QRandomGenerator random(101);
    const auto text = [&] {
      QString all;
      for (int i = random.bounded(12); i > 0; --i) {
        // Two of three characters come from U+0001 to U+02FF, with control characters, quotation
        // mark and backslash. The rest begin at U+E000, just after the surrogates, and reach
        // beyond U+FFFF, where a character takes two units in a QString.
        const char32_t character =
            random.bounded(3) ? random.bounded(1, 0x300) : random.bounded(0xe000, 0x20000);
        all += QString::fromUcs4(&character, 1);
      }
      return all;
    };
    // Below 0.5, so that `side()` and `side() + 0.5` make a crop or mask whose far edge does not
    // come before its near one.
    const auto side = [&] { return random.generateDouble() / 2; };
    for (int round = 0; round < 1000; ++round) {
      auto entry = JournalEntry::empty({text(), text(), text()});
      // The shift leaves 52 bits of microseconds, a span of about 142 years.
      entry.createdAt = Instant(std::chrono::microseconds(random.generate64() >> 12));
      if (random.bounded(2)) entry.deletedAt = entry.createdAt;
      if (random.bounded(2)) entry.eventTime = text();
      for (int i = random.bounded(3); i > 0; --i) {
        entry.media += photo(text() + QString::number(i));
        for (int edits = random.bounded(4); edits > 0; --edits) {
          // The number keeps the ids of one chain apart even where the random text is empty: 1,
          // 31, 21, 11.
          entry.media.last() = edited(entry.media.last(), text() + QString::number(10 * edits + i));
          PhotoEditValues values{.crop = {side(), side(), side() + 0.5, side() + 0.5}, .warmth = side()};
          while (random.bounded(2) && values.masks.size() < 8) values.masks += {0, side(), 1, side() + 0.5};
          entry.media.last().recipe = PhotoEditRecipe(values);
        }
      }
      entry = entry.edit({.body = text(), .milestone = text(), .version = int(random.bounded(99))});
      const auto written = entry.snapshotText();
      QCOMPARE(JournalEntry::fromSnapshot(written).snapshotText(), written);
    }
  }

  void whatCannotBeUnderstoodIsNotGuessed() {
    const auto text = JournalEntry::empty({"a", "b", "c"}).edit({.media = photos(1)}).snapshotText();
    const QList<QPair<const char*, const char*>> faults = {
        {"\"kind\":\"baby\"", "\"kind\":\"Baby\""},   {"\"kind\":\"photo\"", "\"kind\":\"sound\""},
        {"\"version\":0", "\"version\":0.0"},         {"\"body\":\"\"", "\"text\":\"\""},
        {"\"byte_size\":12", "\"byte_size\":\"12\""}, {"\"media\":[", "\"media\":[\"x\","},
    };
    for (const auto& [sound, broken] : faults) {
      // Without this a fault whose text no longer occurs would replace nothing, and an intact
      // snapshot would be read.
      QVERIFY(text.contains(sound));
      QVERIFY_THROWS_EXCEPTION(DatabaseError,
                               JournalEntry::fromSnapshot(QString(text).replace(sound, broken)));
    }
    // Without its last brace the text is no JSON at all, which is told apart from JSON with wrong
    // content.
    QVERIFY_THROWS_EXCEPTION(JsonError, JournalEntry::fromSnapshot(text.chopped(1)));
  }

  void aPhotoKeepsItsWholeHistoryOrIsRefused() {
    JournalMedia newest = photo("0");
    // Twelve edits and the first photo make thirteen versions, the longest history that is
    // accepted.
    for (int i = 1; i < 13; ++i) newest = edited(newest, QString::number(i));
    QCOMPARE(newest.photoVersions().size(), 13);
    const auto readBack = [](const JournalMedia& media) { JournalMedia::fromMap(media.toMap()); };
    readBack(newest);
    const auto tooLong = edited(newest, "13");
    QCOMPARE(failureOf([&] { readBack(tooLong); }), "照片编辑历史过长");
    QCOMPARE(failureOf([&] { tooLong.photoVersions(); }), "照片编辑历史过长或损坏");
    // An edit with the id of its own source would make the history lead back to itself.
    QCOMPARE(failureOf([&] { readBack(edited(photo("1"), "1")); }), "照片编辑历史过长或损坏");
    auto other = edited(photo("1"), "2");
    other.sourceMediaId = "3";
    QCOMPARE(failureOf([&] { readBack(other); }), "照片来源不一致");
    QCOMPARE(failureOf([&] { readBack(edited(video(1), "2")); }), "照片来源不一致");
    other.source = nullptr;
    QCOMPARE(failureOf([&] { readBack(other); }), "照片缺少编辑前副本");
  }

  void anEntryIsSavedOnlyWithinItsLimits() {
    // One minute before midnight, so that the 6th is refused as a day and not by the hours that
    // are left.
    const TestClock clock("2024-03-05T23:59");
    const auto empty = JournalEntry::empty({});
    const auto failure = [&](const JournalEntry::Changes& changes) {
      return failureOf([&] { empty.edit(changes).validate(); });
    };
    // This character takes two units in a QString. 5000 of them are 10,000 units and still
    // allowed, so the limit counts characters.
    const auto babies = [](int count) { return QString("👶").repeated(count); };
    const QString nothing = "写下一句话，或添加照片、视频、里程碑", many = "每条记录最多 9 张照片和 1 段视频",
                  longVideo = "视频时长需要在 3 分钟以内";
    QCOMPARE(failure({.body = " 　\n", .milestone = " "}), nothing);
    QCOMPARE(failure({.media = photos(1)}), "");
    QCOMPARE(failure({.body = babies(5000), .milestone = babies(60)}), "");
    QCOMPARE(failure({.body = babies(5001)}), "日记最多 5000 字");
    QCOMPARE(failure({.milestone = babies(61)}), "里程碑名称最多 60 字");
    QCOMPARE(failure({.body = "a", .eventDate = QDate(2024, 3, 6)}), "发生日期不能晚于今天");
    QCOMPARE(failure({.media = photos(9) + QList{video(180'000)}}), "");
    QCOMPARE(failure({.media = photos(10)}), many);
    // Both videos have the id "v", yet the message is about the number: the count is checked
    // before duplicates.
    QCOMPARE(failure({.media = {{video(1), video(1)}}}), many);
    QCOMPARE(failure({.media = {{photo("1"), photo("1")}}}), "同一附件不能重复添加");
    // An unknown length, none at all, and one millisecond more than the three minutes that passed
    // above.
    for (const std::optional<qint64> duration : {std::optional<qint64>(), {0}, {180'001}})
      QCOMPARE(failure({.media = {{video(duration)}}}), longVideo);
  }

  void anEntryIsCalledByWhatIsInIt() {
    const auto empty = JournalEntry::empty({});
    QCOMPARE(empty.edit({.body = "x", .milestone = " 翻身 "}).title(), " 翻身 ");
    // A blank milestone is passed over, and the title is the first line with text, without its
    // heading mark.
    QCOMPARE(empty.edit({.body = "\n# 今天\n好", .milestone = " "}).title(), "今天");
    QCOMPARE(empty.edit({.media = {{photo("1"), video(1)}}}).title(), "一段小日常");
    QCOMPARE(empty.edit({.media = photos(1)}).title(), "值得留下的瞬间");
    QCOMPARE(journalDate(QDate(2024, 3, 5)), "2024-03-05");
    QCOMPARE(journalAgeLabel({}, QDate(2024, 3, 5)), "");
    QCOMPARE(journalAgeLabel(QDate(2024, 3, 5), QDate(2024, 3, 4)), "出生前");
    QCOMPARE(journalAgeLabel(QDate(2024, 3, 5), QDate(2024, 3, 6)), "出生 1 天");
  }

  void everyWordLookedForMustOccur() {
    auto entry = JournalEntry::empty({}).edit(
        {.body = "**Milk** 之后睡了", .eventDate = QDate(2024, 3, 5), .milestone = "翻身"});
    const auto found = [&](const char* text) { return JournalTextQuery(text).matches(entry); };
    // A wide space parts words like a plain one, case does not matter, and the date can be
    // searched too. "milk 2025" fails on its second word, "**" because marks are not part of the
    // text, and a blank query matches.
    QVERIFY(found(" 　") && found("MILK　翻身 2024-03") && !found("milk 2025") && !found("**"));
    entry = entry.edit({.body = "奶"});
    QVERIFY(found("奶") && !found("milk"));
  }
};
QTEST_GUILESS_MAIN(JournalModelsTest)
#include "journal_models_test.moc"

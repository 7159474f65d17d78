/*
 * Turns entries into rows and snapshots and back, makes changed copies, checks an entry before it
 * is saved and words its title and labels. A snapshot is the row with a list of attachments added,
 * so both ways of reading end in fromMap(). Unreadable data fails with UnreadableRow, while a rule
 * that the writer has broken fails with a UserFailure whose text can be shown.
 */
#include "features/journal/models/journal_entry.h"

#include <QUuid>
#include <ctime>

#include "core/db/json_columns.h"
#include "core/runtime/failure.h"
#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_query.h"
#include "features/parenting/models/parenting_texts.h"

// Year first and with leading zeros, so that these texts sort in the order of the days.
QString journalDate(QDate date) { return date.toString("yyyy-MM-dd"); }

QString journalAgeLabel(std::optional<QDate> birth, QDate day) {
  if (!birth) return {};
  // On the day of birth itself the child already counts as born.
  return day < *birth ? AppText::translate("出生前") : babyAgeLabel(birth, day);
}

JournalEntry JournalEntry::empty(const JournalIdentity& owner) {
  const Instant now = Instant::now();
  const time_t seconds = std::chrono::floor<std::chrono::seconds>(now.sinceEpoch()).count();
  tm local{};
  // Gives the offset that holds at this moment, summer time included. It comes in seconds east of
  // UTC: 28800 / 60 gives 480 minutes.
  localtime_r(&seconds, &local);
  return {
      .id = QUuid::createUuid().toString(QUuid::WithoutBraces),
      .babyId = owner.baby,
      .authorId = owner.author,
      .spaceId = owner.space,
      .eventDate = now.date(),
      .timezoneOffsetMinutes = int(local.tm_gmtoff / 60),
      .timezoneName = local.tm_zone,
      .createdAt = now,
      .updatedAt = now,
  };
}

// Neither version nor time of change moves by itself; whoever saves has to name them.
JournalEntry JournalEntry::edit(const Changes& changes) const {
  JournalEntry next = *this;
  if (changes.body) next.body = *changes.body;
  if (changes.eventDate) next.eventDate = *changes.eventDate;
  if (changes.kind) next.kind = *changes.kind;
  if (changes.media) next.media = *changes.media;
  if (changes.milestone) next.milestone = changes.milestone;
  if (changes.updatedAt) next.updatedAt = *changes.updatedAt;
  if (changes.version) next.version = *changes.version;
  return next;
}

JournalEntry JournalEntry::fromMap(const Columns& row, const QList<JournalMedia>& media) {
  const auto kind = fromStored<JournalKind>(row.get<QString>("kind"));
  // An unknown kind fails the whole row instead of passing for the default one.
  if (!kind) throw UnreadableRow("unknown kind of entry");
  return {
      .id = row.get<QString>("id"),
      .babyId = row.get<QString>("baby_id"),
      .authorId = row.get<QString>("author_id"),
      .spaceId = row.get<QString>("space_id"),
      .kind = *kind,
      .body = row.get<QString>("body"),
      .milestone = row.get<std::optional<QString>>("milestone"),
      .eventDate = row.get<Instant>("event_date").date(),
      .eventTime = row.get<std::optional<QString>>("event_time"),
      .timezoneOffsetMinutes = row.get<int>("timezone_offset_minutes"),
      .timezoneName = row.get<QString>("timezone_name"),
      .version = row.get<int>("version"),
      .createdAt = row.get<Instant>("created_at"),
      .updatedAt = row.get<Instant>("updated_at"),
      .deletedAt = row.get<std::optional<Instant>>("deleted_at"),
      .media = media,
  };
}

// Visibility and sync state are the same for every entry, and fromMap() does not read them back.
// Times are written in UTC, while the date stays the plain day that was chosen.
ColumnMap JournalEntry::toRow() const {
  return {{"id", id},
          {"baby_id", babyId},
          {"author_id", authorId},
          {"space_id", spaceId},
          {"kind", storedText(kind)},
          {"body", body},
          {"milestone", milestone},
          {"event_date", journalDate(eventDate)},
          {"event_time", eventTime},
          {"timezone_offset_minutes", timezoneOffsetMinutes},
          {"timezone_name", timezoneName},
          {"visibility", "private"},
          {"version", version},
          {"created_at", createdAt.toUtc()},
          {"updated_at", updatedAt.toUtc()},
          {"deleted_at", deletedAt ? std::optional(deletedAt->toUtc()) : std::nullopt},
          {"sync_state", "local_only"}};
}

JournalEntry JournalEntry::fromSnapshot(const QString& text) {
  const Json snapshot = parseJson(text);
  const JsonColumns columns(snapshot);
  const Json attachments = snapshot.value("media", Json());
  // A snapshot without `media`, or with null there, has no attachments. Anything else that is no
  // list fails here, before the loop could run through it.
  if (!attachments.is_array() && !attachments.is_null()) throw UnreadableRow("attachments that are no list");
  QList<JournalMedia> media;
  for (const Json& attachment : attachments) media += JournalMedia::fromMap(JsonColumns(attachment));
  return fromMap(columns, media);
}

Json JournalEntry::toSnapshot() const {
  Json snapshot = toJson(toRow());
  // Written even when it is empty, so that the snapshot always has the same shape.
  Json& list = snapshot["media"] = Json::array();
  for (const auto& attachment : media) list.push_back(toJson(attachment.toMap()));
  return snapshot;
}

qsizetype JournalEntry::count(JournalMediaKind kind) const {
  return std::ranges::count(media, kind, &JournalMedia::kind);
}

// Counts code points: an emoji that takes two units in a QString is one character for the limits.
static qsizetype charactersOf(const QString& text) { return text.toUcs4().size(); }

// The rules are checked in order and the first one broken gives the message, so only one is
// reported at a time.
void JournalEntry::validate() const {
  const auto require = [](bool holds, const char* otherwise) {
    if (!holds) throw UserFailure(AppText::translate(otherwise));
  };
  const QString name = milestone.value_or(QString());
  // Blanks alone are no content, but a single attachment is enough without any words.
  require(!body.trimmed().isEmpty() || !name.trimmed().isEmpty() || !media.isEmpty(),
          QT_TR_NOOP("写下一句话，或添加照片、视频、里程碑"));
  require(charactersOf(body) <= mostCharacters, QT_TR_NOOP("日记最多 5000 字"));
  require(charactersOf(name) <= mostMilestoneCharacters, QT_TR_NOOP("里程碑名称最多 60 字"));
  // Compared by day, so today is still allowed.
  require(eventDate <= Instant::now().date(), QT_TR_NOOP("发生日期不能晚于今天"));
  require(count(JournalMediaKind::photo) <= mostPhotos && count(JournalMediaKind::video) <= mostVideos,
          QT_TR_NOOP("每条记录最多 9 张照片和 1 段视频"));
  // A set keeps each id once; if it is smaller than the list, some attachment is there twice.
  QSet<QString> ids;
  for (const auto& attachment : media) ids += attachment.id;
  require(ids.size() == media.size(), QT_TR_NOOP("同一附件不能重复添加"));
  const auto isShort = [](const JournalMedia& attachment) {
    // A video of unknown length counts as 0 and is refused. From 1 to 180,000 ms, thus three
    // minutes to the dot, it passes; photos are not measured.
    const qint64 duration = attachment.durationMs.value_or(0);
    return attachment.kind != JournalMediaKind::video || (duration >= 1 && duration <= 180'000);
  };
  require(std::ranges::all_of(media, isShort), QT_TR_NOOP("视频时长需要在 3 分钟以内"));
}

// A milestone of blanks is passed over, then a body that yields no line. The last resort depends
// on whether there is a video.
QString JournalEntry::title() const {
  if (hasMilestone()) return *milestone;
  if (const auto line = JournalRichDoc::firstLineTitle(body); !line.isEmpty()) return line;
  return count(JournalMediaKind::video) ? AppText::translate("一段小日常")
                                        : AppText::translate("值得留下的瞬间");
}

QString JournalEntry::about(std::optional<QDate> birth) const {
  QStringList texts{label(kind), journalAgeLabel(birth, eventDate)};
  // Without a birth date the age is empty, and joining it would leave a separator with nothing
  // behind it.
  texts.removeAll(QString());
  return texts.join(" · ");
}

const QString& JournalEntry::searchText() const {
  return searched.get([this] {
    // The date goes in as it is written in rows, beside body and milestone.
    return JournalTextQuery::searchText(body, milestone.value_or(QString()), journalDate(eventDate));
  });
}

#pragma once
#include <QStringList>
#include <compare>

#include "core/state/worked_out_once.h"
#include "core/time/instant.h"
#include "features/cloud_workspace/models/cloud_ai_attribution.h"

// An entry of the cloud's journal, or the content of a draft for it. Whatever comes in, from the service, a
// stored row or an edit, is read by fromMap(); whatever goes out is written by toMap().
struct CloudJournal {
  QString id, authorId, babyId;
  QString kind;  // "baby", "pregnancy" or "mother"
  QString body;  // as JournalRichDoc writes it; a picture is named by its place in mediaIds, from 1
  QString milestone;
  QString eventDate;                 // "2025-03-01"
  QString timezoneName;              // of the place where it was written
  std::optional<QString> eventTime;  // "08:30:00"
  std::optional<QString> familyId;   // that it is shared with
  qint64 timezoneOffsetMinutes = 0;
  qint64 version = 0;  // the service's; 0 until it has the entry
  Instant createdAt, updatedAt;
  std::optional<Instant> deletedAt;  // in the trash since then
  QStringList mediaIds;
  QStringList readerIds;  // sorted; without any, the whole family reads it
  std::optional<CloudAIAttribution> aiWriting;
  WorkedOutOnce<QString> searched{};

  enum class Source {
    Server,
    Local,  // may be unknown to the service
    Draft,  // may be empty, too
  };
  static CloudJournal fromMap(const Json& map, Source source = Source::Server);
  Json toMap() const;
  Json content() const;  // what its author can change: the body of a request to save it

  // A copy with these members of its map, if they are valid.
  CloudJournal edit(const Json& changes, Source source = Source::Local) const;
  CloudJournal validate(Source source = Source::Local) const { return edit(Json::object(), source); }
  bool isEmpty() const;                                          // neither text nor pictures
  bool sameIntent(const CloudJournal& other) const;              // whatever their versions and times
  CloudJournal sharedAtMostAs(const CloudJournal& other) const;  // without readers whom the other leaves out
  CloudJournal withheldAs(const CloudJournal& other) const;      // the same; in the trash the other has none
  bool hasReadersBeyond(const CloudJournal& other) const;        // whom it would lose by that

  const QString& searchText() const;  // for JournalTextQuery

  bool operator==(const CloudJournal&) const = default;
};

// The order of lists: what happened last comes first.
std::weak_ordering latestFirst(const CloudJournal& a, const CloudJournal& b);

#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_workspace/models/cloud_replica.h"
#include "features/journal/models/journal_search_texts.h"
#include "features/journal/models/journal_text_query.h"

// What somebody looks for in a list of the cloud's journal: words, and a month.
class CloudBrowse : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the state of a page")
  Q_PROPERTY(QString search MEMBER search WRITE setSearch NOTIFY changed)
  Q_PROPERTY(QString month MEMBER month WRITE setMonth NOTIFY changed)  // 2025-03, or none
  Q_PROPERTY(QVariantList months MEMBER months NOTIFY monthsChanged)

 public:
  void setSearch(const QString& text);
  void setMonth(const QString& wanted);
  void clear();
  bool narrowed() const { return !search.trimmed().isEmpty() || !month.isEmpty(); }

  void prepare(const Records<CloudReplica>& all) {
    texts.prepare(all);
  }  // the workspace has, sooner or later
  void offerMonths(const QStringList& named);                                   // each one that the list has
  bool finds(const CloudJournal& entry) const { return query.matches(entry); }  // in any month
  bool isOfMonth(const CloudJournal& entry) const { return entry.eventDate.startsWith(month); }
  const QString& chosenMonth() const { return month; }

 signals:
  void changed();
  void monthsChanged();

 private:
  QString search, month;
  JournalTextQuery query;
  JournalSearchTexts<CloudReplica> texts;
  QVariantList months;  // kept: a view asks for the list anew with each of its values
};

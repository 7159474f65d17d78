#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/state/list_rows.h"
#include "core/time/clock.h"
#include "features/journal/models/journal_entry.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "features/parenting/services/parenting_repository.h"
#include "features/profile/models/app_mode.h"

enum class ParentingView { today, records, growth };

// What the three pages of the baby share: its records, the ways to change them, and texts that go with the
// minute.
class ParentingScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  static std::unique_ptr<ParentingScreenState> of(ParentingView view);

  static QString iconOf(ParentingKind kind);
  // For a ParentingEventGroup: { kind, id, icon, title, details }.
  static std::vector<ListRows::Row> rowsOf(std::vector<ParentingEvent> events);

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void openRecord(int kind, qint64 id);
  Q_INVOKABLE void writeMilestoneToJournal(qint64 id);
  Q_INVOKABLE Job<> askBirthDate();
  Q_INVOKABLE void openSafety();

 protected:
  // Of all records or of the recent ones; `others` are what the page cannot do without either.
  template<class H, class... Others>
  explicit ParentingScreenState(const Provider<H>& provider, const Provider<Others>&... others)
      : LoadingScreenState(provider, others...),
        records([&provider]() -> AsyncNotifier<ParentingData>& { return holderOf(provider); }) {
    connect(&minute, &Timer::timeout, this, &ParentingScreenState::changed);
    minute.every(std::chrono::minutes(1));
  }
  ParentingData data();  // watched; empty until it is there
  QString babyName();
  QString withCorrectedAge(const QString& age);  // where the baby came early and the user wants to see it

  // The record as it is now. None when it is gone, which the user is told.
  std::optional<ParentingEvent> find(ParentingKind kind, qint64 id);
  void writeToJournal(const ParentingEvent& moment);

 private:
  void writeToCloudJournal(const JournalEntry::Changes& memory, const AppMode& mode);

  const std::function<AsyncNotifier<ParentingData>&()> records;
  Timer minute;
};

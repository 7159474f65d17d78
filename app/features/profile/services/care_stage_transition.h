#pragma once
#include <QDate>
#include <functional>
#include <vector>

#include "core/runtime/failure.h"
#include "features/profile/models/care_stage.h"

// Every preference that a change of the care stage touches or relies on, as it was when a screen was opened.
struct CareStageTransitionSnapshot {
  using Value = std::optional<QString>;

  std::vector<std::pair<QString, Value>> values;
  bool visitReminderEnabled = false;

  static CareStageTransitionSnapshot take();  // fails when the preferences cannot be read

  const Value& value(const char* key) const;
  std::optional<QDate> date(const char* key) const;
  QString name() const;
  std::optional<QDate> dueDate() const { return date("due_date"); }
  std::optional<QDate> birthDate() const { return date("baby_birth_date"); }
  std::optional<QDate> motherDate() const { return date("postpartum_start_date"); }
  // Where both were the same day, the mother's date goes along with one that is corrected.
  std::optional<QDate> motherDateWith(QDate birth) const {
    return motherDate() && motherDate() == birthDate() ? birth : motherDate();
  }
};

struct CareStageTransitionFailure : UserFailure {
  using UserFailure::UserFailure;
};

// Changes the care stage together with the profile and the dates, all or nothing: nothing is written when
// anything has moved since the snapshot, and a write that fails takes back those before it.
// `current` tells whether the change still belongs to whoever began it.
class CareStageTransitionStore {
 public:
  using Current = std::function<bool()>;

  static void completeOnboarding(const CareStageTransitionSnapshot& snapshot, CareStage stage,
                                 std::optional<QDate> date, const QString& name, bool skipDetails,
                                 const Current& current);
  static void complete(const CareStageTransitionSnapshot& snapshot, QDate birthDate, bool useForMother,
                       const Current& current);
};

#pragma once
#include "core/navigation/screen_state.h"
#include "features/parenting/models/parenting_event.h"

// What happened in the editor.
struct ParentingEditorResult {
  ParentingKind kind;
  Instant time;                      // of the record as it was saved; of a sleep, its start
  std::optional<BabyMetric> metric;  // of a measurement
  bool deleted = false;
};

// What the editor begins with.
struct ParentingEditorStart {
  std::optional<ParentingEvent> event = {};  // the record to edit; none for a new one
  std::optional<Instant> initialTime = {};   // else now
  std::optional<BabyMetric> metric = {};
  std::optional<BabySupplementPlan> plan = {};
  std::optional<QString> title = {};
};

// Lets the user write, change or delete one record; none when nothing came of it.
Job<std::optional<ParentingEditorResult>> openParentingEditor(ParentingKind kind,
                                                              ParentingEditorStart start = {});

class ParentingRecordEditorState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};

#include "features/parenting/screens/parenting_record_editor_state.h"

#include "core/navigation/navigator.h"

Job<std::optional<ParentingEditorResult>> openParentingEditor(ParentingKind, ParentingEditorStart) {
  return Navigator::instance().askPage<ParentingEditorResult>(std::make_unique<ParentingRecordEditorState>());
}

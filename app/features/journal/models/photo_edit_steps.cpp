/*
 * Keeps the steps of an edit: show remembers the recipe from before the first change, and letGo
 * makes one step of all changes since. undo and redo let go first.
 */
#include "features/journal/models/photo_edit_steps.h"

static constexpr int mostSteps = 40;

void PhotoEditSteps::apply(const PhotoEditRecipe& next) {
  letGo();
  show(next);
  letGo();
}

void PhotoEditSteps::show(const PhotoEditRecipe& next) {
  if (!held) held = current;
  current = next;
}

void PhotoEditSteps::letGo() {
  const auto before = std::exchange(held, {});
  // A change that ends where it began is no step, and what can be redone stays.
  if (!before || before->toMap() == current.toMap()) return;
  earlier += *before;
  if (earlier.size() > mostSteps) earlier.removeFirst();
  later.clear();
}

void PhotoEditSteps::undo() {
  letGo();
  if (earlier.isEmpty()) return;
  later += std::exchange(current, earlier.takeLast());
}

void PhotoEditSteps::redo() {
  letGo();
  if (later.isEmpty()) return;
  earlier += std::exchange(current, later.takeLast());
}

#pragma once
#include "features/journal/models/photo_edit_recipe.h"

// A photo's edit in the making, with the ways back and forth.
class PhotoEditSteps {
 public:
  const PhotoEditRecipe& recipe() const { return current; }

  void apply(const PhotoEditRecipe& next);

  // While a hand moves: all that it shows until it lets go is one step.
  void show(const PhotoEditRecipe& next);
  const PhotoEditRecipe& before() const { return held ? *held : current; }
  void letGo();

  bool canUndo() const { return !earlier.isEmpty(); }
  bool canRedo() const { return !later.isEmpty(); }
  void undo();
  void redo();

 private:
  PhotoEditRecipe current;
  std::optional<PhotoEditRecipe> held;    // from before the hand moved
  QList<PhotoEditRecipe> earlier, later;  // the next one to show is the last
};

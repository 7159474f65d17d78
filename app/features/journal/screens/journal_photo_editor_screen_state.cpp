/*
 * Edits a photo as a recipe of turn, crop, colours and masks, while the loaded preview stays as it
 * is. Finished changes go through apply(); a drag goes through show() until letGo() ends it. Both
 * emit changed(), on which the levers are rebuilt and the view reads the derived areas anew.
 * save() and restore() hand their job to replace(), which closes the page with the new draft.
 */
#include "features/journal/screens/journal_photo_editor_screen_state.h"

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/services/photo_editor_renderer.h"
#include "ui/dialogs/message_dialog_state.h"

// A fraction of the turned photo's width or height: 0.01 of 4000 pixels is 40. It bounds both the
// size levers and a drawn area.
static constexpr double smallestSide = 0.01;

JournalPhotoEditorScreenState::JournalPhotoEditorScreenState(const JournalEntry& draft,
                                                             const JournalMedia& photo)
    : repository(read(journalRepositoryProvider)), draft(draft), photo(photo) {
  connect(this, &ScreenState::changed, this, &JournalPhotoEditorScreenState::showLevers);
  showLevers();
  load();
}

// The constructor starts this, and the view can call it again after a failure. A failed read
// leaves the former preview in place and sets the message.
Job<> JournalPhotoEditorScreenState::load() {
  message.clear();
  emit changed();
  try {
    preview = turned = co_await repository->media().photoPreview(photo);
  } catch (const std::exception&) {
    message = tr("照片暂时无法读取，请检查本机副本后重试");
  }
  emit changed();
}

// --- What is seen

QImage JournalPhotoEditorScreenState::turnedPhoto() {
  const int turns = shown()->quarterTurns;
  // The turned image is kept and made anew only when the number of turns differs from the last
  // one, so pulling a lever does not turn it again. It is made from the preview, not from the last
  // result: going from 1 to 2 turns the preview by 2.
  if (std::exchange(turnedBy, turns) != turns) turned = PhotoEditorRenderer::turn(preview, turns);
  return turned;
}

QSize JournalPhotoEditorScreenState::turnedSize() const {
  // These are the recorded dimensions of the photo, not those of the preview. A missing one counts
  // as 1, which keeps the divisions by this size away from zero.
  return shown().rotatedSize({photo.width.value_or(1), photo.height.value_or(1)}).toSize();
}

QRect JournalPhotoEditorScreenState::shownPixels() const {
  // While cropping, the whole photo has to be seen so that the crop can grow again; otherwise only
  // the cropped part is.
  return PhotoEditRecipe::pixels(cropping() ? PhotoArea() : shown()->crop, turnedSize());
}

static QRectF fraction(const QRectF& area, const QRectF& of) {
  // An area at x 50, 25 wide, within one at x 0, 100 wide, gives x 0.5 and width 0.25.
  return {(area.x() - of.x()) / of.width(), (area.y() - of.y()) / of.height(), area.width() / of.width(),
          area.height() / of.height()};
}

QRectF JournalPhotoEditorScreenState::part() const {
  return fraction(shownPixels(), QRectF({}, turnedSize()));
}

double JournalPhotoEditorScreenState::ratio() const {
  const QSizeF size = shownPixels().size();
  return size.width() / size.height();
}

QVariantList JournalPhotoEditorScreenState::masks() const {
  QVariantList areas;
  // The recipe is held in a variable because shown() returns a temporary, which would be gone
  // while the loop still walks its masks.
  const auto recipe = shown();
  for (const auto& mask : recipe->masks)
    areas += fraction(PhotoEditRecipe::pixels(mask, turnedSize()), shownPixels());
  return areas;
}

QRectF JournalPhotoEditorScreenState::crop() const {
  // This reads the steps and not shown(), so it gives the edited crop even while comparing.
  const auto& crop = steps.recipe()->crop;
  return {QPointF(crop.left, crop.top), QPointF(crop.right, crop.bottom)};
}

// --- Steps

void JournalPhotoEditorScreenState::apply(const PhotoEditValues& next) {
  // The steps change before changed() is emitted, as its listeners read them. Comparing ends, so
  // that the result of the change is seen.
  steps.apply(PhotoEditRecipe(next));
  message.clear();
  comparing = false;
  emit changed();
}

void JournalPhotoEditorScreenState::show(const PhotoEditValues& next) {
  steps.show(PhotoEditRecipe(next));
  emit changed();
}

void JournalPhotoEditorScreenState::letGo() {
  steps.letGo();
  emit changed();
}

void JournalPhotoEditorScreenState::goTo(void (PhotoEditSteps::*step)()) {
  (steps.*step)();
  comparing = false;
  emit changed();
}
void JournalPhotoEditorScreenState::undo() { goTo(&PhotoEditSteps::undo); }
void JournalPhotoEditorScreenState::redo() { goTo(&PhotoEditSteps::redo); }

// Resetting is applied like other changes, as an empty recipe, and does not clear the steps
// themselves.
void JournalPhotoEditorScreenState::reset() { apply({}); }
void JournalPhotoEditorScreenState::turn() { apply(steps.recipe().rotateClockwise().copy()); }

void JournalPhotoEditorScreenState::choose(Tool next) {
  tool = next;
  comparing = false;
  emit changed();
}

void JournalPhotoEditorScreenState::cropTo(double ratio) {
  auto next = steps.recipe().copy();
  next.crop = {};
  if (ratio > 0) {
    const QSizeF whole = steps.recipe().rotatedSize({*photo.width, *photo.height});
    // The wanted ratio relative to the photo's own decides which side is cut. For 4000 by 3000 and
    // ratio 1, part is 0.75: the width becomes 0.75, the height stays 1, and the crop runs from
    // 0.125 to 0.875. For 16:9 part is about 1.33, so the height becomes 0.75 instead.
    const double part = ratio / (whole.width() / whole.height());
    const double width = std::min(part, 1.), height = std::min(1 / part, 1.);
    const double left = (1 - width) / 2, top = (1 - height) / 2;
    next.crop = {left, top, left + width, top + height};
  }
  apply(next);
}

void JournalPhotoEditorScreenState::addMask() {
  if (maskCount() >= mostMasks) return;
  auto next = steps.recipe().copy();
  const auto& crop = next.crop;
  // The new mask sits in the middle of the crop, with 0.3 of its width and 0.2 of its height. With
  // the whole photo kept, it spans 0.35 to 0.65 across and 0.4 to 0.6 down.
  const double x = (crop.left + crop.right) / 2, width = 0.3 * (crop.right - crop.left);
  const double y = (crop.top + crop.bottom) / 2, height = 0.2 * (crop.bottom - crop.top);
  next.masks += PhotoArea{x - width / 2, y - height / 2, x + width / 2, y + height / 2};
  // The selection is set before apply(), because changed() rebuilds the levers for the selected
  // mask.
  selected = int(next.masks.size()) - 1;
  apply(next);
}

void JournalPhotoEditorScreenState::removeMask() {
  if (maskCount() == 0) return;
  auto next = steps.recipe().copy();
  next.masks.removeAt(mask());
  // The last of the remaining masks is selected. With none left this is -1, which mask() raises to
  // 0.
  selected = int(next.masks.size()) - 1;
  apply(next);
}

void JournalPhotoEditorScreenState::selectMask(int index) {
  // The index is stored as it comes; mask() brings it into range whenever it is read.
  selected = index;
  emit changed();
}

// --- Levers

QString JournalPhotoEditorScreenState::heading() const {
  if (comparing) return tr("编辑前");
  if (tool == Mask) return AppText::translate("实色遮挡 {0}/8", {maskCount()});
  return tool == Crop ? tr("裁剪") : tr("调色");
}

const PhotoArea* JournalPhotoEditorScreenState::leveredArea() const {
  const auto& recipe = steps.recipe();
  if (tool == Crop) return &recipe->crop;
  // Null means that there is no area to move: the tool adjusts colours, or there is no mask yet.
  return tool == Mask && maskCount() > 0 ? &recipe->masks[mask()] : nullptr;
}

struct Lever {
  const char* label;
  double value, min;
};

void JournalPhotoEditorScreenState::showLevers() {
  // The order here is a contract with pull() and placed(), which know a lever only by its index:
  // brightness and warmth for the colours; width, height, left and top for an area. While
  // comparing, the list stays empty.
  std::vector<Lever> all;
  if (comparing) {
  } else if (tool == Adjust) {
    all = {{QT_TR_NOOP("亮度"), steps.recipe()->brightness, -1},
           {QT_TR_NOOP("冷暖"), steps.recipe()->warmth, -1}};
  } else if (const auto* area = leveredArea()) {
    const bool crops = tool == Crop;
    all = {{crops ? QT_TR_NOOP("裁剪宽度") : QT_TR_NOOP("遮挡宽度"), area->right - area->left, smallestSide},
           {crops ? QT_TR_NOOP("裁剪高度") : QT_TR_NOOP("遮挡高度"), area->bottom - area->top, smallestSide},
           {QT_TR_NOOP("水平位置"), area->left, 0},
           {QT_TR_NOOP("垂直位置"), area->top, 0}};
  }
  std::vector<ListRows::Row> next;
  // The ids keep the tools apart: 0 to 3 for the crop, 10 and 11 for the colours, 20 to 23 for a
  // mask. A tool with more than ten levers would run into the next one's ids.
  for (const auto& lever : all)
    next.push_back(
        {10 * tool + int(next.size()), [lever, index = int(next.size())] {
           return QVariantMap{
               {"index", index}, {"label", tr(lever.label)}, {"value", lever.value}, {"min", lever.min}};
         }});
  rows.show(std::move(next));
}

// It moves rather than leave the photo.
static PhotoArea placed(const PhotoArea& area, int lever, double value) {
  const double width = lever == 0 ? value : area.right - area.left;
  const double height = lever == 1 ? value : area.bottom - area.top;
  // A size that no longer fits pushes the area back: at left 0.6 with the width pulled to 0.5,
  // left becomes 0.5 and right 1. The last line's limit of 1 catches rounding in the sums.
  const double left = std::clamp(lever == 2 ? value : area.left, 0., 1 - width);
  const double top = std::clamp(lever == 3 ? value : area.top, 0., 1 - height);
  return {left, top, std::min(left + width, 1.), std::min(top + height, 1.)};
}

void JournalPhotoEditorScreenState::pull(int lever, double value) {
  auto next = steps.recipe().copy();
  const auto* area = leveredArea();
  if (tool == Adjust)
    (lever == 0 ? next.brightness : next.warmth) = value;
  else if (area)
    (tool == Crop ? next.crop : next.masks[mask()]) = placed(*area, lever, value);
  show(next);
}

// --- Areas drawn on the photo

QPointF JournalPhotoEditorScreenState::onPhoto(const QPointF& place) const {
  const QRectF seen = shownPixels();
  const QSizeF whole = turnedSize();
  // The place is a fraction of what is seen and becomes one of the whole turned photo. If pixels
  // 200 to 600 of 1000 are seen, 0.5 gives 0.4. A drag beyond the edge stops at the edge.
  return {(seen.x() + std::clamp(place.x(), 0., 1.) * seen.width()) / whole.width(),
          (seen.y() + std::clamp(place.y(), 0., 1.) * seen.height()) / whole.height()};
}

void JournalPhotoEditorScreenState::startArea(const QPointF& corner) {
  steps.letGo();
  start = onPhoto(corner);
}

void JournalPhotoEditorScreenState::drawArea(const QPointF& corner) {
  const QPointF end = onPhoto(corner);
  // The corners are sorted, so a drag may go in any direction.
  const PhotoArea area{std::min(start.x(), end.x()), std::min(start.y(), end.y()),
                       std::max(start.x(), end.x()), std::max(start.y(), end.y())};
  // Each move of the drag starts from the recipe before it, so the area replaces the one of the
  // last move. Starting from the current recipe would add a mask per move.
  auto next = steps.before().copy();
  // An area that is too small, such as a mere tap, changes nothing, and an area shown earlier in
  // the drag stays.
  if (!draws() || (tool == Mask && next.masks.size() >= mostMasks) || area.right - area.left < smallestSide ||
      area.bottom - area.top < smallestSide)
    return;
  if (tool == Crop) {
    next.crop = area;
  } else {
    next.masks += area;
    selected = int(next.masks.size()) - 1;
  }
  show(next);
}

// --- The ways out

Job<> JournalPhotoEditorScreenState::save() {
  // An unfinished drag is ended first, so that the check and the saved recipe include it. Without
  // edits nothing is stored and the page stays open. The token belongs to this page, whose
  // destructor requests the stop.
  steps.letGo();
  if (!busy && edited())
    co_await replace(repository->editPhoto(draft, photo.id, steps.recipe(), left.get_token()));
}

Job<> JournalPhotoEditorScreenState::restore() {
  const bool agreed = co_await confirm([] {
    return Question{tr("恢复最初副本？"), tr("裁剪和遮挡也会撤销。只替换当前草稿，已保存的记录不变。"),
                    tr("恢复副本")};
  });
  // Busy is looked at only after the answer, as a save may have begun while the question was open.
  if (agreed && !busy) co_await replace(repository->restorePhoto(draft, photo.id));
}

Job<> JournalPhotoEditorScreenState::replace(Job<JournalEntry> replacing) {
  busy = true;
  message.clear();
  emit changed();
  try {
    // The new draft is passed on as the result. If the job throws, the page stays open with its
    // steps, and the user can try again.
    close(QVariant::fromValue(co_await std::move(replacing)));
  } catch (const std::exception& failure) {
    message = messageOf(failure, tr("照片未保存，请检查存储空间后重试"));
    snackBars()->show(message);
  }
  busy = false;
  emit changed();
}

Job<> JournalPhotoEditorScreenState::leave() {
  if (busy) co_return;
  // Without edits the question is skipped. Closing here passes no result, unlike in replace().
  const bool agreed = !edited() || co_await ask([] {
    return Message{tr("放弃这次照片修改？"),
                   {},
                   {{tr("继续编辑"), false, ButtonVariant::Primary}, {tr("放弃修改"), true}}};
  });
  if (agreed && !busy) close();
}

#pragma once
#include <QColor>
#include <QImage>
#include <QRectF>

#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/journal/models/photo_edit_steps.h"
#include "features/journal/services/journal_repository.h"

// Where a photo of a stored draft is turned, cropped, adjusted and covered. It works on a reduced photo and
// stores nothing; saving puts an edited copy into the draft, which is the page's result then.
class JournalPhotoEditorScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool loaded READ loaded NOTIFY changed)
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)
  Q_PROPERTY(QString message MEMBER message NOTIFY changed)  // what went wrong last

  Q_PROPERTY(Tool tool MEMBER tool WRITE choose NOTIFY changed)
  Q_PROPERTY(bool comparing MEMBER comparing NOTIFY changed)  // with the photo as it was
  Q_PROPERTY(bool edited READ edited NOTIFY changed)
  Q_PROPERTY(bool canRestore READ canRestore CONSTANT)
  Q_PROPERTY(bool canUndo READ canUndo NOTIFY changed)
  Q_PROPERTY(bool canRedo READ canRedo NOTIFY changed)
  Q_PROPERTY(QString heading READ heading NOTIFY changed)
  Q_PROPERTY(ListRows* levers READ levers CONSTANT)  // of the tool: { label, value, min }
  Q_PROPERTY(int maskCount READ maskCount NOTIFY changed)
  Q_PROPERTY(int mostMasks MEMBER mostMasks CONSTANT)
  Q_PROPERTY(int mask READ mask WRITE selectMask NOTIFY changed)  // the one that the levers move

  // A part of the turned photo is seen. Areas are fractions: `part` of that photo, the others of the part.
  Q_PROPERTY(QImage photo READ turnedPhoto NOTIFY changed)
  Q_PROPERTY(double brightness READ brightness NOTIFY changed)
  Q_PROPERTY(double warmth READ warmth NOTIFY changed)
  Q_PROPERTY(QRectF part READ part NOTIFY changed)
  Q_PROPERTY(double ratio READ ratio NOTIFY changed)  // of its width to its height
  Q_PROPERTY(QVariantList masks READ masks NOTIFY changed)
  Q_PROPERTY(bool cropping READ cropping NOTIFY changed)  // all is seen, with the crop marked
  Q_PROPERTY(QRectF crop READ crop NOTIFY changed)
  Q_PROPERTY(QColor maskColor READ maskColor CONSTANT)
  Q_PROPERTY(bool draws READ draws NOTIFY changed)  // a drag on the photo means something

 public:
  enum Tool { Crop, Adjust, Mask };
  Q_ENUM(Tool)

  JournalPhotoEditorScreenState(const JournalEntry& draft, const JournalMedia& photo);
  ~JournalPhotoEditorScreenState() override { left.request_stop(); }

  Q_INVOKABLE Job<> load();

  void choose(Tool next);
  Q_INVOKABLE void turn();
  Q_INVOKABLE void cropTo(double ratio);  // of width to height; 0: the whole photo
  Q_INVOKABLE void addMask();
  Q_INVOKABLE void removeMask();
  void selectMask(int index);
  Q_INVOKABLE void reset();
  Q_INVOKABLE void undo();
  Q_INVOKABLE void redo();

  // A hand moves a lever, or draws an area on what is seen, until it lets go.
  Q_INVOKABLE void pull(int lever, double value);
  Q_INVOKABLE void startArea(const QPointF& corner);
  Q_INVOKABLE void drawArea(const QPointF& corner);
  Q_INVOKABLE void letGo();

  Q_INVOKABLE Job<> save();
  Q_INVOKABLE Job<> restore();
  Q_INVOKABLE Job<> leave();

 private:
  static constexpr int mostMasks = PhotoEditRecipe::mostMasks;

  bool loaded() const { return !preview.isNull(); }
  bool edited() const { return !steps.recipe().isIdentity(); }
  bool canRestore() const { return photo.source != nullptr; }
  bool canUndo() const { return steps.canUndo(); }
  bool canRedo() const { return steps.canRedo(); }
  QString heading() const;
  ListRows* levers() { return &rows; }
  int maskCount() const { return int(steps.recipe()->masks.size()); }
  int mask() const { return std::clamp(selected, 0, std::max(0, maskCount() - 1)); }

  QImage turnedPhoto();
  double brightness() const { return shown()->brightness; }
  double warmth() const { return shown()->warmth; }
  QRectF part() const;
  double ratio() const;
  QVariantList masks() const;
  bool cropping() const { return tool == Crop && !comparing; }
  QRectF crop() const;
  static QColor maskColor() { return PhotoEditRecipe::maskColor; }
  bool draws() const { return tool != Adjust && !comparing; }

  PhotoEditRecipe shown() const { return comparing ? PhotoEditRecipe() : steps.recipe(); }
  QSize turnedSize() const;
  QRect shownPixels() const;
  QRectF onPart(const PhotoArea& area) const;
  QPointF onPhoto(const QPointF& place) const;

  void showLevers();
  const PhotoArea* leveredArea() const;
  void apply(const PhotoEditValues& next);
  void show(const PhotoEditValues& next);
  void goTo(void (PhotoEditSteps::*step)());
  Job<> replace(Job<JournalEntry> replacing);

  const std::shared_ptr<JournalRepository> repository;
  const JournalEntry draft;
  const JournalMedia photo;

  PhotoEditSteps steps;
  Tool tool = Crop;
  bool comparing = false, busy = false;
  int selected = 0;
  QPointF start;  // of the area that is being drawn
  QString message;
  ListRows rows;
  std::stop_source left;

  QImage preview, turned;
  int turnedBy = 0;
};

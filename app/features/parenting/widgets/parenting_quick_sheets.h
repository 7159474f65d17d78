#pragma once
#include "core/navigation/screen_state.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"

// What is noted about the baby with one tap. The sheets close when it is stored; the page below says so and
// offers to undo it. What could not be stored stays in the sheet, with the reason.

void showQuickFeedingSheet(bool preferNursingTab = false);
void showQuickDiaperSheet();

// What both sheets share: when it was, and the ways out.
class QuickSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QVariantList times READ times NOTIFY changed)  // { value, label }
  Q_PROPERTY(int time READ time NOTIFY changed)
  Q_PROPERTY(QString refusal MEMBER refusal NOTIFY changed)  // why the last tap stored nothing

 public:
  QVariantList times() const;
  int time() const { return customTime ? -1 : minutesAgo; }
  Q_INVOKABLE Job<> chooseTime(int value);
  Q_INVOKABLE void openEditor();

 protected:
  explicit QuickSheetState(ParentingKind k) : kind(k) {}
  virtual ColumnMap chosen() = 0;  // the record as one tap would store it
  Instant timeAt(Instant now) const;
  void save(const ColumnMap& record, const QString& saved);
  void setRefusal(const QString& reason);
  CareTaps::Refused refused();

 private:
  const ParentingKind kind;
  int minutesAgo = 0;
  std::optional<Instant> customTime;
  QString refusal;
};

class QuickFeedingSheetState : public QuickSheetState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int tab READ tab WRITE setTab NOTIFY changed)  // 0: bottle and solid food, 1: at the breast
  Q_PROPERTY(QVariantList types READ types NOTIFY changed)  // { value, label }
  Q_PROPERTY(int type MEMBER type NOTIFY changed)
  Q_PROPERTY(bool solid READ isSolid NOTIFY changed)   // has no amount
  Q_PROPERTY(int amount MEMBER amount NOTIFY changed)  // ml
  Q_PROPERTY(int leastAmount MEMBER leastAmount CONSTANT)
  Q_PROPERTY(int mostAmount MEMBER mostAmount CONSTANT)
  Q_PROPERTY(bool nursing READ nursing NOTIFY changed)      // a session runs or is paused
  Q_PROPERTY(QString hint READ hint NOTIFY changed)         // which side comes next
  Q_PROPERTY(QVariantList sides READ sides NOTIFY changed)  // { side, label, clock, running, recommended }
  Q_PROPERTY(QString afterwards READ afterwards NOTIFY changed)  // asks how long one took that is over

 public:
  explicit QuickFeedingSheetState(bool preferNursingTab = false);

  int tab() const { return shownTab; }
  void setTab(int tab);
  QVariantList types() const;
  bool isSolid() const { return type == int(FeedingType::solid); }
  bool nursing();
  QString hint();
  QVariantList sides();
  QString afterwards();

  Q_INVOKABLE void changeAmount(int by);
  Q_INVOKABLE void saveBottle();
  Q_INVOKABLE void saveNursing(int minutes);
  Q_INVOKABLE void toggleSide(int side);
  Q_INVOKABLE void cancelNursing();
  Q_INVOKABLE void finishNursing();

 private:
  ColumnMap chosen() override;
  BabyFeedingRecord bottle(Instant now) const;
  BabyFeedingRecord nursed(Instant now, std::optional<int> minutes);
  BreastSideMemory memory();
  void tick();

  static constexpr int leastAmount = 10, mostAmount = 500;
  int shownTab, type, amount = 120;
  Timer second;
};

class QuickDiaperSheetState : public QuickSheetState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int pending READ pending NOTIFY changed)  // the type whose stool is being described, or -1
  Q_PROPERTY(QString pendingLabel READ pendingLabel NOTIFY changed)
  Q_PROPERTY(QVariantList colors READ colors NOTIFY changed)  // { value, label, swatch }
  Q_PROPERTY(QString color MEMBER color NOTIFY changed)
  Q_PROPERTY(QVariantList textures READ textures NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString texture MEMBER texture NOTIFY changed)

 public:
  QuickDiaperSheetState() : QuickSheetState(ParentingKind::diaper) {}

  int pending() const { return pendingType ? int(*pendingType) : -1; }
  QString pendingLabel() const { return pendingType ? label(*pendingType) : QString(); }
  QVariantList colors() const;
  QVariantList textures() const;

  Q_INVOKABLE void choose(int type);  // stores a pee at once; a stool is described first
  Q_INVOKABLE void saveStool();

 private:
  ColumnMap chosen() override { return diaper(pendingType.value_or(DiaperType::pee)).toMap(); }
  BabyDiaperRecord diaper(DiaperType type) const;
  void saveDiaper(DiaperType type);

  std::optional<DiaperType> pendingType;
  QString color = "黄色", texture = "软便";
};

/*
 * Carries out what a tap asks for and offers to undo it. The buttons that are easily hit twice
 * first ask isPressedAgain; then the change goes through tap, which refuses it while the last tap
 * still counts, to run, which catches what it throws and starts the next pause. The undo is
 * offered inside the change, after the storing, so a failed change offers none.
 */
#include "features/parenting/providers/care_taps_provider.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"

// The first holds back every change, the second only the same button.
static constexpr std::chrono::milliseconds tapLength(500), slowDoubleClick(800);

static ParentingNotifier& records() { return holderOf(parentingDataProvider); }
static auto recent() { return read(recentParentingDataProvider).value; }
static NursingTimerNotifier& nursing() { return holderOf(nursingTimerProvider); }

template<class T>
static std::shared_ptr<const T> find(const Records<T>& records, qint64 id) {
  for (const auto& record : records)
    if (record->id == id) return record;
  return nullptr;
}

CareTaps::CareTaps() {
  connect(&pause, &Timer::timeout, this, [this] {
    saves = false;
    publish(false);
  });
  connect(&lookAgain, &Timer::timeout, this, [this] { seenBefore.reset(); });
}

void CareTaps::followRecords() {
  // Listens once, however often it is called.
  if (std::exchange(follows, true)) return;
  ::listen(this, recentParentingDataProvider, [this](const auto& before, const auto&) {
    // Changes of our own arrive while current is true and are passed over. When several come from
    // elsewhere, the first state and its half second stay.
    if (current || seenBefore) return;
    seenBefore = before.value;
    lookAgain.once(tapLength);
  });
}

// A tired hand takes longer for a double click than a quick one for the way to the next button.
bool CareTaps::isPressedAgain(Button button) {
  // A refused press does not start the time anew: after one at 0 ms, a press at 700 ms is refused,
  // but one at 900 ms counts if nothing else holds it back.
  if (current || (slowHand.running() && lastPressed == button)) return true;
  lastPressed = button;
  slowHand.once(slowDoubleClick);
  return false;
}

void CareTaps::hold() {
  publish(true);
  pause.once(tapLength);
}

// Also false when the tap came too early; then neither the change nor refused is called.
bool CareTaps::tap(const Change& change, const Refused& refused, const QString& unsaved) {
  return !current && run(change, refused, unsaved);
}

// Does not ask for current itself, so callers must have done so.
bool CareTaps::run(const Change& change, const Refused& refused, const QString& unsaved) {
  QString reason;
  try {
    change();
  } catch (const std::exception& failure) {
    reason = messageOf(failure, unsaved.isEmpty() ? AppText::translate("保存失败，请稍后重试") : unsaved);
  }
  // Set before hold publishes, so that whoever hears of the new value already finds saving() true.
  // A failed change counts as well.
  saves = true;
  hold();    // from now on: while the disk was busy, the second click has waited in the queue
  recent();  // whoever listens hears of the change as ours
  if (reason.isEmpty()) return true;
  refused ? refused(reason) : Navigator::instance().snackBars()->showAtOnce(reason);
  return false;
}

void CareTaps::offerUndo(const QString& saved, Change undo) {
  auto* const messages = Navigator::instance().snackBars();
  messages->showWithPill(saved, AppText::translate("撤销"), [this, saved, undo = std::move(undo)] {
    // Asked when the pill is pressed, not when it is shown.
    if (current)
      offerUndo(saved, undo);  // the offer came up under the finger of a double tap
    else
      run(undo, {}, {});
  });
}

void CareTaps::store(ParentingKind kind, const ColumnMap& record, const QString& saved) {
  // If this throws, no undo is offered. The undo needs the kind with the id, since each kind
  // counts its own ids.
  const qint64 id = records().save(kind, record);
  offerUndo(saved, [kind, id] { records().remove(kind, id); });
}

bool CareTaps::save(ParentingKind kind, const ColumnMap& record, const QString& saved, Refused refused) {
  return tap([&] { store(kind, record, saved); }, refused);
}

static void resume(qint64 id) {
  // Read anew, so that corrections made since then are kept. A sleep that was deleted or is
  // already open again is left alone.
  const auto ended = find(read(parentingDataProvider).valueOr({}).sleeps, id);
  if (!ended || !ended->endTime) return;
  BabySleepRecord sleep = *ended;
  sleep.endTime.reset();
  records().save(ParentingKind::sleep, sleep.toMap());
}

// The times of a sleep are shown and corrected by the minute. With the seconds of two clicks between them,
// "03:00 → 06:00" would be 2 h 59 min, and no sleep could begin in the minute in which the last one ended.
static Instant minuteOf(Instant now, const ParentingData& data) {
  const Instant minute = now - now.sinceEpoch() % std::chrono::minutes(1);
  const bool taken = std::ranges::any_of(data.sleeps, [=](const auto& sleep) {
    // With a sleep begun at 03:00:00 and ended at 03:00:40, the end stays 03:00:40, or it would
    // equal the start. A sleep without an end matters only if it began in this minute.
    return sleep->startTime <= now && (sleep->startTime >= minute || sleep->endTime > minute);
  });
  return taken ? now : minute;
}

void CareTaps::toggleSleep() {
  if (isPressedAgain(Button::sleep)) return;
  const auto data = recent();
  // If another window has just begun or ended a sleep, the button still said the opposite, and the
  // tap does nothing.
  if (!data || (seenBefore && !seenBefore->activeSleep() != !data->activeSleep())) return;
  const Instant now = minuteOf(Instant::now(), *data);
  const auto fallAsleep = [&] {
    store(ParentingKind::sleep, BabySleepRecord{.startTime = now}.toMap(),
          AppText::translate("已开始记录睡眠 · {0}", {now.toString("HH:mm")}));
  };
  const auto wakeUp = [&] {
    BabySleepRecord sleep = *data->activeSleep();
    sleep.endTime = now;
    const qint64 id = records().save(ParentingKind::sleep, sleep.toMap());
    offerUndo(AppText::translate("已记录醒来 · 睡了 {0}", {durationLabel(now - sleep.startTime)}),
              [id] { resume(id); });
  };
  tap(data->activeSleep() ? Change(wakeUp) : fallAsleep, {}, AppText::translate("睡眠记录保存失败，请重试"));
}

void CareTaps::repeatLastFeeding() {
  if (isPressedAgain(Button::feeding)) return;
  auto data = recent();
  // Repeats the feeding that the button showed until just now, not one that another window has
  // just added.
  if (seenBefore) data = seenBefore;
  if (!data || data->feedings.isEmpty()) return;
  BabyFeedingRecord again = *data->feedings.first();
  // Without an id it is stored as a new record. The note belonged to the earlier feeding.
  again.id.reset();
  again.note.reset();
  again.feedTime = again.createdAt = Instant::now();
  save(ParentingKind::feeding, again.toMap(), AppText::translate("已保存喂养记录"));
}

bool CareTaps::toggleNursingSide(FeedingType side, Refused refused) {
  // Each side is a button of its own, so going from left to right does not wait for the slow
  // double click.
  if (isPressedAgain(side == FeedingType::breastLeft ? Button::left : Button::right)) return false;
  return tap([&] { nursing().toggleSide(side); }, refused);
}
void CareTaps::switchNursingSide() {
  if (isPressedAgain(Button::otherSide)) return;
  tap([] { nursing().switchOtherSide(); });
}

bool CareTaps::cancelNursing(Refused refused) {
  const auto session = nursing().value();
  // With nothing to give up, the caller may go on as after a success.
  if (!session.hasSession()) return true;
  const auto change = [&] {
    nursing().cancel();
    offerUndo(AppText::translate("已放弃这次计时"), [session] { nursing().resume(session); });
  };
  return tap(change, refused);
}

bool CareTaps::finishNursing(Refused refused) {
  const auto change = [&] {
    // Copied first, because finishAndSave clears the session that the undo needs.
    const auto session = nursing().value();
    const auto saved = nursing().finishAndSave();
    // Nothing was counted, so there is no message, yet the tap succeeds.
    if (!saved) return;
    const auto undo = [session, id = *saved->id] {
      // A feeding deleted in the meantime does not bring its session back.
      if (!find(read(parentingDataProvider).valueOr({}).feedings, id)) return;
      nursing().resume(session);  // first: at no moment may both be missing
      records().remove(ParentingKind::feeding, id);
    };
    offerUndo(
        AppText::translate("已保存{0} · {1} 分钟", {label(saved->type), saved->durationMinutes.value_or(1)}),
        undo);
  };
  return tap(change, refused);
}

const Provider<CareTaps> careTapsProvider;

/*
 * Builds the two quick sheets, for feedings and for diapers, and turns what is picked there into
 * record maps. A tap composes a record from the chosen time and details, hands it to the shared
 * care taps, and the sheet closes only if they report success; otherwise a callback puts the
 * reason into the sheet. The full editor is the other way out and gets the same unfinished record
 * through chosen(). The nursing tab keeps no session of its own but reads the shared nursing
 * timer.
 */
#include "features/parenting/widgets/parenting_quick_sheets.h"

#include <cmath>

#include "core/navigation/navigator.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/models/stool_words.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "ui/dialogs/time_picker_state.h"

using enum FeedingType;

static CareTaps& taps() { return holderOf(careTapsProvider); }

// The rest of a double tap must not store what has just come up under the finger.
static void show(std::unique_ptr<QuickSheetState> sheet) {
  // Nothing opens while the care taps are taken up. The hold comes before the sheet, so that it is
  // already in force when the sheet appears.
  if (read(careTapsProvider)) return;
  taps().hold();
  Navigator::instance().showSheet(std::move(sheet));
}
void showQuickFeedingSheet(bool preferNursingTab) {
  show(std::make_unique<QuickFeedingSheetState>(preferNursingTab));
}
void showQuickDiaperSheet() { show(std::make_unique<QuickDiaperSheetState>()); }

static QVariantMap option(const QVariant& value, const QString& label) {
  return {{"value", value}, {"label", label}};
}

// Values from zero up are minutes ago. -1 stands for the free choice, and time() reports the same
// -1 once a custom time is set, so that entry is the current one and shows the picked time as its
// label.
QVariantList QuickSheetState::times() const {
  return {option(0, tr("刚刚")), option(5, tr("5分钟前")), option(15, tr("15分钟前")),
          option(30, tr("30分钟前")), option(-1, customTime ? customTime->toString("HH:mm") : tr("选时间"))};
}

// A custom time wins over the minutes. The minutes are counted back from the given now: 15 at
// 14:05 gives 13:50, and in a sheet left open the result moves on with the clock.
Instant QuickSheetState::timeAt(Instant now) const {
  return customTime.value_or(now - std::chrono::minutes(minutesAgo));
}

// A time of day that is still to come was yesterday's.
Job<> QuickSheetState::chooseTime(int value) {
  // Picking minutes has to drop the custom time, since timeAt() would go on preferring it.
  if (value >= 0) {
    minutesAgo = value;
    customTime.reset();
  } else {
    const auto picked = co_await showTandriTimePicker(timeAt(Instant::now()).time());
    // Cancelling the picker keeps the earlier choice.
    if (!picked) co_return;
    // Read afresh, because the picker may have been open for a while.
    const Instant now = Instant::now();
    customTime = Instant(now.date(), *picked);
    // At 00:10 a picked 23:50 would lie ahead of now, so it becomes 23:50 of the day before.
    if (*customTime > now) customTime = Instant(now.date().addDays(-1), *picked);
  }
  emit changed();
}

void QuickSheetState::openEditor() {
  // Put together before the sheet closes, so that the time and the details picked so far carry
  // over into the editor.
  const ParentingEditorStart start{.initialTime = timeAt(Instant::now()), .chosen = chosen()};
  close();
  writeParentingRecord(kind, start);
}

void QuickSheetState::save(const ColumnMap& record, const QString& saved) {
  if (taps().save(kind, record, saved, refused())) close();
}

void QuickSheetState::setRefusal(const QString& reason) {
  refusal = reason;
  emit changed();
}

CareTaps::Refused QuickSheetState::refused() {
  return [this](const QString& reason) {
    setRefusal({});  // so that a screen reader says it again
    setRefusal(reason);
  };
}

static bool atTheBreast(FeedingType type) { return type == breastLeft || type == breastRight; }

QuickFeedingSheetState::QuickFeedingSheetState(bool preferNursingTab)
    : QuickSheetState(ParentingKind::feeding) {
  // The first feeding in the list is taken as the latest. Without any, latest falls back to the
  // left breast but nursedLast stays false, so an empty history alone does not open the nursing
  // tab.
  const auto feedings = read(parentingDataProvider).valueOr({}).feedings;
  const auto latest = feedings.isEmpty() ? breastLeft : feedings.first()->type;
  const bool nursedLast = !feedings.isEmpty() && atTheBreast(latest);
  shownTab = preferNursingTab || nursing() || nursedLast ? 1 : 0;
  // The bottle tab offers no breast types, so after nursing it starts on expressed milk.
  type = int(atTheBreast(latest) ? expressedMilk : latest);
  for (const auto& feeding : feedings)
    if (feeding->amountMl.value_or(0) > 0) {
      // The first feeding with a positive amount sets the starting amount, in whole ml: 87.5 gives
      // 88. If there is none, the default of 120 stays.
      amount = int(std::clamp(std::round(*feeding->amountMl), 10.0, 400.0));
      break;
    }
  // These make a loop: the timeout emits changed, changed runs tick(), and tick() arms the timer
  // for the next second. The direct call at the end starts it for a session that was already
  // running when the sheet opened.
  connect(&second, &Timer::timeout, this, &ScreenState::changed);
  connect(this, &ScreenState::changed, this, &QuickFeedingSheetState::tick);
  tick();
}

void QuickFeedingSheetState::tick() {
  const auto since = watch(nursingTimerProvider).segmentStartedAt;
  // One shot at a time, measured from the start of the segment, so that the clock turns over on
  // its full seconds. Without a segment there is nothing to count and the timer rests.
  since ? second.once(untilNextSecond(*since)) : second.stop();
}

void QuickFeedingSheetState::setTab(int tab) {
  shownTab = tab;
  // Other buttons come up under the finger with the new tab, so the hold is taken again.
  taps().hold();
  emit changed();
}

QVariantList QuickFeedingSheetState::types() const {
  QVariantList types;
  for (const auto type : {expressedMilk, formula, solid, water}) types += option(int(type), label(type));
  return types;
}

void QuickFeedingSheetState::changeAmount(int by) {
  // A step past a limit stops at it: 490 and 20 more give 500.
  amount = std::clamp(amount + by, leastAmount, mostAmount);
  emit changed();
}

// On the nursing tab the duration stays empty here, because only saveNursing() knows the minutes.
ColumnMap QuickFeedingSheetState::chosen() {
  const Instant now = Instant::now();
  return (shownTab == 0 ? bottle(now) : nursed(now, {})).toMap();
}

BabyFeedingRecord QuickFeedingSheetState::bottle(Instant now) const {
  BabyFeedingRecord record{.feedTime = timeAt(now), .type = FeedingType(type), .createdAt = now};
  // Solid food is stored without an amount, although the sheet keeps its number for a switch back
  // to a drink.
  if (!isSolid()) record.amountMl = amount;
  return record;
}

// The side is not asked for. It is the one memory() suggests, which is also the one named in the
// question of afterwards().
BabyFeedingRecord QuickFeedingSheetState::nursed(Instant now, std::optional<int> minutes) {
  return {.feedTime = timeAt(now), .type = memory().suggested, .durationMinutes = minutes, .createdAt = now};
}

void QuickFeedingSheetState::saveBottle() {
  const auto record = bottle(Instant::now());
  save(record.toMap(), isSolid() ? AppText::translate("已记录辅食 · {0}", {record.feedTime.toString("HH:mm")})
                                 : AppText::translate("已记录{0} {1} ml", {label(record.type), amount}));
}

// A feeding that is already over.
void QuickFeedingSheetState::saveNursing(int minutes) {
  const auto record = nursed(Instant::now(), minutes);
  save(record.toMap(), AppText::translate("已记录{0} · {1} 分钟", {label(record.type), minutes}));
}

BreastSideMemory QuickFeedingSheetState::memory() {
  return resolveBreastSideMemory(watch(parentingDataProvider).valueOr({}).feedings,
                                 watch(nursingTimerProvider));
}

bool QuickFeedingSheetState::nursing() { return watch(nursingTimerProvider).hasSession(); }

QString QuickFeedingSheetState::hint() {
  const auto [last, suggested] = memory();
  if (!last) return tr("点按任一侧开始亲喂计时，切出页面也会继续保持");
  return AppText::translate(
      "上次停在：{0}（{1}）· 建议本次先喂{2}",
      {label(last->type), relativeElapsedShort(last->feedTime, Instant::now()), label(suggested)});
}

QString QuickFeedingSheetState::afterwards() {
  return AppText::translate("已喂完？直接补记{0}时长：", {label(memory().suggested)});
}

QVariantList QuickFeedingSheetState::sides() {
  const auto timer = watch(nursingTimerProvider);
  // One instant serves both sides, so that their clocks are read at the same moment. A side is
  // recommended only while there is no session.
  const Instant now = Instant::now();
  const auto side = [&](FeedingType type, const QString& label, qint64 seconds) {
    return QVariantMap{{"side", int(type)},
                       {"label", label},
                       {"clock", nursingClock(seconds)},
                       {"running", timer.running() && timer.activeSide == type},
                       {"recommended", !timer.hasSession() && memory().suggested == type}};
  };
  return {side(breastLeft, tr("左侧亲喂"), timer.leftSecondsAt(now)),
          side(breastRight, tr("右侧亲喂"), timer.rightSecondsAt(now))};
}

void QuickFeedingSheetState::toggleSide(int side) {
  // The sheet stays open after this, so a success has to clear an older refusal itself.
  if (taps().toggleNursingSide(FeedingType(side), refused())) setRefusal({});
}
void QuickFeedingSheetState::cancelNursing() {
  if (taps().cancelNursing(refused())) setRefusal({});
}
void QuickFeedingSheetState::finishNursing() {
  if (taps().finishNursing(refused())) close();
}

QVariantList QuickDiaperSheetState::colors() const {
  // The word is the value that goes into the record, and stoolLabel() gives what is shown for it.
  // The preset colour and texture in the header are among the words offered here and in
  // textures().
  const std::pair<const char*, QColor> swatches[]{
      {"黄色", 0xD8A138}, {"绿色", 0x6A8D63}, {"棕色", 0x8A6242}, {"黑色", 0x3E3D3B}};
  QVariantList colors;
  for (const auto& [word, swatch] : swatches)
    colors += QVariantMap{{"value", word}, {"label", stoolLabel(word)}, {"swatch", swatch}};
  return colors;
}
QVariantList QuickDiaperSheetState::textures() const {
  QVariantList textures;
  for (const char* word : {"软便", "稀糊状", "成形", "水样"}) textures += option(word, stoolLabel(word));
  return textures;
}

// A pee is stored within this tap. Other types only become pending and wait for saveStool(), with
// a new hold because the sheet changes under the finger.
void QuickDiaperSheetState::choose(int type) {
  if (DiaperType(type) == DiaperType::pee) return saveDiaper(DiaperType::pee);
  pendingType = DiaperType(type);
  taps().hold();
  emit changed();
}

void QuickDiaperSheetState::saveStool() {
  if (pendingType) saveDiaper(*pendingType);
}

BabyDiaperRecord QuickDiaperSheetState::diaper(DiaperType type) const {
  const Instant now = Instant::now();
  BabyDiaperRecord record{.recordTime = timeAt(now), .type = type, .createdAt = now};
  // Colour and texture always have a preset, so without this check a pee would be stored with
  // them.
  if (type != DiaperType::pee) {
    record.stoolColor = color;
    record.stoolTexture = texture;
  }
  return record;
}

void QuickDiaperSheetState::saveDiaper(DiaperType type) {
  // Made once, so that the message names the very time that is stored.
  const auto record = diaper(type);
  save(record.toMap(),
       AppText::translate("已记录{0} · {1}", {label(type), record.recordTime.toString("HH:mm")}));
}

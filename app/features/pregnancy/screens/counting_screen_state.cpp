/*
 * Runs one session of kick counting, from the insert in the constructor to end(). A count is
 * written to the row first and reaches the session in memory afterwards, so the screen shows what
 * is stored. An event filter notes the time of the latest input, by which addKick() joins quick
 * taps into one kick. Saving, leaving, quitting and the twelve-hour limit all go through end(),
 * which can fail and be tried again.
 */
#include "features/pregnancy/screens/counting_screen_state.h"

#include <QGuiApplication>
#include <QInputEvent>

#include "core/db/database.h"
#include "core/navigation/navigator.h"
#include "core/runtime/composed_word.h"
#include "core/time/zone_history.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "features/reminders/services/reminder_service.h"

using namespace std::chrono_literals;

void openCounting(const QString& mode) {
  Navigator::instance().push(std::make_unique<CountingScreenState>(mode));
}

CountingScreenState::CountingScreenState(QString countingMode) : mode(std::move(countingMode)) {
  connect(this, &ScreenState::changed, this, &CountingScreenState::ticked);
  connect(&second, &Timer::timeout, this, &CountingScreenState::tick);
  connect(qApp, &QCoreApplication::aboutToQuit, this, &CountingScreenState::end);  // its window was closed
  qApp->installEventFilter(this);
  // If this fails, the screen stays without a session, and the next kick or hiccup tries again.
  start();
}

bool CountingScreenState::eventFilter(QObject* receiver, QEvent* event) {
  if (event->isInputEvent() && receiver->isWindowType()) {
    input = static_cast<QInputEvent*>(event)->timestamp();
    // A key that a screen reader has heard first comes without it. One that is held is still one kick.
    if (!*input) input = quint64(Instant::now().sinceEpoch() / 1ms);
  }
  // The input is only noted, never consumed, so it still reaches its receiver.
  return false;
}

bool CountingScreenState::start() {
  try {
    KickSession begun{.startTime = Instant::now(), .mode = mode};
    begun.id = AppDatabase::insertSession(
        {{"start_time", begun.startTime}, {"kick_count", 0}, {"hiccup_count", 0}, {"mode", mode}});
    // Set only once the insert has given an id, because a session that is present is taken to have
    // a row.
    session = begun;
  } catch (const std::exception& failure) {
    failed(failure);
    return false;
  }
  second.every(1s);
  emit changed();
  return true;
}

// Taps within 200 ms belong to the same kick. What counts is when the user tapped: taps that waited for a
// slow disk are handled all at once. A screen reader presses without any input; each of its presses is a
// kick.
void CountingScreenState::addKick() {
  if (complete()) return;
  // Taken out, not copied, so that one input serves one press and a later press without any finds
  // none.
  const auto tap = std::exchange(input, {});
  // Taps at 1000 and 1150 ms are one kick, and one at 1300 still joins them, being 150 ms after
  // the last. An earlier timestamp than the last one makes a new kick; the unsigned difference
  // would wrap round otherwise.
  const bool sameKick = tap && lastTap && *tap >= *lastTap && *tap - *lastTap < 200;
  if (!sameKick) {
    if (!session && !start()) return;
    ColumnMap columns{{"kick_count", kicks() + 1}};
    // Only the kick that reaches the target sets its time. Further ones in the twelve-hour mode
    // leave it as it is.
    if (kicks() + 1 >= kickTarget && !session->targetReachedAt)
      columns.set("target_reached_at", notBeforeStart());
    // Leaves before lastTap is set, so that a quick second try is not taken for the same kick.
    if (!store(columns)) return;
    if (targetReached()) holderOf(reminderServiceProvider).cancelTodayAbnormal();
  }
  // Also moves on for a tap that was joined to the kick before it.
  lastTap = tap;
  emit bounced();
}

void CountingScreenState::undoKick() {
  if (kicks() == 0) return;
  ColumnMap columns{{"kick_count", kicks() - 1}};
  // Going from ten to nine clears the time in the same write, so that the next tenth kick sets a
  // new one.
  if (kicks() - 1 < kickTarget) columns.set("target_reached_at", {});
  store(columns);
}

void CountingScreenState::addHiccup() {
  if (session || start()) store({{"hiccup_count", hiccups() + 1}});
}

// What is shown follows only when the row has been written. Another window may have deleted it, or put a
// damaged file aside: whoever still counts keeps what has been counted.
bool CountingScreenState::store(const ColumnMap& columns) {
  try {
    if (!AppDatabase::updateSession(session->id, columns)) {
      // No row was updated, so a whole one is inserted from memory and the session takes over its
      // id.
      ColumnMap whole{{"start_time", session->startTime},
                      {"kick_count", kicks()},
                      {"hiccup_count", hiccups()},
                      {"mode", mode},
                      {"target_reached_at", session->targetReachedAt}};
      // Laid over the old values last: with 4 kicks in memory and 5 in columns, the new row gets
      // 5.
      for (const auto& [column, value] : columns) whole.set(column, value);
      session->id = AppDatabase::insertSession(whole);
    }
  } catch (const std::exception& failure) {
    failed(failure);
    return false;
  }
  // The other columns are written by end() alone, after which the screen closes, so they need no
  // copy here.
  for (const auto& [column, value] : columns) {
    if (column == "kick_count") value.read(session->kickCount);
    if (column == "hiccup_count") value.read(session->hiccupCount);
    if (column == "target_reached_at") value.read(session->targetReachedAt);
  }
  emit changed();
  return true;
}

void CountingScreenState::failed(const std::exception& failure) {
  qWarning("a kick session was not stored: %s", typeid(failure).name());
  snackBars()->showAtOnce(tr("保存失败，请稍后重试"));
}

bool CountingScreenState::end() {
  // Several ways out may call this one after another, and only the first success writes. False
  // means that the end was not stored and the session goes on.
  if (ended) return true;
  takeInComposedWord();  // of the note
  if (session) {
    Instant last = notBeforeStart();
    // A twelve-hour session begun at 08:00 ends at 20:00 at the latest.
    if (!ten()) last = std::min(last, session->startTime + 12h);  // the machine may have slept since
    // On a journey the clock jumps: then they are stored in UTC, or the count would last hours more or less.
    const auto times = ZoneHistory::ofThisMachine().write(
        {session->startTime, last, session->targetReachedAt.value_or(last)});
    ColumnMap columns{{"start_time", times[0]}, {"end_time", times[1]}};
    // Without a tenth kick times[2] only repeats the end and must not be stored.
    if (session->targetReachedAt) columns.set("target_reached_at", times[2]);
    if (const QString text = note.trimmed(); !text.isEmpty()) columns.set("note", text);
    // Zero means that no strength was chosen.
    if (strength) columns.set("kick_strength", strength);
    if (!store(columns)) return false;
  }
  ended = true;
  second.stop();
  close();
  return true;
}

void CountingScreenState::save() { end(); }

void CountingScreenState::leave() {
  // The first failure keeps the screen open for another try. A second one closes it without the
  // end, while the counts already written stay in the row.
  if (end() || !std::exchange(failedToLeave, true)) return;
  ended = true;
  second.stop();
  close();
}

void CountingScreenState::tick() {
  emit ticked();
  // The limit calls end() once. If that fails, counting goes on, and the failure message does not
  // come back every second.
  if (!ten() && elapsed() >= 12h && !std::exchange(limitTried, true)) end();
}

void CountingScreenState::openMovementAlert() {
  Navigator::instance().push(std::make_unique<MovementAlertScreenState>());
}

Instant::Duration CountingScreenState::elapsed() const {
  // A clock set back during the session gives zero, not a negative time.
  return session ? std::max(Instant::Duration(0), Instant::now() - session->startTime) : Instant::Duration(0);
}

// Needs a session; callers make sure of one first.
Instant CountingScreenState::notBeforeStart() const { return std::max(Instant::now(), session->startTime); }

// The unit is the larger of the two parts, the other a sixtieth of it. With minutes 125 s read
// 02:05, with hours 125 min do. The first part does not wrap: 75 min in minutes read 75:00.
static QString clockText(Instant::Duration elapsed, Instant::Duration unit) {
  const auto two = [](qint64 number) { return QString::number(number).rightJustified(2, '0'); };
  return two(elapsed / unit) + ":" + two(elapsed % unit / (unit / 60));
}

QString CountingScreenState::time() const {
  return ten() ? clockText(elapsed(), 1min) : clockText(elapsed(), 1h) + " / 12:00";
}

qreal CountingScreenState::progress() const {
  // Kicks count in one mode, 4 giving 0.4, and time in the other, 3 hours giving 0.25. More than
  // the whole stays at 1.
  return std::min(1.0, ten() ? kicks() / double(kickTarget) : double(elapsed() / 1s) / (12h / 1s));
}

QString CountingScreenState::status() const {
  if (!ten())
    return targetReached() ? tr("已记录到 10 次，可继续观察宝宝节奏")
                           : tr("12小时内累计记录，帮助了解宝宝节奏");
  if (!targetReached()) return tr("目标：记录 10 次胎动");
  return AppText::translate("本次计数完成，用时 {0}", {time()});
}

bool CountingScreenState::asksForCare() const { return ten() && !targetReached() && elapsed() >= 90min; }
bool CountingScreenState::pastTwoHours() const { return elapsed() >= 2h; }
QString CountingScreenState::careTitle() const {
  // In hours and minutes, unlike the minutes and seconds that time() shows in the ten-kick mode.
  return AppText::translate("已观察 {0}，还未到 10 次", {clockText(elapsed(), 1h)});
}

QString CountingScreenState::strengthText() const {
  switch (strength) {
    case 1:
      return tr("很轻：比平时轻很多时，请多留意");
    case 2:
      return tr("偏轻：感觉比平时轻一些");
    case 3:
      return tr("平常：和平时差不多");
    case 4:
      return tr("有力：明显有力");
    case 5:
      return tr("很有力：非常活跃");
    // Nothing chosen yet, so the scale itself is explained.
    default:
      return tr("可选：1 很轻，5 很有力");
  }
}

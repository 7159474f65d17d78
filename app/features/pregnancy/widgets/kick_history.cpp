#include "features/pregnancy/widgets/kick_history.h"

#include "ui/lists/remove_record.h"

KickHistory::KickHistory() {
  connect(this, &ViewState::changed, this, &KickHistory::show);
  show();
}

void KickHistory::show() {
  std::vector<std::pair<QDate, Records<KickSession>>> days;
  for (const auto& session : watch(sessionsProvider).valueOr({})) {
    const QDate day = session->startTime.date();
    if (days.empty() || days.back().first != day) days.push_back({day, {}});
    days.back().second += session;
  }
  std::vector<ListRows::Row> rows;
  for (const auto& [day, sessions] : days)
    rows.push_back({day.toJulianDay(), [this, day, sessions] { return content(day, sessions); }});
  shownDays.show(std::move(rows));
}

static QVariantMap content(const KickSession& session) {
  return {
      {"id", session.id},
      {"time", session.startText()},
      {"details", AppText::translate("{0} 次 · {1}{2}",
                                     {session.kickCount, session.elapsedText(AppText::translate("未完成")),
                                      session.noteText()})},
      {"kicks", session.kickCount},
      {"reached", session.kickCount >= kickTarget}};
}

QVariantMap KickHistory::content(QDate day, const Records<KickSession>& sessions) {
  std::vector<ListRows::Row> rows;
  int kicks = 0;
  for (const auto& session : sessions) {
    kicks += session->kickCount;
    rows.push_back({session->id, [session] { return ::content(*session); }});
  }
  auto* shown = sessionsOfDay.value(day);
  if (!shown) {
    shown = sessionsOfDay[day] = new ListRows;
    shown->setParent(this);
  }
  shown->show(std::move(rows));
  return {{"day", day.toString(tr("yyyy年MM月dd日"))},
          {"kicks", kicks},
          {"reached", kicks >= kickTarget},
          {"sessions", QVariant::fromValue(shown)}};
}

Job<> KickHistory::askToRemove(qint64 session) {
  if (co_await confirmRemoval()) remove(session);
}

void KickHistory::remove(qint64 session) { removeRecord(sessionsProvider, session, snackBars()); }

#pragma once
#include "core/navigation/screen_state.h"
#include "core/time/clock.h"
#include "features/pregnancy/models/session.h"

// Opens the counting page. The mode is "ten" or "twelve".
void openCounting(const QString& mode);

// Counts the kicks of one session. The session is stored when the page opens and again with every tap, before
// the tap shows: what the user sees is never lost.
class CountingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool ten READ ten CONSTANT)
  Q_PROPERTY(bool running READ running NOTIFY changed)
  Q_PROPERTY(int kicks READ kicks NOTIFY changed)
  Q_PROPERTY(int hiccups READ hiccups NOTIFY changed)
  Q_PROPERTY(bool targetReached READ targetReached NOTIFY changed)
  Q_PROPERTY(bool complete READ complete NOTIFY changed)
  Q_PROPERTY(int strength MEMBER strength NOTIFY changed)
  Q_PROPERTY(QString strengthText READ strengthText NOTIFY changed)
  Q_PROPERTY(QString note MEMBER note NOTIFY changed)
  // What the clock moves on.
  Q_PROPERTY(QString time READ time NOTIFY ticked)
  Q_PROPERTY(qreal progress READ progress NOTIFY ticked)
  Q_PROPERTY(QString status READ status NOTIFY ticked)
  Q_PROPERTY(bool asksForCare READ asksForCare NOTIFY ticked)
  Q_PROPERTY(bool pastTwoHours READ pastTwoHours NOTIFY ticked)
  Q_PROPERTY(QString careTitle READ careTitle NOTIFY ticked)

 public:
  explicit CountingScreenState(QString countingMode);

  bool ten() const { return mode == "ten"; }
  bool running() const { return session.has_value(); }
  int kicks() const { return session ? session->kickCount : 0; }
  int hiccups() const { return session ? session->hiccupCount : 0; }
  bool targetReached() const { return kicks() >= kickTarget; }
  bool complete() const { return ten() && targetReached(); }
  QString strengthText() const;
  QString time() const;
  qreal progress() const;
  QString status() const;
  bool asksForCare() const;  // too few kicks for so long
  bool pastTwoHours() const;
  QString careTitle() const;  // from two hours on

  Q_INVOKABLE void addKick();
  Q_INVOKABLE void undoKick();
  Q_INVOKABLE void addHiccup();
  Q_INVOKABLE void save();   // ends the session and closes the page
  Q_INVOKABLE void leave();  // the same, but a second failure to save keeps nobody here
  Q_INVOKABLE void openMovementAlert();

  const QString mode;

 signals:
  void ticked();
  void bounced();  // the button answers a tap

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;

 private:
  bool start();
  bool store(const ColumnMap& columns);
  bool end();
  void tick();
  void failed(const std::exception& failure);
  Instant::Duration elapsed() const;
  Instant notBeforeStart() const;  // now, also when the clock was set back

  std::optional<KickSession> session;  // as it is stored; none until that worked
  Timer second;
  std::optional<quint64> input, lastTap;  // when the user did it, in milliseconds of the window system
  int strength = 0;                       // none chosen
  QString note;
  bool ended = false, failedToLeave = false, limitTried = false;
};

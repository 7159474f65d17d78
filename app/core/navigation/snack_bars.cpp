/*
 * Keeps a queue whose first message is on screen. New ones come in through add(), directly or
 * after replaceAll() has emptied the queue; what changes the first one ends in present(), which
 * sets the timer anew and tells the views.
 */
#include "core/navigation/snack_bars.h"

SnackBars::SnackBars() {
  timer.setSingleShot(true);
  timer.setInterval(4000);
  connect(&timer, &QTimer::timeout, this, &SnackBars::hide);
}

void SnackBars::show(QString text) { add({std::move(text), {}, {}, {}}); }
void SnackBars::showAtOnce(QString text) { replaceAll({std::move(text), {}, {}, {}}); }
void SnackBars::showWithAction(QString text, QString label, Run run) {
  add({std::move(text), std::move(label), {}, std::move(run)});
}
void SnackBars::showWithPill(QString text, QString label, Run run) {
  replaceAll({std::move(text), {}, std::move(label), std::move(run)});
}

void SnackBars::run() {
  if (!shown()) return;
  // Copied before hide() removes the bar, and called after it, so that a message shown by the
  // callback is not the one hidden.
  const Run chosen = waiting.front().run;
  hide();
  if (chosen) chosen();
}

void SnackBars::hide() {
  if (!shown()) return;
  waiting.pop_front();
  // While covered, the next one is held back until setCovered(false).
  held = covered && !waiting.empty();
  present();
}

void SnackBars::clear() {
  waiting.clear();
  held = false;
  present();
}

void SnackBars::endOffers() {
  if (std::erase_if(waiting, &Bar::offers)) present();
}

void SnackBars::setCovered(bool now) {
  covered = now;
  if (!covered && std::exchange(held, false)) present();
}

void SnackBars::add(Bar bar) {
  endOffers();
  if (!waiting.empty() && waiting.back().saysTheSame(bar)) waiting.pop_back();
  waiting.push_back(std::move(bar));
  // A lone bar that is repeated gets here with size 1 again, so its four seconds restart.
  if (waiting.size() == 1) present();
}

void SnackBars::replaceAll(Bar bar) {
  waiting.clear();
  held = false;
  add(std::move(bar));
}

void SnackBars::present() {
  const bool stays = !shown() || !waiting.front().action.isEmpty();
  stays ? timer.stop() : timer.start();
  emit changed();
}

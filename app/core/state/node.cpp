/*
 * Carries changes through the graph of values in two steps. A change only marks the observers and
 * queues those that must act by themselves; later, update() asks the sources first and makes a
 * value anew only if one of their versions has moved. Observers and sources point at each other,
 * so both destructors take themselves out of the other side. All of it relies on a single thread,
 * as the queue has no lock.
 */
#include "core/state/node.h"

#include <QCoreApplication>
#include <QScopedValueRollback>
#include <algorithm>
#include <utility>

static std::vector<Observer*> waiting;  // for the next turn of the event loop

Observer::~Observer() {
  forgetSources();
  // The entry is emptied rather than erased, because the loop over the queue may be running and
  // counts by index.
  std::replace(waiting.begin(), waiting.end(), this, static_cast<Observer*>(nullptr));
}

void Observer::markStale() { workOutLater(); }

void Observer::workOutLater() {
  if (std::ranges::find(waiting, this) != waiting.end()) return;
  waiting.push_back(this);
  // An earlier entry means that a turn is already posted or running.
  if (waiting.size() > 1 || !qApp) return;
  QMetaObject::invokeMethod(
      qApp,
      [] {
        // Who is marked meanwhile waits for the turn after this one.
        for (size_t i = 0, count = waiting.size(); i < count; ++i)
          if (auto* observer = std::exchange(waiting[i], nullptr)) observer->workOut();
        // The queue has to be empty before the rest are added again, or no new turn would be
        // posted for them.
        const auto rest = std::exchange(waiting, {});
        for (auto* observer : rest)
          if (observer) observer->workOutLater();
      },
      Qt::QueuedConnection);
}

void Observer::observe(Node& source) {
  // A second read leaves the version: other parts of the observer may still show the value before.
  if (std::ranges::find(sources, &source, &Source::node) != sources.end()) return;
  sources.push_back({&source, source.version});
  source.observers.push_back(this);
}

void Observer::forgetSources() {
  for (const auto& source : std::exchange(sources, {})) std::erase(source.node->observers, this);
}

bool Observer::sourcesChanged() {
  bool changed = false;
  // Goes on after the first difference, so that every version is brought up to date and no old
  // change is reported again.
  for (size_t i = 0; i < sources.size(); ++i) {
    Node* const node = sources[i].node;
    node->update();
    if (i >= sources.size() || sources[i].node != node) return true;  // the update changed what is read
    changed |= std::exchange(sources[i].version, node->version) != node->version;
  }
  return changed;
}

Node::~Node() {
  dispose();
  for (auto* observer : observers)
    std::erase_if(observer->sources, [this](const auto& source) { return source.node == this; });
}

void Node::update() {
  // A value that is read while it is being made gives what it holds so far, instead of making
  // itself without end.
  if (making || mark == Mark::Fresh) return;
  const bool stale = mark == Mark::Stale || sourcesChanged();
  // Set before make(), since markStale() passes over a node that isn't fresh: a source that
  // changes meanwhile can mark it again.
  mark = Mark::Fresh;
  if (!stale) return;
  dispose();
  forgetSources();
  const QScopedValueRollback busy(making, true);
  try {
    make();
  } catch (...) {
    mark = Mark::Stale;  // the next reader tries again
    throw;
  }
}

void Node::invalidate() {
  mark = Mark::Stale;
  for (auto* observer : std::vector(observers)) observer->markStale();
  if (awake) workOutLater();
}

void Node::markStale() {
  if (mark != Mark::Fresh) return;
  // Perhaps means that only the sources can tell. If a derived value comes out equal, its version
  // stays, and its readers become fresh without being made.
  mark = Mark::Perhaps;
  for (auto* observer : std::vector(observers)) observer->markStale();
  if (awake) workOutLater();
}

void Node::announce() {
  // Leaves the node's own mark alone: its value is the new one, and only its readers have to look
  // again.
  ++version;
  for (auto* observer : std::vector(observers)) observer->markStale();
}

void Node::keepFresh() { awake = true; }

void Node::onDispose(std::function<void()> end) { disposals.push_back(std::move(end)); }

void Node::dispose() {
  for (const auto& end : std::exchange(disposals, {})) end();
}

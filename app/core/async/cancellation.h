#pragma once
#include <QScopeGuard>
#include <functional>
#include <map>
#include <memory>

// Ends all that an operation holds open: requests, timers, waits. Copies are the same one, so it is handed on
// by value.
//
//   const auto closing = until.onCancel([&] { reply->abort(); });
class Cancellation {
 public:
  bool cancelled() const { return state->cancelled; }

  void cancel() const {
    const auto all = state;  // this copy may go meanwhile, and so may others that are still to be ended
    all->cancelled = true;
    while (!all->ends.empty()) all->ends.extract(all->ends.begin()).mapped()();
  }

  // Runs `end` when it is cancelled, at once if it already is; forgotten together with what is returned.
  [[nodiscard]] auto onCancel(std::function<void()> end) const {
    const int id = ++state->last;
    if (cancelled())
      end();
    else
      state->ends[id] = std::move(end);
    return qScopeGuard([state = state, id] { state->ends.erase(id); });
  }

 private:
  struct State {
    bool cancelled = false;
    int last = 0;
    std::map<int, std::function<void()>> ends;
  };
  std::shared_ptr<State> state = std::make_shared<State>();
};

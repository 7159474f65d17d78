#pragma once
#include <deque>

#include "core/async/job.h"

// Lets one job in at a time, in the order in which they asked. A turn ends with its object, however the job
// ends.
//
//   const auto turn = co_await turns.next();
class Turns {
  struct Queue;

 public:
  class Turn {
   public:
    Turn(Turn&&) = default;
    ~Turn() {
      if (queue) queue->pass();
    }

   private:
    friend class Turns;
    explicit Turn(std::shared_ptr<Queue> queue) : queue(std::move(queue)) {}
    std::shared_ptr<Queue> queue;
  };

  Job<Turn> next() {
    const Completer<Turn> mine;
    queue->waiting.push_back(mine);
    if (!std::exchange(queue->taken, true)) queue->pass();
    return mine.job();
  }

 private:
  struct Queue : std::enable_shared_from_this<Queue> {
    bool taken = false;
    std::deque<Completer<Turn>> waiting;

    void pass() {
      taken = !waiting.empty();
      if (!taken) return;
      auto first = std::move(waiting.front());
      waiting.pop_front();
      first.complete(Turn(shared_from_this()));  // whoever has gone meanwhile ends his turn at once
    }
  };
  std::shared_ptr<Queue> queue = std::make_shared<Queue>();
};

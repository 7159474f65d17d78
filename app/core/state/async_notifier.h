#pragma once
#include "core/async/job.h"
#include "core/state/provider.h"

// What a screen may know of a value that is loaded: the last value, whether a load runs, and whether the last
// load failed. The last value stays while it loads again and after a failure; the screen chooses what to
// show.
template<class T>
struct AsyncValue {
  std::optional<T> value;
  bool loading = false;
  std::exception_ptr error;

  // Constant, or a loop over it would copy a shared list.
  const T valueOr(T other) const { return value ? *value : other; }
  bool failed() const { return error && !loading; }
  bool operator==(const AsyncValue&) const = default;

  // What is worked out from the value, loading and failing with it.
  template<class Work>
  auto map(Work work) const -> AsyncValue<std::invoke_result_t<Work, const T&>> {
    if (!value) return {{}, loading, error};
    return {work(*value), loading, error};
  }
};

// Loads a value and keeps it. Only the newest load or save publishes.
template<class T>
class AsyncNotifier : public Holder<AsyncValue<T>> {
 public:
  // The value once no load runs; a failed load fails the job too.
  Job<T> settled() {
    this->update();
    while (this->current.loading) co_await waiting.emplace_back().job();
    if (this->current.error) std::rethrow_exception(this->current.error);
    co_return *this->current.value;
  }

  // Loads again at once. What comes of it shows in the value, a failure too.
  void refresh() {
    this->invalidate();
    this->update();
  }

 protected:
  virtual Job<T> load() = 0;  // may watch other providers: a change of theirs loads again

  void setData(T data) {
    ++generation;
    settle({std::move(data), false, {}});
  }

 private:
  void make() override { run(++generation); }

  Job<> run(int mine) {
    std::exception_ptr error;
    try {
      auto loading = load();
      if (!loading.done()) this->publish({this->current.value, true, this->current.error});
      T loaded = co_await std::move(loading);
      if (mine == generation) settle({std::move(loaded), false, {}});
      co_return;
    } catch (const OwnerGone&) {
      throw;
    } catch (...) {
      error = std::current_exception();
    }
    if (mine == generation) settle({this->current.value, false, error});
  }

  void settle(AsyncValue<T> next) {
    this->publish(std::move(next));
    for (auto& completer : std::exchange(waiting, {})) completer.complete(true);
  }

  int generation = 0;
  std::vector<Completer<bool>> waiting;
};

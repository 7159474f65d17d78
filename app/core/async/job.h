#pragma once
#include <QCoreApplication>
#include <QCoroTask>
#include <QPointer>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>

#include "core/runtime/failure.h"

// Job<T>: a member coroutine of a QObject, awaitable by others. After every wait it goes on
// from the event loop, and only if its object still lives; otherwise it unwinds.
// A `catch (...)` around a wait would also catch the unwinding: catch the failures that are meant.
struct OwnerGone {};

// Thrown into a job that waits for another one whose object is gone: its own object lives, and must go on.
struct Abandoned : std::runtime_error {
  Abandoned() : runtime_error("nobody is left to answer") {}
};

// Resumes from the event loop; a program that ends before that releases the coroutine instead.
inline void resumeLater(std::coroutine_handle<> handle) {
  struct Waiting {
    std::coroutine_handle<> handle;
    ~Waiting() {
      if (handle) handle.destroy();
    }
  };
  auto waiting = std::make_shared<Waiting>(handle);
  if (!qApp) return;
  QMetaObject::invokeMethod(
      qApp, [waiting] { std::exchange(waiting->handle, {}).resume(); }, Qt::QueuedConnection);
}

// Shared by the running coroutine and whoever holds its Job.
template<class T>
struct JobOutcome {
  std::conditional_t<std::is_void_v<T>, std::monostate, std::optional<T>> value;
  std::exception_ptr error;
  std::vector<std::coroutine_handle<>> waiters;
  bool done = false, told = false;

  void finish() {
    done = true;
    for (const auto handle : std::exchange(waiters, {})) resumeLater(handle);
  }

  T take() {
    told = true;
    try {
      if (error) std::rethrow_exception(error);
    } catch (const OwnerGone&) {
      throw Abandoned();
    }
    if constexpr (!std::is_void_v<T>) {
      if (!value) throw Abandoned();  // the coroutine was released before it had a value
      if constexpr (std::copy_constructible<T>)
        return *value;
      else
        return std::move(*value);
    }
  }

  // Whoever waited is gone: there is no user left who could read what was meant for one.
  void leave() {
    try {
      if (error) std::rethrow_exception(error);
    } catch (const UserFailure&) {
      told = true;
    } catch (...) {
    }
  }

  ~JobOutcome() {  // a failure that nobody asked for is logged, without its content
    if (!error || told) return;
    try {
      std::rethrow_exception(error);
    } catch (const OwnerGone&) {
    } catch (const Abandoned&) {
    } catch (const std::exception& failure) {
      qWarning("unhandled failure: %s", typeid(failure).name());
    } catch (...) {
      qWarning("unhandled failure");
    }
  }
};

template<class T>
struct JobReturn {
  std::shared_ptr<JobOutcome<T>> outcome = std::make_shared<JobOutcome<T>>();
  template<class U>
  void return_value(U&& result) {
    outcome->value.emplace(std::forward<U>(result));
  }
};
template<>
struct JobReturn<void> {
  std::shared_ptr<JobOutcome<void>> outcome = std::make_shared<JobOutcome<void>>();
  void return_void() {}
};

template<class T = void>
class Job {
  std::shared_ptr<JobOutcome<T>> outcome;

  // Stands in for the waiting coroutine and resumes it from the event loop.
  struct Relay {
    struct promise_type {
      Relay get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
      std::suspend_always initial_suspend() noexcept { return {}; }
      std::suspend_never final_suspend() noexcept { return {}; }
      void return_void() {}
      void unhandled_exception() { std::terminate(); }
    };
    std::coroutine_handle<> handle;
  };
  static Relay relay(std::coroutine_handle<> handle) {
    resumeLater(handle);
    co_return;
  }

  template<class U>
  struct TaskWait {
    QCoro::Task<U> task;
    decltype(std::declval<QCoro::Task<U>&>().operator co_await()) inner;
    const QPointer<QObject>& owner;
    TaskWait(QCoro::Task<U>&& t, const QPointer<QObject>& o)
        : task(std::move(t)), inner(task.operator co_await()), owner(o) {}
    bool await_ready() { return inner.await_ready(); }
    void await_suspend(std::coroutine_handle<> handle) { inner.await_suspend(relay(handle).handle); }
    decltype(auto) await_resume() {
      if (!owner) throw OwnerGone{};
      return inner.await_resume();
    }
  };

  template<class U>
  struct JobWait {
    Job<U> job;
    const QPointer<QObject>& owner;
    bool await_ready() { return job.outcome->done; }
    void await_suspend(std::coroutine_handle<> handle) { job.outcome->waiters.push_back(handle); }
    U await_resume() {
      if (owner) return job.outcome->take();
      job.outcome->leave();
      throw OwnerGone{};
    }
  };
  template<class>
  friend class Job;

 public:
  Job() = default;  // so that QML can call a Q_INVOKABLE Job<>
  explicit Job(std::shared_ptr<JobOutcome<T>> o) : outcome(std::move(o)) {}
  bool done() const { return outcome->done; }

  struct promise_type : JobReturn<T> {
    QPointer<QObject> owner;  // the object whose member function this is
    template<class Self, class... Args>
    promise_type(Self& self, Args&&...) : owner(&self) {}
    ~promise_type() { this->outcome->finish(); }
    Job get_return_object() { return Job(this->outcome); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { this->outcome->error = std::current_exception(); }
    template<class U>
    auto await_transform(QCoro::Task<U>&& task) {
      return TaskWait<U>(std::move(task), owner);
    }
    template<class U>
    auto await_transform(Job<U>&& job) {
      return JobWait<U>{std::move(job), owner};
    }
  };
};

template<class T, class Self, class... Args>
struct std::coroutine_traits<Job<T>, Self&, Args...> {
  static_assert((!std::is_reference_v<Args> && ...), "take arguments by value: they must outlive the wait");
  using promise_type = typename Job<T>::promise_type;
};

// A job that is ended by hand: whoever shows a question keeps the Completer, whoever asked awaits job(). When
// the last Completer goes without an answer, whoever still waits gets a failure.
template<class T>
class Completer {
  struct Promise {
    std::shared_ptr<JobOutcome<T>> outcome = std::make_shared<JobOutcome<T>>();
    ~Promise() { outcome->finish(); }
  };
  std::shared_ptr<Promise> promise = std::make_shared<Promise>();

 public:
  Job<T> job() const { return Job<T>(promise->outcome); }
  void complete(T result) {
    if (promise->outcome->done) return;
    promise->outcome->value.emplace(std::move(result));
    promise->outcome->finish();
  }
};

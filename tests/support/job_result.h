#pragma once
#include "core/async/job.h"
#include "core/cloud/cloud_failure.h"
#include "core/runtime/failure.h"

// Waits for a job and gives its result, or throws its failure.
template<class T>
T resultOf(Job<T> job) {
  struct Waiting : QObject {
    std::optional<T> value;
    std::exception_ptr failure;
    Job<> wait(Job<T> job) {
      try {
        value = co_await std::move(job);
      } catch (const std::exception&) {
        failure = std::current_exception();
      }
    }
  } waiting;
  const auto waited = waiting.wait(std::move(job));
  while (!waited.done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  if (waiting.failure) std::rethrow_exception(waiting.failure);
  return *waiting.value;
}

inline void resultOf(Job<> job) {
  struct Waiting : QObject {
    Job<bool> wait(Job<> job) {
      co_await std::move(job);
      co_return true;
    }
  } waiting;
  resultOf(waiting.wait(std::move(job)));
}

// Says what went wrong instead, and gives an empty result then.
template<class T>
T resultOf(Job<T> job, QString& failure) {
  failure.clear();
  try {
    return resultOf(std::move(job));
  } catch (const std::exception& other) {
    failure = messageOf(other, other.what());
  }
  return T();
}

template<class T>
T resultOf(QCoro::Task<T> task) {
  struct Waiting : QObject {
    Job<T> wait(QCoro::Task<T> task) { co_return co_await std::move(task); }
  } waiting;
  return resultOf(waiting.wait(std::move(task)));
}

// The code of the CloudFailure that ended it; empty when it went well.
inline QString codeOf(const std::function<void()>& work) {
  try {
    work();
  } catch (const CloudFailure& failure) {
    return failure.code;
  }
  return "";
}
template<class T>
QString codeOf(Job<T> job) {
  return codeOf([&] { resultOf(std::move(job)); });
}

#pragma once
#include <QCoroFuture>
#include <QException>
#include <QtConcurrentRun>

// Does the work on the thread pool, and goes on with its result or its failure:
//   const bool copied = co_await inBackground([=] { return copy(from, to); });
template<class Work>
QCoro::Task<std::invoke_result_t<Work>> inBackground(Work work,
                                                     QThreadPool* threads = QThreadPool::globalInstance()) {
  try {
    co_return co_await QtConcurrent::run(threads, std::move(work));
  } catch (const QUnhandledException& failure) {
    std::rethrow_exception(failure.exception());
  }
}

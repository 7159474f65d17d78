#pragma once
#include "core/async/background.h"
#include "core/l10n/app_text.h"
#include "core/runtime/failure.h"

// What work beside the UI thread throws, where texts have no language.
struct Refused {
  const char* reason;
};

// Does such work, and fails with a UserFailure in the user's language.
template<class Work>
QCoro::Task<std::invoke_result_t<Work>> refusable(Work work) {
  try {
    co_return co_await inBackground(std::move(work));
  } catch (const Refused& refused) {
    throw UserFailure(AppText::translate(refused.reason));
  }
}

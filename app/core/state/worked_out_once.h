#pragma once
#include <optional>

// A member for what is worked out from the others: when it is first asked for, and then kept. It suits values
// that are shared and no longer change. A copy may become another value, so it works its own out.
template<class T>
class WorkedOutOnce {
 public:
  WorkedOutOnce() = default;
  WorkedOutOnce(const WorkedOutOnce&) {}
  WorkedOutOnce& operator=(const WorkedOutOnce&) {
    known.reset();
    return *this;
  }

  bool operator==(const WorkedOutOnce&) const { return true; }  // it says nothing that the others don't

  template<class Work>
  const T& get(Work work) const {
    if (!known) known = work();
    return *known;
  }

 private:
  mutable std::optional<T> known;
};

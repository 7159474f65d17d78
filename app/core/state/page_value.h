#pragma once
#include "core/state/async_notifier.h"

// What only one page shows, such as the members of a family. It is loaded when the page first watches it, and
// goes with the page; what all pages share belongs in a provider.
//
//   PageValue<std::vector<CloudMember>> members{[this] { return familyMembers(cloud(), familyId); }};
//
//   watch(members)       its AsyncValue, as of a provider; with needs(members) the page waits for it
//   members.refresh()    loads it again
//   members.set(others)  after an action that says how they are now: a load from before it no longer counts
template<class T>
class PageValue : public AsyncNotifier<T> {
 public:
  explicit PageValue(std::function<Job<T>()> ask) : ask(std::move(ask)) {}
  void set(T value) { this->setData(std::move(value)); }

 private:
  Job<T> load() override { return ask(); }

  const std::function<Job<T>()> ask;
};

#pragma once
#include <QPointer>
#include <concepts>
#include <map>
#include <memory>

#include "core/state/node.h"

// Providers are constants: `extern` in a header and defined in its source file, or `inline` when they only
// hold a plain value. What they hold lives in the one Container.
//
//   const StateProvider<int> recordsSubTabProvider{0};         a plain value, set by anyone
//   const Provider<AppModeNotifier> appModeProvider;           a class that loads and saves
//   const DerivedProvider<int> openCountProvider{countOpen};   worked out from what it watches
//   const ProviderFamily<MonthNotifier, QDate> monthProvider;  one value for each key
//
//   read()    gives the current value, for an action: also where watch() would find it loading in parts
//   watch()   also marks the reader when it changes: for notifiers, derived providers and screen states
//   listen()  calls back at once, with the old and the new value

template<class H>
class Provider {
 public:
  using Make = std::function<std::unique_ptr<H>()>;
  Provider()
    requires std::default_initializable<H>
      : make([] { return std::make_unique<H>(); }) {}
  explicit Provider(Make m) : make(std::move(m)) {}
  Provider(const Provider&) = delete;  // a provider is known by its address

  const Make make;
};

class Container {
 public:
  Container() : outer(std::exchange(current, this)) {}
  ~Container() {
    while (!nodes.empty()) nodes.pop_back();  // what was made last may read what was made before
    current = outer;
  }
  static Container& root() { return *current; }

  template<class H>
  H& holder(const Provider<H>& provider) {
    Node*& node = byProvider[&provider];
    if (!node) {
      const auto replaced = overrides.find(&provider);
      auto made = replaced == overrides.end() ? std::unique_ptr<Node>(provider.make()) : replaced->second();
      byProvider[&provider] = made.get();
      nodes.push_back(std::move(made));
      return static_cast<H&>(*nodes.back());
    }
    return static_cast<H&>(*node);
  }

  // For tests: what the provider holds instead, from its first use on.
  template<class H>
  void override(const Provider<H>& provider, typename Provider<H>::Make make) {
    overrides[&provider] = make;
  }

 private:
  inline static Container* current = nullptr;
  Container* outer;
  std::map<const void*, Node*> byProvider;
  std::map<const void*, std::function<std::unique_ptr<Node>()>> overrides;
  std::vector<std::unique_ptr<Node>> nodes;
};

template<class H>
H& holderOf(const Provider<H>& provider) {
  return Container::root().holder(provider);
}
template<class H>
auto read(const Provider<H>& provider) {
  return holderOf(provider).now();
}
template<class H>
void invalidate(const Provider<H>& provider) {
  holderOf(provider).invalidate();
}
template<class H, class Listener>
void listen(QObject* owner, const Provider<H>& provider, Listener listener) {
  holderOf(provider).listen(owner, std::move(listener));
}

template<std::derived_from<Node> H>
auto Observer::watch(H& own) {
  auto value = own.value();
  observe(own);
  return value;
}
template<class H>
auto Observer::watch(const Provider<H>& provider) {
  return watch(holderOf(provider));
}

// Holds one value of type T. What a provider declares is a Holder.
template<class T>
class Holder : public Node {
 public:
  using Value = T;
  using Listener = std::function<void(const T& before, const T& now)>;

  explicit Holder(T initial = {}) : current(std::move(initial)) {}

  T value() {
    update();
    return current;
  }

  virtual T now() { return value(); }

  void listen(QObject* owner, Listener listener) {
    keepFresh();
    update();
    listeners.push_back({owner, std::move(listener)});
  }

 protected:
  void make() override {}

  void publish(T next) {
    const T before = std::exchange(current, next);
    announce();
    std::erase_if(listeners, [](const auto& entry) { return !entry.first; });
    for (const auto& [owner, listener] : std::vector(listeners))
      if (owner) listener(before, next);
  }

  T current;

 private:
  std::vector<std::pair<QPointer<QObject>, Listener>> listeners;
};

template<class T>
class StateHolder : public Holder<T> {
 public:
  using Holder<T>::Holder;
  void set(T next) {
    if (!(next == this->current)) this->publish(std::move(next));
  }
};
template<class T>
class StateProvider : public Provider<StateHolder<T>> {
 public:
  explicit StateProvider(T initial = {})
      : Provider<StateHolder<T>>([initial] { return std::make_unique<StateHolder<T>>(initial); }) {}
  void set(T next) const { holderOf(*this).set(std::move(next)); }
};

template<class T>
class DerivedHolder : public Holder<T> {
 public:
  using Work = std::function<T(Observer& reader)>;
  explicit DerivedHolder(Work w) : work(std::move(w)) {}

 protected:
  void make() override {
    T next = work(*this);
    if (made && next == this->current) return;
    made = true;
    this->publish(std::move(next));
  }

 private:
  const Work work;
  bool made = false;
};
template<class T>
class DerivedProvider : public Provider<DerivedHolder<T>> {
 public:
  explicit DerivedProvider(typename DerivedHolder<T>::Work work)
      : Provider<DerivedHolder<T>>([work] { return std::make_unique<DerivedHolder<T>>(work); }) {}
};

template<class H, class Key>
class ProviderFamily {
 public:
  const Provider<H>& operator()(const Key& key) const {
    auto& provider = byKey[key];
    if (!provider) provider = std::make_unique<Provider<H>>([key] { return std::make_unique<H>(key); });
    return *provider;
  }

 private:
  mutable std::map<Key, std::unique_ptr<Provider<H>>> byKey;
};

#pragma once
#include <QObject>
#include <concepts>
#include <functional>
#include <vector>

class Node;
template<class H>
class Provider;

// Whoever reads values and must learn when they change. A change only marks it; it is worked out once,
// in the next turn of the event loop.
class Observer {
 public:
  Observer() = default;
  Observer(const Observer&) = delete;
  virtual ~Observer();

  // Gives a provider's value and marks this observer when it changes (defined in provider.h).
  template<class H>
  auto watch(const Provider<H>& provider);
  template<std::derived_from<Node> H>
  auto watch(H& own);  // likewise, of what the observer holds itself: a PageValue

 protected:
  virtual void markStale();    // something it read may have changed
  virtual void workOut() = 0;  // the next turn of the event loop has come
  void workOutLater();

  void observe(Node& source);
  void forgetSources();
  bool sourcesChanged();  // brings the sources up to date first

 private:
  friend class Node;
  struct Source {
    Node* node;
    quint64 version;
  };
  std::vector<Source> sources;
};

// A value of the program in the graph of values: it knows what it was made from and who reads it.
class Node : public QObject, protected Observer {
 public:
  ~Node() override;

  void update();      // brings the value up to date, if anything it was made from has changed
  void invalidate();  // makes the value anew, when it is read or in the next turn

 protected:
  virtual void make() = 0;
  void announce();                            // the value has changed
  void keepFresh();                           // somebody listens: never wait for a reader
  void onDispose(std::function<void()> end);  // runs before the value is made anew, and at the end

 private:
  friend class Observer;
  enum class Mark { Fresh, Perhaps, Stale };

  void markStale() override;
  void workOut() override { update(); }
  void dispose();

  Mark mark = Mark::Stale;
  bool making = false, awake = false;
  quint64 version = 0;
  std::vector<Observer*> observers;
  std::vector<std::function<void()>> disposals;
};

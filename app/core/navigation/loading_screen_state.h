#pragma once
#include "core/db/database_file.h"
#include "core/navigation/screen_state.h"
#include "core/state/async_notifier.h"

// The state of a page that has nothing to show before some values are there. It names them in its
// constructor, and `TandriPage { loads: root.screen; loadError: qsTr("…") }` shows the rest: that they load,
// that they could not be read, and the way to read them again. A value that is there stays when a later load
// fails.
class LoadingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(bool damaged READ damaged NOTIFY changed)  // it failed, and so has the file of the records

 public:
  virtual bool loading();
  virtual bool failed();
  bool damaged() { return any(Damaged); }
  Q_INVOKABLE virtual void retry();

 protected:
  LoadingScreenState() = default;
  template<class... H>
  explicit LoadingScreenState(const Provider<H>&... providers)
      : needed{{[this, &providers] { return stateOf(watch(providers)); },
                [&providers] { invalidate(providers); }}...} {}

  // Also a value that the page holds itself.
  template<class T>
  void needs(AsyncNotifier<T>& own) {
    needed.push_back({[this, &own] { return stateOf(watch(own)); }, [&own] { own.invalidate(); }});
  }

 private:
  enum Value { There, Loading, Failed, Damaged };
  template<class T>
  static Value stateOf(const AsyncValue<T>& value) {
    if (value.value) return There;
    if (!value.failed()) return Loading;
    return DatabaseFile::isDamage(value.error) ? Damaged : Failed;
  }

  struct Needed {
    std::function<Value()> state;
    std::function<void()> read;
  };
  bool any(Value state);

  std::vector<Needed> needed;
};

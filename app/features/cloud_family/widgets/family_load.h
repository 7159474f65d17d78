#pragma once
#include <QQmlEngine>

#include "core/state/async_notifier.h"

// Where something about a family stands on its way here. FamilyLoading shows it in the place of what comes.
struct FamilyLoad {
  Q_GADGET
  QML_VALUE_TYPE(familyLoad)
  Q_PROPERTY(bool running MEMBER running)
  Q_PROPERTY(QString failure MEMBER failure)  // why it could not be read
  Q_PROPERTY(bool done READ done)

 public:
  template<class T>
  static FamilyLoad of(const AsyncValue<T>& value) {
    return {value.loading, value.failed() ? reason(value.error) : QString()};
  }
  bool done() const { return !running && failure.isEmpty(); }

  bool running = false;
  QString failure;

 private:
  static QString reason(const std::exception_ptr& error);
};

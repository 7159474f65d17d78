#pragma once
#include "core/navigation/screen_state.h"

enum class ParentingView { today, records, growth };

class ParentingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool today READ today CONSTANT)
  Q_PROPERTY(bool growth READ growth CONSTANT)

 public:
  explicit ParentingScreenState(ParentingView view) : view(view) {}
  bool today() const { return view == ParentingView::today; }
  bool growth() const { return view == ParentingView::growth; }

 private:
  const ParentingView view;
};

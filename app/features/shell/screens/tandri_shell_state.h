#pragma once
#include <array>

#include "core/time/clock.h"
#include "features/shell/screens/shell_shortcuts.h"

// The five tabs, or the onboarding while no care stage is stored.
class TandriShellState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(ScreenState* onboarding READ onboarding NOTIFY changed)
  Q_PROPERTY(int tab READ tab NOTIFY changed)
  Q_PROPERTY(bool tapped READ tapped NOTIFY changed)
  Q_PROPERTY(QString pageKey READ pageKey NOTIFY changed)

 public:
  TandriShellState();

  bool loading();
  bool failed();
  ScreenState* onboarding();  // none once a stage is stored
  int tab();                  // -1 while there are no tabs
  bool tapped();              // something was stored for the baby, and the tap may go on
  QString pageKey();          // whose pages they are: another stage, cloud space or baby has its own
  Q_INVOKABLE void selectTab(int index);
  Q_INVOKABLE ScreenState* page(int index);
  Q_INVOKABLE void retry();

 private:
  std::unique_ptr<ScreenState> makePage(int index);
  bool awaitsFamily();
  QString space();

  std::optional<int> selected;
  QString pagesFor, spaceOfPages;
  std::array<std::unique_ptr<ScreenState>, 5> pages;
  std::unique_ptr<ScreenState> asking;
  Timer patience;  // with the cloud, which may know already what would be asked
  ShellShortcuts shortcuts{this};
};

#pragma once
#include "core/navigation/route.h"

// Placed in an editor's page: while it is `dirty`, the user is asked before the page or the window closes;
// while it is `busy` with saving, both stay, and the window closes afterwards, unless that has `failed` and
// the page says why. The program itself can close the page at any time.
class UnsavedChangesGuard : public BackHandler {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool dirty MEMBER dirty NOTIFY changed)
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)
  Q_PROPERTY(bool failed MEMBER failed NOTIFY changed)
  Q_PROPERTY(bool onlyWindow MEMBER onlyWindow NOTIFY changed)  // the input outlives its page, not the window

 public:
  UnsavedChangesGuard();
  ~UnsavedChangesGuard() override;

  static bool anyDirty();  // to be asked before all pages go at once, as with another stage

 signals:
  void changed();
  void windowCloses();  // the last moment to save what can be saved

 protected:
  bool eventFilter(QObject* closed, QEvent* event) override;

 private:
  Job<> leave(QVariant result);
  void closeAfterwards();

  bool dirty = false, busy = false, failed = false, onlyWindow = false;
  bool asking = false, closesWindow = false;
  QPointer<QWindow> waiting;                  // to be closed
  inline static bool windowMayClose = false;  // one answer speaks for all pages
  inline static std::vector<UnsavedChangesGuard*> all;
};

// Asks the same for a state that lets go of input by itself; whether the input may be discarded.
Job<bool> confirmDiscard();

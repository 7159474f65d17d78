#pragma once
#include <QPointer>
#include <QQmlEngine>
#include <QScopeGuard>
#include <QVariant>

#include "core/async/job.h"
#include "core/l10n/app_text.h"
#include "core/navigation/snack_bars.h"
#include "core/state/provider.h"

class Navigator;
class Route;

// What a view shows and can do. A getter that watches a provider is read again when it changes:
//
//   Q_PROPERTY(bool busy READ busy NOTIFY changed)
//   bool busy() { return watch(appModeProvider).loading; }
//
// Views hear `changed` before any slot does: what a slot works out needs a signal of its own.
//
// A part of a page that is used in several declares its own: `KickStats { id: stats }`.
class ViewState : public QObject, protected Observer {
  Q_OBJECT
  Q_PROPERTY(bool working READ working NOTIFY changed)

 public:
  explicit ViewState(QObject* parent = nullptr) : QObject(parent) {
    connect(&AppText::instance(), &AppText::languageChanged, this, &ViewState::changed);
  }
  virtual SnackBars* snackBars() const;      // the messages of its page
  bool working() const { return underWay; }  // it does something that takes a while

 signals:
  void changed();

 protected:
  void workOut() override;

  // Makes it working() until the returned object goes, also when that is by a failure:
  //   const auto work = startWork();
  [[nodiscard]] auto startWork() {
    ++underWay;
    emit changed();
    return qScopeGuard([self = QPointer(this)] {
      if (!self) return;
      --self->underWay;
      emit self->changed();
    });
  }

 private:
  int underWay = 0;
};

// The state of a whole page, dialog or sheet. `CountingScreenState` belongs to `CountingScreen.qml`, which
// gets it as `required property CountingScreenState screen` and makes none itself.
class ScreenState : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(SnackBars* snackBars READ snackBars CONSTANT)

 public:
  explicit ScreenState(QObject* parent = nullptr) : ViewState(parent) {
    QJSEngine::setObjectOwnership(this, QJSEngine::CppOwnership);  // also when a view asks for it by a call
  }

  SnackBars* snackBars() const override;    // the messages outlive a page; those of a tab or pane are its own
  Route* route() const { return shownBy; }  // none for a page inside another one, such as a tab

  Q_INVOKABLE void close(const QVariant& result = {});  // closes the route that shows this screen

 protected:
  void workOut() override;  // waits until the page is seen

 private:
  friend class Navigator;
  friend class ScreenView;
  void setSeen(bool now);

  bool seen = true, outdated = false;
  Route* shownBy = nullptr;
  QPointer<SnackBars> ownBars;
};

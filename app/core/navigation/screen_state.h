#pragma once
#include <QPointer>
#include <QQmlEngine>
#include <QVariant>

#include "core/l10n/app_text.h"
#include "core/navigation/snack_bars.h"
#include "core/state/provider.h"

class Navigator;
class Route;

// What a screen shows and can do. `CountingScreenState` belongs to `CountingScreen.qml`, which gets it as
// `required property CountingScreenState screen`. A getter that watches a provider is read again when it
// changes:
//
//   Q_PROPERTY(bool busy READ busy NOTIFY changed)
//   bool busy() { return watch(appModeProvider).loading; }
class ScreenState : public QObject, protected Observer {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(SnackBars* snackBars READ snackBars CONSTANT)

 public:
  explicit ScreenState(QObject* parent = nullptr) : QObject(parent) {
    QJSEngine::setObjectOwnership(this, QJSEngine::CppOwnership);  // also when a view asks for it by a call
    connect(&AppText::instance(), &AppText::languageChanged, this, &ScreenState::changed);
  }

  SnackBars* snackBars();                   // the messages outlive a page; those of a tab or pane are its own
  Route* route() const { return shownBy; }  // none for a page inside another one, such as a tab

  Q_INVOKABLE void close(const QVariant& result = {});  // closes the route that shows this screen

 signals:
  void changed();

 protected:
  void workOut() override;

 private:
  friend class Navigator;
  friend class ScreenView;
  Route* shownBy = nullptr;
  QPointer<SnackBars> ownBars;
};

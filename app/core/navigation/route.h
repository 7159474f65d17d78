#pragma once
#include <QQmlComponent>
#include <QQuickItem>

#include "core/async/job.h"
#include "core/navigation/screen_state.h"

class Navigator;

// One entry of the navigator's stack: a page, a dialog or a sheet. It is closed by identity, and its result
// reaches whoever opened it; closing without a value gives an invalid QVariant.
class Route : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("routes are made by the navigator")
  Q_PROPERTY(Kind kind MEMBER kind CONSTANT)
  Q_PROPERTY(QString name MEMBER name CONSTANT)
  Q_PROPERTY(bool dismissible MEMBER dismissible CONSTANT)
  Q_PROPERTY(ScreenState* screen READ screen CONSTANT)
  Q_PROPERTY(QQmlComponent* content READ content CONSTANT)
  Q_PROPERTY(QVariantMap contentProperties MEMBER contentProperties CONSTANT)
  Q_PROPERTY(bool top READ top NOTIFY placeChanged)
  Q_PROPERTY(bool covered READ covered NOTIFY placeChanged)
  Q_PROPERTY(bool hidden READ hidden NOTIFY placeChanged)
  Q_PROPERTY(bool first READ first NOTIFY placeChanged)
  Q_PROPERTY(bool closing READ closing NOTIFY closed)

 public:
  enum Kind { Page, Dialog, Sheet };
  Q_ENUM(Kind)

  struct Options {
    QString name = {};
    bool dismissible = true;  // a click beside a dialog or sheet, or Escape, closes it without a result
    bool follows = false;     // a page that has just closed: what lies below is not seen in between
  };

  ~Route() override;

  const Kind kind;
  const QString name;
  const bool dismissible;

  ScreenState* screen() const { return state.get(); }
  QQmlComponent* content() const { return component; }  // in place of a screen: a part of another view
  bool top() const { return isTop; }                    // nothing lies above it, dialogs included
  bool covered() const { return isCovered; }            // another page lies above it
  bool hidden() const { return isHidden; }              // that page has come in: nothing of this one is seen
  bool first() const { return isFirst; }                // nothing lies below it: there is no way back
  bool closing() const { return isClosing; }            // it has its result and only plays its exit

  Q_INVOKABLE void close(const QVariant& result = {});  // by the program: nothing can refuse it
  Q_INVOKABLE void back(const QVariant& result = {});   // by the user: a BackHandler in the view comes first
  Q_INVOKABLE void dismiss();                           // by a click beside it
  Q_INVOKABLE void escape();                            // by Escape, which no control had a use for

  Q_INVOKABLE void entered();  // its animation has ended
  Q_INVOKABLE void exited();

  void setView(QQuickItem* item) { view = item; }

 signals:
  void placeChanged();
  void closed(const QVariant& result);
  void dropped();  // its view can go, and it goes itself right after

 private:
  friend class Navigator;
  Route(Navigator* navigator, Kind kind, Options options);

  Navigator* const navigator;
  bool isTop = false, isCovered = false, isHidden = false, isFirst = false, isEntered = false,
       isClosing = false;

  std::unique_ptr<ScreenState> state;
  QPointer<QQmlComponent> component;
  QVariantMap contentProperties;
  QPointer<QQuickItem> view;
  Completer<QVariant> result;
};

// Placed in a view, it takes the user's back action while it is enabled and visible, even when the view
// around it is disabled. The innermost one wins.
class BackHandler : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 signals:
  void backRequested(const QVariant& result);  // what the route would have been closed with
};

#pragma once
#include "core/navigation/route.h"

// The one stack of pages, dialogs and sheets. Stack and results change at once; a closed route lives on until
// its exit animation has ended.
class Navigator : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(SnackBars* snackBars READ snackBars CONSTANT)

 public:
  explicit Navigator(QObject* parent) : QObject(parent), outer(std::exchange(current, this)) {}
  ~Navigator() override;
  static Navigator& instance() { return *current; }
  static Navigator* create(QQmlEngine*, QJSEngine*);

  // A screen's state brings its view: `CountingScreenState` shows `CountingScreen.qml`.
  //   const QVariant answer = co_await navigator.push(std::make_unique<CountingScreenState>(mode));
  Job<QVariant> push(std::unique_ptr<ScreenState> screen, Route::Options options = {});
  Job<QVariant> showDialog(std::unique_ptr<ScreenState> screen, Route::Options options = {});
  Job<QVariant> showSheet(std::unique_ptr<ScreenState> screen, Route::Options options = {});
  Job<QVariant> replace(Route* route, std::unique_ptr<ScreenState> screen, Route::Options options = {});

  // A page or dialog whose answer has a type; none when it is dismissed.
  template<class T>
  Job<std::optional<T>> askPage(std::unique_ptr<ScreenState> screen) {
    const QVariant answer = co_await push(std::move(screen));
    co_return answer.isValid() ? std::optional(answer.value<T>()) : std::nullopt;
  }
  template<class T>
  Job<std::optional<T>> askDialog(std::unique_ptr<ScreenState> screen) {
    const QVariant answer = co_await showDialog(std::move(screen));
    co_return answer.isValid() ? std::optional(answer.value<T>()) : std::nullopt;
  }

  // For views that open a part of themselves, such as a select's list. It closes when its opener goes.
  Q_INVOKABLE Route* openDialog(QQmlComponent* content, QQuickItem* opener,
                                const QVariantMap& properties = {});
  Q_INVOKABLE Route* openSheet(QQmlComponent* content, QQuickItem* opener,
                               const QVariantMap& properties = {});

  Q_INVOKABLE void back();                              // the user's back action, on the top-most route
  Q_INVOKABLE static Route* routeOf(QQuickItem* item);  // the route that shows this item

  // The oldest first, without those that only play their exit. The first page is never closed.
  const std::vector<Route*>& routes() const { return stack; }
  SnackBars* snackBars() { return &bars; }  // messages that outlive the page that gives them

 signals:  // for observers of the stack
  void pushed(Route* route);
  void removed(Route* route);
  void replaced(Route* before, Route* now);

 private:
  friend class Route;
  Route* make(Route::Kind kind, std::unique_ptr<ScreenState> screen, Route::Options options);
  Job<QVariant> open(Route* route);
  Route* openPart(Route::Kind kind, QQmlComponent* content, QQuickItem* opener,
                  const QVariantMap& properties);
  void close(Route* route, const QVariant& result);
  void finish(Route* route, const QVariant& result);
  void updatePlaces();

  inline static Navigator* current = nullptr;
  Navigator* const outer;
  SnackBars bars;
  std::vector<Route*> stack;
};

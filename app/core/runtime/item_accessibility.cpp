// What Qt 6.4 leaves out: a screen reader learns which items are disabled, and its press clicks a button.
#include <QtQuick/private/qaccessiblequickitem_p.h>
#include <QtQuick/private/qquickitem_p.h>
#include <QCoreApplication>

class ItemAccessibility : public QAccessibleQuickItem {
 public:
  using QAccessibleQuickItem::QAccessibleQuickItem;

  QAccessible::State state() const override {
    auto state = QAccessibleQuickItem::state();
    state.disabled = !static_cast<QQuickItem*>(object())->isEnabled();
    return state;
  }

  void doAction(const QString& name) override {
    if (state().disabled) return;
    const bool click = name == pressAction() || name == toggleAction();
    if (!click || !QMetaObject::invokeMethod(object(), "clicked")) QAccessibleQuickItem::doAction(name);
  }
};

static QAccessibleInterface* makeInterface(const QString&, QObject* object) {
  auto* item = qobject_cast<QQuickItem*>(object);
  return item && QQuickItemPrivate::get(item)->isAccessible ? new ItemAccessibility(item) : nullptr;
}

static void install() { QAccessible::installFactory(makeInterface); }
Q_COREAPP_STARTUP_FUNCTION(install)

// What Qt 6.4 leaves out: a screen reader learns which items are disabled, what kind of button it meets,
// whether that is on and what it has unfolded, and how far a progress bar is; its press clicks a button; it
// reads the line and the word to which the caret moves; and an input that masks its text tells its name, but
// not the text.
#include <QtGui/private/qguiapplication_p.h>
#include <QtQuick/private/qaccessiblequickitem_p.h>
#include <QtQuick/private/qquickitem_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>
#include <QCoreApplication>
#include <QTextBoundaryFinder>

class ItemAccessibility : public QAccessibleQuickItem {
 public:
  explicit ItemAccessibility(QQuickItem* item)
      : QAccessibleQuickItem(item), isButton(item->inherits("QQuickAbstractButton")) {}

  QAccessible::Role role() const override {
    const QVariant own = isButton ? object()->property("role") : QVariant();  // of a TapArea
    return own.isValid() ? QAccessible::Role(own.toInt()) : QAccessibleQuickItem::role();
  }

  using QAccessibleQuickItem::text;
  QString text(QAccessible::Text kind) const override {
    const bool masked = QAccessibleQuickItem::state().passwordEdit;
    if (masked && kind == QAccessible::Value) return object()->property("displayText").toString();
    if (masked && kind == QAccessible::Name) return object()->property("spokenName").toString();
    return QAccessibleQuickItem::text(kind);
  }

  QAccessible::State state() const override {
    auto state = QAccessibleQuickItem::state();
    state.disabled = !static_cast<QQuickItem*>(object())->isEnabled();
    const QVariant toggled = isButton ? object()->property("toggled") : QVariant();
    if (toggled.isValid()) {
      state.checkable = true;
      state.checked = toggled.toBool();
      state.checkStateMixed = toggled.isNull();
    }
    const QVariant unfolded = isButton ? object()->property("unfolded") : QVariant();
    if (unfolded.isValid()) {
      state.expandable = true;
      state.expanded = unfolded.toBool();
      state.collapsed = !state.expanded;
    }
    return state;
  }

  // In an input of one line, Qt looks for ever for where the last word ends, or a blank at the beginning.
  QString textAtOffset(int offset, QAccessible::TextBoundaryType unit, int* start, int* end) const override {
    const int last = characterCount();
    if (textDocument() || last == 0 || offset > last || unit > QAccessible::SentenceBoundary)
      return QAccessibleQuickItem::textAtOffset(offset, unit, start, end);
    const QString line = QAccessibleQuickItem::text(0, last);
    QTextBoundaryFinder finder(unit == QAccessible::CharBoundary   ? QTextBoundaryFinder::Grapheme
                               : unit == QAccessible::WordBoundary ? QTextBoundaryFinder::Word
                                                                   : QTextBoundaryFinder::Sentence,
                               line);
    const auto inside = [&](int place) {
      finder.setPosition(place);
      return !(finder.boundaryReasons() &
               (QTextBoundaryFinder::StartOfItem | QTextBoundaryFinder::EndOfItem));
    };
    *start = offset < 0 ? last : offset;
    if (*start == last && unit != QAccessible::CharBoundary) --*start;  // the last word, but no letter
    *end = std::min(*start + 1, last);
    while (*start > 0 && inside(*start)) --*start;
    while (*end < last && inside(*end)) ++*end;
    return line.mid(*start, *end - *start);
  }

  // Orca says only what has attributes, even if there are none.
  QString attributes(int, int* start, int* end) const override {
    *start = 0;
    *end = characterCount();
    return {};
  }

  void doAction(const QString& name) override {
    if (state().disabled) return;
    const bool click = name == pressAction() || name == toggleAction();
    if (!click || !QMetaObject::invokeMethod(object(), "clicked")) QAccessibleQuickItem::doAction(name);
  }

  void* interface_cast(QAccessible::InterfaceType type) override {
    if (type == QAccessible::ValueInterface && role() == QAccessible::ProgressBar)
      return static_cast<QAccessibleValueInterface*>(this);
    return QAccessibleQuickItem::interface_cast(type);
  }

 private:
  const bool isButton;
};

static QAccessibleInterface* makeInterface(const QString&, QObject* object) {
  auto* item = qobject_cast<QQuickItem*>(object);
  return item && QQuickItemPrivate::get(item)->isAccessible ? new ItemAccessibility(item) : nullptr;
}

// When a page is deleted, Qt tells that what lies on it appears: a reader would say each empty notice.
static void tell(QAccessibleEvent* event) {
  const auto* const item = qobject_cast<QQuickItem*>(event->object());
  if (event->type() == QAccessible::ObjectShow && item && !item->window()) return;
  const auto* const desktop = QGuiApplicationPrivate::platformIntegration();
  if (auto* const reader = desktop ? desktop->accessibility() : nullptr)
    reader->notifyAccessibilityUpdate(event);
}

static void install() {
  QAccessible::installFactory(makeInterface);
  QAccessible::installUpdateHandler(tell);
}
Q_COREAPP_STARTUP_FUNCTION(install)

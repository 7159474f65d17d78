/*
 * Finds the name by which other programs can refer to the window that has the focus. Under X11 it
 * is the window's id in hexadecimal. Under Wayland the constructor waits for two roundtrips: in
 * the first, found() binds an exporter, and in the second, named() writes the handle into the
 * text. Without a window or an exporter the text stays empty.
 */
#include "ui/dialogs/window_name.h"

#include <qpa/qplatformnativeinterface.h>
#include <wayland-client.h>
#include <QGuiApplication>
#include <QWindow>
#include <cstring>

// --- The protocol by which a window gets a name under Wayland. Desktops know its first or second version,
// which differ in nothing but their names.

static const wl_interface* noObjects[]{nullptr};
// Positions in the request tables below, which must keep this order.
static constexpr int destroyRequest = 0, exportRequest = 1;

static const wl_message exportedRequests[]{{"destroy", "", noObjects}};
static const wl_message exportedEvents[]{{"handle", "s", noObjects}};
static const wl_interface exportedInterface{"zxdg_exported", 1, 1, exportedRequests, 1, exportedEvents};

static const wl_interface* exportObjects[]{&exportedInterface, &wl_surface_interface};
// "no" stands for a new object and an existing one, whose interfaces exportObjects lists in the
// same order.
static const wl_message exporterRequests[]{{"destroy", "", noObjects}, {"export", "no", exportObjects}};
static const wl_interface exporterInterfaces[]{{"zxdg_exporter_v2", 1, 2, exporterRequests, 0, nullptr},
                                               {"zxdg_exporter_v1", 1, 2, exporterRequests, 0, nullptr}};

// The second call frees only our side, so the compositor has to be told first.
static void destroy(wl_proxy* object) {
  wl_proxy_marshal(object, destroyRequest);
  wl_proxy_destroy(object);
}

static void found(void* exporter, wl_registry* registry, uint32_t number, const char* name, uint32_t) {
  auto& known = *static_cast<wl_proxy**>(exporter);
  // Once one is bound, further matches are passed over, so the version announced first wins.
  for (const auto& interface : exporterInterfaces)
    if (!known && !std::strcmp(name, interface.name))
      known = static_cast<wl_proxy*>(wl_registry_bind(registry, number, &interface, 1));
}

static void named(void* text, wl_proxy*, const char* handle) {
  *static_cast<QString*>(text) = "wayland:" + QString::fromUtf8(handle);
}

// ---

WindowName::WindowName() {
  auto* const window = QGuiApplication::focusWindow();
  if (!window) return;
  if (QGuiApplication::platformName() == "xcb") text = "x11:" + QString::number(window->winId(), 16);
  if (!QGuiApplication::platformName().startsWith("wayland")) return;

  auto* const native = QGuiApplication::platformNativeInterface();
  auto* const display = static_cast<wl_display*>(native->nativeResourceForIntegration("wl_display"));
  void* const surface = native->nativeResourceForWindow("surface", window);
  if (!display || !surface) return;

  // The answers come in a queue of their own: nothing else happens meanwhile.
  wl_event_queue* const queue = wl_display_create_queue(display);
  // The registry takes over the queue of the proxy that creates it. A wrapper carries ours, so the
  // display itself keeps its own.
  auto* const asking = static_cast<wl_proxy*>(wl_proxy_create_wrapper(display));
  wl_proxy_set_queue(asking, queue);
  wl_registry* const registry = wl_display_get_registry(reinterpret_cast<wl_display*>(asking));
  wl_proxy_wrapper_destroy(asking);

  wl_proxy* exporter = nullptr;
  static constexpr wl_registry_listener globals{found, [](void*, wl_registry*, uint32_t) {}};
  wl_registry_add_listener(registry, &globals, &exporter);
  wl_display_roundtrip_queue(display, queue);
  if (exporter) {
    exported = wl_proxy_marshal_constructor(exporter, exportRequest, &exportedInterface, nullptr, surface);
    // One function for each event of the interface, in its order. The array is static because the
    // proxy keeps the pointer beyond this constructor.
    static void (*events[])() = {reinterpret_cast<void (*)()>(named)};
    wl_proxy_add_listener(exported, events, &text);
    wl_display_roundtrip_queue(display, queue);
    // This object outlives the queue, so it moves to the default one before ours is destroyed.
    wl_proxy_set_queue(exported, nullptr);
    destroy(exporter);
  }
  wl_registry_destroy(registry);
  wl_event_queue_destroy(queue);
}

WindowName::~WindowName() {
  if (exported) destroy(exported);
}

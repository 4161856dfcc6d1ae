#include "platform/window_system.h"

#include <xcb/xcb.h>

#include <QGuiApplication>
#include <cstdlib>

namespace tavrel {

bool is_offscreen() {
    return QGuiApplication::platformName() == "offscreen";
}

bool is_on_wayland() {
    return QGuiApplication::platformName().startsWith("wayland"); // each way to draw has its name
}

bool has_window_manager() {
    auto* const x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    xcb_connection_t* const server = x11 ? x11->connection() : nullptr;
    if (!server) {
        return true;
    }
    // Only one client may ask for what others want of their windows.
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(server)).data->root;
    auto* const told =
        xcb_get_window_attributes_reply(server, xcb_get_window_attributes(server, root), nullptr);
    const bool managed =
        !told || (told->all_event_masks & XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT) != 0;
    std::free(told);
    return managed;
}

} // namespace tavrel

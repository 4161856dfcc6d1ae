#include "platform/window_system.h"

#include <QGuiApplication>

namespace tavrel {

bool is_offscreen() {
    return QGuiApplication::platformName() == "offscreen";
}

bool is_on_wayland() {
    return QGuiApplication::platformName().startsWith("wayland"); // each way to draw has its name
}

} // namespace tavrel

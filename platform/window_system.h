#pragma once

namespace tavrel {

/// Whether windows are drawn in memory, as for tests and the workbench: there are no panels, no
/// keys and no ears.
bool is_offscreen();

/// Whether Wayland shows the windows. It tells neither where they stand nor what panels leave free,
/// and only one that fills its screen may choose which.
bool is_on_wayland();

/// Whether somebody sees to the size and the frame of windows. Under X11 that may be nobody.
bool has_window_manager();

} // namespace tavrel

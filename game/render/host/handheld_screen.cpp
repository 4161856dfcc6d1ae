/*
 * Empties its host for the area, has show() fill the layers, then returns them placed.
 */
#include "game/render/host/handheld_screen.h"

#include "game/options/options.h"

namespace tavrel {

ScreenFrame HandheldScreen::frame(Size area) {
    host_.begin(area, options_.screen_fill);
    show(host_);
    return host_.frame();
}

} // namespace tavrel

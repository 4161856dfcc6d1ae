/*
 * Splits the window between the picture of the running screen and the touch pad, and composes the
 * frame from the screen's layers. Pixel size, pad visibility and the fill option form a layout;
 * lay_out() turns it into areas and gives the pad its place, and frame() calls it only when the
 * layout differs from the last one. Touches are heard twice: once to count the taps that reveal
 * the pad, once to press its buttons.
 */
#include "services/game_frame.h"

#include <cmath>

#include "game/options/options.h"
#include "game/render/host/screen_host.h"
#include "services/input_runtime.h"

namespace tavrel {

namespace {

/// A layer moved to its place in the window and cut to the part that its screen has there.
Layer moved(Layer layer, const RectF& part) {
    layer.x += part.x;
    layer.y += part.y;
    if (!layer.clip.empty()) {
        layer.clip.x += part.x;
        layer.clip.y += part.y;
    }
    // The shift comes first, because the part is given in the window's coordinates.
    layer.clip = overlap(layer.seen(), part);
    return layer;
}

} // namespace

Gen2GameFrame::Areas Gen2GameFrame::split(Size area, bool controls_shown, bool expanded,
                                          int notch) {
    const double width = area.width, height = area.height;
    if (!controls_shown || area.width >= area.height) {
        return {{0, 0, width, height}, {0, 0, width, height}};
    }
    // In a window of 1080 by 2340, 2340 * 0.56 = 1310.4 is cut to 1310 rows. Expanded, the screen
    // takes all of them and the pad the other 1030; framed, what the whole factor leaves over
    // below the picture goes to the pad too.
    Size screen{area.width, static_cast<int>(height * (1 - PORTRAIT_CONTROL_SHARE))};
    const int top = expanded ? 0 : notch;
    if (!expanded) {
        const int fit = ScreenHost::fit_factor({screen.width, screen.height - top});
        screen = {ScreenHost::WIDTH * fit, ScreenHost::HEIGHT * fit};
    }
    const double bottom = top + screen.height;
    return {{(width - screen.width) / 2, double(top), double(screen.width), double(screen.height)},
            {0, bottom, width, height - bottom}};
}

Gen2GameFrame::Gen2GameFrame(App& app, Gen2InputRuntime& input, InputChain& chain,
                             const Gen2Options& options)
    : app_(app), input_(input), options_(options), pad_(input.touch()) {
    taps_heard_ = chain.arrived.connect([this](const InputEvent& event) {
        if (event.kind != InputKind::TOUCH || !event.pressed) {
            return;
        }
        // Noted before the tap is counted, since that tap may show the pad, and its finger would
        // then seem to have seen the buttons.
        finger_saw_pad_ = pad_.visible();
        if (taps_.tap({event.x, event.y}, now_)) {
            input_.reveal_touch_controls();
        }
    });
    pad_pressed_ = chain.attach(InputStage::FOCUS, [this](const InputEvent& event) {
        const bool only_reveals =
            event.kind == InputKind::TOUCH && event.pressed && !finger_saw_pad_;
        return !only_reveals && pad_.handle_event(event);
    });
    // A second finger may follow before the next picture, and finds the buttons where that has
    // them.
    pad_shown_ = input.touch().touch_controls_changed.connect([this](bool shown) {
        lay_out({layout_.window, shown, options_.screen_fill});
    });
}

void Gen2GameFrame::set_window(const Gen2TouchPad::Place& window) {
    window_ = window;
    // The layout in pixels may be unchanged while the units per pixel are not, which frame() would
    // not notice.
    lay_out(layout_);
}

void Gen2GameFrame::lay_out(const Layout& layout) {
    layout_ = layout;
    if (layout.window.width <= 0 || layout.window.height <= 0) {
        return;
    }
    const double units = window_.window.width / layout.window.width;
    // Rounded up so that no partly covered row is used: 540 units over 1080 pixels make 0.5, and a
    // top of 40.25 units gives 80.5, so 81 rows. A width of 0 units means no notch, not a division
    // by zero.
    const int notch = units > 0 ? static_cast<int>(std::ceil(window_.top / units)) : 0;
    areas_ = split(layout.window, layout.controls_shown, layout.expanded, notch);
    const RectF& controls = areas_.controls;
    Gen2TouchPad::Place place = window_;
    place.pad = {controls.x * units, controls.y * units, controls.width * units,
                 controls.height * units};
    pad_.set_place(place);
}

ScreenFrame Gen2GameFrame::frame(Size window) {
    const Layout layout{window, input_.touch().touch_controls_shown(), options_.screen_fill};
    if (layout != layout_) {
        lay_out(layout);
    }
    // Centring can leave half a pixel: a picture 960 wide in a window of 1081 starts at 60.5, and
    // is put at 60.
    const RectF part{std::floor(areas_.screen.x), areas_.screen.y, areas_.screen.width,
                     areas_.screen.height};
    ScreenFrame shown = app_.frame({static_cast<int>(part.width), static_cast<int>(part.height)});
    if (shown.width == window.width && shown.height == window.height) {
        return shown;
    }
    ScreenFrame whole{window.width, window.height, shown.background, {}};
    for (Layer& layer : shown.layers) {
        if (!layer.picture) {
            continue;
        }
        layer = moved(std::move(layer), part);
        if (!layer.clip.empty()) {
            whole.layers.push_back(std::move(layer));
        }
    }
    return whole;
}

} // namespace tavrel

/*
 * Runs a touch pad in edit mode over a sheet: pointer events go into the pad, its shapes come out
 * for drawing, and size and opacity are written straight into the layout of the options. The pad
 * lives from construction until end(), and the methods that use it check for it, so late calls do
 * no harm. Redraws of the pad and new slider values both surface as changed().
 */
#include "game/launcher/settings/touch_layout_model.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "game/launcher/kit/touch_shapes.h"
#include "services/game_frame.h"

namespace tavrel {

namespace {

// Rounded, not cut: 0.29 * 100 falls just short of 29 as a double and would become 28.
int in_steps(double value) {
    return static_cast<int>(std::lround(value * TouchLayoutModel::STEPS));
}

// The cast keeps the fraction, so 85 steps give 0.85 and not 0. Numbers out of range end at the
// nearer limit.
double from_steps(int steps, double low, double high) {
    return std::clamp(static_cast<double>(steps) / TouchLayoutModel::STEPS, low, high);
}

} // namespace

TouchLayoutModel::TouchLayoutModel(TouchControls& controls, Gen2Options& options,
                                   std::function<void()> closed)
    : options_(options),
      layout_(options.touch_layout),
      pad_(std::make_unique<Gen2TouchPad>(controls)),
      closed_(std::move(closed)) {
    pad_->set_edit_mode(true);
    redraw_ = pad_->redraw.connect([this] { Q_EMIT changed(); });
}

void TouchLayoutModel::place(qreal width, qreal height, const QRectF& free, qreal pixels) {
    const Size window{static_cast<int>(std::lround(width * pixels)),
                      static_cast<int>(std::lround(height * pixels))};
    if (!pad_ || window.width <= 0 || window.height <= 0) {
        return;
    }
    // A notch that covers part of a pixel row takes the whole row: 20.3 points at 2 pixels each
    // are 40.6, hence 41.
    const int notch = static_cast<int>(std::ceil(free.top() * pixels));
    const RectF area = Gen2GameFrame::split(window, true, options_.screen_fill, notch).controls;
    // The split was made in pixels and goes back to points here. The pad wants margins where
    // `free` has edges: with a width of 400 and a right edge at 390, the margin is 10.
    pad_->set_place(
        {.pad = {area.x / pixels, area.y / pixels, area.width / pixels, area.height / pixels},
         .window = {width, height},
         .left = free.left(),
         .top = free.top(),
         .right = width - free.right(),
         .bottom = height - free.bottom()});
}

bool TouchLayoutModel::point(InputKind kind, bool pressed, qreal x, qreal y) {
    return pad_ &&
           pad_->handle_event({.kind = kind, .code = 1, .pressed = pressed, .x = x, .y = y});
}

qreal TouchLayoutModel::clearPlace(const QSizeF& bar, const QRectF& room) const {
    std::vector<QRectF> buttons;
    std::vector<qreal> places{room.top()};
    for (const Gen2TouchPad::Shape& shape :
         pad_ ? pad_->shapes() : std::vector<Gen2TouchPad::Shape>()) {
        const RectF& pad = pad_->place().pad;
        buttons.emplace_back(pad.x + shape.area.x, pad.y + shape.area.y, shape.area.width,
                             shape.area.height);
        places.push_back(buttons.back().bottom() + 1);
    }
    // Only the top of the room and the places just below a button are worth trying, from the top
    // down. With a button from 20 to 80 and a bar 40 high, 0 is blocked and 81 comes next.
    std::ranges::sort(places);
    for (const qreal top : places) {
        const QRectF there(QPointF(room.center().x() - bar.width() / 2, top), bar);
        if (room.contains(there) && std::ranges::none_of(buttons, [&](const QRectF& button) {
                return button.intersects(there);
            })) {
            return top;
        }
    }
    return room.top();
}

void TouchLayoutModel::end() {
    if (pad_) {
        // The connection ends before the pad that it listens to is gone. A second call finds no
        // pad, so closed_() runs once.
        redraw_.end();
        pad_.reset();
        closed_();
    }
}

int TouchLayoutModel::size() const {
    return in_steps(layout_.scale);
}

void TouchLayoutModel::set_size(int hundredths) {
    layout_.scale = from_steps(hundredths, VellTouchLayout::MIN_SCALE, VellTouchLayout::MAX_SCALE);
    Q_EMIT changed();
}

int TouchLayoutModel::opacity() const {
    return in_steps(layout_.opacity);
}

void TouchLayoutModel::set_opacity(int hundredths) {
    layout_.opacity =
        from_steps(hundredths, VellTouchLayout::MIN_OPACITY, VellTouchLayout::MAX_OPACITY);
    Q_EMIT changed();
}

QVariantList TouchLayoutModel::shapes() const {
    return pad_ ? touch_shapes(*pad_) : QVariantList();
}

} // namespace tavrel

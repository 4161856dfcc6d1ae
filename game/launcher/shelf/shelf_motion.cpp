/*
 * Works out where each cartridge of the ring stands. scroll_ is the index in the middle, with a
 * fraction while moving; selecting, dragging and letting go change it at once or through a slide
 * that advance() carries on. selected_ changes at once in select(), but after a drag only on
 * release. places() derives position, size, opacity and layer afresh from scroll_ and stage_, and
 * taps are tested against those same places.
 */
#include "game/launcher/shelf/shelf_motion.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/core/wrapped.h"

namespace tavrel {

namespace {

constexpr double SLIDE_SECONDS = 0.3;

// In widths of the cartridge in the middle.
constexpr double SIDE = 0.56;         ///< a neighbour's width
constexpr double GAP = 0.18;          ///< between the middle one and a neighbour
constexpr double NARROW_SHARE = 0.62; ///< of a narrow stage's width for the middle one

constexpr double COMFORT = 200; ///< pixels: a middle one below this takes the narrow share
constexpr double MAX_HEIGHT = 430;
constexpr double HEIGHT_SHARE = 0.88; ///< of the stage

constexpr double EXILE = 2.6;   ///< how much faster a cartridge leaves beyond a neighbour's place
constexpr double VANISH = 1.34; ///< places from the middle where none is seen any more
constexpr double FADE = VANISH - 1;

/// The rest of a division that is never negative.
double turned(double value, int count) {
    // floor() rounds down for negatives too, so turned(-1, 5) is 4; count must not be 0.
    return value - std::floor(value / count) * count;
}

} // namespace

// Members are initialised in the order of their declaration: count_, then selected_, then scroll_,
// each of which needs the one before.
ShelfMotion::ShelfMotion(int count, int selected)
    : count_(std::max(count, 0)),
      selected_(selected >= 0 && selected < count_ ? selected : 0),
      scroll_(selected_) {}

void ShelfMotion::set_stage(SizeF stage) {
    stage_ = stage;
}

double ShelfMotion::distance_to(int index) const {
    const double half = count_ / 2.0;
    // Five cartridges, scroll 0, index 4: 6.5 turns to 1.5, less 2.5 is -1, one place to the left.
    // In an even ring the one opposite counts as left.
    return turned(index - scroll_ + half, count_) - half;
}

bool ShelfMotion::select(int index, bool animated) {
    if (count_ == 0 || wrapped(index, count_) == selected_) {
        return false;
    }
    selected_ = wrapped(index, count_);
    // The target may lie past the ends: from 4 of 5 to index 0 the distance is 1, so it slides on
    // to 5 and not back through the ring.
    slide_to(std::round(scroll_ + distance_to(selected_)));
    if (!animated || stage_.width <= 0) {
        scroll_ = slide_->to;
        slide_.reset();
    }
    return true;
}

void ShelfMotion::slide_to(double scroll) {
    slide_ = Slide{scroll_, scroll};
}

bool ShelfMotion::advance(double seconds) {
    if (!slide_) {
        return false;
    }
    slide_->elapsed += seconds;
    if (slide_->elapsed >= SLIDE_SECONDS) {
        scroll_ = slide_->to;
        slide_.reset();
    } else {
        const double left = 1 - slide_->elapsed / SLIDE_SECONDS;
        // Fast at first, then slowing: after half the time 0.5 cubed, an eighth of the way, is
        // left.
        scroll_ = slide_->to + (slide_->from - slide_->to) * left * left * left;
    }
    return true;
}

// Pointer.

void ShelfMotion::grab(double x) {
    grabbed_ = true;
    grab_scroll_ = scroll_;
    grab_x_ = last_x_ = x;
    travel_ = 0;
    slide_.reset();
}

void ShelfMotion::drag(double x) {
    if (grabbed_) {
        // Sums the movements, so 5 pixels out and 5 back make 10, more than TAP allows.
        travel_ += std::abs(x - last_x_);
        last_x_ = x;
        // Measured from the grab, not step by step, so errors do not add up; one stride of the
        // pointer is one place. The lower bound avoids dividing by 0 on an empty stage.
        scroll_ = grab_scroll_ - (x - grab_x_) / std::max(stride(), 1.0);
    }
}

std::optional<int> ShelfMotion::let_go(PointF at) {
    if (!grabbed_ || count_ == 0) {
        grabbed_ = false;
        return std::nullopt;
    }
    grabbed_ = false;
    const std::optional<int> tapped = travel_ <= TAP ? cartridge_at(at) : std::nullopt;
    if (tapped) {
        // The press may have caught the shelf on its way, or the finger trembled.
        slide_to(std::round(scroll_ + distance_to(selected_)));
    } else {
        settle();
    }
    return tapped;
}

void ShelfMotion::drop() {
    if (std::exchange(grabbed_, false) && count_ > 0) {
        settle();
    }
}

void ShelfMotion::settle() {
    const double nearest = std::round(scroll_);
    selected_ = static_cast<int>(turned(nearest, count_));
    // Drops whole turns, which distance_to() does not notice: of 5, scroll 5.8 rounds to 6,
    // selects 1 and becomes 0.8 before it slides to 1.
    scroll_ += selected_ - nearest;
    slide_to(selected_);
}

std::optional<int> ShelfMotion::cartridge_at(PointF at) const {
    const std::vector<CartridgePlace> places = this->places();
    std::optional<int> found;
    for (int i = 0; i < static_cast<int>(places.size()); ++i) {
        if (places[i].opacity > 0 && places[i].area.contains(at) &&
            (!found || places[i].layer > places[*found].layer)) {
            found = i;
        }
    }
    return found;
}

// Places.

SizeF ShelfMotion::middle_size() const {
    const double height =
        std::min(std::clamp(stage_.height * HEIGHT_SHARE, MIN_HEIGHT, MAX_HEIGHT), stage_.height);
    // The middle one, two gaps and two neighbours make 2.48 widths. A stage 400 wide would give
    // 161, under COMFORT, so the middle one may take 248 and the neighbours run over the edges.
    double fitted = stage_.width / (1 + 2 * (GAP + SIDE));
    if (fitted < COMFORT) {
        fitted = std::max(fitted, stage_.width * NARROW_SHARE);
    }
    const double width = std::min(height * ASPECT, fitted);
    return {width, width / ASPECT};
}

double ShelfMotion::stride() const {
    return middle_size().width * (0.5 + GAP + SIDE * 0.5);
}

std::vector<CartridgePlace> ShelfMotion::places() const {
    std::vector<CartridgePlace> places;
    if (stage_.width <= 0 || stage_.height <= 0) {
        return places;
    }
    const SizeF middle = middle_size();
    for (int i = 0; i < count_; ++i) {
        CartridgePlace place;
        place.slot = distance_to(i);
        const double reach = std::abs(place.slot);
        const double scale = 1 - (1 - SIDE) * std::min(reach, 1.0);
        // Beyond a neighbour's place the way out grows faster: a reach of 1.2 stands 1.52 strides
        // out, at opacity 0.41.
        const double outward = reach <= 1 ? reach : 1 + (reach - 1) * EXILE;
        const double centre = stage_.width / 2 + std::copysign(outward * stride(), place.slot);
        place.area.width = middle.width * scale;
        place.area.height = middle.height * scale;
        place.area.x = centre - place.area.width / 2;
        place.area.y = (stage_.height - place.area.height) / 2;
        place.opacity = std::clamp((VANISH - reach) / FADE, 0.0, 1.0);
        places.push_back(place);
    }
    // Needs all slots first. The nearer the middle, the more cartridges lie farther out and the
    // higher the layer; equal distances share one.
    for (CartridgePlace& place : places) {
        place.layer = static_cast<int>(std::ranges::count_if(places, [&](const auto& other) {
            return std::abs(other.slot) > std::abs(place.slot);
        }));
    }
    return places;
}

} // namespace tavrel

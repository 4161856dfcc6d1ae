/*
 * Draws stamps of shades onto pictures and stacks them into layers for the screen. Stamps refer to
 * pixels they do not own, and put() turns them into colours, taking the mean when a pixel stands
 * for several. A LayerStack draws into the ground as long as that gives the right result;
 * otherwise add() collects stamps until their kind or clip changes, and flush() makes one layer of
 * them. At the end, take() flushes the rest and hands everything over, which uses the stack up.
 */
#include "game/render/world/stamps.h"

#include <algorithm>

#include "game/core/handheld.h"

namespace tavrel {
namespace {

// An empty first area must not count, or bounds that start as Rect{} would always reach to the
// point (0, 0).
Rect united(const Rect& a, const Rect& b) {
    if (a.empty()) {
        return b;
    }
    const int x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.width, b.x + b.width) - x,
            std::max(a.y + a.height, b.y + b.height) - y};
}

Rect clipped(const Stamp& stamp) {
    return stamp.clip.empty() ? stamp.area() : overlap(stamp.area(), stamp.clip);
}

RectF as_clip(const Rect& area) {
    return {static_cast<double>(area.x), static_cast<double>(area.y),
            static_cast<double>(area.width), static_cast<double>(area.height)};
}

// Goes through the picture's pixels rather than the stamp's, and gathers for each the part of its
// square that the stamp covers.
void put_shrunk(Picture& picture, Point corner, const Stamp& stamp, int side) {
    const Rect seen =
        overlap(clipped(stamp), {corner.x, corner.y, picture.width * side, picture.height * side});
    if (!stamp.shades || seen.empty()) {
        return;
    }
    // Each pixel becomes the mean of what it stands for; where the stamp is clear it stays as it
    // was.
    const int all = side * side;
    for (int top = (seen.y - corner.y) / side; top * side < seen.y + seen.height - corner.y;
         ++top) {
        for (int left = (seen.x - corner.x) / side; left * side < seen.x + seen.width - corner.x;
             ++left) {
            const Rect part =
                overlap(seen, {corner.x + left * side, corner.y + top * side, side, side});
            int r = 0, g = 0, b = 0, covered = 0;
            for (int y = part.y; y < part.y + part.height; ++y) {
                const int row =
                    stamp.flip_y ? stamp.size.height - 1 - (y - stamp.at.y) : y - stamp.at.y;
                for (int x = part.x; x < part.x + part.width; ++x) {
                    const int column =
                        stamp.flip_x ? stamp.size.width - 1 - (x - stamp.at.x) : x - stamp.at.x;
                    // The mask keeps the index within the four colours.
                    const std::size_t shade =
                        stamp.shades[std::ptrdiff_t{row} * stamp.stride + column] & 3;
                    if (stamp.opaque || shade != 0) {
                        const Pixel& color = stamp.colors[shade];
                        r += color.r;
                        g += color.g;
                        b += color.b;
                        ++covered;
                    }
                }
            }
            Pixel& to = picture.pixels[static_cast<std::size_t>(top) * picture.width + left];
            // Uncovered pixels count with the colour from before. With side 2, one covered pixel
            // of red 100 on a red of 200 gives (100 + 200 * 3) / 4 = 175.
            const auto mean = [&](int sum, int before) {
                return static_cast<std::uint8_t>((sum + before * (all - covered)) / all);
            };
            to = {mean(r, to.r), mean(g, to.g), mean(b, to.b), 255};
        }
    }
}

} // namespace

// Areas that lie apart give a width or height of zero or less: one that ends at 8 and one that
// starts at 10 give -2. Callers have to test for that before they use the size.
Rect overlap(const Rect& a, const Rect& b) {
    const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.x + a.width, b.x + b.width) - x,
            std::min(a.y + a.height, b.y + b.height) - y};
}

// The stamp keeps a bare pointer to the shades, so the strip must live until the stamp is drawn. A
// tile that the strip lacks gives a stamp without shades, which is skipped later.
Stamp Stamp::of(const TileStrip& strip, int tile) {
    Stamp stamp;
    if (strip.holds(tile)) {
        stamp.shades = strip.row(tile, 0).data();
        stamp.stride = strip.tiles * TILE;
        stamp.size = {TILE, TILE};
    }
    return stamp;
}

Stamp Stamp::of(const PixelBuffer& shades) {
    Stamp stamp;
    stamp.shades = shades.pixels.data();
    stamp.stride = shades.width;
    stamp.size = {shades.width, shades.height};
    return stamp;
}

void put(Picture& picture, Point corner, const Stamp& stamp, int side) {
    if (side > 1) {
        put_shrunk(picture, corner, stamp, side);
        return;
    }
    const Rect seen = overlap(clipped(stamp), {corner.x, corner.y, picture.width, picture.height});
    if (!stamp.shades || seen.empty()) {
        return;
    }
    // A flipped stamp is read from right to left: if 2 of 8 columns are cut off on the left,
    // reading starts at column 7 - 2 = 5 and steps by -1.
    const int first = seen.x - stamp.at.x, step = stamp.flip_x ? -1 : 1;
    for (int y = seen.y; y < seen.y + seen.height; ++y) {
        const int row = stamp.flip_y ? stamp.size.height - 1 - (y - stamp.at.y) : y - stamp.at.y;
        const std::uint8_t* from = stamp.shades + std::ptrdiff_t{row} * stamp.stride +
                                   (stamp.flip_x ? stamp.size.width - 1 - first : first);
        Pixel* to = picture.pixels.data() + std::ptrdiff_t{y - corner.y} * picture.width +
                    (seen.x - corner.x);
        for (int x = 0; x < seen.width; ++x, from += step, ++to) {
            const std::size_t shade = *from & 3;
            if (stamp.opaque || shade != 0) {
                *to = stamp.colors[shade];
            }
        }
    }
}

LayerStack::LayerStack(Picture ground, PointF fraction, Size view, int side)
    : ground_(std::move(ground)), fraction_(fraction), view_(view), side_(side) {}

// The shades must stay alive until take(), because a stamp may wait in stamps_ and not be drawn at
// once.
void LayerStack::add(Stamp stamp, bool still, const Rect& clip) {
    if (!stamp.shades) {
        return;
    }
    if (fraction_ == PointF{}) {
        if (!clip.empty()) {
            stamp.clip = stamp.clip.empty() ? clip : overlap(stamp.clip, clip);
            // Clips that do not meet have to end here, since an empty clip would mean none and the
            // stamp would appear whole.
            if (stamp.clip.empty()) {
                return;
            }
        }
        put(ground_, {}, stamp, side_);
        return;
    }
    // The waiting stamps belong to the old kind and clip, so they are flushed before these two
    // change.
    if (still != still_ || clip != clip_) {
        flush();
        still_ = still;
        clip_ = clip;
    }
    // What moves with the ground can be drawn into it as long as no layer lies between. Later it
    // needs a layer of its own, or it would end up below those already made.
    if (layers_.empty() && !still_ && clip_.empty()) {
        put(ground_, {}, stamp);
    } else {
        stamps_.push_back(stamp);
    }
}

void LayerStack::flush() {
    Rect bounds{};
    for (const Stamp& stamp : stamps_) {
        if (const Rect seen = clipped(stamp); !seen.empty()) {
            bounds = united(bounds, seen);
        }
    }
    // One pixel more than the view is kept, because a moving layer is shifted by the fraction: at
    // 0.5, column 160 of a view 160 wide appears at 159.5.
    bounds = overlap(bounds, {0, 0, view_.width + 1, view_.height + 1});
    if (!bounds.empty()) {
        Picture picture(bounds.width, bounds.height);
        for (const Stamp& stamp : stamps_) {
            put(picture, {bounds.x, bounds.y}, stamp);
        }
        Layer layer;
        layer.picture = share(std::move(picture));
        layer.x = bounds.x - (still_ ? 0 : fraction_.x);
        layer.y = bounds.y - (still_ ? 0 : fraction_.y);
        // The clip is not shifted with the layer, as it is measured in the view.
        layer.clip = as_clip(clip_.empty() ? Rect{0, 0, view_.width, view_.height} : clip_);
        layers_.push_back(std::move(layer));
    }
    stamps_.clear();
}

std::vector<Layer> LayerStack::take() {
    flush();
    Layer ground;
    ground.picture = share(std::move(ground_));
    ground.x = -fraction_.x;
    ground.y = -fraction_.y;
    ground.scale = side_;
    // A shifted ground would otherwise reach beyond the view's edges.
    if (fraction_ != PointF{}) {
        ground.clip = as_clip({0, 0, view_.width, view_.height});
    }
    std::vector<Layer> all = {std::move(ground)};
    std::ranges::move(layers_, std::back_inserter(all));
    return all;
}

} // namespace tavrel

/*
 * Paints the parts of a sketch one over the other. Canvas sets the pixels for one side of the
 * drawing, and a view, combined with the moves of a frame, tells where each part goes. The front
 * is painted straight into its picture, while seen() puts a picture of any size together from
 * blocks; fitted, portrait and shrunk just choose a view for it. The back has the order of the
 * parts reversed and the other side hidden.
 */
#include "cartridge_kit/sketch/sketch.h"

#include <cmath>
#include <ranges>

namespace tavrel {

namespace {

using Part = Sketch::Part;
using Piece = Sketch::Piece;
using Seen = Sketch::Seen;

/// A drawing in the making, seen from one side.
class Canvas {
public:
    // `hidden` names what is left out: FROM_BEHIND for views from the front, IN_FRONT for the
    // back.
    Canvas(int side, Seen hidden, bool blinks = false)
        : pixels_(side, side), hidden_(hidden), blinks_(blinks) {}

    void add(const Part& part, const View& view) {
        if (part.seen == hidden_) {
            return;
        }
        // Marks and stamps come before the shadow, so that it darkens them too, and the line comes
        // last so that nothing of the part hides it.
        const Mask body = body_of(part, view);
        fill(body, part.shade);
        for_each(part, Piece::Use::MARK, [&](const Piece& piece) {
            const Mask mark = piece.shape.mask(view);
            fill(body.empty() ? mark : mark & body, piece.shade);
        });
        for_each(part, Piece::Use::STAMP, [&](const Piece& piece) { stamp(piece, view, body); });
        if (!part.is_flat) {
            shade(body, part.is_shiny);
        }
        if (!part.is_bare) {
            draw_line(body, part);
        }
        covered_ |= body;
    }

    Mask body_of(const Part& part, const View& view) const {
        Mask body;
        for_each(part, Piece::Use::BODY,
                 [&](const Piece& piece) { body |= piece.shape.mask(view); });
        // Cuts wait until the whole body is there, wherever they stand among the pieces.
        for_each(part, Piece::Use::CUT,
                 [&](const Piece& piece) { body = body - piece.shape.mask(view); });
        return body;
    }

    const PixelBuffer& pixels() const { return pixels_; }

private:
    template <typename Action>
    void for_each(const Part& part, Piece::Use use, Action action) const {
        for (const Piece& piece : part.pieces) {
            if (piece.use == use && piece.seen != hidden_) {
                action(piece);
            }
        }
    }

    template <typename Change>
    void change(const Mask& area, Change new_shade) {
        for (int y = 0; y < pixels_.height; ++y) {
            for (int x = 0; x < pixels_.width; ++x) {
                if (area.at(x, y)) {
                    pixels_.set(x, y, new_shade(pixels_.at(x, y)));
                }
            }
        }
    }
    void fill(const Mask& area, std::uint8_t shade) {
        change(area, [shade](std::uint8_t) { return shade; });
    }

    /// One shade darker along the lower right, wider on larger parts.
    void shade(const Mask& body, bool is_shiny) {
        const Rect box = body.bounds();
        // A sixth of the shorter side: 30 by 24 gives 4. The copy then moves 3 left and 5 up,
        // which leaves a rim 3 wide at the right and 5 high below.
        const int depth = std::clamp(std::min(box.width, box.height) / 6, 1, 5);
        change(body - body.moved(-(depth + 1) / 2 - 1, -depth - 1), [](std::uint8_t old) {
            return old < Sketch::DARK ? static_cast<std::uint8_t>(old + 1) : old;
        });
        if (is_shiny) {
            // One shifted body taken from another leaves a band that starts two pixels inside the
            // upper left edge, clear of the line. A depth of 4 makes it 2 wide.
            const int width = 1 + depth / 3;
            Mask gleam = body.moved(2, 2) - body.moved(2 + width, 2 + width);
            gleam = gleam & Mask::filled({box.x, box.y, box.width / 2, box.height / 2});
            change(gleam, [](std::uint8_t) { return Sketch::WHITE; });
        }
    }

    void draw_line(const Mask& body, const Part& part) {
        // Where a joined part lies over earlier ones, its edge is inside the common area and gets
        // no line.
        const Mask all = covered_ | body, edge = body.edge();
        fill(part.is_joined ? edge & all.edge() : edge, Sketch::BLACK);
    }

    void stamp(const Piece& piece, const View& view, const Mask& body) {
        // A stamp without a shut picture stays open in a blink.
        const PixelBuffer& stamp =
            blinks_ && piece.stamp.shut.width > 0 ? piece.stamp.shut : piece.stamp.open;
        const Spot centre = view(piece.shape.start());
        // Just the centre went through the view. Centre 10 and width 5 give floor(10 - 2.5 + 0.5)
        // = 8, so columns 8 to 12.
        const int left = static_cast<int>(std::floor(centre.x - stamp.width / 2.0 + 0.5)),
                  top = static_cast<int>(std::floor(centre.y - stamp.height / 2.0 + 0.5));
        for (int y = 0; y < stamp.height; ++y) {
            for (int x = 0; x < stamp.width; ++x) {
                const std::uint8_t shade = stamp.at(view.flips() ? stamp.width - 1 - x : x, y);
                if (shade != Sketch::CLEAR && (body.empty() || body.at(left + x, top + y))) {
                    pixels_.set(left + x, top + y, shade);
                }
            }
        }
    }

    PixelBuffer pixels_;
    Seen hidden_;
    bool blinks_;
    Mask covered_;
};

} // namespace

View Sketch::moved(const Part& part, const Frame& frame) const {
    View view;
    for (const Move& move : frame.moves) {
        if (move.part == part.name) {
            // The part must be one of `parts` and have a piece. The pivot is a place in the
            // drawing at rest, whatever moves came before.
            const auto first = std::ranges::find(parts, part.name, &Part::name);
            const Part& pivot = part.is_twin ? part : *first;
            view = view.turned(part.is_twin ? -move.degrees : move.degrees,
                               pivot.pieces.front().shape.start())
                       .moved(move.x, move.y);
        }
    }
    return view;
}

PixelBuffer Sketch::front(int side, const Frame& frame) const {
    Canvas canvas(side, Seen::FROM_BEHIND, frame.blinks);
    for (const Part& part : parts) {
        canvas.add(part, moved(part, frame));
    }
    return canvas.pixels();
}

/// Masks are small, so that it is made of blocks; each is drawn with a margin, where the lines at a
/// mask's sides end.
PixelBuffer Sketch::seen(Size size, const View& view, const Frame& frame) const {
    // Shadows caused by a mask's side reach 6 pixels inwards at most and gleams 4, so a margin of
    // 8 keeps them out of the copied middle.
    constexpr int MARGIN = 8, BLOCK = Mask::SIDE - 2 * MARGIN;
    PixelBuffer picture(size.width, size.height);
    for (int y = 0; y < size.height; y += BLOCK) {
        for (int x = 0; x < size.width; x += BLOCK) {
            Canvas canvas(Mask::SIDE, Seen::FROM_BEHIND, frame.blinks);
            for (const Part& part : parts) {
                // The frame's moves come before the view, since their pivots are places in the
                // drawing. Then the block's corner goes to pixel (8, 8) of the mask.
                canvas.add(part, moved(part, frame).then(view).moved(MARGIN - x, MARGIN - y));
            }
            picture.blit(canvas.pixels(), {MARGIN, MARGIN, BLOCK, BLOCK}, x, y);
        }
    }
    return picture;
}

Rect Sketch::bounds() const {
    const Canvas canvas(Mask::SIDE, Seen::FROM_BEHIND);
    Mask all;
    for (const Part& part : parts) {
        all |= canvas.body_of(part, View());
    }
    return all.bounds();
}

PixelBuffer Sketch::fitted(Size size, const Frame& frame) const {
    // Measured at rest, so that each frame gets the same zoom and the picture does not jump.
    const Rect box = bounds();
    // A box of 20 by 40 in 56 by 56 gives min(2.8, 1.4) = 1.4. An empty one counts as 1 by 1,
    // which avoids a division by 0.
    const double zoom = std::min(static_cast<double>(size.width) / std::max(box.width, 1),
                                 static_cast<double>(size.height) / std::max(box.height, 1));
    return seen(size,
                View()
                    .moved(-box.x - box.width / 2.0, -box.y - box.height)
                    .zoomed(zoom)
                    .moved(size.width / 2.0, size.height),
                frame);
}

PixelBuffer Sketch::portrait(double zoom) const {
    return shrunk(0, zoom);
}

PixelBuffer Sketch::shrunk(int stage, double zoom) const {
    constexpr Size PORTRAIT{56, 56};
    constexpr Rect FIGURE{16, 28, 16, 16}; // where the map has it
    const Rect box = bounds();
    // Stage 0 is the portrait and 3 the figure. With zoom 1 and height 40 the figure needs 0.4, so
    // stages 1 and 2 get 0.8 and 0.6.
    const auto between = [stage](double from, double to) { return from + (to - from) * stage / 3; };
    const double middle = box.x + box.width / 2.0, height = std::max(box.height, 1);
    // The middle of the lower edge is what the zoom leaves in place. Stage 0 then puts it where
    // the upper edge stays at box.y for any zoom.
    return seen(PORTRAIT, View()
                              .moved(-middle, -box.y - height)
                              .zoomed(between(zoom, FIGURE.height / height))
                              .moved(between(middle, FIGURE.x + FIGURE.width / 2.0),
                                     between(box.y + height * zoom, FIGURE.y + FIGURE.height)));
}

PixelBuffer Sketch::back(int side) const {
    Canvas canvas(side, Seen::IN_FRONT);
    Mask all;
    for (const Part& part : parts) {
        // body_of looks just at the side of the pieces, so that of the part is tested here.
        if (part.seen != Seen::IN_FRONT) {
            all |= canvas.body_of(part, View());
        }
    }
    constexpr double LARGEST = 1.4;
    const Rect box = all.bounds();
    const double zoom = std::min(LARGEST, static_cast<double>(side) / std::max(box.width, 1));
    // The row where the figure begins. Side 48 and a box 30 wide and 40 high give zoom 1.4 and 48
    // - 56 = -8, so it begins at 1 and its lowest 9 rows fall below the picture.
    const double below = std::max(1.0, side - box.height * zoom);
    const View view = View()
                          .moved(-box.x - box.width / 2.0, -box.y)
                          .mirrored(0)
                          .zoomed(zoom)
                          .moved(side / 2.0, below);
    for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
        canvas.add(*part, view);
    }
    return canvas.pixels();
}

} // namespace tavrel

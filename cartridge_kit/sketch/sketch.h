#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/sketch/shape.h"
#include "game/core/picture.h"

namespace tavrel {

/// A picture told as parts, from the furthest to the nearest. Light falls from the upper left, and
/// each part gets its line and its shadow by itself, so that a writer only says what is where.
struct Sketch {
    enum Shade : std::uint8_t { WHITE, LIGHT, DARK, BLACK, CLEAR };
    enum class Seen { ALWAYS, IN_FRONT, FROM_BEHIND };

    /// Small pixels made by hand: eyes, mouths, leaves. They keep their size whatever the view
    /// does, and CLEAR ones leave what is there.
    struct Stamp {
        PixelBuffer open, shut; ///< `shut` only for eyes
    };

    /// Something drawn in a part.
    struct Piece {
        enum class Use {
            BODY,  ///< belongs to the part's outline
            CUT,   ///< is cut out of it
            MARK,  ///< is painted on it
            STAMP, ///< the same, by hand; without a body it lies on whatever is there
        };
        Use use = Use::BODY;
        Seen seen = Seen::ALWAYS;
        Shape shape; ///< of a stamp: its centre
        Shade shade = BLACK;
        Stamp stamp;
    };

    struct Part {
        std::string name;
        Shade shade = LIGHT;
        Seen seen = Seen::ALWAYS;
        bool is_flat = false;   ///< without a shadow
        bool is_bare = false;   ///< without a line
        bool is_joined = false; ///< without a line where it grows out of what lies behind it
        bool is_shiny = false;  ///< with a gleam along the upper left
        bool is_twin = false;   ///< the same part on the other side
        std::vector<Piece> pieces;
    };

    /// What a picture that moves does with the parts of a name. They turn together, round the first
    /// point of the first of them; a twin turns round its own, the other way.
    struct Move {
        std::string part;
        double x = 0, y = 0, degrees = 0;
    };
    struct Frame {
        std::vector<Move> moves;
        bool blinks = false;
    };

    std::vector<Part> parts;
    std::vector<Frame> frames;

    PixelBuffer front(int side) const { return front(side, Frame()); }
    PixelBuffer front(int side, const Frame& frame) const;

    /// The smallest rectangle round its front.
    Rect bounds() const;

    /// The front in a picture of any size, seen through a view.
    PixelBuffer seen(Size size, const View& view, const Frame& frame) const;
    PixelBuffer seen(Size size, const View& view = View()) const {
        return seen(size, view, Frame());
    }

    /// The front, as large as a picture allows and standing on its ground.
    PixelBuffer fitted(Size size, const Frame& frame) const;
    PixelBuffer fitted(Size size) const { return fitted(size, Frame()); }

    /// The front of a person so many times as large, from the upper edge of the picture down.
    PixelBuffer portrait(double zoom) const;

    /// The same person on the way onto the map: after the portrait come stages 1 and 2, then the
    /// figure.
    PixelBuffer shrunk(int stage, double zoom = 1) const;

    /// The nearest parts are the furthest now, and left is right. The creature is enlarged to the
    /// width of the picture and, if it is tall, stands partly below it.
    PixelBuffer back(int side) const;

private:
    /// The view of a part that the frame moves.
    View moved(const Part& part, const Frame& frame) const;
};

} // namespace tavrel

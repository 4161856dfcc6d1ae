#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "game/core/record.h"
#include "game/render/gen1/gen1_lcd.h"

namespace tavrel {

/// The small engine with which the third edition of the first generation moves up to ten objects in
/// its opening and in the surfing game. Each object shows figures made of sprites, one after the
/// other; how it moves is its owner's business.
///
///     Gen1AnimatedObjects objects(record_of(opening, "ostrin"), movie.sprites);
///     objects.behaviour = [](auto& object) { ++object.x; };
///     objects.spawn(1, {88, 88});
///     objects.run(); // once a frame
class Gen1AnimatedObjects {
public:
    using Sprites = std::array<Gen1Lcd::Sprite, Gen1Lcd::OAM_SLOTS>;
    static constexpr int OBJECTS = 10, NONE = -1;

    /// Bytes, which wrap.
    struct Object {
        std::uint8_t live = 0; ///< 0 for a free place
        std::uint8_t frameset = 0, behaviour = 0;
        std::uint8_t first_tile = 0;
        std::uint8_t x = 0, y = 0, x_offset = 0, y_offset = 0;
        std::uint8_t timer = 0, longer = 0; ///< runs left for the figure; runs that each gets more
        std::uint8_t frame = 0xFF;          ///< of the frameset; 255 before the first
        std::array<std::uint8_t, 4> values{}; ///< the owner's

        /// From the first figure on.
        void show(int new_frameset);
    };

    /// The sine in the same record, as a Wave wants it.
    static Bytes sine_of(const Record& tables);

    /// The cartridge's record of spawn kinds, framesets and figures. The sprites must outlive it.
    Gen1AnimatedObjects(const Record& tables, Sprites& sprites);

    std::function<void(Object&)> behaviour; ///< run for each object before it is drawn
    bool writes_attributes = true;          ///< false leaves those of the sprites as they are

    /// The object's place, or NONE if there is no such kind or no free place.
    int spawn(int kind, Point at);
    Object& object(int place) { return objects_[static_cast<std::size_t>(place)]; }
    void remove(int place); ///< nothing for NONE
    void remove_all();
    void clear(); ///< as if new

    /// One frame; sprites from `first` on are written, and those that nobody needs cleared.
    void run(int first = 0);

private:
    /// What stands in the place of a figure.
    enum Command { END = -1, RESTART = -2, PAUSE = -3, DELETE = -4 };
    struct Frame {
        int figure = END, duration = 0;
    };
    struct Figure {
        int tile = 0;
        std::vector<std::array<std::uint8_t, 4>> sprites; ///< y, x, tile, attributes
    };
    struct Kind {
        int frameset = 0, behaviour = 0;
    };

    Frame advance(Object& object) const;
    bool draw(Object& object); ///< false when no sprite is left

    std::vector<Kind> kinds_;
    std::vector<std::vector<Frame>> framesets_;
    std::vector<Figure> figures_;
    Sprites& sprites_;
    std::array<Object, OBJECTS> objects_;
    int spawned_ = 0;
    std::size_t next_sprite_ = 0;
};

} // namespace tavrel

#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/core/record.h"
#include "game/render/gen1/gen1_lcd.h"

namespace tavrel {

/// The sea of the surfing game. It comes in from the right, a slice of two columns at a time, while
/// the picture scrolls over it; chance decides which wave follows the last one.
///
/// In each frame the rider's water line is looked up first, then the sea moves:
///
///     course.look_under_rider();
///     course.sail(random.byte());
class SurfingCourse {
public:
    static constexpr int FLAT = 116; ///< the line of calm water, as sprites count
    static constexpr int SECTIONS = 24;

    /// What the water is like at a place.
    enum Tile { RISING = 6, FALLING = 7, WATER = 11, FACE = 18, CREST = 20 };

    /// From the cartridge's record. A damaged one gives a course that is not sound.
    explicit SurfingCourse(const Record& record);
    bool sound() const { return !metatiles_.empty(); }

    void begin();

    // A frame

    void look_under_rider();
    void sail(int random_byte);   ///< 0 starts no wave
    void coast();                 ///< quickly, over calm water
    void begin_return();          ///< to the beach
    bool sail_back();             ///< false once it is there
    bool come_forward(int speed); ///< true when another section has been passed

    /// Lets the map of the hardware follow, and reads the water from it.
    void arrive(Gen1Lcd& lcd);

    // Where the rider is

    int scroll_x() const { return position_ >> 8; }
    int sections() const { return sections_; }
    int rider_line() const { return rider_line_; }
    int spray_line() const { return line_at(SPRAY_COLUMN, read_[1]); }
    int tile_under_rider() const { return read_[0]; }

    /// Tests want to know which wave comes.
    int wave() const { return wave_; }

private:
    static constexpr int RIDER_COLUMN = 7, SPRAY_COLUMN = 8;
    static constexpr int PATTERN = 8; ///< metatiles, from top to bottom

    struct Slice {
        enum Kind { CHOOSE, HOLD, ADVANCE, RESET } kind = CHOOSE;
        int left = FLAT, right = FLAT; ///< the water's lines
        int pattern = 0;
    };

    int line_at(int column, int tile) const;
    void scroll(int step);
    void bring_slice(int offset, int random_byte);
    Slice next_slice(int random_byte);
    void choose_wave(int random_byte);

    std::vector<Slice> slices_;
    std::vector<int> starts_;
    std::vector<Bytes> patterns_, metatiles_;

    int position_ = 0; ///< in 256ths of a pixel
    int last_scroll_ = 0, last_slice_ = 0;
    int wave_ = 0; ///< the next slice
    std::array<int, 20> lines_{};
    int rider_line_ = FLAT;
    int sections_ = 0, way_ = 0;

    std::optional<int> new_column_; ///< of the map, with what stands there
    Bytes new_tiles_;
    std::optional<int> read_from_;
    std::array<int, 2> read_{}; ///< tiles under the rider and before him
};

} // namespace tavrel

/*
 * Moves a surfing course along and brings in its waves slice by slice. Sailing, coasting and
 * sailing back change the position, and bring_slice() prepares a new pair of map columns whenever
 * another slice is reached. Nothing touches the screen's map until arrive(), which writes those
 * columns and reads the tiles under the rider. look_under_rider() therefore works with the tile
 * from the last arrive() and asks for the next.
 */
#include "game/world/minigames/surfing/surfing_course.h"

#include <algorithm>

#include "game/data/reading.h"
#include "game/gen1/layout/surfing.h"

namespace tavrel {
namespace {

constexpr int SAIL_STEP = 384, COAST_STEP = 2304; ///< in 256ths of a pixel
constexpr int RETURN_STEP = 4, RETURN_FROM = 144;
constexpr int AHEAD = 160, BEHIND = 224; ///< of the picture's left edge, where slices are drawn
constexpr int BIG_WAVE_SECTION = 22, BIG_WAVE = 106, BEACH_WAVE = 114;
constexpr int SLICE = 16, MAP_SIDE = Gen1Lcd::MAP_SIDE;
constexpr int READ_AHEAD = 72; ///< from the picture's edge to the rider

} // namespace

SurfingCourse::SurfingCourse(const Record& record)
    : starts_(numbers_of(record, "wave_starts")),
      patterns_(byte_lists_of(list_of(record, "wave_patterns"))),
      metatiles_(byte_lists_of(list_of(record, "metatiles"))) {
    constexpr std::string_view KINDS[] = {"choose", "hold", "advance", "reset"};
    for (const Value& entry : list_of(record, "wave_functions")) {
        const Record& row = as_record(entry);
        const auto* const kind = std::ranges::find(KINDS, text_of(row, "kind"));
        // The place in KINDS becomes the Slice::Kind, so both must keep the same order. "choose"
        // and unknown kinds become a default slice.
        slices_.push_back(kind == std::end(KINDS) || kind == std::begin(KINDS)
                              ? Slice()
                              : Slice{static_cast<Slice::Kind>(kind - std::begin(KINDS)),
                                      small_int_of(row, "left"), small_int_of(row, "right"),
                                      small_int_of(row, "pattern")});
    }
    const auto whole = [](std::size_t size) {
        return [size](const Bytes& row) { return row.size() >= size; };
    };
    if (starts_.size() < Gen1Layout::SURFING_WAVE_STARTS || patterns_.empty() ||
        !std::ranges::all_of(patterns_, whole(PATTERN)) ||
        !std::ranges::all_of(metatiles_, whole(Gen1Layout::SURFING_METATILE_TILES))) {
        // Records that are too short leave no metatiles at all. bring_slice() needs at least one.
        metatiles_.clear();
    }
    begin();
}

void SurfingCourse::begin() {
    position_ = last_scroll_ = last_slice_ = wave_ = sections_ = way_ = 0;
    lines_.fill(FLAT);
    rider_line_ = FLAT;
    read_.fill(0);
    new_column_.reset();
    read_from_.reset();
}

/// Slopes change their line with every pixel.
int SurfingCourse::line_at(int column, int tile) const {
    const int x = scroll_x(), pixels = x % TILE;
    // A slice is two tiles wide and has two lines, but lines_ shifts only once a slice. In its
    // second tile the next entry counts: with tiles of 8 pixels, a scroll of 27 is 3 pixels into
    // that one.
    const int line = lines_[static_cast<std::size_t>(column + (x / TILE) % 2)];
    const int change = tile == RISING || tile == CREST ? -pixels : tile == FALLING ? pixels : 0;
    return (line + change) & 0xFF;
}

void SurfingCourse::look_under_rider() {
    rider_line_ = line_at(RIDER_COLUMN, read_[0]);
    // The map is 256 pixels wide and wraps: a scroll of 200 plus 72 gives 16, not 272.
    const int column = ((scroll_x() + READ_AHEAD) & 0xFF) / TILE;
    read_from_ = (rider_line_ / TILE * MAP_SIDE + column) % Gen1Lcd::MAP_BYTES;
}

void SurfingCourse::scroll(int step) {
    position_ = (position_ + step) & 0xFFFF;
}

void SurfingCourse::sail(int random_byte) {
    scroll(SAIL_STEP);
    bring_slice(AHEAD, random_byte);
}

void SurfingCourse::coast() {
    scroll(COAST_STEP);
    // A byte of 0 picks no new wave.
    bring_slice(AHEAD, 0);
}

void SurfingCourse::begin_return() {
    position_ = RETURN_FROM << 8;
    // With the last slice set to 0, the first step back to 140 already brings one in.
    last_scroll_ = last_slice_ = 0;
    wave_ = BEACH_WAVE;
}

bool SurfingCourse::sail_back() {
    // The way from 144 in steps of 4 meets 0 exactly, after 36 calls. Other numbers must keep
    // this, or the end would be missed.
    if (scroll_x() == 0) {
        return false;
    }
    look_under_rider();
    scroll(-(RETURN_STEP << 8));
    bring_slice(BEHIND, 0);
    return true;
}

bool SurfingCourse::come_forward(int speed) {
    way_ += speed;
    // A section is passed when the sum overflows 16 bits: 65000 and a speed of 1000 leave 464. The
    // rest carries over.
    const bool passed = way_ > 0xFFFF;
    way_ &= 0xFFFF;
    sections_ = (sections_ + (passed ? 1 : 0)) & 0xFF;
    return passed;
}

void SurfingCourse::bring_slice(int offset, int random_byte) {
    const int x = scroll_x(), slice = x / SLICE * SLICE;
    // Steps must stay below 16 pixels, or a slice would be skipped.
    if (std::exchange(last_scroll_, x) == x || std::exchange(last_slice_, slice) == slice) {
        return;
    }
    const Slice next = next_slice(random_byte);
    std::shift_left(lines_.begin(), lines_.end(), 2);
    lines_[lines_.size() - 2] = next.left;
    lines_.back() = next.right;
    new_column_ = ((x + offset) & 0xFF) / SLICE * 2;
    new_tiles_.assign(2 * 18, 0); // the last two rows stay empty
    // Numbers beyond the patterns or metatiles fall back to the last one.
    const Bytes& pattern =
        patterns_[std::min(static_cast<std::size_t>(next.pattern), patterns_.size() - 1)];
    for (std::size_t i = 0; i < PATTERN; ++i) {
        const Bytes& tiles = metatiles_[std::min<std::size_t>(pattern[i], metatiles_.size() - 1)];
        std::copy_n(tiles.begin(), 4, new_tiles_.begin() + static_cast<std::ptrdiff_t>(4 * i));
    }
}

SurfingCourse::Slice SurfingCourse::next_slice(int random_byte) {
    const auto at = static_cast<std::size_t>(wave_);
    // The slice is taken before wave_ changes, so a newly chosen wave starts with the next slice.
    const Slice slice = at < slices_.size() ? slices_[at] : Slice();
    switch (slice.kind) {
        case Slice::CHOOSE:
            choose_wave(random_byte);
            break;
        case Slice::ADVANCE:
            wave_ = (wave_ + 1) & 0xFF;
            break;
        case Slice::RESET:
            wave_ = 0;
            break;
        case Slice::HOLD:
            break;
    }
    return slice;
}

void SurfingCourse::choose_wave(int random_byte) {
    // At this section the big wave comes whatever the byte, and past it none is chosen. Before it,
    // a byte of 9 gives start 0, as 1 does.
    if (sections_ == BIG_WAVE_SECTION) {
        wave_ = BIG_WAVE;
    } else if (sections_ < BIG_WAVE_SECTION && random_byte != 0) {
        wave_ = starts_[static_cast<std::size_t>((random_byte - 1) % 8)];
    }
}

void SurfingCourse::arrive(Gen1Lcd& lcd) {
    // The new columns are written before the read, which may fall on them.
    if (new_column_) {
        lcd.write_map(0, {*new_column_, 0}, 2, 18, new_tiles_);
        new_column_.reset();
    }
    if (read_from_) {
        for (std::size_t i = 0; i < read_.size(); ++i) {
            read_[i] =
                lcd.maps[0][(static_cast<std::size_t>(*read_from_) + i) % Gen1Lcd::MAP_BYTES];
        }
        read_from_.reset();
    }
}

} // namespace tavrel

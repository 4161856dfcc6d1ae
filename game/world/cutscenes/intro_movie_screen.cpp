/*
 * Holds the colours, line scrolls and tiles that the scenes change from step to step, and gathers
 * them in view() for drawing. Colours lie in colours_ in groups of four, and a letter is lit or
 * darkened by the number of its group. scroll() counts hills and ground and passes both on to
 * set_lines(). The screen map is a copy of part of the loaded map, so swap_face() can change tiles
 * in it.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/import/codecs/vell_palette.h"
#include "game/world/cutscenes/intro_movie.h"

/// What the movie does to the handheld's screen: its colours, its lines and its background.
namespace tavrel {

namespace {

constexpr int COLOURS = 4, BRIGHTEST = 31;

constexpr std::uint16_t word_of(int red, int green, int blue) {
    // Five bits a channel with red lowest, so grey(31) is 0x7FFF.
    return static_cast<std::uint16_t>(red | green << 5 | blue << 10);
}
constexpr std::uint16_t grey(int value) {
    return word_of(value, value, value);
}

} // namespace

void Gen2IntroMovie::fill_colours(int word) {
    colours_.fill(static_cast<std::uint16_t>(word));
}

void Gen2IntroMovie::load_palette(std::string_view name) {
    // An empty name means that no palette is waiting, and the colours stay.
    if (!data_ || name.empty()) {
        return;
    }
    const Palette palette = data_->cinema().intro_palette(name);
    std::transform(palette.begin(),
                   palette.begin() + std::min(std::ssize(palette), std::ssize(colours_)),
                   colours_.begin(), VellPalette::to_packed);
}

/// A letter brightens and darkens within 64 steps; all others are dark.
void Gen2IntroMovie::glow(int palette, int timer) {
    // Rises from 0 to 31 and falls back: step 24 gives 24, step 40 gives 23.
    const int step = timer & 63, light = step > BRIGHTEST ? 63 - step : step;
    // Darkens eight groups of four, so palette must be 0 to 7. The upper half keeps its colours.
    std::fill_n(colours_.begin(), colours_.size() / 2, std::uint16_t{0});
    const auto letter = colours_.begin() + palette * COLOURS;
    letter[1] = grey(light);
    letter[2] = word_of(0, light / 2, light);
    letter[3] = word_of(0, 0, light);
}

void Gen2IntroMovie::show_letter(int palette) {
    if (!data_) {
        return;
    }
    const Palette letters = data_->cinema().intro_palette("glyvane");
    std::transform(letters.begin(),
                   letters.begin() + std::min<std::ptrdiff_t>(std::ssize(letters), COLOURS),
                   colours_.begin() + palette * COLOURS, VellPalette::to_packed);
}

void Gen2IntroMovie::darken_letter(int palette, int step) {
    const auto letter = colours_.begin() + palette * COLOURS;
    // Falls by 1 and 2 in turn, faster than the colour below: step 5 gives 24 and 26, step 15
    // gives 9 and 16.
    letter[2] = grey(BRIGHTEST - step / 2 * 3 - step % 2);
    letter[3] = grey(BRIGHTEST - step);
}

/// The hills pass by a pixel in every second frame, the ground by two in each. What is seen is a
/// step ahead of what is counted, but for the last step of a run.
void Gen2IntroMovie::scroll(int counter, bool again) {
    if (counter % 2 != 0) {
        ++upper_;
    }
    lower_ += 2;
    scroll_x_ = upper_;
    // With counter 2, after one step with counter 1, upper_ is 1 and lower_ 4, but the lines get 2
    // and 6, the values counted at 3.
    set_lines(again && counter % 2 == 0 ? upper_ + 1 : upper_, again ? lower_ + 2 : lower_);
}

void Gen2IntroMovie::set_lines(int upper, int lower) {
    constexpr int UPPER_LINES = 95;
    lines_differ_ = true;
    lines_.fill(static_cast<std::uint8_t>(lower));
    std::fill_n(lines_.begin(), UPPER_LINES, static_cast<std::uint8_t>(upper));
}

void Gen2IntroMovie::rustle_grass(int value) {
    constexpr int RUSTLES = 36;
    constexpr std::string_view GRASS[] = {"grass_1", "grass_2", "grass_3", "grass_2"};
    if (value < RUSTLES) {
        // Each picture stays for four counts: count 10 shows grass_3. Counts 32 to 35 are back at
        // grass_1, which then remains.
        overlay_ = {Gen2Layout::INTRO_GRASS_FIRST_TILE, 4, GRASS[value / 4 % 4]};
    }
}

void Gen2IntroMovie::load_screen_map() {
    constexpr std::size_t COLUMNS = 20, ROWS = 18, MAP_COLUMNS = Gen2Layout::INTRO_MAP_COLUMNS;
    screen_map_.clear();
    // A smaller map, such as the empty one without data, leaves the list empty, and swap_face()
    // then has nothing to change.
    if (map_.size() >= Gen2Layout::INTRO_MAP_BYTES) {
        for (std::size_t row = 0; row < ROWS; ++row) {
            const ByteView cells = map_.subspan(row * MAP_COLUMNS, COLUMNS);
            screen_map_.insert(screen_map_.end(), cells.begin(), cells.end());
        }
    }
}

/// Both of its pictures lie in one sheet, eight tiles apart.
void Gen2IntroMovie::swap_face() {
    constexpr int OTHER_PICTURE = 8, LETTERS = 128;
    for (std::uint8_t& tile : screen_map_) {
        if (tile != 0 && tile < LETTERS) {
            // Flips one bit, so the same call leads there and back: tile 3 becomes 11, and 11
            // becomes 3.
            tile ^= OTHER_PICTURE;
        }
    }
}

IntroMovieView Gen2IntroMovie::view() const {
    // The looks made by color_bands() stand in for the loaded ones until the next set_up() clears
    // them.
    return {.sheets = sheets_,
            .overlay = overlay_,
            .map = map_,
            .looks = own_looks_.empty() ? looks_ : ByteView(own_looks_),
            .screen_map = screen_map_,
            .scroll_x = scroll_x_,
            .scroll_y = scroll_y_,
            .line_scrolls = lines_differ_ ? ByteView(lines_) : ByteView(),
            .colours = colours_,
            .figures = actors_.shown()};
}

} // namespace tavrel

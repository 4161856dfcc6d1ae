/*
 * Runs the title as coroutines that set screen registers, cells and sprites, then wait for frames
 * to pass. prepare_title ends with the screen switched off; show_title or show_ostrin_title loads
 * tiles in that state, switches it on and calls drop_title for the falling logo. Both save the
 * cells before adding the creature, because drop_title moves that bare copy while the window
 * covers the lower part. Once the music plays, they loop until the player steps in or, in the
 * third edition, until patience runs out.
 */
#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/render/picture/front_picture.h"
#include "game/rom/rom_registry.h"
#include "game/world/cutscenes/gen1/gen1_opening.h"

/// The titles of the first generation, behind which the opening ends.
namespace tavrel {

namespace {

constexpr int TITLE_SCROLL = 64, SHOWN_LINES = 64;

constexpr Point LOGO{2, 1}, EDITION{7, 8}, MON{5, 10}, COPYRIGHT{2, 17};
constexpr int LOGO_COLUMNS = 16, LOGO_ROWS = 7;
constexpr int MON_TILE = 256, MON_SIDE = 7, MON_TILES = MON_SIDE * MON_SIDE;
constexpr int LOAD_TAIL = 7, USUAL_LOAD = 30;

constexpr int BALL_SLOT = 10, BALL_Y = 116;

/// The logo falls and bounces: by how much the picture moves in each of so many frames.
struct Fall {
    int pixels, frames;
};
// The steps sum to -64, which cancels TITLE_SCROLL, so scroll_y ends at 0: 64 - 4 * 16 = 0, then
// up to 12 and back, 4 and back, 2 and back. A changed entry must keep that sum, or the logo rests
// in the wrong place.
constexpr Fall BOUNCE[] = {{-4, 16}, {3, 4}, {-3, 4}, {2, 2}, {-2, 2}, {1, 2}, {-1, 2}};
constexpr int LANDS_WITH = -3; ///< it crashes there

/// Speed in the upper four bits, frames in the lower.
constexpr int SLIDE_OUT[] = {0x12, 0x22, 0x32, 0x42, 0x52, 0x62, 0x83, 0x93};
// The steps add 120 to the start of 136, which makes 256, or 0 after wrapping. An offset is shown
// before its step is added, so the last one on screen is 255, one pixel short of rest.
constexpr int SLIDE_IN[] = {0xA2, 0x94, 0x84, 0x63, 0x52, 0x31, 0x11}, SLIDE_IN_START = 136;
constexpr int STAND_STILL[] = {5, 5};
// One height for each of the ten frames that STAND_STILL lasts (two entries of speed 0 and 5
// frames); the last puts the ball back where it lay.
constexpr std::array BALL_FLIGHT = {113, 111, 110, 109, 108, 109, 110, 111, 113, BALL_Y};

/// How long the cartridge takes to unpack each picture.
using LoadFrames = std::pair<int, int>;
constexpr LoadFrames TARSEL_LOADS[] = {
    {1, 29},  {4, 30},  {7, 29},  {13, 25}, {17, 38},  {25, 27},  {32, 26},  {35, 27},
    {63, 30}, {77, 35}, {92, 51}, {95, 43}, {112, 51}, {123, 46}, {129, 40}, {132, 28}};
constexpr LoadFrames MIRAVO_LOADS[] = {
    {1, 29},  {4, 30},  {7, 29},   {26, 44},  {37, 39},  {44, 34},  {56, 27},  {60, 26},
    {84, 26}, {94, 34}, {106, 48}, {113, 35}, {135, 35}, {137, 38}, {142, 49}, {143, 49}};

int load_frames(std::string_view edition, int species) {
    const std::span<const LoadFrames> loads = edition == RomRegistry::TARSEL ? TARSEL_LOADS
                                              : edition == RomRegistry::MIRAVO
                                                  ? MIRAVO_LOADS
                                                  : std::span<const LoadFrames>();
    const auto found = std::ranges::find(loads, species, &LoadFrames::first);
    return found == loads.end() ? USUAL_LOAD : found->second;
}

/// Scrolling of some lines in this frame.
std::vector<int> lines_scrolled(int first, int last, int offset) {
    // Lines before the first hold -1, which a masked offset of 0 to 255 can't equal; lines after
    // the last have no entry at all.
    std::vector<int> lines(static_cast<std::size_t>(last) + 1, -1);
    std::fill(lines.begin() + first, lines.end(), offset & 0xFF);
    return lines;
}

Bytes counting_from(int first, int count) {
    Bytes ids(static_cast<std::size_t>(count));
    std::iota(ids.begin(), ids.end(), static_cast<std::uint8_t>(first));
    return ids;
}

} // namespace

// In pixels: 72 lines take in the logo on rows 1 to 7 and the edition on row 8. The third
// edition's small rectangle is the bubble's tail, two cells at column 9, row 8.
std::vector<Rect> Gen1Opening::title_lettering(std::string_view edition) {
    if (edition == RomRegistry::OSTRIN) {
        return {{0, 0, 160, 64}, {72, 64, 16, 8}};
    }
    return {{0, 0, 160, 72}};
}

MovieScene Gen1Opening::prepare_title() {
    lcd.lcdc &= ~Gen1Lcd::LCDC_ON;
    lcd.clear_vram();
    co_await delay(ostrin_ ? 3 : 5);
    lcd.bgp = NORMAL_PALETTE;
    lcd.obp0 = 0xD0;
    clear_sprites();
    co_await delay(ostrin_ ? 1 : 0);
    lcd.lcdc = Gen1Lcd::LCDC_DEFAULT;
    if (!ostrin_) {
        window_y = 0;
    }
    co_await delay(1);

    phase_ = Phase::TITLE;
    set_palettes(0, 0, 0);
    transfer = true;
    scroll_x = 0;
    scroll_y = TITLE_SCROLL;
    window_y = WINDOW_OFF;
    cells = CellMap(BLANK);
    co_await cells_shown();
    lcd.lcdc &= ~Gen1Lcd::LCDC_ON;
    lcd.fill_map(0, BLANK);
    lcd.fill_map(1, BLANK);
}

/// The lower half stands behind the window while the logo falls on the background.
MovieScene Gen1Opening::drop_title() {
    // The complete layout is set aside, because cells must carry the bare title to map 0; it comes
    // back after the bounce.
    whole_title_ = cells;
    window_y = SHOWN_LINES;
    cells = bare_title_;
    transfer_to = MAP_0;
    co_await cells_shown();
    set_colors("title");
    lcd.bgp = NORMAL_PALETTE;
    lcd.obp0 = ostrin_ ? 0xE0 : NORMAL_PALETTE;
    for (const auto& [pixels, frames] : BOUNCE) {
        // The value -3 occurs once in BOUNCE, so the crash sounds once, when the first rebound has
        // raised scroll_y to 12.
        if (pixels == LANDS_WITH) {
            sound.play_effect(Gen1Sfx::SFX_INTRO_CRASH);
        }
        for (int frame = 0; frame < frames; ++frame) {
            co_await delay(1);
            scroll_y = static_cast<std::uint8_t>(scroll_y + pixels);
        }
    }
    cells = whole_title_;
    co_await delay(36);
    sound.play_effect(Gen1Sfx::SFX_INTRO_WHOOSH);
}

// The first two editions: a creature stands beside the player, and others take its place.

void Gen1Opening::load_title_sheets() {
    // Background ids from 128 up name the tile of the same number, ids below 128 the tile 256
    // higher. So MAKER at 321 is id 65, STUDIO at 326 is id 70 and the logo's last row at 305 is
    // id 49. Moving a sheet means changing the ids written below.
    constexpr int MAKER = 321, STUDIO = 326, LOGO_TILE = 128, LOGO_END_TILE = 305;
    constexpr int EDITION_TILE = 352, EDITION_TILES = 10;
    constexpr Point PLAYER{90, 96};
    constexpr int PLAYER_COLUMNS = 5;
    load_sheet("copyright", MAKER, 0, 5);
    load_sheet("copyright", STUDIO, 19, 9);
    load_sheet("title_logo", LOGO_TILE, 0, 96);
    load_sheet("title_logo", LOGO_END_TILE, 96, 16);
    load_sheet("title_version", EDITION_TILE + (EDITION_TILES - sheet("title_version").tiles) / 2);
    load_sheet("title_player", 0);
    write_cells(LOGO, LOGO_COLUMNS, counting_from(LOGO_TILE, LOGO_COLUMNS * (LOGO_ROWS - 1)));
    write_cells({LOGO.x, LOGO.y + LOGO_ROWS - 1}, LOGO_COLUMNS, counting_from(49, LOGO_COLUMNS));
    write_cells(COPYRIGHT, COLUMNS,
                Bytes{65, 66, 67, 66, 68, 66, 69, 70, 71, 72, 73, 74, 75, 76, 77, 78});
    clear_sprites();
    for (int slot = 0; slot < Gen1Layout::TITLE_PLAYER_TILES; ++slot) {
        sprites[static_cast<std::size_t>(slot)] = {
            static_cast<std::uint8_t>(PLAYER.y + TILE * (slot / PLAYER_COLUMNS)),
            static_cast<std::uint8_t>(PLAYER.x + TILE * (slot % PLAYER_COLUMNS)),
            static_cast<std::uint8_t>(slot), 0};
    }
    sprites[BALL_SLOT].y = BALL_Y;
}

MovieScene Gen1Opening::show_title() {
    const std::vector<int> mons = numbers_of(tables_, "title_mons");
    const std::span starters = std::span(mons).first(std::min<std::size_t>(mons.size(), 3));
    const Bytes edition = byte_list_of(tables_, "version_text");
    load_title_sheets();
    bare_title_ = cells;
    co_await delay(data().id() == RomRegistry::MIRAVO ? 5 : 6);
    lcd.lcdc |= Gen1Lcd::LCDC_ON;
    title_mon_ = mons.empty() ? 0 : mons.front();
    co_await delay(1);
    co_await load_title_mon();
    transfer_to = MAP_0_LOWER;
    co_await cells_shown();
    co_await drop_title();
    cells.put(EDITION, edition);
    window_y = WINDOW_OFF;
    co_await slide_in_edition();

    // Behind the window waits the title without the creature.
    transfer_to = MAP_1;
    co_await cells_shown();
    cells = bare_title_;
    cells.put(EDITION, edition);
    co_await cells_shown();
    co_await sound_end();
    play_title_music();
    // Each round waits, slides the creature out, covers the screen with the window, swaps the
    // creature behind it and uncovers the screen to slide the next one in. A true result from
    // check ends the loop, even while the window is up.
    while (true) {
        if (co_await check(200)) {
            break;
        }
        co_await slide_title_mon(SLIDE_OUT, 0);
        window_y = 0;
        if (co_await check(1)) {
            break;
        }
        if (std::ranges::count(starters, title_mon_) > 0) {
            co_await slide_title_mon(STAND_STILL, 0, true);
        }
        // Transfers go to map 0 from here on, so the cells that load_title_mon writes leave the
        // creatureless copy in map 1 alone.
        transfer_to = MAP_0;
        co_await cells_shown();
        pick_title_mon();
        co_await load_title_mon();
        window_y = WINDOW_OFF;
        co_await slide_title_mon(SLIDE_IN, SLIDE_IN_START);
    }
    sound.play_cry(title_mon_);
    co_await sound_end();
}

MovieScene Gen1Opening::slide_in_edition() {
    constexpr int START = 144, STEP = 4, FIRST_LINE = 64, LAST_LINE = 79;
    for (int offset = START; offset < 0x100; offset += STEP) {
        if (offset > START) {
            co_await delay(1);
        }
        lcd.line_scx = lines_scrolled(FIRST_LINE, LAST_LINE, offset);
    }
}

MovieScene Gen1Opening::load_title_mon() {
    // For species 1 in either table this waits 29 - 7 = 22 frames; the shortest listed load is 25,
    // so the wait stays above zero.
    co_await delay(load_frames(data().id(), title_mon_) - LOAD_TAIL);
    const PixelBuffer picture = Gen2PicImage::gen1_front_strip(data(), title_mon_);
    co_await copy_tiles(TileStrip(picture.pixels), MON_TILE, 0, MON_TILES);
    for (int tile = 0; tile < MON_TILES; ++tile) {
        // Tiles run down the columns: tile 8 goes to column 1, row 1 of the picture, cell (6, 11).
        // The ids 0 to 48 stand for tiles 256 to 304, right before the logo's last row.
        cells.set({MON.x + tile / MON_SIDE, MON.y + tile % MON_SIDE}, tile);
    }
}

void Gen1Opening::pick_title_mon() {
    std::vector<int> others = numbers_of(tables_, "title_mons");
    // Leaving out the current creature prevents a repeat; when no other is listed, it stays.
    std::erase(others, title_mon_);
    if (!others.empty()) {
        title_mon_ = others[random_.draw() % others.size()];
    }
}

/// Each speed moves the picture's lines for its frames; meanwhile the player may toss his ball.
MovieScene Gen1Opening::slide_title_mon(std::span<const int> speeds, int start, bool toss) {
    constexpr int FIRST_LINE = 72, LAST_LINE = 135;
    int offset = start;
    std::size_t shown = 0;
    for (const int speed : speeds) {
        for (int frame = 0; frame < (speed & 0xF); ++frame) {
            // No wait precedes the first offset, so the slide starts in the frame the caller is
            // in. SLIDE_OUT shows 0, 1, 2, 4, 6, 9 and so on.
            if (shown > 0) {
                co_await delay(1);
            }
            lcd.line_scx = lines_scrolled(FIRST_LINE, LAST_LINE, offset);
            offset += speed >> 4;
            if (toss && shown < BALL_FLIGHT.size()) {
                sprites[BALL_SLOT].y = static_cast<std::uint8_t>(BALL_FLIGHT[shown]);
            }
            ++shown;
        }
    }
}

void Gen1Opening::play_title_music() {
    sound.play_music(TITLE_MUSIC);
    title_stands_ = true;
}

MovieScene Gen1Opening::leave_title() {
    // Empty palettes come first, so that nothing is seen of the sprites and both maps being
    // cleared.
    set_palettes(0, 0, 0);
    co_await cells_shown();
    clear_sprites();
    window_y = 0;
    transfer = true;
    cells = CellMap(BLANK);
    co_await cells_shown();
    transfer_to = MAP_0;
    co_await cells_shown();
    transfer_to = MAP_1;
    co_await cells_shown();
    co_await cells_shown();
}

// The third edition: the companion speaks and blinks.

void Gen1Opening::load_ostrin_title() {
    const Record& ostrin = record_of(tables_, "ostrin");
    load_sheet("copyright", 224, 0, 5);
    load_sheet("title_nine", 238);
    load_sheet("copyright", 229, 19, 9);
    load_sheet("title_logo", 256);
    load_sheet("title_logo_corner", 253);
    load_sheet("title_zumbrel_bg", 128);
    load_sheet("title_zumbrel_ob", 240);
    write_cells(LOGO, Gen1Layout::TITLE_LOGO_TILEMAP.width,
                byte_list_of(ostrin, "title_logo_tilemap"));
    write_cells(
        COPYRIGHT, COLUMNS,
        Bytes{224, 225, 226, 227, 225, 226, 238, 229, 230, 231, 232, 233, 234, 235, 236, 237});
}

MovieScene Gen1Opening::show_ostrin_title() {
    constexpr Point COMPANION{4, 8}, TAIL{16, 10}, BUBBLE{6, 4}, BUBBLE_TAIL{9, 8};
    constexpr int GREETING = 0, FAREWELL = 10, PATIENCE = 3072;
    const Record& ostrin = record_of(tables_, "ostrin");
    load_ostrin_title();
    bare_title_ = cells;
    co_await delay(5);
    lcd.lcdc |= Gen1Lcd::LCDC_ON;
    co_await delay(1);
    write_cells(COMPANION, Gen1Layout::TITLE_ZUMBREL_TILEMAP.width,
                byte_list_of(ostrin, "title_zumbrel_tilemap"));
    write_cells(TAIL, 1, Bytes{150, 157, 167, 177});
    place_sprites(byte_lists_of(list_of(ostrin, "title_eyes_oam")));
    transfer_to = MAP_0_LOWER;
    co_await cells_shown();
    co_await drop_title();
    write_cells(BUBBLE, Gen1Layout::TITLE_BUBBLE_TILEMAP.width,
                byte_list_of(ostrin, "title_bubble_tilemap"));
    write_cells(BUBBLE_TAIL, 2, Bytes{100, 101});
    window_y = WINDOW_OFF;
    co_await delay(3);
    co_await play_clip(GREETING);
    co_await sound_end();
    sound.stop_music();
    play_title_music();
    for (int waited = 1;; ++waited) {
        co_await delay(1);
        // Patience is tested before the player, so a press in frame 3072, after some 51 seconds,
        // no longer counts. begins_anew_ then makes Gen1SplashScreen build a fresh opening.
        if (waited == PATIENCE) {
            sound.stop_music();
            begins_anew_ = true;
            co_return;
        }
        if (interrupted()) {
            break;
        }
        blink();
    }
    co_await play_clip(FAREWELL);
}

void Gen1Opening::blink() {
    constexpr int WAIT = -1, HALF = 4, SHUT = 8, OPEN = 0, EYE_BITS = 0xF3;
    constexpr int COURSE[] = {HALF, WAIT, WAIT, SHUT, WAIT, WAIT, HALF, WAIT, WAIT, OPEN};
    constexpr int AWAKE = std::size(COURSE);
    // The course restarts when the timer stands at 0, 128 or 144. It takes 10 calls, so it is over
    // before the next start, and 128 and 144 make a quick double blink.
    if (blink_timer_ == 0 || blink_timer_ == 128 || blink_timer_ == 144) {
        blink_step_ = 0;
    }
    ++blink_timer_;
    if (blink_step_ >= AWAKE) {
        return;
    }
    if (const int look = COURSE[blink_step_++]; look != WAIT) {
        for (int eye = 0; eye < Gen1Layout::TITLE_EYES_SPRITES; ++eye) {
            Gen1Lcd::Sprite& sprite = sprites[static_cast<std::size_t>(eye)];
            // EYE_BITS clears bits 2 and 3, where the look is kept: tile 0x05 with SHUT gives 0x01
            // | 8 = 0x09.
            sprite.tile = static_cast<std::uint8_t>((sprite.tile & EYE_BITS) | look);
        }
    }
}

} // namespace tavrel

/*
 * Plays what the cartridge shows from power-on to the title as a chain of coroutines, and answers
 * their questions about the buttons. run() awaits the scenes in order; they draw into the cells,
 * sprites, scrolling and palettes inherited from Gen1Movie, which reach the picture frame by
 * frame. A scene that may be cut short returns as soon as a check says so, and its caller then
 * asks cut_short(), because the scene itself returns nothing. picture() colours the finished
 * shades with whatever set_colors() chose last.
 */
#include "game/world/cutscenes/gen1/gen1_opening.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/reading.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/font.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/rom/rom_registry.h"
#include "game/world/cutscenes/gen1/gen1_ostrin_intro.h"

namespace tavrel {

namespace {

// One bit for each button that counts, so that sets of them can be masked. CLEAR_SAVE is 64 + 4 +
// 2 = 70.
constexpr int A = 1, B = 2, SELECT = 4, START = 8, UP = 64;
constexpr int CLEAR_SAVE = UP | SELECT | B;

constexpr int MUSIC_INTRO = 220;

constexpr Rect MIDDLE{0, 4, CellMap::COLUMNS, 10};
constexpr int BLACK_TILE = 1;

// Where pictures lie among the hardware's tiles.
constexpr int NOTICE_TILE = 352, LOGO_TILE = 352, LOGO_SPRITE_TILE = 128, STAR_TILE = 160,
              BACKGROUND_TILE = 256;

// The small stars fill sprite slots 0 to 23, and the four of a new wave go into the last ones, 20
// to 23.
constexpr int SMALL_STARS = 24, NEW_STARS = 4, STARS_PER_WAVE = 6, WAVES = 6;

// The fighter takes slots 0 to 35. Its pictures have 36 tiles each, so they begin at tiles 0, 36
// and 72.
constexpr int FIGHTER_SIDE = 6, FIGHTER_SPRITES = FIGHTER_SIDE * FIGHTER_SIDE, FIGHTER_Y = 80;
constexpr int MOVE_FRAMES = 2, MOVE_PIXELS = 2, HOP_FRAMES = 5;

// A button without a bit gives 0, so it changes neither the held nor the tapped buttons and cannot
// spoil the exact comparison with CLEAR_SAVE.
int pad_bit(Button button) {
    switch (button) {
        case Button::A:
            return A;
        case Button::B:
            return B;
        case Button::SELECT:
            return SELECT;
        case Button::START:
            return START;
        case Button::UP:
            return UP;
        default:
            return 0;
    }
}

} // namespace

// The constructor is private, out of reach for std::make_unique, hence the plain new. Callers have
// to expect null for another generation or when the opening's table is empty.
std::unique_ptr<Gen1Opening> Gen1Opening::create(const GameData& data, Random& random,
                                                 bool title_only) {
    return data.generation() == RomRegistry::GEN1 && !data.cinema().opening().empty()
               ? std::unique_ptr<Gen1Opening>(new Gen1Opening(data, random, title_only))
               : nullptr;
}

Gen1Opening::Gen1Opening(const GameData& data, Random& random, bool title_only)
    : Gen1Movie(data),
      tables_(data.cinema().opening()),
      ostrin_(data.id() == RomRegistry::OSTRIN),
      random_(random) {
    // This has to come before set_colors(), which loads attributes only if it is set.
    lcd.cvk = Gen1Layout::on_cvk(data.id());
    set_colors("splash");
    play(run(title_only));
}

// Defined here because the header only declares Gen1OstrinIntro, and the unique_ptr needs the
// complete type to delete it.
Gen1Opening::~Gen1Opening() = default;

// Buttons.

void Gen1Opening::press(Button button) {
    // A button goes into both sets: release() takes it out of held_ only, so a tap that is over
    // before the next look still counts.
    held_ |= pad_bit(button);
    tapped_ |= pad_bit(button);
}

void Gen1Opening::release(Button button) {
    held_ &= ~pad_bit(button);
}

/// What has been pressed since the last look.
int Gen1Opening::read_buttons() {
    read_this_frame_ = true;
    // Counts what is held now but was not at the last look, plus every tap. A button pressed and
    // released in between gives 0 | 1 = 1; one that stays down over two looks gives 0 the second
    // time, once end_frame() has dropped the tap.
    const int pressed = (held_ & ~held_at_read_) | tapped_;
    held_at_read_ = held_;
    return pressed;
}

bool Gen1Opening::interrupted() {
    // The combination must be held exactly, with no other counted button down. A or START counts
    // only when newly pressed.
    return held_ == CLEAR_SAVE || (read_buttons() & (A | START)) != 0;
}

bool Gen1Opening::asked_to_leave() {
    return (read_buttons() & (A | B | START)) != 0;
}

void Gen1Opening::end_frame() {
    // A tap lasts for one frame, read or not. Only while the title stands does an unread tap wait
    // for the next look.
    if (read_this_frame_ || !title_stands_) { // while creatures come and go, the title reads none
        tapped_ = 0;
    }
    read_last_frame_ = std::exchange(read_this_frame_, false);
}

void Gen1Opening::after_arrival() {
    if (ostrin_intro_) {
        ostrin_intro_->after_arrival();
    }
}

// Colours.

void Gen1Opening::set_colors(const std::string& name) {
    // One name selects the palettes, the regions and, where the hardware has them, the attributes,
    // so the three stay in step. picture() uses the regions only without such attributes.
    palettes_ = Gen1Colors::of_scene(tables_, name);
    regions_ = Gen1Colors::regions(list_of(record_of(tables_, "blocks"), name));
    if (lcd.cvk) {
        lcd.load_attributes(byte_list_of(record_of(tables_, "attributes"), name));
    }
}

Picture Gen1Opening::picture() {
    const PixelBuffer shades = lcd.render();
    return Gen1Colors::picture(shades, lcd.cvk ? lcd.slots : regions_, palettes_);
}

void Gen1Opening::place_sprites(const std::vector<Bytes>& rows, std::size_t slot) {
    for (const Bytes& row : rows) {
        // Rows that are too short are skipped without using up a slot, and rows beyond the last
        // slot are dropped.
        if (row.size() >= Gen1Lcd::OAM_BYTES && slot < sprites.size()) {
            sprites[slot++] = {row[0], row[1], row[2], row[3]};
        }
    }
}

// The course of it all.

MovieScene Gen1Opening::run(bool title_only) {
    if (!title_only) {
        co_await show_notice();
        // The phase changes before the scene is awaited, so phase() is right from the scene's
        // first frame.
        phase_ = Phase::PRESENTS;
        co_await shoot_star();
        // The third edition starts its music itself, in Gen1OstrinIntro::load(), once its tiles
        // are there.
        if (!ostrin_) {
            sound.play_music(MUSIC_INTRO);
        }
        // Empties the band between the bars. Transfer is still on since show_notice(), and the
        // wait lets all three thirds arrive before the introduction draws.
        cells.fill(MIDDLE, 0);
        clear_sprites();
        co_await cells_shown();
        phase_ = Phase::INTRO;
        if (ostrin_) {
            co_await show_ostrin_intro();
        } else {
            co_await fight();
            // Runs even when the fight was cut short: it also resets scrolling, sprites and
            // transfer for the title.
            co_await fade_to_white();
        }
    }
    co_await prepare_title();
    if (ostrin_) {
        co_await show_ostrin_title();
    } else {
        co_await show_title();
    }
    if (!begins_anew_) {
        co_await leave_title();
    }
}

MovieScene Gen1Opening::show_notice() {
    constexpr int NOTICE_FRAMES = 180;
    set_colors("splash");
    window_y = 0;
    cells = CellMap(BLANK);
    transfer = true;
    transfer_to = MAP_1;
    co_await cells_shown();
    co_await copy_tiles("font_extra", NOTICE_TILE, 0, Gen1Layout::FONT_EXTRA_TILES);
    co_await copy_tiles(
        "copyright", NOTICE_TILE, 0,
        ostrin_ ? Gen1Layout::COPYRIGHT_TILES_OSTRIN : Gen1Layout::COPYRIGHT_TILES_TARSEL_MIRAVO);
    Point line{2, 7};
    for (const Bytes& row : data().cinema().credits_copyright_rows()) {
        cells.put(line, row);
        line.y += 2;
    }
    lcd.bgp = NORMAL_PALETTE;
    co_await delay(NOTICE_FRAMES);
    // The notice must be off the screen before the logo is loaded, since both use the tiles from
    // 352 on.
    cells = CellMap(BLANK);
    co_await cells_shown();

    // Nothing arrives while the hardware is off, so everything up to switching it on again is
    // written straight into its maps and tiles.
    lcd.lcdc &= ~Gen1Lcd::LCDC_ON;
    draw_bars();
    if (ostrin_) {
        // Cells 0 and 1 of the bars need a plain light and a plain dark tile, which are made here
        // without a sheet.
        lcd.fill_tile(BACKGROUND_TILE, 0);
        lcd.fill_tile(BACKGROUND_TILE + BLACK_TILE, 3);
    } else {
        load_sheet("intro_back_mon", BACKGROUND_TILE);
        load_sheet("intro_front_mon", 0);
    }
    load_sheet("splash_logo", LOGO_TILE);
    load_sheet("splash_logo", LOGO_SPRITE_TILE);
    co_await delay(ostrin_ ? 2 : 4);
    lcd.lcdc |= Gen1Lcd::LCDC_ON;
    co_await delay(1);
}

void Gen1Opening::draw_bars() {
    cells = CellMap(BLACK_TILE);
    cells.fill(MIDDLE, 0);
    for (int row = 0; row < ROWS; ++row) {
        // Each row is of one tile, so its first cell can stand for the whole width of the map,
        // which is wider than the screen. The cells keep the same picture, so later transfers into
        // this map change nothing.
        const Bytes ids(Gen1Lcd::MAP_SIDE, static_cast<std::uint8_t>(cells.at({0, row})));
        lcd.write_map(1, {0, row}, Gen1Lcd::MAP_SIDE, 1, ids);
    }
}

// The studio's shooting star.

MovieScene Gen1Opening::shoot_star() {
    // The logo's sprites begin at slot 24, behind the 24 that the big star and then the small ones
    // use, so it stays while they move.
    constexpr int STAR_SHEET = 1, STAR_TILES[] = {3, 19}, LOGO_SLOT = 24;
    constexpr int STAR_STEP = 4, STAR_SPRITES = 4, FLASHES = 3, FLASH_FRAMES = 10;
    lcd.lcdc = (lcd.lcdc & ~Gen1Lcd::LCDC_WINDOW) | Gen1Lcd::LCDC_BG_MAP;
    co_await delay(64);
    lcd.obp0 = 0xF9;
    lcd.obp1 = 0xA4;
    const TileStrip star(data().animations().battle_anim_gfx_indices(STAR_SHEET));
    for (int tile = 0; tile < 2; ++tile) {
        co_await copy_tiles(star, STAR_TILE + tile, STAR_TILES[tile], 1);
    }
    co_await copy_tiles("splash_star", STAR_TILE + 2, 0, 1);
    place_sprites(byte_lists_of(list_of(tables_, "logo_oam")), LOGO_SLOT);
    place_sprites(byte_lists_of(list_of(tables_, "shooting_star_oam")));
    sound.play_effect(Gen1Sfx::SFX_SHOOTING_STAR);

    // The number of moves follows from the height of the first sprite, so the star must be placed
    // before. From y = 0 it takes 160 / 4 = 40 moves; the mask keeps the difference positive for a
    // y above 160.
    for (int move = ((OFF_SCREEN_Y - sprites[0].y) & 0xFF) / STAR_STEP; move > 0; --move) {
        for (int slot = 0; slot < STAR_SPRITES; ++slot) {
            Gen1Lcd::Sprite& sprite = sprites[static_cast<std::size_t>(slot)];
            sprite.y = static_cast<std::uint8_t>(sprite.y + STAR_STEP);
            sprite.x = static_cast<std::uint8_t>(sprite.x - STAR_STEP);
        }
        if (co_await check(1)) {
            co_return;
        }
    }
    for (int slot = 0; slot < STAR_SPRITES; ++slot) {
        sprites[static_cast<std::size_t>(slot)].y = OFF_SCREEN_Y;
    }
    for (int flash = 0; flash < FLASHES; ++flash) {
        // Rotates the palette by one colour, that is two bits: 0xF9 becomes 0x7E, then 0x9F, then
        // 0xE7.
        lcd.obp0 = (lcd.obp0 >> 2 | lcd.obp0 << 6) & 0xFF;
        if (co_await check(FLASH_FRAMES)) {
            co_return;
        }
    }
    co_await drop_stars();
    if (!cut_short()) {
        co_await delay(40);
    }
}

MovieScene Gen1Opening::drop_stars() {
    constexpr int FALLS = 8, FALL_FRAMES = 3, TWINKLE = 0xA0;
    place_sprites(std::vector(SMALL_STARS, byte_list_of(tables_, "small_star_oam")));
    const List& waves = list_of(tables_, "small_star_waves");
    int falling = 0;
    for (int wave = 0; wave < WAVES; ++wave) {
        // A wave without places adds no stars, but those already falling go on for its eight
        // steps.
        const std::vector<Bytes> places = byte_lists_of(as_list(value_at(waves, wave)));
        if (!places.empty()) {
            for (std::size_t i = 0; i < std::min<std::size_t>(places.size(), NEW_STARS); ++i) {
                Gen1Lcd::Sprite& sprite = sprites[SMALL_STARS - NEW_STARS + i];
                sprite.y = places[i].size() > 1 ? places[i][0] : 0;
                sprite.x = places[i].size() > 1 ? places[i][1] : 0;
            }
            // The cap keeps the index below from going under slot 0: the count runs 6, 12, 18, 24
            // and stays there.
            falling = std::min(falling + STARS_PER_WAVE, SMALL_STARS);
        }
        for (int fall = 0; fall < FALLS; ++fall) {
            for (int i = 0; i < falling; ++i) {
                ++sprites[static_cast<std::size_t>(SMALL_STARS - 1 - i)].y;
            }
            // Flips between two palettes: 0xA4, set in shoot_star(), becomes 0x04 and then 0xA4
            // again.
            lcd.obp1 ^= TWINKLE;
            if (co_await check(FALL_FRAMES)) {
                co_return;
            }
        }
        // Moves all stars four slots down, which drops the oldest four and frees slots 20 to 23
        // for the next wave. Copying forwards is right here because the target lies before the
        // source.
        std::copy(sprites.begin() + NEW_STARS, sprites.begin() + SMALL_STARS, sprites.begin());
    }
}

// Two creatures fight: one of sprites, its opponent on the background.

MovieScene Gen1Opening::fight() {
    set_colors("intro");
    set_palettes(NORMAL_PALETTE, NORMAL_PALETTE, NORMAL_PALETTE);
    scroll_x = 0;
    show_opponent(0);
    place_fighter();
    // Both sides move 40 times by 2 pixels, the fighter by its sprites and the opponent by
    // scrolling, which ends at 80. The approaches below take it to 88, 72 and back to 80.
    for (int step = 0; step < 40; ++step) {
        move_fighter(0, 0, MOVE_PIXELS);
        scroll_x = static_cast<std::uint8_t>(scroll_x + MOVE_PIXELS);
        if (co_await check(MOVE_FRAMES)) {
            co_return;
        }
    }
    for (const int rest : {10, 30}) {
        co_await hop(Gen1Sfx::SFX_INTRO_HIP, 0, 0);
        co_await hop(Gen1Sfx::SFX_INTRO_HOP, 0, 1);
        if (co_await check(rest)) {
            co_return;
        }
    }
    show_opponent(1);
    sound.play_effect(Gen1Sfx::SFX_INTRO_RAISE);
    co_await approach(4, MOVE_PIXELS);
    if (!cut_short()) {
        co_await check(30);
    }
    if (cut_short()) {
        co_return;
    }
    show_opponent(2);
    sound.play_effect(Gen1Sfx::SFX_INTRO_CRASH);
    co_await approach(8, -MOVE_PIXELS);
    if (cut_short()) {
        co_return;
    }
    co_await hop(Gen1Sfx::SFX_INTRO_HIP, FIGHTER_SPRITES, 2);
    if (co_await check(30)) {
        co_return;
    }
    co_await approach(4, MOVE_PIXELS);
    if (cut_short()) {
        co_return;
    }
    show_opponent(0);
    if (co_await check(60)) {
        co_return;
    }
    co_await hop(Gen1Sfx::SFX_INTRO_HIP, 0, 3);
    co_await hop(Gen1Sfx::SFX_INTRO_HOP, 0, 4);
    if (co_await check(20)) {
        co_return;
    }
    co_await hop(0, FIGHTER_SPRITES, 5);
    if (co_await check(30)) {
        co_return;
    }
    co_await hop(Gen1Sfx::SFX_INTRO_LUNGE, 2 * FIGHTER_SPRITES, 6);
}

/// The opponent comes nearer or draws back.
MovieScene Gen1Opening::approach(int steps, int pixels) {
    for (int step = 0; step < steps; ++step) {
        scroll_x = static_cast<std::uint8_t>(scroll_x + pixels);
        if (co_await check(MOVE_FRAMES)) {
            co_return;
        }
    }
}

// An effect of 0 is silent. The steps use delay() and not check(), so a tap that begins and ends
// within a hop is not noticed, while a button still down at the next check is.
MovieScene Gen1Opening::hop(int effect, int first_tile, int animation) {
    if (effect != 0) {
        sound.play_effect(effect);
    }
    for (const Value& step : as_list(value_at(list_of(tables_, "kessaran_anims"), animation))) {
        const std::vector<int> move = numbers_of(step);
        // A step that is not a pair of numbers leaves the fighter where it is but still takes its
        // time.
        if (move.size() == 2) {
            move_fighter(first_tile, move[0], move[1]);
        }
        co_await delay(HOP_FRAMES);
    }
}

void Gen1Opening::place_fighter() {
    for (int slot = 0; slot < FIGHTER_SPRITES; ++slot) {
        // Slots run down the columns: slot 7 is column 1, row 1. move_fighter() numbers the tiles
        // in the same order, so the sheet must lie that way too.
        const int column = slot / FIGHTER_SIDE, row = slot % FIGHTER_SIDE;
        sprites[static_cast<std::size_t>(slot)] = {
            static_cast<std::uint8_t>(FIGHTER_Y + TILE * (row + 1)),
            static_cast<std::uint8_t>(TILE * column), static_cast<std::uint8_t>(slot),
            Gen1Lcd::OAM_PRIO};
    }
}

void Gen1Opening::move_fighter(int first_tile, int down, int right) {
    for (int slot = 0; slot < FIGHTER_SPRITES; ++slot) {
        Gen1Lcd::Sprite& sprite = sprites[static_cast<std::size_t>(slot)];
        sprite.y = static_cast<std::uint8_t>(sprite.y + down);
        sprite.x = static_cast<std::uint8_t>(sprite.x + right);
        sprite.tile = static_cast<std::uint8_t>(first_tile + slot);
    }
}

void Gen1Opening::show_opponent(int pose) {
    constexpr Point CORNER{13, 7};
    constexpr int SIDE = 7;
    const auto poses = byte_lists_of(list_of(tables_, "shadrok_tilemaps"));
    // An unknown pose leaves the cells as they are. The scene does not wait for the new ones,
    // which arrive while it goes on.
    if (static_cast<std::size_t>(pose) < poses.size()) {
        write_cells(CORNER, SIDE, poses[static_cast<std::size_t>(pose)]);
    }
    transfer = true;
}

MovieScene Gen1Opening::fade_to_white() {
    // From the normal palette, 0xE4, the darkest colour goes from shade 3 to 2, 1 and 0, so
    // everything ends white. Only then are scrolling and sprites reset, unseen.
    constexpr int ORDERS[][3] = {{0x90, 0x80, 0x90}, {0x40, 0x40, 0x40}, {0, 0, 0}};
    for (const auto& [background, objects_0, objects_1] : ORDERS) {
        set_palettes(background, objects_0, objects_1);
        co_await delay(8);
    }
    scroll_x = 0;
    transfer = false;
    clear_sprites();
    co_await delay(1);
}

// The third edition has an introduction of its own.

MovieScene Gen1Opening::show_ostrin_intro() {
    // The object must outlive its play() coroutine and exists only here, which is also how
    // after_arrival() knows that it is running.
    ostrin_intro_ = std::make_unique<Gen1OstrinIntro>(*this);
    co_await ostrin_intro_->play();
    co_await delay(1);
    window_y = WINDOW_OFF;
    cells = CellMap(0);
    clear_sprites();
    transfer = true;
    co_await cells_shown();
    transfer = false;
    scroll_x = 0;
    clear_sprites();
    // Once the object is gone nobody rewrites these line offsets, so they are emptied before.
    lcd.line_scy.clear();
    ostrin_intro_.reset();
    co_await delay(1);
}

} // namespace tavrel

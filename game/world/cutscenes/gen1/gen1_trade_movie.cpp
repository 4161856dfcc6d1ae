/*
 * Plays a Game Boy trade as a chain of coroutine scenes. The constructor loads the fonts and hands
 * play() one of two courses, run() or run_partners(), which await the smaller scenes in order; a
 * scene that waits goes on when the awaited one has ended. The scenes share the state of the drawn
 * screen: the cells, the transfer that carries them to the maps, the window and scroll positions
 * and the sprites. picture() renders that state in the colours of the species last set. Scenes
 * build on what the one before has left there, so their order matters.
 */
#include "game/world/cutscenes/gen1/gen1_trade_movie.h"

#include <algorithm>
#include <utility>

#include "game/battle/animation/gen1_anim_player.h"
#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/reading.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/number_text.h"
#include "game/data/text/text_layout.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/font.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/render/picture/front_picture.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Lcd = Gen1Lcd;

constexpr int WITH_CARD = 0xAB; ///< picture on map 1, window on map 0
// The 49 picture tiles fill 256 to 304, and the trade graphics follow at 305. With signed tile
// numbers cell 0 means tile 256, so load_picture() can write plain 0 to 48 into the cells.
constexpr int GRAPHICS_TILE = 305, BALL_TILE = 124, PICTURE_TILE = 256;

constexpr Point PICTURE{7, 2};
constexpr int PICTURE_SIDE = 7;

/// Within its frame. Behind its label a name has room for seven letters; longer ones widen it.
Size card_size(const TradedMon& mon) {
    constexpr int WIDTH = 10, HEIGHT = 6, LABEL = 3;
    // A name that encodes to nine cells makes the card 12 wide, behind the three columns of the
    // label.
    return {std::max(WIDTH, LABEL + Gen1Text::encoded_length(mon.ot_name)), HEIGHT};
}

} // namespace

std::unique_ptr<Gen1TradeMovie> Gen1TradeMovie::open(const Services& services, const GameData& data,
                                                     const TradeScene& scene, Side side) {
    return data.cinema().has_trade_anim() ? std::unique_ptr<Gen1TradeMovie>(new Gen1TradeMovie(
                                                services.sound, data, scene, side))
                                          : nullptr;
}

Gen1TradeMovie::Gen1TradeMovie(SoundPort& port, const GameData& data, const TradeScene& scene,
                               Side side)
    : Gen1Movie(data),
      port_(port),
      scene_(scene),
      ostrin_(data.id() == RomRegistry::OSTRIN),
      left_species_(side == Side::PARTNER ? scene.received.species : scene.given.species),
      right_species_(side == Side::PARTNER ? scene.given.species : scene.received.species),
      player_name_(scene.given.sender_name),
      partner_name_(scene.received.sender_name),
      animations_(Gen1BattleAnimTables::of(data)) {
    // In the signed numbering, codes from 128 up name the tile of that very number, while lower
    // codes count from tile 256. Hence the base added for the two smaller sheets.
    constexpr int FONT = Gen1Layout::FONT_FIRST_CODE,
                  FONT_EXTRA = Gen1Lcd::SIGNED_BASE + Gen1Layout::FONT_EXTRA_FIRST_CODE,
                  BATTLE_FONT = Gen1Lcd::SIGNED_BASE + Gen1Layout::BATTLE_FONT_FIRST_CODE;
    lcd.bgp = NORMAL_PALETTE;
    load_sheet("font", FONT);
    load_sheet("font_extra", FONT_EXTRA);
    load_sheet("battle_font", BATTLE_FONT);
    play(side == Side::PARTNER ? run_partners() : run());
}

Picture Gen1TradeMovie::picture() {
    std::vector<Palette> colors = Gen1Colors::of_scene(data().cinema().opening(), "generic");
    // species_ is 0 until a scene sets one, and until then the scene's own colours serve.
    if (species_ > 0) {
        Palette creature = data().creatures().palette(species_);
        if (!creature.empty() && !colors.empty() && !colors.front().empty()) {
            creature.front() = colors.front().front(); // the whole film is on one paper
        }
        colors = {std::move(creature)};
    }
    return Gen1Colors::picture(lcd.render(), {}, colors);
}

// The course of the trade, from either side.

MovieScene Gen1TradeMovie::run() {
    load_graphics();
    co_await delay(1);
    co_await show_given();
    co_await show_open_end();
    co_await ball_enters();
    co_await travel_right();
    co_await delay(100);
    co_await show_window();
    co_await say_went_to();
    co_await say("for", 80);
    co_await say("sends", 80);
    co_await say_farewell();
    co_await travel_left();
    co_await show_window();
    co_await show_open_end();
    co_await show_received();
    co_await delay(100);
    set_palettes(NORMAL_PALETTE, 0xD0, 0xE0);
}

MovieScene Gen1TradeMovie::run_partners() {
    load_graphics();
    co_await delay(1);
    co_await show_window();
    co_await say("will_trade", 80);
    co_await say("trade_for", 80);
    co_await say_farewell();
    // The two names change places only for the journey. They must be back before the next say(),
    // because lines_of() reads both of them afresh for each text.
    std::swap(player_name_, partner_name_);
    co_await travel_right();
    std::swap(player_name_, partner_name_);
    co_await show_window();
    co_await show_open_end();
    co_await show_received();
    co_await slide_off();
    co_await show_given();
    co_await show_open_end();
    co_await ball_enters();
    std::swap(player_name_, partner_name_);
    co_await travel_left();
    std::swap(player_name_, partner_name_);
    co_await delay(100);
    co_await show_window();
    co_await say_went_to();
    set_palettes(NORMAL_PALETTE, 0xD0, 0xE0);
}

void Gen1TradeMovie::load_graphics() {
    cells = CellMap(BLANK);
    load_sheet("trade_gfx", GRAPHICS_TILE);
    load_sheet("trade_ball", BALL_TILE);
    lcd.fill_map(0, BLANK);
    lcd.fill_map(1, BLANK);
    clear_sprites();
    lcd.obp0 = Gen1Layout::ANIM_OBP0;
    // With the transfer off, cells drawn from here on wait until a scene turns it on or copies
    // them by hand.
    transfer = false;
}

// The creatures.

/// Card and picture slide together from both sides.
MovieScene Gen1TradeMovie::show_given() {
    constexpr int CARD_LINE = 80, START = 134, STEP = 2;
    const int species = scene_.given.species;
    lcd.lcdc = WITH_CARD;
    window_y = CARD_LINE;
    lcd.wx = START;
    scroll_x = START;
    transfer = false;
    draw_box({4, 0}, card_size(scene_.given));
    draw_card({5, 0}, scene_.given);
    // The card has to be on map 0, which the window shows, before the cells are cleared: the same
    // cells then serve for the picture on map 1.
    co_await copy_to_map(0);
    co_await clear_screen();
    co_await load_picture(species);
    // Both positions run from 126 down to 2 in 63 frames. A falling wx pulls the window in from
    // the right, and a falling scroll pushes the picture in from the left.
    for (int at = START - 4 * STEP; at > 0; at -= STEP) {
        co_await delay(1);
        lcd.wx = at;
        scroll_x = static_cast<std::uint8_t>(at);
    }
    co_await delay(80);
    co_await animate(Gen1Layout::ANIM_ID_TRADE_POOF);
    co_await animate(Gen1Layout::ANIM_ID_TRADE_DROP);
    co_await cry(species);
    transfer = false;
}

MovieScene Gen1TradeMovie::show_received() {
    constexpr Point BOX{4, 10};
    const int species = scene_.received.species;
    const Size card = card_size(scene_.received);
    co_await animate(Gen1Layout::ANIM_ID_TRADE_TILT);
    co_await show_window();
    draw_box(BOX, card);
    draw_card({BOX.x + 1, BOX.y}, scene_.received);
    co_await through_transfer();
    // load_picture() leaves the transfer opposite to how it found it. On here therefore means off
    // afterwards, and the picture has to wait for the assignment behind the poof; in show_given()
    // it is off before and so comes on by itself.
    transfer = true;
    co_await load_picture(species); // which stays hidden in the smoke
    co_await animate(Gen1Layout::ANIM_ID_TRADE_POOF);
    transfer = true;
    co_await cry(species);
    co_await delay(100);
    // The framed card covers rows 10 to 17, but the text box of say() only rows 12 to 17, so
    // without this the card's top two rows would stay above the text.
    cells.fill({BOX.x, BOX.y, card.width + 2, card.height + 2}, BLANK);
    co_await say("take_care", 80);
}

/// Loading a picture turns the transfer round.
MovieScene Gen1TradeMovie::load_picture(int species) {
    co_await set_species(species);
    // Off while the tiles are replaced, so that cells and tiles change together.
    const bool was_on = std::exchange(transfer, false);
    co_await delay(data().creatures().gen1_pic_load_frames(species));
    const PixelBuffer strip = Gen2PicImage::gen1_front_strip(data(), species, true);
    lcd.load_tiles(PICTURE_TILE, TileStrip(strip.pixels), 0, PICTURE_SIDE * PICTURE_SIDE);
    for (int tile = 0; tile < PICTURE_SIDE * PICTURE_SIDE; ++tile) {
        // The strip runs down the columns: tile 8 belongs to column 1, row 1 of the picture, which
        // is cell {8, 3}.
        cells.set({PICTURE.x + tile / PICTURE_SIDE, PICTURE.y + tile % PICTURE_SIDE}, tile);
    }
    transfer = !was_on;
    co_await delay(10);
}

MovieScene Gen1TradeMovie::set_species(int species) {
    species_ = species;
    // Only one of the cartridges spends frames on the change of colours.
    co_await delay(ostrin_ ? 5 : 0);
}

MovieScene Gen1TradeMovie::cry(int species) {
    sound.play_cry(species);
    co_await sound_end();
}

MovieScene Gen1TradeMovie::animate(int animation) {
    co_await sound_end();
    lcd.obp0 = Gen1Layout::ANIM_OBP0;
    lcd.obp1 = Gen1Layout::ANIM_OBP1;
    // The animation ids count from 1, the player's index from 0.
    const Gen1BattleAnimPlayer::Call call{.index = animation - 1};
    const auto player = animations_ ? Gen1BattleAnimPlayer::create(*animations_, call) : nullptr;
    // Without tables there is no player, and the loop is skipped while both waits for the sound
    // remain. -1 stands for no sheet loaded yet.
    for (int loaded = -1; player && player->advance_frame();) {
        for (const AnimCue& cue : player->cues()) {
            if (cue.type == AnimCue::Type::GEN1_SOUND) {
                sound.play_effect(cue.number);
            } else if (cue.type == AnimCue::Type::HIDE_PICTURE) {
                cells.fill({PICTURE.x, PICTURE.y, PICTURE_SIDE, PICTURE_SIDE}, BLANK);
            } else if (cue.type == AnimCue::Type::CLEAR_SCREEN) {
                cells = CellMap(BLANK);
            }
        }
        const std::vector<AnimTile>& tiles = player->tiles();
        // A sheet is loaded again only when the first tile names another one, not in each frame.
        if (!tiles.empty() && tiles.front().sheet != loaded) {
            loaded = tiles.front().sheet;
            lcd.load_tiles(Gen1Layout::ANIM_BASE_TILE,
                           TileStrip(data().animations().battle_anim_gfx_indices(loaded)), 0,
                           static_cast<int>(tiles.size()));
        }
        scroll_x = player->scene.background.scx;
        clear_sprites();
        // Sprites beyond the room on the screen are dropped, and the earlier ones in the list win.
        const std::size_t shown = std::min(player->sprites().size(), sprites.size());
        for (std::size_t i = 0; i < shown; ++i) {
            const AnimSprite& sprite = player->sprites()[i];
            sprites[i] = {sprite.y, sprite.x, sprite.tile, sprite.attributes};
        }
        // The loop ends without another frame of waiting; the last sprites and the last scroll
        // stay until a later scene changes them.
        if (player->finished()) {
            break;
        }
        co_await delay(1);
    }
    co_await sound_end();
}

// What is said.

MovieScene Gen1TradeMovie::show_window() {
    constexpr int CLEARED = 144;
    transfer = true;
    // The blank cells are waited for before the window is laid over the whole screen, so that the
    // next scene starts on an empty one.
    co_await clear_screen();
    lcd.lcdc = Lcd::LCDC_DEFAULT;
    lcd.wx = Lcd::WINDOW_X_OFFSET;
    window_y = 0;
    scroll_x = CLEARED;
}

MovieScene Gen1TradeMovie::slide_off() {
    constexpr int START = Lcd::WINDOW_X_OFFSET, END = 161, STEP = 2;
    co_await delay(50);
    // The window moves right from 9 to 161, two pixels a frame, which takes 77 frames.
    for (int at = START + STEP; at <= END; at += STEP) {
        co_await delay(1);
        lcd.wx = at;
    }
    cells = CellMap(BLANK);
    // The blank cells get ten frames to reach the map while the window is still aside; brought
    // back sooner, it could show the old text again.
    co_await delay(10);
    lcd.wx = START;
}

MovieScene Gen1TradeMovie::say(std::string_view name, int frames) {
    draw_box({0, 12}, {18, 4});
    // The empty box is seen first and the words come after it. The name is read only after this
    // wait, so what it views must outlive the scene; the literals passed in this class do.
    co_await cells_shown();
    for (int row = 14; const std::string& line : lines_of(name)) {
        write({1, row}, line);
        row += 2;
    }
    co_await delay(frames);
}

std::vector<std::string> Gen1TradeMovie::lines_of(std::string_view name) const {
    TextContext names;
    names.player = player_name_;
    for (const auto& [buffer, value] : {std::pair("string", scene_.given.species_name),
                                        {"name", scene_.received.species_name},
                                        {"enemy_trainer", partner_name_}}) {
        // The text refers to its insertions by places in RAM, so each name is filed under the
        // place that the cartridge uses for it.
        names.ram[data().cinema().gen1_trade_buffer(buffer)] = value;
    }
    std::string text =
        Gen2TextStream::fill_context(data().texts().special_text("trade_anim", name), names);
    const auto lines_of_text = [&text, this] {
        return Gen2TextLayout::wrap_lines(text, Gen2TextLayout::TEXTBOX_COLUMNS,
                                          Lettering::of(data()));
    };
    std::vector<std::string> lines = lines_of_text();
    if (lines.size() > Gen2TextLayout::TEXTBOX_ROWS) { // a long name stands in it
        // Each break in the text can leave part of a row empty. With spaces instead, the words
        // flow on and a long name needs fewer rows; the lambda holds the text by reference and so
        // wraps the changed one.
        std::ranges::replace(text, '\n', ' ');
        lines = lines_of_text();
    }
    return lines;
}

MovieScene Gen1TradeMovie::say_went_to() {
    co_await say("went_to", 200);
    co_await slide_off();
}

MovieScene Gen1TradeMovie::say_farewell() {
    co_await say("waves_farewell", 80);
    co_await say("transferred", 80);
    co_await slide_off();
}

// What is drawn.

MovieScene Gen1TradeMovie::clear_screen() {
    cells = CellMap(BLANK);
    co_await cells_shown();
}

MovieScene Gen1TradeMovie::through_transfer() {
    transfer = true;
    co_await cells_shown();
    // Off again at once, so that cells drawn afterwards stay unseen until they are asked for.
    transfer = false;
}

MovieScene Gen1TradeMovie::copy_to_map(int map) {
    for (int third = 0; third < 3; ++third) {
        // One third goes over in each frame, three frames in all. Map 1 begins MAP_SIDE rows after
        // map 0.
        copy_third(third, map * Lcd::MAP_SIDE);
        co_await delay(1);
    }
}

void Gen1TradeMovie::write(Point at, std::string_view text) {
    cells.put(at, Gen1Text::encode(text));
}

void Gen1TradeMovie::draw_box(Point at, Size inner) {
    // The size is that of the inside, and the frame adds a cell on each side: {18, 4} covers 20 by
    // 6 cells.
    cells.frame({at.x, at.y, inner.width + 2, inner.height + 2});
}

void Gen1TradeMovie::draw_map(std::string_view name, Point at) {
    // The tilemap is a flat run of cells, so its width has to come from the shape.
    write_cells(at, data().cinema().gen1_trade_tilemap_shape(name).width,
                data().cinema().trade_anim_tilemap(name));
}

void Gen1TradeMovie::draw_card(Point at, const TradedMon& mon) {
    // The first label lies on the top line of the frame, so the box must be drawn before the card.
    for (int row = at.y; const Bytes& label : data().cinema().gen1_trade_info_lines()) {
        cells.put({at.x, row}, label);
        row += 2;
    }
    // Columns 8 and 9 are fixed and do not follow at.x, so the values stand right behind their
    // labels only for a card at column 5, where both callers put it. Species 7 is written as 007.
    write({9, at.y}, padded_number(mon.species, 3, '0'));
    write({at.x, at.y + 2}, data().creatures().species(mon.species).name);
    write({8, at.y + 4}, mon.ot_name);
    write({8, at.y + 6}, padded_number(mon.ot_id, 5, '0'));
}

} // namespace tavrel

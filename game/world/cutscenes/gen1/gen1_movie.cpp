/*
 * Plays a movie written as coroutines against a model of the Game Boy's LCD. In each frame the
 * scenes run until one has to wait; then scrolling, tiles, map rows and sprites that they left in
 * the members are brought to the LCD. Waits are counted down after that, so a scene sees the
 * result in a later frame. Scenes stand on a stack, and the last one is the one that runs.
 */
#include "game/world/cutscenes/gen1/gen1_movie.h"

#include <algorithm>

#include "game/data/game_data.h"

namespace tavrel {

namespace {

constexpr int TILES_PER_FRAME = 8, THIRDS = 3, THIRD_ROWS = CellMap::ROWS / THIRDS;
constexpr int LONGEST_SOUND = 1200; ///< frames: a broken effect may never end

} // namespace

Gen1Movie::Gen1Movie(const GameData& data) : sound(data), data_(data) {
    sprites.fill({.y = OFF_SCREEN_Y});
}

void Gen1Movie::play(MovieScene scene) {
    first_ = std::move(scene);
    first_.begin(running_);
}

void Gen1Movie::advance_frame(SoundPort& port) {
    if (finished()) {
        return;
    }
    sound.set_port(port);
    ++frame_;
    // Scrolling by line lasts one frame; a scene that wants it longer has to set it again each
    // time.
    lcd.line_scx.clear();
    for_sound_ = for_sound_ && sound.effect_plays() && ++sound_frames_ < LONGEST_SOUND;
    run_scenes();
    // With the LCD off, nothing arrives and the sound stands still, but the waits below go on
    // counting.
    if ((lcd.lcdc & Gen1Lcd::LCDC_ON) != 0) {
        bring_to_screen();
        sound.advance_frame();
    }
    wait_ = std::max(wait_ - 1, 0);
    // check(3) asks interrupted() at the end of up to three frames. The first yes ends it early;
    // otherwise wait_ is set to 1 again for the next frame.
    if (wait_ == 0 && checks_ > 0) {
        --checks_;
        interrupted_ = interrupted();
        if (interrupted_) {
            checks_ = 0;
        } else if (checks_ > 0) {
            wait_ = 1;
        }
    }
    end_frame();
}

void Gen1Movie::run_scenes() {
    while (!waits() && !running_.empty()) {
        const MovieScene::Handle scene = running_.back();
        scene.resume();
        if (scene.done()) {
            // The scene below it goes on in this same frame, unless something is waited for.
            running_.pop_back();
        }
    }
}

// What scenes wait for.

Gen1Movie::Wait Gen1Movie::delay(int frames) {
    wait_ = std::max(frames, 0);
    return {wait_ == 0};
}

Gen1Movie::Check Gen1Movie::check(int frames) {
    wait_ = 1;
    checks_ = frames;
    interrupted_ = false;
    return {interrupted_};
}

Gen1Movie::Wait Gen1Movie::sound_end() {
    for_sound_ = sound.effect_plays();
    sound_frames_ = 0;
    return {!for_sound_};
}

MovieScene Gen1Movie::copy_tiles(std::string_view name, int at, int first, int count) {
    // The sheet is looked up at once, so the name need not outlive this call as it would have to
    // in a coroutine.
    return copy_tiles(sheet(name), at, first, count);
}

MovieScene Gen1Movie::copy_tiles(TileStrip strip, int at, int first, int count) {
    copy_ = {strip, at, first, count};
    // 20 tiles take three frames, 8 + 8 + 4; 16 take two and leave one spare. There is a single
    // copy_, so the scene must wait here before another copy replaces it, and the LCD has to be on
    // for tiles to arrive.
    co_await delay(count / TILES_PER_FRAME + 1);
}

MovieScene Gen1Movie::play_clip(int index) {
    sound.play_clip(index);
    co_await delay(sound.clip_frames(index));
}

// What they draw into.

void Gen1Movie::set_palettes(int background, int objects_0, int objects_1) {
    lcd.bgp = background;
    lcd.obp0 = objects_0;
    lcd.obp1 = objects_1;
}

void Gen1Movie::write_cells(Point at, int columns, ByteView ids) {
    for (std::size_t i = 0; columns > 0 && i < ids.size(); ++i) {
        const int cell = static_cast<int>(i);
        // Row by row: with 3 columns, the id at index 4 goes one to the right and one down. No
        // columns, no cells.
        cells.set({at.x + cell % columns, at.y + cell / columns}, ids[i]);
    }
}

TileStrip Gen1Movie::sheet(std::string_view name) const {
    return TileStrip(data_.pictures().tile_indices(name));
}

void Gen1Movie::load_sheet(std::string_view name, int at, int first, int count) {
    const TileStrip strip = sheet(name);
    lcd.load_tiles(at, strip, first, count < 0 ? strip.tiles - first : count);
}

// What arrives in a frame.

void Gen1Movie::bring_to_screen() {
    lcd.scx = scroll_x;
    lcd.scy = scroll_y;
    lcd.wy = window_y;
    // Tiles go first: while a copy is under way, the map gets no new rows. A whole map needs three
    // frames of transfer, starting with whichever third is next.
    if (copy_.left > 0) {
        bring_tiles();
    } else if (transfer) {
        copy_third(third_, transfer_to);
        third_ = (third_ + 1) % THIRDS;
    }
    for (int slot = 0; slot < Gen1Lcd::OAM_SLOTS; ++slot) {
        const Gen1Lcd::Sprite& sprite = sprites[static_cast<std::size_t>(slot)];
        lcd.set_sprite(slot, sprite.y, sprite.x, sprite.tile, sprite.attributes);
    }
    after_arrival();
}

void Gen1Movie::copy_third(int third, int first_row) {
    for (int row = third * THIRD_ROWS; row < (third + 1) * THIRD_ROWS; ++row) {
        // The LCD's two maps count as one column of rows that wraps at its end. With maps of 32
        // rows, row 40 is row 8 of the second map, and row 64 is again row 0 of the first.
        const int to = (first_row + row) % (2 * Gen1Lcd::MAP_SIDE);
        Bytes ids(COLUMNS);
        for (int column = 0; column < COLUMNS; ++column) {
            ids[static_cast<std::size_t>(column)] =
                static_cast<std::uint8_t>(cells.at({column, row}));
        }
        lcd.write_map(to / Gen1Lcd::MAP_SIDE, {0, to % Gen1Lcd::MAP_SIDE}, COLUMNS, 1, ids);
    }
}

void Gen1Movie::bring_tiles() {
    const int count = std::min(copy_.left, TILES_PER_FRAME);
    lcd.load_tiles(copy_.at, copy_.strip, copy_.first, count);
    copy_.at += count;
    copy_.first += count;
    copy_.left -= count;
}

} // namespace tavrel

/*
 * Plays the banner as two state machines that wait for each other through slide_. run_task() opens
 * the band, with a growing window outdoors or by filling tile columns indoors, and sets slide_ to
 * IN. animate() then slides the creature in, asks for its cry, pauses, slides it out and sets
 * GONE, upon which run_task() clears the band and calls end(). start() has to succeed first: it
 * splits the streak data, empties the map and adds the sprite and its palette, which end() gives
 * back. overlay_ outlives a banner, so each run restores the window masks it changed.
 */
#include "game/gen3/field/effects/field_move_banner.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/field/effects/helper_picture.h"
#include "game/gen3/world/effects.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel {

namespace {

using namespace Gen3BannerFormat;

// The band in its layer.
constexpr int MAP_SIDE = 32, FIRST_ROW = 5, ROWS = 10;
// These are the top four bits of a tilemap word, 0xF000, which choose the palette.
constexpr int PALETTE = 15, PALETTE_BITS = PALETTE << 12; ///< of the words that show a tile

// This is two tiles a frame, which is why the indoor band fills and clears its columns in pairs.
constexpr int SPEED = 16; ///< of the streaks, in pixels a frame

// The window in which the band opens outdoors: its edges, and how fast it opens and closes.
constexpr int RIGHT_EDGE = 241, SCREEN_RIGHT = 240, BAND_TOP = 40, BAND_BOTTOM = 120, MIDDLE = 80;
// Opening takes 20 frames (top from 80 to 40, bottom from 81 to 120). Closing takes 7, the last
// step being cut short by the clamp.
constexpr int OPENING = 2, CLOSING = 6;
constexpr int SCREEN_BOTTOM = 161;

// What is shown where: layers, sprites and colour effects.
constexpr int EVERYTHING = 0x3F, ALL_BUT_BAND = 0x3E, BAND_AND_SPRITES = 0x11;

// The creature, by its centre.
constexpr int FROM_X = 320, STOP_X = 120, GONE_X = -64, SLIDE_SPEED = 20, PAUSE_FRAMES = 30;

constexpr int SHINY_ODDS = 8, SHINY_TAG = 500;

// Packs two edges as a window register holds them, the first in the high byte: 40 and 120 give
// 0x2878. Each has to fit in a byte.
constexpr int edges(int first, int last) {
    return first << 8 | last;
}

constexpr bool is_shiny(const Gen3Helper& helper) {
    // The two halves of the mixed word are folded together: 0x12341235 gives 1, which is below 8
    // and so shiny. That holds for 8 of 65536 results.
    const std::uint32_t mixed = helper.trainer_id ^ helper.personality;
    return ((mixed >> 16 ^ mixed) & 0xFFFF) < SHINY_ODDS;
}

/// Its colours as words. Some species have a palette for each of their looks: the first will do.
Bytes colors_of(const GameData& game, int species, bool shiny) {
    Bytes words;
    if (const SharedRecord row = game.creatures().species_record(species)) {
        const List& colors = list_of(record_of(*row, "palette"), shiny ? "shiny" : "normal");
        // Stopping after one palette's worth is what leaves the other looks out. A species without
        // a record gives no words.
        for (std::size_t i = 0; i < colors.size() && i < Gen3Palette::PALETTE_COLORS; ++i) {
            const auto color = static_cast<int>(int_at(colors, i));
            // Low byte first: 0x7FFF becomes FF 7F.
            words.push_back(static_cast<std::uint8_t>(color));
            words.push_back(static_cast<std::uint8_t>(color >> 8));
        }
    }
    return words;
}

} // namespace

Gen3FieldMoveBanner::Gen3FieldMoveBanner(const GameData& game, Gen3ObjectEvents& objects)
    : game_(game), objects_(objects) {}

int Gen3FieldMoveBanner::effect() const {
    return Gen3Effect::SHOW_CREATURE;
}

bool Gen3FieldMoveBanner::start(const Start& start, Gen3Requests&) {
    const ByteView data = game_.gen3_field().field_move_streaks(start.outdoors);
    const std::size_t tiles = start.outdoors ? TILE_BYTES_OUTDOORS : TILE_BYTES_INDOORS;
    // Tiles, colours and tilemap lie one after the other, with two bytes to a tilemap word. Data
    // of another size is refused before anything has changed.
    if (data.size() != tiles + PALETTE_BYTES + 2 * TILEMAP_WORDS) {
        return false;
    }
    overlay_.tiles = data.first(tiles);
    palette_ = data.subspan(tiles, PALETTE_BYTES);
    streaks_ = data.subspan(tiles + PALETTE_BYTES);
    overlay_.map.assign(MAP_SIDE * MAP_SIDE, 0);
    overlay_.scroll = {};
    outdoors_ = start.outdoors;
    // State 0 is BEGIN both outdoors and indoors.
    state_ = slid_ = columns_ = 0;
    active_ = true;
    add_creature(start);
    return true;
}

// The band. Each state takes a frame or more.

void Gen3FieldMoveBanner::run_task(Gen3Requests&) {
    if (active_) {
        outdoors_ ? run_outdoors() : run_indoors();
    }
}

void Gen3FieldMoveBanner::load_colors() {
    objects_.stage().palette->load(palette_, PALETTE * Gen3Palette::PALETTE_COLORS);
}

void Gen3FieldMoveBanner::put(int row, int column, int word) {
    overlay_
        .map[static_cast<std::size_t>((FIRST_ROW + row) * MAP_SIDE + modulo(column, MAP_SIDE))] =
        static_cast<std::uint16_t>(word | PALETTE_BITS);
}

void Gen3FieldMoveBanner::run_outdoors() {
    enum { BEGIN, STREAKS, OPEN, SHOW, CLOSE, CLEAR, END };
    // A falling scroll moves the streaks to the right. It runs only while the window shows them.
    if (state_ >= OPEN && state_ <= CLOSE) {
        overlay_.scroll.x = signed16(overlay_.scroll.x - SPEED);
    }
    switch (state_) {
        case BEGIN:
            saved_winin_ = overlay_.winin;
            saved_winout_ = overlay_.winout;
            // Bit 0 is the band's layer: on inside the window, off outside. The window begins just
            // past the right border, so the tiles put down in STREAKS do not show yet.
            overlay_.winin = EVERYTHING;
            overlay_.winout = ALL_BUT_BAND;
            left_ = SCREEN_RIGHT;
            top_ = MIDDLE;
            bottom_ = MIDDLE + 1;
            state_ = STREAKS;
            break;
        case STREAKS:
            load_colors();
            for (int i = 0; i < TILEMAP_WORDS; ++i) {
                put(i / MAP_SIDE, i % MAP_SIDE, streak(i / MAP_SIDE, i % MAP_SIDE));
            }
            state_ = OPEN;
            break;
        case OPEN:
            left_ = std::max(left_ - SPEED, 0);
            top_ = std::max(top_ - OPENING, BAND_TOP);
            bottom_ = std::min(bottom_ + OPENING, BAND_BOTTOM);
            // The left edge arrives after 15 frames, top and bottom after 20, so all three are
            // tested.
            if (left_ == 0 && top_ == BAND_TOP && bottom_ == BAND_BOTTOM) {
                slide_ = Slide::IN;
                state_ = SHOW;
            }
            break;
        case SHOW:
            state_ = slide_ == Slide::GONE ? CLOSE : SHOW;
            break;
        case CLOSE:
            top_ = std::min(top_ + CLOSING, MIDDLE);
            bottom_ = std::max(bottom_ - CLOSING, MIDDLE + 1);
            state_ = top_ == MIDDLE && bottom_ == MIDDLE + 1 ? CLEAR : CLOSE;
            break;
        case CLEAR:
            overlay_.map.assign(MAP_SIDE * MAP_SIDE, 0);
            overlay_.winin = saved_winin_;
            overlay_.winout = saved_winout_;
            // Leaves the window over the whole screen. END returns before the registers are
            // written again, so these edges are what remains.
            left_ = top_ = 0;
            bottom_ = SCREEN_BOTTOM;
            state_ = END;
            break;
        default:
            return end();
    }
    overlay_.win0h = edges(left_, RIGHT_EDGE);
    overlay_.win0v = edges(top_, bottom_);
}

void Gen3FieldMoveBanner::run_indoors() {
    enum { BEGIN, CLEAR, COME, SHOW, TURN, GO, END };
    const bool hawe = objects_.group() == Gen3Group::HAWE;
    switch (state_) {
        case BEGIN:
            state_ = CLEAR;
            break;
        case CLEAR:
            load_colors();
            state_ = COME;
            break;
        case COME:
            // Two columns are written at the left border, then the scroll carries them 16 pixels
            // in. After 16 such frames all 32 columns of the map are filled, and the 17th call
            // says so.
            if (add_columns()) {
                saved_winin_ = overlay_.winin;
                if (hawe) {
                    // Window 1 has the high byte: 0x1F1F becomes 0x111F, which shows only the band
                    // and the sprites inside it.
                    overlay_.winin = (overlay_.winin & 0xFF) | BAND_AND_SPRITES << 8;
                }
                overlay_.win1h = edges(0, SCREEN_RIGHT);
                overlay_.win1v = edges(BAND_TOP, BAND_BOTTOM);
                slide_ = Slide::IN;
                state_ = SHOW;
            }
            scroll_indoors();
            break;
        case SHOW:
            scroll_indoors();
            state_ = slide_ == Slide::GONE ? TURN : SHOW;
            break;
        case TURN:
            scroll_indoors();
            // Starts the count anew for clear_columns() with what is left over within a tile. That
            // is 0 here, as the scroll began at 0 and moves by 16.
            slid_ = modulo(overlay_.scroll.x, VkaTiles::TILE_SIDE);
            columns_ = 0;
            overlay_.win1h = overlay_.win1v = 0xFFFF;
            overlay_.winin = saved_winin_;
            state_ = GO;
            break;
        case GO:
            // Here the scroll goes first, because clear_columns() empties the columns that it has
            // just brought to the left border.
            scroll_indoors();
            state_ = clear_columns() ? END : GO;
            break;
        default:
            end();
    }
}

void Gen3FieldMoveBanner::scroll_indoors() {
    overlay_.scroll.x = signed16(overlay_.scroll.x - SPEED);
    slid_ = signed16(slid_ + SPEED);
}

int Gen3FieldMoveBanner::streak(int row, int column) const {
    const std::size_t at = 2 * static_cast<std::size_t>(row * MAP_SIDE + modulo(column, MAP_SIDE));
    return streaks_[at] | streaks_[at + 1] << 8;
}

/// Two columns of streaks behind those that have come in. Whether there are all.
bool Gen3FieldMoveBanner::add_columns() {
    // Has to be tested before `come`, which wraps below 32: after 256 pixels it is 0 again and
    // would look as if the columns had not come far enough.
    if (columns_ >= MAP_SIDE) {
        return true;
    }
    const int come = modulo(slid_ / VkaTiles::TILE_SIDE, MAP_SIDE);
    if (come < columns_) {
        return false;
    }
    for (int row = 0; row < ROWS; ++row) {
        for (int i = 0; i < 2; ++i) {
            // With 16 pixels slid and 2 columns done, this fills map columns 30 and 31 from the
            // same columns of the streaks.
            put(row, i - come, streak(row, i - columns_));
        }
    }
    columns_ += 2;
    return false;
}

/// The same with nothing on them.
bool Gen3FieldMoveBanner::clear_columns() {
    if (columns_ >= MAP_SIDE) {
        return true;
    }
    if (slid_ / VkaTiles::TILE_SIDE < columns_) {
        return false;
    }
    for (int row = 0; row < ROWS; ++row) {
        for (int i = 0; i < 2; ++i) {
            // The shift rounds down for a negative scroll: -16 gives -2, which put() wraps to
            // column 30.
            put(row, (overlay_.scroll.x >> 3) + i, 0);
        }
    }
    columns_ += 2;
    return false;
}

void Gen3FieldMoveBanner::end() {
    if (objects_.group() == Gen3Group::HAWE) {
        overlay_.scroll = {};
    }
    Gen3Palette& palette = *objects_.stage().palette;
    std::erase(objects_.sprites().pics, creature_);
    creature_ = nullptr;
    if (objects_.sprites().weather) {
        objects_.sprites().weather->reset_preserved();
    }
    // The tag is not found if load_palette() got no slot; then there is nothing to free.
    if (const int slot = palette.sprite_index(palette_tag_); slot != Gen3Palette::NO_SLOT) {
        palette.free_sprite(slot);
    }
    active_ = false;
}

// The creature.

void Gen3FieldMoveBanner::add_creature(const Start& start) {
    // The creature waits beyond the right border, since animate() does not move it until the band
    // sets IN.
    slide_ = Slide::WAITING;
    // Has to be set before load_palette(), which reads it.
    species_ = start.helper.species;
    no_ducking_ = start.no_ducking;
    picture_ = gen3_helper_picture(game_, species_, start.helper.personality);
    creature_ = std::make_shared<Gen3PictureSprite>();
    creature_->sprite_slot = objects_.sprites().effect_slot(false);
    creature_->position = {FROM_X, MIDDLE};
    creature_->size = {64, 64};
    creature_->tiles = picture_;
    creature_->palette = load_palette(start.helper) & 15;
    objects_.sprites().pics.push_back(creature_);
}

/// The slot among the sprites' palettes, or Gen3Palette::NO_SLOT.
int Gen3FieldMoveBanner::load_palette(const Gen3Helper& helper) {
    Gen3Palette& palette = *objects_.stage().palette;
    const bool shiny = is_shiny(helper);
    const int index = game_.creatures().species(species_).index;
    // Adding 500 keeps the shiny colours of a species apart from its normal ones. Where the index
    // is 0, the species number is used instead.
    palette_tag_ = (index != 0 ? index : species_) + (shiny ? SHINY_TAG : 0);
    int slot = palette.sprite_index(palette_tag_);
    // Colours that are already loaded under this tag are used again.
    if (slot == Gen3Palette::NO_SLOT) {
        slot = palette.alloc_sprite(palette_tag_);
        if (slot == Gen3Palette::NO_SLOT) {
            return slot;
        }
        palette.load(colors_of(game_, species_, shiny),
                     Gen3Palette::OBJ_OFFSET + slot * Gen3Palette::PALETTE_COLORS);
    }
    if (objects_.sprites().weather) {
        // end() takes this back with reset_preserved().
        objects_.sprites().weather->preserve_sprite_palette(slot);
    }
    return slot;
}

void Gen3FieldMoveBanner::animate(Gen3Requests& requests) {
    if (!active_) {
        return;
    }
    int& x = creature_->position.x;
    switch (slide_) {
        case Slide::IN:
            // From 320 to 120 takes 10 frames. The cry is requested once, in the frame of arrival,
            // because the state changes with it.
            x = std::max(x - SLIDE_SPEED, STOP_X);
            if (x == STOP_X) {
                slide_ = Slide::PAUSE;
                pause_ = PAUSE_FRAMES;
                Gen3Request cry{Gen3Request::Kind::CRY};
                cry.species = species_;
                cry.no_ducking = no_ducking_;
                requests.push_back(cry);
            }
            break;
        case Slide::PAUSE:
            slide_ = --pause_ == 0 ? Slide::OUT : Slide::PAUSE;
            break;
        case Slide::OUT:
            // From 120 it takes 10 frames to reach -80, and the next one reports GONE. The picture
            // reaches 32 pixels to each side of x, so it has left the screen by then.
            if (x < GONE_X) {
                slide_ = Slide::GONE;
            } else {
                x -= SLIDE_SPEED;
            }
            break;
        default:
            break;
    }
}

} // namespace tavrel

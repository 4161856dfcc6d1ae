/*
 * Draws a party list as a full-screen picture and steps its icons. A table for each generation
 * holds the places of things and the functions that move, colour and cut up the icons. reset and
 * update take the members and rebuild the icons, advance moves these by a frame, and render
 * composes a picture or hands back the kept one. The kept picture is looked up by the Look and the
 * icons' looks but not by the rows, so code that changes the rows must also forget it. Text is
 * drawn as shades first; coloured bars and icons go over it.
 */
#include "game/render/menu/party_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen2/layout/world/sprites.h"
#include "game/render/battle/bars.h"
#include "game/render/host/screen_host.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Turns a cell into pixels, moving down two rows for each member: cell {13, 1} of member 2 gives
// {104, 40}, as a tile is 8 pixels.
Point at(Point cell, int member = 0) {
    return {cell.x * TILE, (cell.y + 2 * member) * TILE};
}

/// The world's colours, a shade lighter.
Palette light_world_palette(const GameData& data) {
    // Colour 0 is used twice and colour 2 dropped, which makes the second shade as light as the
    // first. Without four colours the result is empty, and icon_colors then gives none.
    const Palette& colors = data.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON);
    return colors.size() == 4 ? Palette{colors[0], colors[0], colors[1], colors[3]} : Palette();
}

/// A tile of an icon's sheet for each of its quarters, and whether it is mirrored.
std::pair<int, bool> quarter_itself(int /*icon*/, int quarter) {
    return {quarter, false};
}

/// The window below, in cells.
struct Prompt {
    Point box, text;
    int rows;
};
constexpr Prompt SPEECH{.box = {0, 12}, .text = {1, 14}, .rows = 6};

} // namespace

// What differs between the generations. Most places are in cells and go through at() or add two
// rows per member themselves; the icon's place is in pixels, so it can stand between cells.
struct Gen2PartyPage::Habits {
    // Where things of the first member stand, in cells; each member is two rows lower.

    Point name, hp, level, status, bar, quality;
    int held_row; ///< of the hollow cursor

    Prompt prompt;
    bool cancel_has_a_word;
    bool quality_hides_status;

    // Icons.

    Point icon; ///< in pixels
    // Called once a frame by advance, and by reset where no first frame is given.
    void (Gen2PartyPage::*move_icons)(int cursor, int held);
    int first_frame; ///< -1: none is seen before they move
    Palette (*icon_palette)(const GameData& data);
    std::pair<int, bool> (*icon_quarter)(int icon, int quarter);
};

constinit const Gen2PartyPage::Habits Gen2PartyPage::FIRST_GENERATION = {
    .name = {3, 0},
    .hp = {13, 1},
    .level = {13, 0},
    .status = {17, 0},
    .bar = {4, 1},
    .quality = {12, 1},
    .held_row = 0,
    .prompt = SPEECH,
    .cancel_has_a_word = false,
    .quality_hides_status = true,
    .icon = {TILE, 0},
    .move_icons = &Gen2PartyPage::move_chosen_icon,
    .first_frame = 0,
    .icon_palette = light_world_palette,
    .icon_quarter = Gen1Layout::mon_icon_quadrant,
};

constinit const Gen2PartyPage::Habits Gen2PartyPage::SECOND_GENERATION = {
    .name = {3, 1},
    .hp = {13, 1},
    .level = {8, 2},
    .status = {5, 2},
    .bar = {11, 2},
    .quality = {12, 2},
    .held_row = 1,
    .prompt = {.box = {0, 14}, .text = {1, 16}, .rows = 4},
    .cancel_has_a_word = true,
    .quality_hides_status = false,
    .icon = {0, 4},
    .move_icons = &Gen2PartyPage::move_all_icons,
    .first_frame = -1,
    .icon_palette = [](const GameData& data) { return data.sprites().party_menu_icon_palette(); },
    .icon_quarter = quarter_itself,
};

// Static, so that icon() can draw without a page; anything that is not the first generation takes
// the second's habits.
const Gen2PartyPage::Habits& Gen2PartyPage::habits_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

// The constructor is private, so std::make_shared could not reach it and the page is made with
// new.
std::shared_ptr<Gen2PartyPage> Gen2PartyPage::from_data(const GameData& data, int frame_style) {
    auto hud = Gen2BattleHud::from_data(data);
    return hud ? std::shared_ptr<Gen2PartyPage>(
                     new Gen2PartyPage(data, std::move(hud), frame_style))
               : nullptr;
}

// Starts the icons' movement afresh. The kept picture must go because its key does not hold the
// rows.
void Gen2PartyPage::reset(const std::vector<PartyRow>& rows, int cursor) {
    rows_ = rows;
    picture_.forget();
    icons_.clear();
    // Icons stand in the order of the rows, and drawing pairs the two by index. The speed is the
    // index of the HP bar's palette and later picks from tables of three, so it has to stay within
    // 0 to 2.
    for (const PartyRow& row : rows) {
        icons_.push_back(
            {.tiles = data_.sprites().species_icon_indices(row.species, row.egg),
             .icon = data_.sprites().mon_menu_icon(row.species, row.egg) - 1,
             .speed = data_.palettes().hp_bar_palette_index(bar_pixels(row.hp, row.max_hp)),
             .frame = habits_.first_frame});
    }
    counter_ = 0;
    last_cursor_ = -1;
    // A frame of -1 would leave the icons undrawn. One move at once brings it to (-1 + 1) % 2 = 0
    // and sets how long it stays.
    if (habits_.first_frame < 0) {
        (this->*habits_.move_icons)(cursor, -1);
    }
}

// Since reset would throw the icons back to their start, the old ones are set aside and put back
// with the new tiles, number and speed. Members beyond the old count keep the fresh icon from
// reset.
void Gen2PartyPage::update(const std::vector<PartyRow>& rows) {
    std::vector<Icon> moving = icons_;
    reset(rows);
    for (std::size_t i = 0; i < std::min(moving.size(), icons_.size()); ++i) {
        moving[i].tiles = icons_[i].tiles;
        moving[i].icon = icons_[i].icon;
        moving[i].speed = icons_[i].speed;
        icons_[i] = moving[i];
    }
}

// The member must be an index into the rows; it is not checked. Tiles and speed stay as they were
// until the next reset or update, even if the HP written here differs.
void Gen2PartyPage::set_row(int member, const PartyRow& row) {
    rows_[static_cast<std::size_t>(member)] = row;
    picture_.forget();
}

bool Gen2PartyPage::advance(int cursor, int held) {
    // Only frame and place are compared. A frame that merely counts down a timer gives false, so
    // the owner need not draw again.
    const std::vector<IconLook> before = icon_looks();
    (this->*habits_.move_icons)(cursor, held);
    return icon_looks() != before;
}

// How long a look stays goes by how the creature feels: well, weak, nearly beaten.

void Gen2PartyPage::move_all_icons(int cursor, int held) {
    // Both tables go by speed. With 8 added, a frame changes every 9, 73 or 137 calls: the count
    // set is run down to 0, and the call after that changes the frame.
    constexpr int SPEEDS[] = {0, 64, 128}, BOBS[] = {-2, -1, 0};
    for (int i = 0; Icon & icon : icons_) {
        const bool chosen = i == cursor;
        // The chosen and the held icon move a tile to the right, which leaves the first column to
        // the cursors.
        icon.x = chosen || i == held ? TILE : 0;
        // The index goes up here because it is not used again below; chosen keeps the answer for
        // this icon.
        ++i;
        if (!chosen) {
            icon.y = 0;
        } else if (icon.bob++ % 16 == 0) {
            // Counting only while chosen, the icon changes height every 16 calls: at counts 0 to
            // 15 it rests, at 16 to 31 it is raised by 2, 1 or 0 pixels by its speed, then it
            // rests again.
            icon.y = ((icon.bob - 1) & 16) != 0 ? BOBS[icon.speed] : 0;
        }
        if (icon.duration > 0) {
            --icon.duration;
        } else {
            icon.frame = (icon.frame + 1) % 2;
            icon.duration = 8 + SPEEDS[icon.speed];
        }
    }
}

void Gen2PartyPage::move_chosen_icon(int cursor, int /*held*/) {
    constexpr int SPEEDS[] = {5, 16, 32};
    // A newly chosen icon begins with its resting half, whatever the last one was doing.
    if (cursor != last_cursor_) {
        last_cursor_ = cursor;
        counter_ = 0;
    }
    // All go back to rest first, so an icon the cursor has left does not stay in its moved look.
    for (Icon& icon : icons_) {
        icon.frame = icon.y = 0;
    }
    // With no cursor, or with it on CANCEL, no icon moves.
    if (cursor < 0 || cursor >= static_cast<int>(icons_.size())) {
        return;
    }
    Icon& icon = icons_[static_cast<std::size_t>(cursor)];
    const int half = SPEEDS[icon.speed];
    // The cycle has a resting and a moved half. At speed 0 the counter runs from 0 to 9: 0 to 4
    // rest, 5 to 9 move. Icons in the shaking list drop by a pixel and keep their frame; others
    // show the second frame.
    if (counter_ >= half) {
        const auto& shaking = Gen1Layout::MON_ICON_SHAKING;
        const bool shakes = std::ranges::find(shaking, icon.icon) != shaking.end();
        icon.y = shakes ? 1 : 0;
        icon.frame = shakes ? 0 : 1;
    }
    counter_ = (counter_ + 1) % (2 * half);
}

// While a bar runs, the Look's HP stands in for the member's own, so number, bar length and bar
// colour follow it together.
int Gen2PartyPage::hp_of(int index, const Look& look) const {
    return index == look.running ? look.running_hp : rows_[static_cast<std::size_t>(index)].hp;
}

std::vector<Gen2PartyPage::IconLook> Gen2PartyPage::icon_looks() const {
    std::vector<IconLook> looks;
    for (const Icon& icon : icons_) {
        looks.push_back({icon.frame, icon.x, icon.y});
    }
    return looks;
}

SharedPicture Gen2PartyPage::render(const Look& look) const {
    return picture_.of({look, icon_looks()}, [&] { return compose(look); });
}

Picture Gen2PartyPage::compose(const Look& look) const {
    const Gen2Font& font = hud_->font();
    PixelBuffer page(ScreenHost::WIDTH, ScreenHost::HEIGHT);
    const int members = static_cast<int>(rows_.size());
    for (int i = 0; i < members; ++i) {
        draw_row(page, i, look);
    }
    // CANCEL stands where one more member would, so a cursor equal to the number of members points
    // at it.
    if (look.cancel && habits_.cancel_has_a_word) {
        font.draw_text("CANCEL", page, at({1, 1}, members));
    }
    if (look.held >= 0 && look.held < members) {
        font.draw_code(Gen2MenuPage::HOLLOW_CURSOR_CODE, page,
                       at({0, habits_.held_row}, look.held));
    }
    if (look.cursor >= 0) {
        font.draw_code(Gen2MenuPage::CURSOR_CODE, page, at({0, 1}, look.cursor));
    }
    // The prompt comes after the rows, as its box may lie over the last of them.
    draw_prompt(page, look);
    // The page has one set of colours up to here. Bars and icons have palettes of their own and
    // can only be put on once it is a picture.
    Picture picture = Gen2PicImage::from_indices(page, Gen2MenuPage::ink());
    if (!look.quality) {
        color_bars(picture, look);
    }
    draw_icons(picture);
    return picture;
}

void Gen2PartyPage::draw_row(PixelBuffer& page, int index, const Look& look) const {
    const Gen2Font& font = hud_->font();
    const PartyRow& row = rows_[static_cast<std::size_t>(index)];
    font.draw_text(row.name, page, at(habits_.name, index));
    // An egg shows its name alone; color_bars leaves it out too.
    if (row.egg) {
        return;
    }
    if (look.quality) {
        font.draw_text(row.quality, page, at(habits_.quality, index));
    } else {
        font.draw_text(share_string(hp_of(index, look), row.max_hp), page, at(habits_.hp, index));
        // Only the frame of the bar; color_bars fills it in later. The hud takes cells here, so
        // the member's two rows are added by hand.
        hud_->draw_bar_frame(page, {habits_.bar.x, habits_.bar.y + 2 * index},
                             hud_->tiles().hp_bar_end);
    }
    hud_->draw_level(page, {habits_.level.x, habits_.level.y + 2 * index}, row.level);
    if (!look.quality || !habits_.quality_hides_status) {
        font.draw_text(row.status, page, at(habits_.status, index));
    }
}

void Gen2PartyPage::draw_prompt(PixelBuffer& page, const Look& look) const {
    const Prompt& prompt = look.speech ? SPEECH : habits_.prompt;
    hud_->font().draw_box(frame_style_, page, at(prompt.box),
                          {ScreenHost::WIDTH / TILE, prompt.rows});
    Point line = at(prompt.text);
    // Lines of the prompt are two rows apart: text that starts in row 14 goes on in row 16.
    for (const std::string& text : hud_->font().lines(look.prompt)) {
        hud_->font().draw_text(text, page, line);
        line.y += 2 * TILE;
    }
}

void Gen2PartyPage::color_bars(Picture& picture, const Look& look) const {
    const int prompt_top = (look.speech ? SPEECH : habits_.prompt).box.y;
    for (int i = 0; i < static_cast<int>(rows_.size()); ++i) {
        const PartyRow& row = rows_[static_cast<std::size_t>(i)];
        const int bar_row = habits_.bar.y + 2 * i;
        // Bars are coloured after the prompt is drawn and would show through its box. In the
        // second generation the sixth member's bar is in row 2 + 10 = 12: covered by a speech box
        // from row 12, but clear of the usual one from row 14.
        if (row.egg || bar_row >= prompt_top) {
            continue;
        }
        const int hp = hp_of(i, look);
        // Each bar is drawn alone on a strip one tile high and then copied in its own colours.
        // Shade 0 is not copied, so the page stays visible there.
        PixelBuffer bar(ScreenHost::WIDTH, TILE);
        hud_->draw_hp_bar(bar, {habits_.bar.x, 0}, hp, row.max_hp);
        const auto colors =
            Gen2PicImage::lookup(data_.palettes().hp_bar_palette(bar_pixels(hp, row.max_hp)));
        for (int y = 0; y < TILE; ++y) {
            for (int x = 0; x < bar.width; ++x) {
                if (const int shade = bar.at(x, y); shade != 0) {
                    picture
                        .pixels[static_cast<std::size_t>(bar_row * TILE + y) * picture.width + x] =
                        colors[static_cast<std::size_t>(shade)];
                }
            }
        }
    }
}

std::optional<Gen2PicImage::ColorTable> Gen2PartyPage::icon_colors(const GameData& data) {
    const Palette palette = habits_of(data).icon_palette(data);
    return palette.size() == 4 ? std::optional(Gen2PicImage::lookup(palette)) : std::nullopt;
}

void Gen2PartyPage::draw_icon(Picture& picture, const GameData& data, const IconFrame& icon,
                              Point corner, const Gen2PicImage::ColorTable& colors) {
    constexpr int LOWER_LEFT = 2; // quarter that an item hides
    const TileStrip tiles(icon.tiles), items(data.sprites().held_item_icon_indices());
    // Quarters go left to right, then down. A frame has four tiles, so tile 3 of frame 1 is number
    // 7 of the sheet.
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Point to{corner.x + quarter % 2 * TILE, corner.y + quarter / 2 * TILE};
        const auto [tile, mirrored] = habits_of(data).icon_quarter(icon.icon, quarter);
        const Gen2PicImage::TileLook look{.flip_x = mirrored, .skip = 0};
        // If the sheet of items has fewer than two tiles, the creature's own quarter is drawn
        // instead.
        if (quarter == LOWER_LEFT && icon.held >= 0 && items.tiles > 1) {
            Gen2PicImage::blit_tile(picture, items, icon.held, to, colors, look);
        } else {
            Gen2PicImage::blit_tile(picture, tiles, icon.frame * 4 + tile, to, colors, look);
        }
    }
}

void Gen2PartyPage::draw_icons(Picture& picture) const {
    const auto colors = icon_colors(data_);
    if (!colors) {
        return;
    }
    for (int i = 0; i < static_cast<int>(icons_.size()); ++i) {
        const Icon& icon = icons_[static_cast<std::size_t>(i)];
        const PartyRow& row = rows_[static_cast<std::size_t>(i)];
        if (!row.hidden && icon.frame >= 0 && icon.tiles) {
            // Members are 16 pixels apart. In the second generation member 2, chosen and raised by
            // 2, stands at {0 + 8, 4 + 32 - 2} = {8, 34}.
            const Point corner{habits_.icon.x + icon.x, habits_.icon.y + 2 * TILE * i + icon.y};
            const int held = row.item == 0 ? -1
                             : row.mail    ? Gen2Layout::HELD_ITEM_ICON_MAIL
                                           : Gen2Layout::HELD_ITEM_ICON_ITEM;
            draw_icon(picture, data_, {*icon.tiles, icon.icon, icon.frame, held}, corner, *colors);
        }
    }
}

std::optional<Picture> Gen2PartyPage::icon(const GameData& data, int species, bool egg) {
    const SharedBytes tiles = data.sprites().species_icon_indices(species, egg);
    const auto colors = icon_colors(data);
    if (!tiles || !colors) {
        return {};
    }
    Picture picture(2 * TILE, 2 * TILE);
    // Frame and held item keep their defaults: the first frame, with nothing over the lower left
    // quarter.
    draw_icon(picture, data, {*tiles, data.sprites().mon_menu_icon(species, egg) - 1}, {}, *colors);
    return picture;
}

} // namespace tavrel

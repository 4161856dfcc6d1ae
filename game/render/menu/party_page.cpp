#include "game/render/menu/party_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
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

/// Where things of the first member stand, in cells; each member is two rows lower.
struct Places {
    Point name, hp, level, status, bar, quality, prompt_box, prompt;
    int prompt_rows, held_row;
};
constexpr Places GEN2{{3, 1}, {13, 1}, {8, 2}, {5, 2}, {11, 2}, {12, 2}, {0, 14}, {1, 16}, 4, 1};
constexpr Places GEN1{{3, 0}, {13, 1}, {13, 0}, {17, 0}, {4, 1}, {12, 1}, {0, 12}, {1, 14}, 6, 0};

const Places& places(bool gen1) {
    return gen1 ? GEN1 : GEN2;
}

Point at(Point cell, int member = 0) {
    return {cell.x * TILE, (cell.y + 2 * member) * TILE};
}

// Icons. How long a look stays, by how the creature feels: well, weak, nearly beaten.
constexpr int SPEEDS[] = {0, 64, 128}, BOBS[] = {-2, -1, 0}, GEN1_SPEEDS[] = {5, 16, 32};

std::optional<Gen2PicImage::ColorTable> icon_colors(const GameData& data) {
    Palette palette = data.sprites().party_menu_icon_palette();
    if (data.generation() == RomRegistry::GEN1) {
        const Palette& colors = data.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON);
        palette =
            colors.size() == 4 ? Palette{colors[0], colors[0], colors[1], colors[3]} : Palette();
    }
    return palette.size() == 4 ? std::optional(Gen2PicImage::lookup(palette)) : std::nullopt;
}

struct IconFrame {
    ByteView tiles;
    int icon = 0, frame = 0;
    int held = -1; ///< the tile of what lies over its lower left quarter
};

void draw_icon(Picture& picture, const GameData& data, const IconFrame& icon, Point corner,
               const Gen2PicImage::ColorTable& colors) {
    const bool gen1 = data.generation() == RomRegistry::GEN1;
    const TileStrip tiles(icon.tiles), items(data.sprites().held_item_icon_indices());
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Point to{corner.x + quarter % 2 * TILE, corner.y + quarter / 2 * TILE};
        Gen2PicImage::TileLook look{.skip = 0};
        int tile = quarter;
        if (gen1) {
            std::tie(tile, look.flip_x) = Gen1Layout::mon_icon_quadrant(icon.icon, quarter);
        }
        if (!gen1 && quarter == 2 && icon.held >= 0 && items.tiles > 1) {
            Gen2PicImage::blit_tile(picture, items, icon.held, to, colors, look);
        } else {
            Gen2PicImage::blit_tile(picture, tiles, icon.frame * 4 + tile, to, colors, look);
        }
    }
}

} // namespace

std::shared_ptr<Gen2PartyPage> Gen2PartyPage::from_data(const GameData& data, int frame_style) {
    auto hud = Gen2BattleHud::from_data(data);
    return hud ? std::shared_ptr<Gen2PartyPage>(
                     new Gen2PartyPage(data, std::move(hud), frame_style))
               : nullptr;
}

void Gen2PartyPage::reset(const std::vector<PartyRow>& rows, int cursor) {
    rows_ = rows;
    picture_.forget();
    icons_.clear();
    for (const PartyRow& row : rows) {
        icons_.push_back(
            {.tiles = data_.sprites().species_icon_indices(row.species, row.egg),
             .icon = data_.sprites().mon_menu_icon(row.species, row.egg) - 1,
             .speed = data_.palettes().hp_bar_palette_index(bar_pixels(row.hp, row.max_hp)),
             .frame = hud_->gen1() ? 0 : -1});
    }
    counter_ = 0;
    last_cursor_ = -1;
    if (!hud_->gen1()) {
        move_icons(cursor);
    }
}

void Gen2PartyPage::set_hp(int member, int hp) {
    rows_[static_cast<std::size_t>(member)].hp = hp;
    picture_.forget();
}

bool Gen2PartyPage::advance(int cursor) {
    const std::vector<IconLook> before = icon_looks();
    move_icons(cursor);
    return icon_looks() != before;
}

void Gen2PartyPage::move_icons(int cursor) {
    if (!hud_->gen1()) {
        for (int i = 0; Icon & icon : icons_) {
            const bool chosen = i++ == cursor;
            icon.x = chosen ? TILE : 0;
            if (!chosen) {
                icon.y = 0;
            } else if (icon.bob++ % 16 == 0) {
                icon.y = ((icon.bob - 1) & 16) != 0 ? BOBS[icon.speed] : 0;
            }
            if (icon.duration > 0) {
                --icon.duration;
            } else {
                icon.frame = (icon.frame + 1) % 2;
                icon.duration = 8 + SPEEDS[icon.speed];
            }
        }
        return;
    }
    // The first generation moves only the chosen one.
    if (cursor != last_cursor_) {
        last_cursor_ = cursor;
        counter_ = 0;
    }
    for (Icon& icon : icons_) {
        icon.frame = icon.y = 0;
    }
    if (cursor < 0 || cursor >= static_cast<int>(icons_.size())) {
        return;
    }
    Icon& icon = icons_[static_cast<std::size_t>(cursor)];
    const int half = GEN1_SPEEDS[icon.speed];
    if (counter_ >= half) {
        const auto& shaking = Gen1Layout::MON_ICON_SHAKING;
        const bool shakes = std::ranges::find(shaking, icon.icon) != shaking.end();
        icon.y = shakes ? 1 : 0;
        icon.frame = shakes ? 0 : 1;
    }
    counter_ = (counter_ + 1) % (2 * half);
}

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
    if (look.cancel && !hud_->gen1()) {
        font.draw_text("CANCEL", page, at({1, 1}, members));
    }
    if (look.held >= 0 && look.held < members) {
        font.draw_code(Gen2MenuPage::HOLLOW_CURSOR_CODE, page,
                       at({0, places(hud_->gen1()).held_row}, look.held));
    }
    if (look.cursor >= 0) {
        font.draw_code(Gen2MenuPage::CURSOR_CODE, page, at({0, 1}, look.cursor));
    }
    draw_prompt(page, look);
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
    const Places& place = places(hud_->gen1());
    font.draw_text(row.name, page, at(place.name, index));
    if (row.egg) {
        return;
    }
    if (look.quality) {
        font.draw_text(row.quality, page, at(place.quality, index));
    } else {
        font.draw_text(format_text("%3d/%3d", hp_of(index, look), row.max_hp), page,
                       at(place.hp, index));
        hud_->draw_bar_frame(page, {place.bar.x, place.bar.y + 2 * index},
                             hud_->tiles().hp_bar_end);
    }
    hud_->draw_level(page, {place.level.x, place.level.y + 2 * index}, row.level);
    if (!look.quality || !hud_->gen1()) {
        font.draw_text(row.status, page, at(place.status, index));
    }
}

void Gen2PartyPage::draw_prompt(PixelBuffer& page, const Look& look) const {
    const Places& place = look.speech ? GEN1 : places(hud_->gen1());
    hud_->font().draw_box(frame_style_, page, at(place.prompt_box),
                          {ScreenHost::WIDTH / TILE, place.prompt_rows});
    Point line = at(place.prompt);
    for (const std::string& text : split_text(look.prompt, '\n')) {
        hud_->font().draw_text(text, page, line);
        line.y += 2 * TILE;
    }
}

void Gen2PartyPage::color_bars(Picture& picture, const Look& look) const {
    const Places& place = places(hud_->gen1());
    const int prompt_top = look.speech ? GEN1.prompt_box.y : place.prompt_box.y;
    for (int i = 0; i < static_cast<int>(rows_.size()); ++i) {
        const PartyRow& row = rows_[static_cast<std::size_t>(i)];
        const int bar_row = place.bar.y + 2 * i;
        if (row.egg || bar_row >= prompt_top) {
            continue;
        }
        const int hp = hp_of(i, look);
        PixelBuffer bar(ScreenHost::WIDTH, TILE);
        hud_->draw_hp_bar(bar, {place.bar.x, 0}, hp, row.max_hp);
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

void Gen2PartyPage::draw_icons(Picture& picture) const {
    const bool gen1 = hud_->gen1();
    const auto colors = icon_colors(data_);
    if (!colors) {
        return;
    }
    for (int i = 0; i < static_cast<int>(icons_.size()); ++i) {
        const Icon& icon = icons_[static_cast<std::size_t>(i)];
        const PartyRow& row = rows_[static_cast<std::size_t>(i)];
        if (!row.hidden && icon.frame >= 0 && icon.tiles) {
            const Point corner{gen1 ? TILE : icon.x, 2 * TILE * i + (gen1 ? 0 : 4) + icon.y};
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
    draw_icon(picture, data, {*tiles, data.sprites().mon_menu_icon(species, egg) - 1}, {}, *colors);
    return picture;
}

} // namespace tavrel

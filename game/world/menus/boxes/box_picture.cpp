/*
 * Draws the box menu on a page of 160 by 144 pixels, as a stack of layers from back to front.
 * Rows, prompt and the creature's details come from rows_, prompt_ and info_, not from the save,
 * so the screen keeps showing the old list while a message about a change runs. read_rows() has to
 * run after place_ or its list has changed, or the cursor and the names no longer match.
 */
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/held_item.h"
#include "game/growth/stored_mon.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/save/save_data.h"
#include "game/world/menus/boxes/box_menu.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/rules/creatures/caught_data.h"

/// How the storage boxes look: the creature stands behind the page, the cursor in front.
namespace tavrel {

namespace {

Palette interface_palette(const GameData& data) {
    Palette palette = data.palettes().velldex_palette("interface");
    // The fallback also makes sure that layers() finds a first colour for the background.
    return palette.empty() ? Palette{WHITE, WHITE, BLACK, BLACK} : palette;
}

Gen2PcBoxPage::Mon details_of(const GameData& data, const Gen2SaveMon& mon) {
    using Holds = Gen2PcBoxPage::Mon::Holds;
    return {mon.level,
            std::string(BattleMon::gender_glyph(BattleMon::gender_for(data, mon.species, mon.dvs))),
            data.creatures().species(mon.species).name,
            mon.item == 0                     ? Holds::NOTHING
            : Gen2HeldItem::is_mail(mon.item) ? Holds::MAIL
                                              : Holds::ITEM};
}

} // namespace

void BoxMenu::read_rows() {
    const int count = static_cast<int>(mons().size());
    rows_.clear();
    // The row after the last creature is CANCEL, hence the `<=`. With 3 creatures and scroll 0,
    // rows 0 to 2 are names and row 3 is CANCEL, as far as the window reaches; an empty list has
    // CANCEL alone.
    for (int row = place_.scroll; row <= count && row < place_.scroll + Gen2PcBoxPage::LIST_HEIGHT;
         ++row) {
        if (row < count) {
            rows_.push_back({display_name(mons()[static_cast<std::size_t>(row)], menu().data())});
        } else {
            rows_.push_back({.cancel = true});
        }
    }
}

Gen2PcBoxPage::Box BoxMenu::view() const {
    const GameData& data = menu().data();
    Gen2PcBoxPage::Box box;
    box.name =
        place_.list == PARTY ? "PARTY <MRLK>" : menu().game().save->box_name(place_.list - 1);
    box.arrows = mode_ == Mode::MOVE;
    box.rows = rows_;
    box.prompt = prompt_;
    // An egg keeps its picture but gets no details, so the page does not tell its species or
    // level.
    if (info_ && !info_->is_egg) {
        box.mon = details_of(data, *info_);
    }
    return box;
}

void BoxMenu::add_picture(std::vector<Layer>& layers) const {
    if (!info_) {
        return;
    }
    const GameData& data = menu().data();
    const int letter = glyvane_form(info_->species, info_->dvs);
    // Egg and creature differ in both picture and palette, so the two choices must go by the same
    // test.
    const PictureRef picture = info_->is_egg ? data.pictures().egg_pic()
                                             : data.pictures().creature_pic(info_->species, letter);
    const PixelBuffer pixels = data.pictures().picture_pixels(picture);
    const Palette colors =
        info_->is_egg ? data.pictures().egg_palette()
                      : data.creatures().palette(info_->species, Gen2Stats::is_shiny(info_->dvs));
    constexpr Rect FLOOR = Gen2PcBoxPage::PICTURE;
    // Centred across the area and standing on its lower edge: a picture 16 pixels narrower and
    // lower than the area starts 8 to the right and 16 down.
    layers.push_back({share(Gen2PicImage::from_indices(pixels, colors)),
                      FLOOR.x + (FLOOR.width - pixels.width) / 2.0,
                      static_cast<double>(FLOOR.y + FLOOR.height - pixels.height)});
}

void BoxMenu::add_cursor(std::vector<Layer>& layers) const {
    // The submenu has a cursor of its own. It also stays set under the release question, so the
    // list's cursor is hidden there too.
    if (submenu_) {
        return;
    }
    const GameData& data = menu().data();
    const TileStrip tiles(data.pictures().tile_indices("pc_select"));
    PixelBuffer page(160, 144);
    // Both cursors take the row within the window, not index(), since the page knows nothing of
    // scrolling.
    for (const TileSprite& sprite :
         moving_ ? page_->insert_cursor(place_.cursor) : page_->cursor(place_.cursor)) {
        blend_tile(tiles, sprite.tile, page, sprite.at, sprite.flips);
    }
    layers.push_back(
        {share(Gen2PicImage::from_indices(page, data.sprites().party_menu_icon_palette(), true))});
}

std::vector<Layer> BoxMenu::layers(const MenuOver& over) const {
    if (!page_) {
        return {};
    }
    const Palette colors = interface_palette(menu().data());
    std::vector<Layer> layers{Layer::solid(colors.front(), {0, 0, 160, 144})};
    // Has to come before the page, which lies over the creature.
    add_picture(layers);
    layers.push_back({share(Gen2PicImage::from_indices(page_->draw(view()), colors, true))});
    add_cursor(layers);

    // Menus are part of the page and have its colours.
    const auto menus = Gen2MenuPage::from_data(menu().data(), menu().frame_style());
    constexpr int CURSOR = Gen2MenuBox::STATICMENU_CURSOR;
    // Without menu graphics the submenu and the question are left out, and the rest is still
    // drawn.
    if (menus && submenu_) {
        std::vector<std::string> labels;
        for (const Row row : rows()) {
            labels.push_back(label_of(row));
        }
        layers.push_back(menus->layer(Gen2MenuBox::from_coords(9, 4, 19, 13, CURSOR),
                                      {.items = std::move(labels), .cursor = *submenu_}, colors));
    }
    // Comes after the submenu, which is still open, and so lies on top of it.
    if (menus && release_) {
        layers.push_back(
            menus->layer(Gen2MenuBox::from_coords(14, 11, 19, 15,
                                                  CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING),
                         {.items = YesNo::options(), .cursor = release_->cursor()}, colors));
    }
    add_over(layers, menu(), over);
    return layers;
}

} // namespace tavrel

/*
 * Chooses the four colours for each part of the battle view. Where colours lie in regions, as in
 * the first generation, text and sprites go through gen1_screen, which picks a creature's palette
 * or that of an HP bar; otherwise creatures, trainers and objects bring their own. A black or gray
 * view overrides most of these choices and is returned as it is. Other palettes are usually
 * rearranged by one of the view's palette bytes through remapped.
 */
#include "game/battle/screen/show/battle_colors.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/palettes.h"
#include "game/render/battle/bars.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/render/menu/menu_page.h"

namespace tavrel {

namespace {

constexpr int IDENTITY = Gen2BattleAnimBackground::IDENTITY;
constexpr int YELLOW = 3; ///< object palette

} // namespace

Gen2BattleColors::Gen2BattleColors(const GameData& data)
    : data_(data), habits_(ScreenHabits::of(data)) {
    // Otherwise field_ stays white and regions_ empty, and the other methods do not look up a
    // region.
    if (habits_.colors_lie_in_regions) {
        has_colors_ = Gen1Layout::on_cvk(data.id());
        field_ = data.palettes().bar_palette("hp_green").front();
        regions_ =
            Gen1Colors::regions(list_of(record_of(data.cinema().opening(), "blocks"), "battle"));
    }
}

// Each shade takes two bits, the lowest pair first. With 0x1B the pairs read 3, 2, 1, 0, which
// turns the palette round. A palette of fewer than four colours comes back unchanged, as it could
// not be indexed.
Palette Gen2BattleColors::remapped(Palette palette, int shades) {
    if (palette.size() < 4 || shades == IDENTITY) {
        return palette;
    }
    Palette result;
    for (int shade = 0; shade < 4; ++shade) {
        result.push_back(palette[static_cast<std::size_t>(shades >> 2 * shade & 3)]);
    }
    return result;
}

// Black comes before gray and counts only where colours lie in regions. An empty grayscale palette
// means no override.
std::optional<Palette> Gen2BattleColors::override_of(const BattleView& view) const {
    if (view.black && habits_.colors_lie_in_regions) {
        return data_.tilesets().world_palette(Gen1Layout::PAL_BLACK);
    }
    Palette grays = view.grayscale ? data_.palettes().battle_grayscale_palette() : Palette();
    return grays.empty() ? std::nullopt : std::optional(std::move(grays));
}

Palette Gen2BattleColors::species(const BattleView& view, Side side) const {
    Palette palette =
        data_.creatures().palette(view.battlers[side].species, view.battlers[side].shiny);
    // The first generation has a white in each palette, which all must be that of the field.
    if (habits_.colors_lie_in_regions && !palette.empty()) {
        palette.front() = field_;
    }
    return palette;
}

Palette Gen2BattleColors::picture(const BattleView& view, Side side) const {
    if (auto palette = override_of(view)) {
        return *std::move(palette);
    }
    const bool enemy = side == Side::ENEMY;
    // A negative enemy_shades means that none is set; the enemy then uses byte 1 and the player
    // byte 0.
    const int shades =
        enemy && view.enemy_shades >= 0 ? view.enemy_shades : view.bg_palette_maps[enemy ? 1 : 0];
    // A trainer's picture stands in the creature's place and brings its own colours. With regions
    // the creature's palette is used even then.
    if (!habits_.colors_lie_in_regions && enemy && view.enemy_trainer > 0) {
        return remapped(data_.trainers().trainer_class(view.enemy_trainer).palette, shades);
    }
    if (!habits_.colors_lie_in_regions && !enemy && !view.player_backpic.empty()) {
        return remapped(data_.palettes().player_palette(view.player_colors), shades);
    }
    return remapped(species(view, side), shades);
}

Palette Gen2BattleColors::panels(const BattleView& view) const {
    return habits_.colors_lie_in_regions ? gen1_screen(view, PLAYER_BAR) : Gen2MenuPage::ink();
}

Palette Gen2BattleColors::hp_bar(const BattleView& view, int hp, int max_hp) const {
    if (auto palette = override_of(view)) {
        return *std::move(palette);
    }
    // The colour follows the drawn length of the bar in pixels, not the HP themselves.
    return data_.palettes().hp_bar_palette(bar_pixels(hp, max_hp));
}

Palette Gen2BattleColors::exp_bar() const {
    return data_.palettes().bar_palette(ScreenPaletteData::EXP_BAR_PALETTE);
}

Palette Gen2BattleColors::party_balls() const {
    return data_.palettes().battle_object_palette(YELLOW);
}

Palette Gen2BattleColors::gen1_screen(const BattleView& view, int region) const {
    // Tested here although hp_bar tests it too: its override would otherwise be rearranged by the
    // byte below.
    if (auto palette = override_of(view)) {
        return *std::move(palette);
    }
    const Side side = region == PLAYER_BAR || region == PLAYER_MON ? Side::PLAYER : Side::ENEMY;
    const BattlerPanel& panel = view.battlers[side].panel;
    // Regions 2 and 3 are the creatures, 0 and 1 their bars: region 3 gives the enemy's species
    // palette, region 1 its HP colour.
    return remapped(
        region >= PLAYER_MON ? species(view, side) : hp_bar(view, panel.hp, panel.max_hp),
        view.bg_palette_maps[0]);
}

int Gen2BattleColors::region_at(Point at) const {
    // Pixels become cells of 8: {70, 20} lies in cell 8, 2. Points beyond the left or top edge
    // take region 0, as a negative coordinate has no cell.
    return at.x >= 0 && at.y >= 0 ? regions_.at(at.x / 8, at.y / 8) : 0;
}

Palette Gen2BattleColors::sprite(const BattleView& view, int attributes, Point at) const {
    if (habits_.colors_lie_in_regions) {
        // On a handheld without colours, one bit chooses between two ways to show the shades.
        const bool second = (attributes & (has_colors_ ? 4 : AnimSprite::SECOND_SHADES)) != 0;
        // With colours the low two bits name the region: attributes 6 means region 2 with the
        // second shades. Without them the place on the screen decides. The result has already been
        // through the background byte and is rearranged once more for the sprite.
        const int region = has_colors_ ? attributes & 3 : region_at(at);
        return remapped(gen1_screen(view, region), second ? Gen1Layout::ANIM_OBP1 : view.obp0);
    }
    if (auto palette = override_of(view)) {
        return *std::move(palette);
    }
    // Numbers 0 and 1 are the enemy's and the player's creature, higher ones fixed object
    // palettes. The same number picks the palette byte.
    const int number = attributes & AnimSprite::PALETTE;
    const Palette palette =
        number <= 1 ? data_.creatures().palette(
                          view.battlers[number == 0 ? Side::ENEMY : Side::PLAYER].species)
                    : data_.palettes().battle_object_palette(number);
    return remapped(palette, view.ob_palette_maps[static_cast<std::size_t>(number)]);
}

} // namespace tavrel

/*
 * Turns the state of the overworld into a flat list of rows, bottom first, each with a place,
 * colours and something to show. draw_rows builds a Rows and calls take, which decides who is
 * visible and then appends figures, player, emotes and effects in the order in which they cover
 * each other. Colours of people pass through the map's fade, those of effects mostly do not.
 * sheet_of finds the graphics that a row of tiles only names, and the to_record functions turn
 * rows, figures and effects into plain records.
 */
#include "game/render/world/draw_rows.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen1/layout/field_effects.h"
#include "game/import/layout/shared_content.h"
#include "game/render/host/screen_host.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/effects/flight_effects.h"

namespace tavrel {
namespace {

using Figure = WorldScene::Figure;
using Anchor = DrawRow::Anchor;

constexpr int CELL = 16;
constexpr int SPRITE_LIFT = 4; ///< everybody stands so far above the lower edge of his cell
constexpr Point GROUND{8, 16}; ///< below a picture, seen from its corner

Point operator+(Point one, Point other) {
    return {one.x + other.x, one.y + other.y};
}

/// Builds the list from the bottom up.
class Rows {
public:
    // The references are kept, so all three must live as long as this object. sprites_ is held by
    // value and walked through several times.
    Rows(const WorldScene& scene, const WorldLook& look, const Gen2WorldEffects& effects)
        : scene_(scene), look_(look), effects_(effects), sprites_(effects.sprites()) {}

    // Good for one call, as the list is moved out at the end. Without a wipe everybody is shown;
    // with NOBODY the list is empty, effects included.
    std::vector<DrawRow> take() {
        const BattleWipe::Figures shown = look_.wipe ? look_.wipe->figures : BattleWipe::ALL;
        battlers_only_ = shown == BattleWipe::BATTLERS;
        if (shown == BattleWipe::NOBODY) {
            return {};
        }
        if (!battlers_only_) {
            add_screen_effects(true);
        }
        if (!look_.sprites_hidden) {
            const std::vector<const Figure*> order = figures();
            for (const Figure* figure : order) {
                add_figure(*figure);
            }
            add_player();
            for (const Figure* figure : order) { // the player would hide that of who is below him
                if (figure->kind != Figure::CONNECTED) {
                    add_emote(*figure, 0);
                }
            }
        }
        if (!battlers_only_) {
            // sprites_hidden does not reach these, while the effects of objects go with add_figure
            // and are left out with them.
            add_effects_of(DrawRow::PLAYER, scene_.player ? &*scene_.player : nullptr);
            add_effects_of(DrawRow::NOBODY, nullptr);
            add_screen_effects(false);
            add_pulse();
        }
        // rows_ is a member, so without std::move it would be copied.
        return std::move(rows_);
    }

private:
    /// Whoever stands further down comes later; objects before others on the same row.
    std::vector<const Figure*> figures() const {
        std::vector<const Figure*> order;
        for (const Figure& figure : scene_.figures) {
            // battlers_only_ is true only when there is a wipe, so look_.wipe can be followed
            // here.
            if (!battlers_only_ ||
                (figure.kind == Figure::OBJECT && figure.index == look_.wipe->opponent)) {
                order.push_back(&figure);
            }
        }
        std::ranges::stable_sort(order, {}, [](const Figure* figure) {
            // Connected figures count as objects here. On row 5 an object sorts as (5, false, ...)
            // and an actor as (5, true, 0, 0), so the actor comes later and lies on top; actors of
            // one row keep the scene's order.
            const bool object = figure->kind != Figure::ACTOR;
            return std::tuple(figure->row, !object, object ? figure->object_row : 0,
                              object ? figure->index : 0);
        });
        return order;
    }

    /// A row at a figure's picture, moved by an offset.
    DrawRow& add(const Figure& figure, std::string_view role, Point offset) {
        // The reference holds only until the next row is added, which may move the whole list.
        DrawRow& row = rows_.emplace_back();
        // The player is known by address, so a copy of his figure would be taken for somebody
        // else.
        const bool player = scene_.player && &figure == &*scene_.player;
        row.owner = player                          ? DrawRow::PLAYER
                    : figure.kind == Figure::ACTOR  ? DrawRow::ACTOR
                    : figure.kind == Figure::OBJECT ? figure.index
                                                    : DrawRow::NOBODY;
        row.anchor = player ? Anchor::VIEW : Anchor::WORLD;
        row.place = figure.pixel + Point{0, -SPRITE_LIFT} + offset;
        row.role = role;
        row.figure = &figure;
        row.cells = figure.cells;
        return row;
    }

    DrawRow& add_sprite(const Figure& figure, std::string_view role) {
        // A height lifts the picture only; the figure's pixel stays on the ground, where ground_of
        // needs it.
        DrawRow& row = add(figure, role, {0, -figure.height});
        // Palette 0 means the sprite's own choice, if there is a sprite.
        const int palette =
            figure.sprite && figure.palette == 0 ? figure.sprite->default_palette : figure.palette;
        row.what = SpriteRow{.sprite = figure.sprite,
                             .palette = palette,
                             .facing = figure.facing,
                             .frame = figure.frame,
                             .big_shape = figure.big_shape};
        // A figure with its own colours ignores the palette here, but both ways pass through the
        // fade once.
        row.colors =
            figure.colors.empty() ? object_colors(palette) : faded(shades_of(figure.colors));
        return row;
    }

    void add_tiles(const Figure& figure, std::string_view role, std::string_view sheet,
                   std::vector<EffectTile> tiles, int palette, Point offset) {
        DrawRow& row = add(figure, role, offset);
        row.colors = effect_colors(sheet, palette, 0);
        row.what = TilesRow{.sheet = sheet, .tiles = std::move(tiles)};
    }

    void add_figure(const Figure& figure) {
        // No height goes into the shadow, so it stays on the ground when the figure hops. Its
        // right half is the left one mirrored, and it remains even under a hidden figure.
        if (figure.shadow) {
            add_tiles(figure, "shadow", "shadow", {{{0, 12}, 0}, {{TILE, 12}, 0, true}},
                      PAL_OW_EMOTE, {});
        }
        if (!figure.hidden && figure.sprite) {
            // Indexed by kind, so it must follow the order of the enumerators.
            constexpr std::string_view ROLES[] = {"object", "connected", "actor"};
            add_sprite(figure, ROLES[figure.kind]);
        }
        if (figure.kind == Figure::CONNECTED) {
            return;
        }
        if (!figure.hidden) {
            // An actor takes the grass up with him, objects leave it on the ground.
            add_grass(figure, figure.kind == Figure::ACTOR ? -figure.height : 0);
        }
        if (figure.kind == Figure::OBJECT && !battlers_only_) {
            add_effects_of(figure.index, &figure);
        }
    }

    void add_grass(const Figure& figure, int lift) {
        if (figure.grass) {
            add(figure, "grass", {0, lift}).what = GrassRow{*figure.grass};
        }
    }

    void add_emote(const Figure& figure, int lift) {
        // Any other number, such as -1, means no emote.
        if (figure.emote >= 0 && figure.emote < std::ssize(SharedContent::EMOTE_NAMES)) {
            add_tiles(figure, "emote",
                      SharedContent::EMOTE_NAMES[static_cast<std::size_t>(figure.emote)],
                      square_of_tiles(0, {0, -CELL}), PAL_OW_EMOTE, {0, lift});
        }
    }

    void add_player() {
        if (!scene_.player) {
            return;
        }
        const Figure& player = *scene_.player;
        // A pose replaces everything below: no rod, grass or emote is added then.
        if (effects_.player_pose()) {
            add_pose(player, *effects_.player_pose());
            return;
        }
        if (!player.sprite) {
            // Even without a sprite the player has a row, with nothing to show in it.
            add(player, "player", {}).what = SpriteRow{};
            return;
        }
        const std::string_view fishing = fishing_sheet();
        DrawRow& body = add_sprite(player, "player");
        const int lift = -player.height;
        if (!fishing.empty()) {
            // To be set before add_fishing, which appends rows and can leave body dangling. The
            // legs then take the place of the lower half.
            std::get<SpriteRow>(body.what).upper_half = true;
            add_fishing(player, fishing, lift);
        }
        // Grass covers the body and legs, but the rod lies over the grass.
        add_grass(player, lift);
        if (!fishing.empty()) {
            add_rod(player, fishing, lift);
        }
        add_emote(player, lift);
    }

    // Who fishes shows other legs, and a rod.

    std::string_view fishing_sheet() const {
        const SpriteData& sprites = scene_.data->sprites();
        if (scene_.fishing) {
            // A missing first sheet falls back to the second; with neither the player stands there
            // as usual.
            if (scene_.female && sprites.overworld_effect("nerra_fish")) {
                return "nerra_fish";
            }
            if (sprites.overworld_effect("tovan_fish")) {
                return "tovan_fish";
            }
        }
        return {};
    }

    void add_fishing(const Figure& player, std::string_view sheet, int lift) {
        // By facing. The last pair is the third one mirrored, so its two tiles also change places.
        constexpr EffectTile LEGS[4][2] = {{{{0, 0}, 0}, {{TILE, 0}, 1}},
                                           {{{0, 0}, 2}, {{TILE, 0}, 3}},
                                           {{{0, 0}, 4}, {{TILE, 0}, 5}},
                                           {{{0, 0}, 5, true}, {{TILE, 0}, 4, true}}};
        const auto& legs = LEGS[std::clamp(player.facing, 0, 3)];
        add_tiles(player, "fishing_body", sheet, {std::begin(legs), std::end(legs)}, player.palette,
                  {0, lift + TILE});
    }

    void add_rod(const Figure& player, std::string_view sheet, int lift) {
        // By facing, seen from the corner of the picture: below, above, left and right of him.
        constexpr EffectTile RODS[] = {
            {{0, 16}, 6}, {{0, -8}, 6}, {{-8, 5}, 7, true}, {{16, 5}, 7}};
        add_tiles(player, "fishing_rod", sheet, {RODS[std::clamp(player.facing, 0, 3)]},
                  player.palette, {0, lift});
    }

    /// The player as a journey of the first generation shows him.
    void add_pose(const Figure& player, const Gen1PlayerPose& pose) {
        const auto sprite = pose.bird
                                ? scene_.data->sprites().overworld_sprite(Gen1Layout::SPRITE_BIRD)
                                : player.sprite;
        if (pose.hidden || !sprite) {
            return;
        }
        // The default pose is the zero point: what is added is how far the pose, after
        // on_longer_way, lies from it.
        constexpr Gen1PlayerPose STANDING;
        const Point at = effects::on_longer_way({pose.x, pose.y}, scene_.view);
        DrawRow& row = add(player, pose.bird ? "bird" : "player",
                           {at.x - STANDING.x, at.y - STANDING.y + (pose.half ? TILE : 0)});
        row.colors = object_colors(player.palette);
        // Image 9 is facing 2, frame 1. Half a picture lies TILE lower and shows its upper part
        // only.
        row.what = SpriteRow{.sprite = sprite,
                             .palette = player.palette,
                             .facing = pose.image >> 2,
                             .frame = pose.image & 3,
                             .upper_half = pose.half};
    }

    // Effects

    void add_effects_of(int owner, const Figure* figure) {
        for (const EffectSprite& effect : sprites_) {
            if (effect.screen || effect.object_index != owner) {
                continue;
            }
            if (owner != DrawRow::NOBODY && !figure) {
                continue; // its carrier is out of sight
            }
            // With a carrier the row follows him, without one it lies at its cell: (3, 5) becomes
            // pixel (48, 80).
            DrawRow& row = figure ? add(*figure, name_of(effect.kind), {}) : rows_.emplace_back();
            if (!figure) {
                row.role = name_of(effect.kind);
                row.place = {effect.cell.x * CELL, effect.cell.y * CELL};
                row.cells = {static_cast<double>(effect.cell.x),
                             static_cast<double>(effect.cell.y)};
            }
            fill(row, effect);
        }
    }

    void add_screen_effects(bool under_objects) {
        for (const EffectSprite& effect : sprites_) {
            if (effect.screen && effect.under_objects == under_objects) {
                DrawRow& row = rows_.emplace_back();
                row.anchor = Anchor::SCREEN;
                row.role = name_of(effect.kind);
                fill(row, effect);
                // After fill, since the middle is measured from the place and tiles it sets.
                stand_on_map(row);
            }
        }
    }

    /// What counts from the handheld's screen still lies over some cell.
    void stand_on_map(DrawRow& row) const {
        // corner is where the handheld's screen begins on the map. From corner (32, 48) and a
        // middle of (20, 30) the sum (52, 78) falls into cell (3, 4), whose ground is (56, 80) on
        // the map and (24, 32) on that screen. floor also rounds down left of the map, where -3
        // belongs to cell -1.
        const Point screen = ScreenHost::hardware_corner(scene_.view);
        const PointF corner{scene_.corner.x + screen.x, scene_.corner.y + screen.y};
        const PointF centre = centre_of(row);
        row.cells = {std::floor((corner.x + centre.x) / CELL),
                     std::floor((corner.y + centre.y) / CELL)};
        row.ground = {row.cells.x * CELL + GROUND.x - corner.x,
                      row.cells.y * CELL + GROUND.y - corner.y};
    }

    static PointF centre_of(const DrawRow& row) {
        // Without tiles, as for a sprite, the middle of one cell is taken; minmax must not be
        // given an empty list.
        const auto* const tiles = std::get_if<TilesRow>(&row.what);
        if (!tiles || tiles->tiles.empty()) {
            return {row.place.x + CELL / 2.0, row.place.y + CELL / 2.0};
        }
        const auto [left, right] = std::ranges::minmax(
            tiles->tiles, {}, [](const EffectTile& tile) { return tile.offset.x; });
        const auto [top, bottom] = std::ranges::minmax(
            tiles->tiles, {}, [](const EffectTile& tile) { return tile.offset.y; });
        // TILE is added since an offset is the upper left corner: tiles at 0 and TILE have their
        // middle at TILE.
        return {row.place.x + (left.offset.x + right.offset.x + TILE) / 2.0,
                row.place.y + (top.offset.y + bottom.offset.y + TILE) / 2.0};
    }

    void fill(DrawRow& row, const EffectSprite& effect) {
        // Shown as a sprite, for which the first tile gives place, mirroring and, by its number,
        // facing; so the tiles must not be empty. Unlike other effects it fades with the map.
        if (effect.kind == EffectKind::FLY_MON) {
            const EffectTile& first = effect.tiles.front();
            row.place = {first.offset.x, effects::on_longer_way(first.offset, scene_.view).y};
            row.colors = object_colors(effect.palette);
            row.what = SpriteRow{.sprite = scene_.data->sprites().overworld_icon(effect.icon),
                                 .palette = effect.palette,
                                 .facing = first.tile == 1 ? FACING_UP : FACING_DOWN,
                                 .flip_x = first.flip_x};
            return;
        }
        row.colors = effect_colors(name_of(effect.kind), effect.palette, effect.rotation);
        row.what = TilesRow{.sheet = name_of(effect.kind), .tiles = effect.tiles};
    }

    void add_pulse() {
        // The pieces lie around BATTLER_CENTRE and are moved so that it falls on the middle of the
        // cell. With the pulse at (64, 48), a piece at (132, 44) lands at 64 + 8 - 124 + 132 - 8 =
        // 72 and 48 + 8 - 28 + 44 - 16 = 56. OAM_ORIGIN comes off because hardware sprites count
        // from 8 left of the screen and 16 above it.
        constexpr Point BATTLER_CENTRE{124, 28}, OAM_ORIGIN{8, 16}, TO_CENTRE{8, 8};
        constexpr int PALETTE = 7, FLIP_X = 32, FLIP_Y = 64;
        if (!scene_.pulse) {
            return;
        }
        const WorldScene::Pulse& pulse = *scene_.pulse;
        for (const auto& piece : pulse.pieces) {
            DrawRow& row = rows_.emplace_back();
            row.owner = DrawRow::ACTOR;
            row.role = "pulse";
            row.cells = {1.0 * pulse.pixel.x / CELL, 1.0 * pulse.pixel.y / CELL};
            row.ground = {1.0 * pulse.pixel.x + GROUND.x, 1.0 * pulse.pixel.y + GROUND.y};
            row.place = {
                pulse.pixel.x + TO_CENTRE.x - BATTLER_CENTRE.x + piece.place.x - OAM_ORIGIN.x,
                pulse.pixel.y + TO_CENTRE.y - BATTLER_CENTRE.y + piece.place.y - OAM_ORIGIN.y};
            // Attributes 35 are palette 3, mirrored left to right. Palette 0 stands for the
            // colours of the pulse itself.
            const int palette = piece.attributes & PALETTE;
            row.colors =
                shades_of(palette == 0 ? pulse.colors
                                       : scene_.data->palettes().battle_object_palette(palette));
            row.what = TilesRow{.gfx = piece.gfx,
                                .tiles = {{{},
                                           piece.tile,
                                           (piece.attributes & FLIP_X) != 0,
                                           (piece.attributes & FLIP_Y) != 0}}};
        }
    }

    // Colours

    /// The map's fade reaches people, but not what effects show.
    ShadeColors faded(const ShadeColors& colors) const {
        // A copy, so that colours replaced already are not read again. Two bits name the source of
        // each shade, the lowest for shade 0: 228 leaves all four as they are, 249 shows shades 1,
        // 2, 3 and 3.
        ShadeColors shown = colors;
        for (std::size_t shade = 0; shade < shown.size(); ++shade) {
            shown[shade] =
                colors[static_cast<std::size_t>(look_.light.fade_order >> 2 * shade & 3)];
        }
        return shown;
    }

    const ShadeColors& plain_object_colors(int palette) {
        // Kept without the fade, since effects want them so. Look and scene do not change while
        // the list is built, so an entry stays right.
        auto& kept = object_colors_[static_cast<std::size_t>(palette & 7)];
        if (!kept) {
            const bool flooded = look_.wipe && !look_.wipe->palette.empty() &&
                                 (palette == PAL_OW_TREE || palette == PAL_OW_ROCK);
            kept = shades_of(flooded ? look_.wipe->palette
                                     : Gen2WorldPalette::overworld_sprite_colors(
                                           *scene_.data, *scene_.map, palette, look_.light));
        }
        return *kept;
    }
    ShadeColors object_colors(int palette) { return faded(plain_object_colors(palette)); }

    ShadeColors effect_colors(std::string_view sheet, int palette, int rotation) {
        using namespace Gen1Layout;
        // A sheet with its own colours comes first, whatever the palette says. rotation then
        // shifts them: 5 with four colours starts at the second.
        const OverworldEffect* effect = scene_.data->sprites().overworld_effect(sheet);
        if (effect && !effect->colors.empty()) {
            Palette turned = effect->colors;
            std::rotate(turned.begin(), turned.begin() + rotation % std::ssize(turned),
                        turned.end());
            return shades_of(turned);
        }
        // For the healing machine rotation only switches between two shade orders, by odd and
        // even; for OBP_PALETTE it is the order itself. Other palettes ignore it.
        if (palette == EffectSprite::HEAL_MACHINE_PALETTE) { // in the map's colours then
            rotation =
                rotation % 2 != 0 ? HEAL_MACHINE_OBP1 ^ HEAL_MACHINE_OBP1_FLASH : HEAL_MACHINE_OBP1;
        } else if (palette != EffectSprite::OBP_PALETTE) {
            return plain_object_colors(palette);
        }
        return shades_of(Gen2WorldPalette::fade_palette(
            Gen2WorldPalette::gen1_map_colors(*scene_.data, *scene_.map, look_.light.last_map),
            rotation));
    }

    const WorldScene& scene_;
    const WorldLook& look_;
    const Gen2WorldEffects& effects_;
    const std::vector<EffectSprite> sprites_;
    std::array<std::optional<ShadeColors>, 8> object_colors_; ///< by palette
    bool battlers_only_ = false;
    std::vector<DrawRow> rows_;
};

List pair_of(double x, double y) {
    return {x, y};
}

List list_of_colors(const ShadeColors& colors) {
    List list;
    for (const Pixel& color : colors) {
        list.push_back(List{color.r, color.g, color.b, color.a});
    }
    return list;
}

List list_of_tiles(const std::vector<EffectTile>& tiles) {
    List list;
    for (const EffectTile& tile : tiles) {
        list.push_back({{"tile", tile.tile},
                        {"offset", pair_of(tile.offset.x, tile.offset.y)},
                        {"flip_x", tile.flip_x},
                        {"flip_y", tile.flip_y}});
    }
    return list;
}

Record record_of_span(const std::optional<WorldScene::Span>& step) {
    return step ? Record{{"from", pair_of(step->from.x, step->from.y)},
                         {"to", pair_of(step->to.x, step->to.y)},
                         {"progress", step->progress},
                         {"kind", step->kind}}
                : Record();
}

} // namespace

WorldScene::Block WorldScene::block_at(Cell block) const {
    const Cell place = block - first_block;
    // 64 bits, as a block far off could overflow an int. With first_block (-2, -3) and 10 columns,
    // block (1, -1) is place (3, 2), index 23.
    const std::int64_t index = std::int64_t{place.y} * columns + place.x;
    // x needs its own limit, or a block right of the map would be read from the next row. Rows
    // below the end show in the index.
    return place.x >= 0 && place.x < columns && place.y >= 0 && index < std::ssize(blocks)
               ? blocks[static_cast<std::size_t>(index)]
               : Block{};
}

ShadeColors shades_of(const Palette& palette, Pixel fallback) {
    ShadeColors shades;
    for (std::size_t shade = 0; shade < shades.size(); ++shade) {
        // A short palette is filled up with the fallback, a long one cut.
        shades[shade] = shade < palette.size() ? pixel_of(palette[shade]) : fallback;
    }
    return shades;
}

// The rows point to figures of the scene, so they must not be kept longer than it.
std::vector<DrawRow> draw_rows(const WorldScene& scene, const WorldLook& look,
                               const Gen2WorldEffects& effects) {
    return Rows(scene, look, effects).take();
}

TileStrip sheet_of(const GameData& data, const TilesRow& tiles) {
    // From 0 on gfx names the graphics of a battle animation; a negative one leaves it to the
    // sheet. An unknown sheet gives an empty strip.
    const int gfx = tiles.sheet == "gen1_cut_grass" ? 0 : tiles.gfx;
    if (gfx >= 0) {
        return TileStrip(data.animations().battle_anim_gfx_indices(gfx));
    }
    if (tiles.sheet == "gen1_cut_tree") {
        return TileStrip(data.tilesets().world_tileset_indices(0));
    }
    const OverworldEffect* effect = data.sprites().overworld_effect(tiles.sheet);
    return effect ? TileStrip(effect->indices, effect->tiles) : TileStrip();
}

/// The same for all that belongs to a figure, however high it hops.
static PointF ground_of(const DrawRow& row) {
    if (row.ground) {
        return *row.ground;
    }
    // The place of a figure's row may hold a height, so its pixel is used instead: (32, 48) gives
    // the corner (32, 44) and the ground (40, 60).
    const Point corner = row.figure ? row.figure->pixel + Point{0, -SPRITE_LIFT} : row.place;
    return {1.0 * corner.x + GROUND.x, 1.0 * corner.y + GROUND.y};
}

Record to_record(const DrawRow& row) {
    constexpr std::string_view ANCHORS[] = {"world", "view", "screen"};
    const int height = row.figure ? row.figure->height : 0;
    const PointF ground = ground_of(row);
    Record record{{"owner", row.owner},
                  {"anchor", ANCHORS[static_cast<int>(row.anchor)]},
                  {"origin", pair_of(row.place.x, row.place.y)},
                  {"offset", pair_of(0, 0)},
                  {"position_cells", pair_of(row.cells.x, row.cells.y)},
                  {"height_offset_pixels", height},
                  {"role", row.role},
                  {"colors", list_of_colors(row.colors)},
                  {"ground", pair_of(ground.x, ground.y)},
                  {"span", row.figure ? record_of_span(row.figure->span) : Record()}};
    if (const auto* sprite = std::get_if<SpriteRow>(&row.what)) {
        record["kind"] = "sprite";
        record["sprite"] = sprite->sprite ? sprite->sprite->number : 0;
        record["icon"] = sprite->sprite ? sprite->sprite->icon_number : 0;
        record["palette"] = sprite->palette;
        record["facing"] = sprite->facing;
        record["frame"] = sprite->frame;
        record["big_shape"] = sprite->big_shape;
        record["flip_x"] = sprite->flip_x;
        record["upper_half"] = sprite->upper_half;
    } else if (const auto* tiles = std::get_if<TilesRow>(&row.what)) {
        record["kind"] = tiles->gfx >= 0 ? "pulse" : "tiles";
        record["sheet"] = tiles->sheet;
        record["gfx"] = tiles->gfx;
        record["tiles"] = list_of_tiles(tiles->tiles);
    } else {
        // Only grass is left; a further kind of row would make std::get throw here.
        const Cell cell = std::get<GrassRow>(row.what).cell;
        record["kind"] = "grass";
        record["cell"] = pair_of(cell.x, cell.y);
    }
    return record;
}

Record to_record(const WorldScene::Figure& figure) {
    List colors;
    for (const Color& color : figure.colors) {
        // Without alpha, unlike the colours of a row.
        colors.push_back(List{color.r, color.g, color.b});
    }
    return {{"sprite", figure.sprite ? figure.sprite->number : 0},
            {"icon", figure.sprite ? figure.sprite->icon_number : 0},
            {"position_cells", pair_of(figure.cells.x, figure.cells.y)},
            {"facing", figure.facing},
            {"frame", figure.frame},
            {"span", record_of_span(figure.span)},
            {"height_offset_pixels", figure.height},
            {"emote", figure.emote},
            {"colors", std::move(colors)}};
}

Record to_record(const EffectSprite& effect) {
    return {{"kind", name_of(effect.kind)},
            {"object_index", effect.object_index},
            {"cell", pair_of(effect.cell.x, effect.cell.y)},
            {"screen", effect.screen},
            {"under_objects", effect.under_objects},
            {"palette", effect.palette},
            {"rotation", effect.rotation},
            {"icon", effect.icon},
            {"tiles", list_of_tiles(effect.tiles)}};
}

} // namespace tavrel

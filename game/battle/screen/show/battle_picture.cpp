/*
 * Turns a BattleView into the layers that a ScreenHost displays. show first brings the squares up
 * to date, which hold the battlers' tiles as shades, and then has the layers cut from them or
 * drawn by hud_. Battlers, panels and bars go through part, which keeps a finished layer under a
 * key of its inputs; sprites and passing battlers are drawn anew in each call. Colours are laid
 * over the shades late, so a new palette needs no new squares. spread_ is shared: show sets it
 * before part and sprites read it.
 */
#include "game/battle/screen/show/battle_picture.h"

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/raster.h"

namespace tavrel {

namespace {

constexpr int WIDTH = ScreenHost::WIDTH, HEIGHT = ScreenHost::HEIGHT;
/// The map that scrolled lines wrap round in.
constexpr int MAP_SIDE = Gen2BattleIntro::MAP_WIDTH;

/// How far what shakes is seen beside the picture.
constexpr int MARGIN = 4 * TILE;

int side_of_box(Side side, bool large_back) {
    return BattleTileMap::box(side, large_back).side;
}

Picture bent(Picture picture, const BattleView& view) {
    return VellRaster::scroll(VellRaster::scroll_rows(std::move(picture), view.scroll_y, MAP_SIDE),
                              view.scroll_x, MAP_SIDE);
}

// Packs a colour into one int by the pixel it becomes, so (255, 128, 0) gives 16744448. Colours
// that end as the same pixel count as equal and cause no redraw.
void add_key(std::vector<int>& key, const Palette& palette) {
    for (const Color& color : palette) {
        const Pixel pixel = pixel_of(color);
        key.push_back(pixel.r << 16 | pixel.g << 8 | pixel.b);
    }
}

// The -1 closes the text. Without it a name "AB" with status "C" would give the same key as "A"
// with "BC".
void add_key(std::vector<int>& key, std::string_view text) {
    key.insert(key.end(), text.begin(), text.end());
    key.push_back(-1);
}

} // namespace

// field_ is made from colors_, and members are initialised in the order in which the class
// declares them, so colors_ has to stay declared above field_.
Gen2BattlePicture::Gen2BattlePicture(const GameData& data)
    : data_(data),
      habits_(ScreenHabits::of(data)),
      colors_(data),
      hud_(Gen2BattleHud::from_data(data)),
      field_(share(Picture(WIDTH, HEIGHT, pixel_of(colors_.field())))) {}

// The squares come first because passing, battler and battler_tile all read them. What is
// displayed later is meant to lie above: the empty field, the enemy, the player, then panels,
// bars, balls and sprites.
void Gen2BattlePicture::show(const BattleView& view, ScreenHost& host) {
    for (const Side side : SIDES) {
        make_square(view, side);
    }
    host.display({field_});
    const bool opening = !view.intro_sprites.empty(), filled = host.expanded();
    // Set before the loop below, since part and sprites choose the size of their pictures by it.
    // The opening is left out, as its battlers pass in one piece.
    spread_ = filled && !opening;
    for (const Side side : {Side::ENEMY, Side::PLAYER}) {
        if (filled && passes(view, side)) {
            host.display_passing(passing(view, side));
        } else {
            host.display_whole(battler(view, side));
        }
    }
    // During the opening on an expanded host both sides went through passing, whose picture
    // already holds the player's upper rows, so the intro sprites are replaced by an empty layer.
    // Layers without a picture are skipped.
    for (const Layer& layer :
         {panels(view), hp_bar(view, Side::ENEMY), hp_bar(view, Side::PLAYER), exp_bar(view),
          party_balls(view), filled && opening ? Layer() : sprites(view)}) {
        if (layer.picture) {
            host.display_whole(layer);
        }
    }
}

// The caller's inputs must name whatever draw reads from the view; palette, scrolls and spread are
// added here. An input left out of the key would leave an old picture standing after it changed.
// draw fills a page of shades, which is coloured and then bent.
template <typename Draw>
Layer Gen2BattlePicture::part(Part& part, const BattleView& view, std::vector<int> inputs,
                              const Palette& palette, Draw draw) {
    add_key(inputs, palette);
    inputs.insert(inputs.end(), view.scroll_x.begin(), view.scroll_x.end());
    // Keeps the two lists apart: an offset at the end of scroll_x must not look like one at the
    // start of scroll_y.
    inputs.push_back(-1);
    inputs.insert(inputs.end(), view.scroll_y.begin(), view.scroll_y.end());
    const bool spread = spread_ && !(view.scroll_x.empty() && view.scroll_y.empty());
    // The same scrolls give a picture of another size and place when it is spread, so the flag
    // belongs to the key. With both scrolls empty it stays false, and a change of spread_ redraws
    // nothing.
    inputs.push_back(spread);
    if (!part.layer.picture || part.key != inputs) {
        PixelBuffer page(WIDTH, HEIGHT);
        draw(page);
        const Picture picture = Gen2PicImage::from_indices(page, palette, true);
        // A spread picture has MARGIN more on its left and top, so its layer begins at -MARGIN to
        // keep the battle where it was.
        part.layer = spread ? Layer{share(VellRaster::spread(picture, view.scroll_x, view.scroll_y,
                                                             MAP_SIDE, MARGIN)),
                                    -MARGIN, -MARGIN}
                            : Layer{share(bent(picture, view))};
        part.key = std::move(inputs);
    }
    return part.layer;
}

// The battlers' tiles.

void Gen2BattlePicture::make_square(const BattleView& view, Side side) {
    // The key holds what enemy_tiles and player_tiles read from the view; a new input there needs
    // a place here too. Shininess is left out because the tiles are shades, and colours follow
    // later. battler() puts this key into its own, so a new square also redraws the layer.
    const BattleView::Battler& battler = view.battlers[side];
    const bool enemy = side == Side::ENEMY;
    std::string key =
        format_text("%d %d %d %d %d ", battler.species, battler.form, battler.substitute,
                    battler.minimized, enemy ? view.enemy_trainer : 0);
    key += enemy ? view.special_pic : view.player_backpic;
    if (key != squares_[side].key) {
        squares_[side] = {std::move(key), enemy ? enemy_tiles(view) : player_tiles(view)};
    }
}

// The order decides who is seen: a special picture goes before a trainer, a trainer before the
// battler. A substitute hides a minimized battler if both flags are set. The creature's strip also
// takes the tiles of its animation, which battler() reaches by numbers beyond the box.
PixelBuffer Gen2BattlePicture::enemy_tiles(const BattleView& view) const {
    const PictureData& pictures = data_.pictures();
    const BattleView::Battler& enemy = view.battlers[Side::ENEMY];
    if (!view.special_pic.empty()) {
        return Gen2PicImage::frontpic_strip(data_, pictures.gen1_special_pic(view.special_pic));
    }
    if (view.enemy_trainer != 0) {
        return Gen2PicImage::frontpic_box(
            data_, pictures.picture_pixels(view.enemy_trainer == BattleView::LINK_OPPONENT
                                               ? pictures.player_frontpic()
                                               : pictures.trainer_pic(view.enemy_trainer)));
    }
    if (enemy.substitute || enemy.minimized) {
        return enemy.substitute ? doll_tiles(Side::ENEMY) : small_tiles(Side::ENEMY);
    }
    return Gen2PicImage::frontpic_strip(data_, pictures.creature_pic(enemy.species, enemy.form),
                                        pictures.species_pic_animation(enemy.species, enemy.form));
}

PixelBuffer Gen2BattlePicture::player_tiles(const BattleView& view) const {
    const PictureData& pictures = data_.pictures();
    const BattleView::Battler& player = view.battlers[Side::PLAYER];
    // A person's back is tested first, so the flags and species of the battler don't matter while
    // a trainer stands there.
    if (!view.player_backpic.empty()) {
        return back_tiles(pictures.player_backpic(view.player_backpic));
    }
    if (player.substitute || player.minimized) {
        return player.substitute ? doll_tiles(Side::PLAYER) : small_tiles(Side::PLAYER);
    }
    return back_tiles(pictures.creature_pic(player.species, player.form, true));
}

/// Mods bring pictures of any size: small ones stand at the bottom middle, and what is too large
/// for its box gets smaller.
PixelBuffer Gen2BattlePicture::back_tiles(const PictureRef& picture) const {
    constexpr int DOUBLED = 4 * TILE; // the largest that the first generation's cartridges have
    const PixelBuffer pixels = data_.pictures().picture_pixels(picture);
    // With the large box, pictures up to 32 pixels wide (at 8 pixels a tile) are doubled instead
    // of being set small into the box.
    if (habits_.large_back && pixels.width <= DOUBLED) {
        return Gen2PicImage::gen1_doubled(pixels);
    }
    const int side = side_of_box(Side::PLAYER, habits_.large_back) * TILE;
    PixelBuffer tiles(side, side);
    if (pixels.width <= side) {
        // Centred across and set on the bottom line: in a box of 48 pixels, a picture of 40 by 40
        // goes to x = 4, y = 8.
        tiles.blit(pixels, (side - pixels.width) / 2, side - pixels.height);
        return tiles;
    }
    // Takes the nearest pixel and mixes none, since these are shade numbers and not colours. From
    // 64 pixels down to 48, column 3 reads column 3 * 64 / 48 = 4. Width and height are scaled
    // separately, so the box is filled both ways.
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            tiles.set(x, y, pixels.at(x * pixels.width / side, y * pixels.height / side));
        }
    }
    return tiles;
}

PixelBuffer Gen2BattlePicture::doll_tiles(Side side) const {
    const bool enemy = side == Side::ENEMY;
    const TileStrip sprite(data_.sprites().overworld_sprite_indices(habits_.doll_sprite));
    const Point at = habits_.doll_at[side];
    const int first = enemy ? 0 : 4; // from the front, from behind
    const int pixels = side_of_box(side, habits_.large_back) * TILE;
    PixelBuffer tiles(pixels, pixels);
    // The four tiles go row by row: 0 and 1 above, 2 and 3 below. This differs from the battlers'
    // boxes, which count down the columns. If the sheet doesn't hold the last tile needed, the
    // square stays blank.
    for (int tile = 0; tile < 4 && sprite.holds(first + 3); ++tile) {
        sprite.draw(first + tile, tiles, {(at.x + tile % 2) * TILE, (at.y + tile / 2) * TILE});
    }
    return tiles;
}

PixelBuffer Gen2BattlePicture::small_tiles(Side side) const {
    const int pixels = side_of_box(side, habits_.large_back) * TILE;
    PixelBuffer tiles(pixels, pixels);
    const Point at = habits_.mini_at[side];
    TileStrip(data_.pictures().tile_indices("minimize")).draw(0, tiles, {at.x * TILE, at.y * TILE});
    return tiles;
}

// The layers.

/// Whether somebody walks into the picture or out of it.
bool Gen2BattlePicture::passes(const BattleView& view, Side side) const {
    // In the opening both sides pass. Later it takes a visible person who is off their place and
    // hasn't yet walked off; a creature that is moved stays with the tile map.
    const BattleView::Battler& battler = view.battlers[side];
    return !view.intro_sprites.empty() || (view.shows_person(side) && battler.picture_visible &&
                                           battler.offset.x != 0 && !battler.walked_off);
}

/// In one piece: the map ends with the picture.
Layer Gen2BattlePicture::passing(const BattleView& view, Side side) {
    const BattleTileMap::Box box = BattleTileMap::box(side, habits_.large_back);
    const int pixels = box.side * TILE;
    PixelBuffer shades(pixels, pixels);
    // The square may be wider than the box, as animation tiles lie to its right. Copying just the
    // box keeps them out.
    shades.blit(squares_[side].tiles, {0, 0, pixels, pixels}, 0, 0);
    return {share(Gen2PicImage::from_indices(shades, colors_.picture(view, side), true)),
            box.at.x * TILE + view.battlers[side].offset.x, 1.0 * box.at.y * TILE};
}

// Draws one side's tiles wherever the map has them. Numbers run down the columns from the side's
// first tile: with 7 rows, number 16 lies in column 2, row 2 of the square. A side that is
// animated may use the whole strip, otherwise just the box.
Layer Gen2BattlePicture::battler(const BattleView& view, Side side) {
    const bool enemy = side == Side::ENEMY;
    const PixelBuffer& square = squares_[side].tiles;
    const int rows = side_of_box(side, habits_.large_back);
    const int first = BattleTileMap::box(side, habits_.large_back).tiles;
    const bool animated = enemy && view.enemy_animated;
    const int tiles = animated ? square.width / TILE * rows : rows * rows;

    // enemy_animated stands in the player's key too, because it also decides which cells the
    // player's layer leaves alone. The whole map goes in, so a change to one side's cells redraws
    // both.
    std::vector<int> key{view.enemy_animated};
    for (int row = 0; row < BattleTileMap::ROWS; ++row) {
        for (int column = 0; column < BattleTileMap::COLUMNS; ++column) {
            key.push_back(view.map.at(column, row));
        }
    }
    add_key(key, squares_[side].key);
    return part(
        battlers_[side], view, std::move(key), colors_.picture(view, side), [&](PixelBuffer& page) {
            const BattleTileMap::Box moving = BattleTileMap::box(Side::ENEMY, habits_.large_back);
            for (int row = 0; row < BattleTileMap::ROWS; ++row) {
                for (int column = 0; column < BattleTileMap::COLUMNS; ++column) {
                    // Only its own layer draws the tiles of a moving picture.
                    const bool in_moving_box = view.enemy_animated && column >= moving.at.x &&
                                               column < moving.at.x + moving.side &&
                                               row < moving.at.y + moving.side;
                    const int tile = view.map.at(column, row) - first;
                    // While the enemy is animated, its layer draws inside the enemy's box and the
                    // player's layer outside it. Animation tiles have numbers past the box, which
                    // the other side could otherwise take for its own. Without animation both
                    // sides of the comparison are false, and the number range alone decides.
                    if (in_moving_box != animated || tile < 0 || tile >= tiles) {
                        continue;
                    }
                    page.blit(square, {tile / rows * TILE, tile % rows * TILE, TILE, TILE},
                              column * TILE, row * TILE);
                }
            }
        });
}

Layer Gen2BattlePicture::panels(const BattleView& view) {
    if (!hud_) {
        return {};
    }
    std::vector<int> key;
    for (const Side side : SIDES) {
        const BattlerPanel panel = view.shown_panel(side);
        // The enemy's HP goes in as 0, so losing HP doesn't redraw the panels on its account. Its
        // bar is a layer of its own.
        key.insert(key.end(),
                   {view.battlers[side].panel_visible, panel.level, panel.caught,
                    side == Side::PLAYER ? panel.hp : 0, side == Side::PLAYER ? panel.max_hp : 0});
        add_key(key, panel.name);
        add_key(key, panel.status);
        add_key(key, panel.gender);
    }
    for (const BattleView::BorderCell& cell : view.party_border) {
        key.insert(key.end(), {cell.cell.x, cell.cell.y, cell.code});
    }
    return part(panels_, view, std::move(key), colors_.panels(view), [&](PixelBuffer& page) {
        if (view.battlers[Side::ENEMY].panel_visible) {
            hud_->draw_enemy(page, view.shown_panel(Side::ENEMY));
        }
        if (view.battlers[Side::PLAYER].panel_visible) {
            hud_->draw_player(page, view.battlers[Side::PLAYER].panel);
        }
        // The border is drawn whether or not the panels are visible, so it can stand alone.
        for (const BattleView::BorderCell& cell : view.party_border) {
            hud_->tiles().draw(cell.code, page, {cell.cell.x * TILE, cell.cell.y * TILE});
        }
    });
}

Layer Gen2BattlePicture::hp_bar(const BattleView& view, Side side) {
    const BattleView::Battler& battler = view.battlers[side];
    // A hidden panel gives an empty layer but leaves the stored part alone. If the panel comes
    // back with the same HP and colours, the old picture serves again.
    if (!hud_ || !battler.panel_visible) {
        return {};
    }
    const int hp = battler.panel.hp, max_hp = battler.panel.max_hp;
    // The bar's palette depends on the HP; part adds it to the key, so that a change of colour
    // alone is enough to redraw the bar.
    return part(hp_bars_[side], view, {hp, max_hp}, colors_.hp_bar(view, hp, max_hp),
                [&](PixelBuffer& page) {
                    hud_->draw_hp_bar(
                        page,
                        side == Side::ENEMY ? Gen2BattleHud::ENEMY_BAR : Gen2BattleHud::PLAYER_BAR,
                        hp, max_hp);
                });
}

Layer Gen2BattlePicture::exp_bar(const BattleView& view) {
    if (!hud_ || !habits_.experience_has_a_bar || !view.battlers[Side::PLAYER].panel_visible) {
        return {};
    }
    return part(exp_bar_, view, {view.exp_pixels}, colors_.exp_bar(),
                [&](PixelBuffer& page) { hud_->draw_exp_bar(page, view.exp_pixels); });
}

// Keeps its own key instead of using part, so the view's scrolls don't bend the balls. Their
// palette takes nothing from the view and needs no place in the key.
Layer Gen2BattlePicture::party_balls(const BattleView& view) {
    if (!hud_ || view.party_balls.empty()) {
        return {};
    }
    std::vector<int> key;
    for (const Gen2BattleHud::Ball& ball : view.party_balls) {
        key.insert(key.end(), {ball.at.x, ball.at.y, ball.look});
    }
    if (key != balls_.key) {
        PixelBuffer page(WIDTH, HEIGHT);
        hud_->draw_party_balls(page, view.party_balls);
        balls_ = {std::move(key),
                  {share(Gen2PicImage::from_indices(page, colors_.party_balls(), true))}};
    }
    return balls_.layer;
}

// Sprites.

PixelBuffer Gen2BattlePicture::battler_tile(int tile) const {
    const Side side = tile < BattleTileMap::PLAYER_TILES ? Side::ENEMY : Side::PLAYER;
    const BattleTileMap::Box box = BattleTileMap::box(side, habits_.large_back);
    PixelBuffer pixels(TILE, TILE);
    const int number = tile - box.tiles;
    if (number >= 0 && number < box.side * box.side) {
        pixels.blit(squares_[side].tiles,
                    {number / box.side * TILE, number % box.side * TILE, TILE, TILE}, 0, 0);
    }
    return pixels;
}

/// `corner` is that of the picture on the screen, which it may exceed.
void Gen2BattlePicture::blend_tile(Picture& into, Point corner, const BattleView& view,
                                   const PixelBuffer& tile, int attributes, Point at) const {
    const bool flip_x = (attributes & AnimSprite::X_FLIP) != 0;
    const bool flip_y = (attributes & AnimSprite::Y_FLIP) != 0;
    Point cell{-1000, -1000};
    Palette palette;
    for (int y = 0; y < TILE; ++y) {
        for (int x = 0; x < TILE; ++x) {
            // A flip moves the target and not the source: with tiles of 8 pixels, source column 1
            // lands at at.x + 6 when flipped.
            const Point to{at.x + (flip_x ? TILE - 1 - x : x), at.y + (flip_y ? TILE - 1 - y : y)};
            const int shade = tile.at(x, y);
            const Point place{to.x - corner.x, to.y - corner.y};
            // Shade 0 is transparent. The bounds are those of the picture, which has a margin when
            // spread.
            if (shade == 0 || place.x < 0 || place.y < 0 || place.x >= into.width ||
                place.y >= into.height) {
                continue;
            }
            // Colours are looked up by a place on the screen, so a pixel in the margin takes those
            // of the nearest pixel at the edge.
            const Point seen{std::clamp(to.x, 0, WIDTH - 1), std::clamp(to.y, 0, HEIGHT - 1)};
            // One lookup serves the whole tile unless colours lie in regions. Then a sprite across
            // two cells needs a new palette whenever the cell changes, even within one line.
            if (const Point there{seen.x / TILE, seen.y / TILE};
                palette.empty() || (habits_.colors_lie_in_regions && there != cell)) {
                palette = colors_.sprite(view, attributes, seen);
                cell = there;
            }
            // A shade beyond the palette's end takes its last colour.
            into.pixels[static_cast<std::size_t>(place.y) * into.width + place.x] =
                pixel_of(palette[std::min(static_cast<std::size_t>(shade), palette.size() - 1)]);
        }
    }
}

Layer Gen2BattlePicture::sprites(const BattleView& view) const {
    if (!view.intro_sprites.empty()) {
        // They carry the upper part of the player's picture in, in its own colours.
        PixelBuffer page(WIDTH, HEIGHT);
        // The sprites number the player's tiles from 0, while battler_tile counts both sides
        // together, hence PLAYER_TILES.
        for (const auto& [tile, at] : view.intro_sprites) {
            page.blit(battler_tile(BattleTileMap::PLAYER_TILES + tile), at.x, at.y);
        }
        return {share(Gen2PicImage::from_indices(page, colors_.picture(view, Side::PLAYER), true))};
    }
    if (view.sprites.empty()) {
        return {};
    }
    // Below lies the text. Places are bytes: what is far off on one side comes from the other.
    const int margin = spread_ ? MARGIN : 0;
    const auto on_screen = [](int at, int end, int before) {
        // With an end of 160 and 8 before, 100 gives 92. 250 is past 168, so it counts as -6 and
        // gives -14, partly or wholly beyond the left edge.
        return (at > end + before ? at - 256 : at) - before;
    };
    Picture picture(WIDTH + 2 * margin, HEIGHT + margin);
    // Later sprites overwrite earlier ones. One whose tile isn't among view.tiles is skipped.
    for (const AnimSprite& sprite : view.sprites) {
        const int place = sprite.tile - AnimTiles::FIRST_TILE;
        if (place < 0 || place >= static_cast<int>(view.tiles.size())) {
            continue;
        }
        const AnimTile& source = view.tiles[static_cast<std::size_t>(place)];
        // Starts blank: a source that is neither battler nor sheet leaves shade 0 throughout, and
        // nothing is blended.
        PixelBuffer tile(TILE, TILE);
        if (source.source == AnimTile::Source::BATTLER) {
            tile = battler_tile(source.tile);
        } else if (source.source == AnimTile::Source::SHEET) {
            TileStrip(data_.animations().battle_anim_gfx_indices(source.sheet))
                .draw(source.tile, tile, {0, 0});
        }
        blend_tile(picture, {-margin, -margin}, view, tile, sprite.attributes,
                   {on_screen(sprite.x, WIDTH + margin, 8), on_screen(sprite.y, HEIGHT, 16)});
    }
    return {share(std::move(picture)), -1.0 * margin, -1.0 * margin};
}

} // namespace tavrel

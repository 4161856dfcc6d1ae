/*
 * Shows a battle through a mod's renderer if there is one, and through the built-in picture if
 * not. show() turns the view into plain records and lists and hands them to tell(), which passes
 * on only what differs from the last time and then drops the cached picture. The renderer draws
 * again only when that picture is gone or has the wrong size. A change of view, or a renderer that
 * returns no picture, sets `outdated_`, and the next show() starts with a new renderer.
 */
#include "game/battle/screen/battle_mod_view.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_views.h"
#include "game/input/event_record.h"

namespace tavrel {

namespace {

List numbers(const std::vector<int>& list) {
    return List(list.begin(), list.end());
}

List rectangle(const Rect& rect) {
    return {rect.x, rect.y, rect.width, rect.height};
}

List palette_maps(const std::array<std::uint8_t, 8>& maps) {
    return List(maps.begin(), maps.end());
}

/// One value for each of the screen's cells.
template <typename Look>
List cells(Look look) {
    // Row by row: the cell at x, y ends up at index y * COLUMNS + x.
    List list;
    for (int y = 0; y < BattleTileMap::ROWS; ++y) {
        for (int x = 0; x < BattleTileMap::COLUMNS; ++x) {
            list.push_back(look(x, y));
        }
    }
    return list;
}

/// Where tiles come from the second bank: those of the enemy's moving picture do.
List second_bank(const BattleView& view) {
    // While the enemy's picture does not move, the list is empty rather than full of zeros.
    const BattleTileMap::Box box = BattleTileMap::box(Side::ENEMY, false);
    return !view.enemy_animated ? List() : cells([&](int x, int y) {
        return x >= box.at.x && x < box.at.x + box.side && y < box.at.y + box.side ? 1 : 0;
    });
}

/// For renderers that place pictures themselves.
Record standing(const BattleView& view, Side side) {
    const BattleView::Battler& battler = view.battlers[side];
    // Whether a person or a battler stands there decides which fields are filled: a person has
    // species 0, and only the player's side gives a backpic, only the enemy's a trainer class. For
    // a battler the backpic is empty and the class 0.
    const bool person = view.shows_person(side), player = side == Side::PLAYER;
    return {{"kind", !person              ? "mon"
                     : battler.walked_off ? "none"
                                          : "trainer"},
            {"backpic", person && player ? Value(view.player_backpic) : Value("")},
            {"trainer_class", person && !player ? view.enemy_trainer : 0},
            {"species", person ? 0 : battler.species},
            {"visible", battler.picture_visible},
            {"offset_pixels", List{battler.offset.x, battler.offset.y}},
            {"scale", List{battler.scale, battler.scale}}};
}

List sprites_of(const std::vector<AnimSprite>& sprites) {
    List list;
    for (const AnimSprite& sprite : sprites) {
        list.push_back(Record{{"tile", int{sprite.tile}},
                              {"attributes", int{sprite.attributes}},
                              {"x", int{sprite.x}},
                              {"y", int{sprite.y}}});
    }
    return list;
}

List tiles_of(const std::vector<AnimTile>& tiles) {
    List list;
    for (const AnimTile& tile : tiles) {
        // The key tells where the tile comes from. A tile from neither source still gets an empty
        // record, so that the positions in the list stay those of the tiles.
        list.push_back(tile.source == AnimTile::Source::SHEET
                           ? Record{{"gfx", tile.sheet}, {"tile", tile.tile}}
                       : tile.source == AnimTile::Source::BATTLER
                           ? Record{{"battler_tile", tile.tile}}
                           : Record());
    }
    return list;
}

} // namespace

// The listener only sets a flag, which show() looks at later. Renewing right there would destroy
// the renderer, possibly in the middle of one of its own calls.
BattleModView::BattleModView(BattleCore& core, Gen2BattlePicture& built_in)
    : core_(core),
      built_in_(built_in),
      changed_(core.services.mods.views().view_changed.connect(
          [this](const std::string&) { outdated_ = true; })) {
    renew();
}

void BattleModView::renew() {
    // A new renderer has been told nothing. If the old values stayed, tell() would hold back
    // whatever is equal to them.
    told_.clear();
    picture_.reset();
    renderer_ = core_.services.mods.views().create_battle_renderer();
    core_.interface_opacity = renderer_ ? renderer_->interface_opacity() : 1;
    core_.box.set_field_opacity(core_.interface_opacity);
    if (renderer_) {
        tell("set_world_context", {core_.order.world_context});
    }
}

void BattleModView::tell(const char* operation, List arguments) {
    // Needs a renderer. The first time, `known` is no array yet, so the arguments count as new;
    // the same size told twice in a row is passed on once. What the renderer does not offer is
    // remembered too, but leaves the picture alone.
    Value& known = told_[operation];
    const bool same = known.is_array() && known.get_array() == arguments;
    if (!same && renderer_->offers(operation)) {
        renderer_->tell(operation, arguments);
        picture_.reset();
    }
    known = std::move(arguments);
}

Record BattleModView::record_of(const BattleView& view) const {
    const Battle& battle = core_.battle;
    Record record{
        {"battle_kind", battle.is_trainer_battle ? "trainer" : "wild"},
        {"trainer_class", battle.enemy_trainer_class},
        {"trainer_index", core_.order.trainer_index},
        {"trainer_name", core_.enemy_trainer_name()},
        {"enemy_special_pic", view.special_pic},
        {"enemy_pic_vkm", view.enemy_shades},
        {"enemy_trainer_pic", view.enemy_trainer},
        {"enemy_caught", view.battlers[Side::ENEMY].panel.caught},
        {"player_backpic", view.player_backpic},
        {"player_backpic_palette", view.player_colors},
        {"exp_pixels", view.exp_pixels},
        {"raster_scx", numbers(view.scroll_x)},
        {"raster_scy", numbers(view.scroll_y)},
        {"grayscale", view.grayscale},
        {"gen1_black", view.black},
        {"bg_map", cells([&view](int x, int y) { return view.map.at(x, y); })},
        {"bg_vbank1", second_bank(view)},
        {"bg_palette_maps", palette_maps(view.bg_palette_maps)},
        {"ob_palette_maps", palette_maps(view.ob_palette_maps)},
        {"anim_obp0", view.obp0},
        {"anim_sprites", sprites_of(view.sprites)},
        {"anim_tiles", tiles_of(view.tiles)},
    };
    // Indexed by the value of the side, so the names must stand in the order of that enum.
    constexpr const char* NAMES[] = {"player", "enemy"};
    Record battlers;
    for (const Side side : SIDES) {
        const BattleView::Battler& battler = view.battlers[side];
        const BattlerPanel panel = view.shown_panel(side);
        const std::string name = NAMES[static_cast<std::size_t>(side)];
        // Builds flat keys such as "enemy_hp" from "enemy" and "hp". They stand beside the nested
        // "battlers" record, which standing() fills.
        const auto add = [&](const char* key, Value value) {
            record[name + "_" + key] = std::move(value);
        };
        add("species", battler.species);
        add("glyvane_form", battler.form);
        add("shiny", battler.shiny);
        add("substitute", battler.substitute);
        add("minimized", battler.minimized);
        add("name", Value(panel.name));
        add("level", panel.level);
        add("status", battler.status);
        add("gender", Value(BattleMon::gender_name(battler.gender)));
        add("hp", panel.hp);
        add("max_hp", panel.max_hp);
        add("hud_visible", battler.panel_visible);
        battlers[name] = standing(view, side);
    }
    record["battlers"] = std::move(battlers);
    record["hud_visible"] =
        view.battlers[Side::PLAYER].panel_visible && view.battlers[Side::ENEMY].panel_visible;
    List balls, border, intro;
    for (const auto& ball : view.party_balls) {
        balls.push_back(Record{{"x", ball.at.x}, {"y", ball.at.y}, {"tile", ball.look}});
    }
    for (const auto& cell : view.party_border) {
        border.push_back(Record{{"x", cell.cell.x}, {"y", cell.cell.y}, {"tile", cell.code}});
    }
    // A sprite at 0, 0 is told as 8, 16, while the balls and border cells above keep their own
    // coordinates.
    for (const auto& sprite : view.intro_sprites) {
        // As the handheld counts: beyond the screen's corner.
        intro.push_back(
            Record{{"tile", sprite.tile}, {"x", sprite.at.x + 8}, {"y", sprite.at.y + 16}});
    }
    record["trainer_hud_balls"] = std::move(balls);
    record["trainer_hud_border"] = std::move(border);
    record["intro_sprites"] = std::move(intro);
    return record;
}

void BattleModView::show(const BattleView& view, ScreenHost& host) {
    // The flag is cleared before renewing, so a change of view that comes meanwhile sets it again
    // and is taken up by the next call.
    if (std::exchange(outdated_, false)) {
        renew();
    }
    if (!renderer_) {
        built_in_.show(view, host);
        return;
    }
    const bool hardware = renderer_->uses_hardware_viewport();
    const Size size = hardware ? Size{ScreenHost::WIDTH, ScreenHost::HEIGHT} : host.native_size();
    // Only a renderer that draws at the host's native size has to know that size and where the
    // screen lies in it.
    if (!hardware) {
        tell("set_native_size", {size.width, size.height});
        tell("set_screen_rect", rectangle(host.screen_rect()));
    }
    tell("set_text_box_rect", rectangle(core_.box.occupied_rect()));
    tell("set_view", {record_of(view)});
    // This check must come after every tell() above, because they may drop the picture. If nothing
    // has changed, the old one is displayed again and the renderer is not asked.
    if (!picture_ || picture_->size() != size) {
        renderer_->tell("refresh");
        // Lets the renderer ask for the complete built-in picture, drawn on a host of its own and
        // flattened. The function holds references to this call's locals, so it must not be kept
        // after draw() returns.
        picture_ = renderer_->draw(size, {.whole = [&] {
                                       ScreenHost own;
                                       own.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
                                       built_in_.show(view, own);
                                       return flatten(own.frame());
                                   }});
    }
    // The built-in picture stands in for this frame, and the next show() tries a new renderer.
    if (!picture_) {
        outdated_ = true;
        built_in_.show(view, host);
    } else {
        hardware ? host.display({picture_}) : host.display_native({picture_});
    }
}

bool BattleModView::handle_input(const InputEvent& event) {
    const bool taken =
        renderer_ && as_flag(renderer_->tell("handle_battle_input", {to_record(event)}));
    // Input changes nothing that tell() compares, so without this the cached picture would stay on
    // the screen.
    if (taken) {
        picture_.reset(); // it may look elsewhere now
    }
    return taken;
}

} // namespace tavrel

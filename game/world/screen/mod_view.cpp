/*
 * Lets a mod's renderer draw the map and passes input on to it. Before each picture draw_by_mod
 * tells it the state of the world, then gives the draw list, and asks for the picture last.
 * view.told holds the last value sent for each operation, so the renderer hears only of changes.
 * renew_world_renderer replaces the renderer and empties that memory, which also happens when
 * drawing brings no picture. draw_by_mod needs a renderer to be there; the other functions do
 * without one.
 */
#include "game/world/screen/mod_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_views.h"
#include "game/data/records/gen2_world_map.h"
#include "game/input/event_record.h"
#include "game/render/host/screen_host.h"
#include "game/render/world/world_renderer.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

List list_of_rect(const Rect& rect) {
    return {rect.x, rect.y, rect.width, rect.height};
}

List map_of(const WorldStage& stage) {
    const MapId map = stage.world.map->id();
    return {map.group, map.number};
}

/// Tells a mod what it does not know yet.
void tell(ModView& view, std::string_view operation, List arguments) {
    // An operation not yet told has a null entry here, which equals no list, so its first value is
    // always sent. Where the renderer does not offer the operation, the entry stays null.
    Value& known = view.told[operation];
    if (view.renderer->offers(operation) && known != Value(arguments)) {
        view.renderer->tell(operation, arguments);
        known = std::move(arguments);
    }
}

/// The map gives way to a battle.
void tell_of_wipe(ModView& view, const BattleWipe* wipe) {
    if (!view.renderer->offers("set_transition")) {
        return;
    }
    if (!wipe) {
        // Taking the old value out and leaving null sends the clearing once after a wipe; on later
        // calls there is nothing left to clear.
        if (!std::exchange(view.told["set_transition"], nullptr).is_null()) {
            view.renderer->tell("clear_transition");
        }
        return;
    }
    List colors;
    for (const Color& color : wipe->palette) {
        colors.push_back(List{color.r, color.g, color.b});
    }
    tell(view, "set_transition",
         {List(wipe->cells.begin(), wipe->cells.end()), List(wipe->tile.begin(), wipe->tile.end()),
          std::move(colors), int{wipe->figures}, wipe->opponent, wipe->order,
          List(wipe->sources.begin(), wipe->sources.end())});
}

} // namespace

void renew_world_renderer(WorldStage& stage) {
    ModView& view = stage.mod_view;
    // A new renderer knows nothing of what the old one was told, so the old values must not hold
    // back the first messages.
    view.told.clear();
    view.renderer = stage.services.mods.views().create_world_renderer();
    // Entered as already known, so set_world is sent only once the map is a different one.
    view.told["set_world"] = map_of(stage);
    // A negative reach counts as 0, and so does a missing renderer, which also leaves the text box
    // fully opaque.
    view.reach_pixels =
        view.renderer ? std::max(as_small_int(view.renderer->tell("draw_reach_pixels")), 0) : 0;
    stage.text_box.set_field_opacity(view.renderer ? view.renderer->interface_opacity() : 1);
    stage.redraw = true;
}

void tell_of_moved_tiles(ModView& view) {
    if (view.renderer) {
        view.renderer->tell("refresh_animation");
    }
}

std::vector<Layer> draw_by_mod(WorldStage& stage, const ScreenHost& host, const WorldScene& scene,
                               const WorldLook& look) {
    ModView& view = stage.mod_view;
    // A native view draws at the host's own size and therefore also learns where the screen lies
    // in it.
    const Size size = view.native() ? host.native_size() : host.map().view;
    tell(view, "set_world", map_of(stage));
    if (view.native()) {
        tell(view, "set_native_size", {size.width, size.height});
        tell(view, "set_screen_rect", list_of_rect(host.screen_rect()));
    }
    tell(view, "set_time_of_day", {look.light.time_of_day});
    tell(view, "set_fade", {look.light.fade_order, look.light.white_fill});
    tell(view, "set_poison_flash", {look.poison_flash});
    tell(view, "set_sprites_hidden", {look.sprites_hidden});
    tell_of_wipe(view, look.wipe);
    tell(view, "set_text_box_rect", list_of_rect(stage.text_box.occupied_rect()));
    tell(view, "set_interface_masked",
         {stage.overlays.map_covered() || stage.fight.transition.has_value()});
    const MapPicture::Made& made = stage.picture.made;
    WorldPieces pieces(stage.picture.renderer, scene, look, stage.effects, &stage.animation,
                       made.steps, made.side);
    // The list is only built for a renderer that wants it. Its order matters, because put_row
    // below finds rows by their place in it.
    if (view.renderer->offers("set_draw_list")) {
        List rows;
        for (const DrawRow& row : pieces.rows()) {
            rows.push_back(to_record(row));
        }
        view.renderer->tell("set_draw_list", {rows, view.reach_pixels});
    }
    view.renderer->tell("refresh");
    const auto put_row = [&](int row, Picture& onto, Point corner) {
        constexpr int FAR = 1 << 20; // beyond every picture: a mod may name any number
        // Rows are counted from 1: row 1 is the first of the list, and numbers outside it draw
        // nothing.
        if (row >= 1 && row <= std::ssize(pieces.rows())) {
            pieces.put(pieces.rows()[static_cast<std::size_t>(row - 1)], onto,
                       {std::clamp(corner.x, -FAR, FAR), std::clamp(corner.y, -FAR, FAR)},
                       std::min(view.reach_pixels, FAR));
        }
    };
    // The renderer works in units of `side` pixels: a width of 320 with a side of 2 is asked for
    // as 160, and the layer's scale of 2 brings it back to 320.
    const SharedPicture picture =
        view.renderer->draw({size.width / made.side, size.height / made.side},
                            {.side = made.side,
                             .whole = [&] { return pieces.whole(); },
                             .ground = [&] { return pieces.ground(); },
                             .put_row = put_row});
    // Without a picture the renderer is replaced and no layer returned. The renewal also asks for
    // a redraw, so the next attempt meets a fresh one.
    if (!picture) {
        renew_world_renderer(stage);
        return {};
    }
    return {{.picture = picture, .scale = static_cast<double>(made.side)}};
}

bool mod_takes_input(ModView& view, const InputEvent& event) {
    return view.renderer && as_flag(view.renderer->tell("handle_world_input", {to_record(event)}));
}

void cycle_view(WorldStage& stage) {
    ModViews& views = stage.services.mods.views();
    const std::vector<std::string> ids = views.view_ids();
    if (ids.size() < 2) {
        stage.note("No other renderer is registered");
        return;
    }
    const auto now = std::ranges::find(ids, views.selected_view());
    // Goes round: after the last id comes the first, which is also taken when the selected view is
    // not in the list.
    const std::string& next = now == ids.end() || now + 1 == ids.end() ? ids.front() : *(now + 1);
    const Result chosen = views.select_view(next);
    stage.note(chosen ? "Renderer: " + views.view_label(next)
                      : "Renderer unavailable: " + chosen.reason);
}

} // namespace tavrel

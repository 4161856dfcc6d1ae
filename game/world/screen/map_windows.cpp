/*
 * Fills and clears the windows that lie over the map, each an optional layer in stage.windows that
 * show_map_windows hands to the host when it is set. The place sign and the notice share one layer
 * and one countdown, so showing either replaces the other. Phone calls and hanging up are followed
 * by phase: the last phase shown is remembered, and sounds and text come only when it changes. The
 * advance functions are meant to be called again and again, since each call moves the countdown or
 * compares the phase once.
 */
#include "game/world/screen/map_windows.h"

#include <algorithm>

#include "game/core/gen2_sfx.h"
#include "game/core/handheld.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/options/options.h"
#include "game/render/host/screen_host.h"
#include "game/render/page/glyvane_pages.h"
#include "game/render/page/mart_page.h"
#include "game/render/page/sign_page.h"
#include "game/render/text/font.h"
#include "game/render/world/palettes.h"
#include "game/world/overworld/dispatch.h"
#include "game/world/overworld/map_identity.h"
#include "game/world/overworld/phone_calls.h"
#include "game/world/overworld/script_waits.h"
#include "game/world/overworld/world_scene.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

int frame_style(const WorldStage& stage) {
    return stage.services.options.textbox_frame;
}

/// Who phones, in the box along the upper edge.
std::optional<Layer> caller_box(const WorldStage& stage, const Gen2WorldPhoneRing& ring,
                                const PhoneContact& contact) {
    // Counted in tiles; the buffer and the text offsets are turned into pixels by TILE. Without a
    // font there is no box, and the call goes on without it.
    constexpr Size BOX{20, 4};
    const auto font = Gen2Font::from_data(&stage.data);
    if (!font) {
        return {};
    }
    PagePanel panel{{0, 0}, PixelBuffer(BOX.width * TILE, BOX.height * TILE)};
    font->draw_box(frame_style(stage), panel.shades, {}, BOX);
    for (const Gen2WorldPhone::NameRow& row : ring.caller_box_text(stage.data, contact)) {
        font->draw_text(row.text, panel.shades, {row.offset.x * TILE, row.offset.y * TILE});
    }
    return panel.layer();
}

void advance_hang_up(WorldStage& stage) {
    const pending::Wait* wait = pending_script_wait(stage.world);
    int& shown = stage.windows.hang_up_phase;
    // -1 stands for no hanging up, so the next one starts with a change to phase 0 and is shown
    // from its beginning.
    if (!wait || wait->scene != pending::Wait::Scene::HANG_UP) {
        shown = -1;
        return;
    }
    const int left = script_wait_remaining(stage.world);
    // A negative remainder counts as nothing elapsed. Otherwise a wait of 60 frames with 45 left
    // has 15 behind it, and dividing by WAIT_FRAMES gives the phase.
    const int elapsed = left < 0 ? 0 : wait->frames - left;
    const int phase = elapsed / Gen2WorldPhoneRing::WAIT_FRAMES;
    // Within a phase nothing is done again; otherwise the click would sound on every call and the
    // text would be set afresh.
    if (phase == shown) {
        return;
    }
    shown = phase;
    const PhoneHangUp::Phase now = PhoneHangUp::phase_at(elapsed);
    if (now == PhoneHangUp::Phase::CLICK) {
        play_effect(stage, Gen2Sfx::SFX_HANG_UP);
    }
    stage.text_box.visible = true;
    stage.text_box.show_text(PhoneHangUp::line(stage.data.facilities().phone(), now), false);
}

} // namespace

void show_map_windows(const WorldStage& stage, ScreenHost& host) {
    const MapWindows& windows = stage.windows;
    for (const auto* window : {&windows.sign, &windows.sign_icon, &windows.money, &windows.caller,
                               &windows.creature, &windows.wall}) {
        if (*window) {
            host.display(**window);
        }
    }
}

void show_creature(WorldStage& stage, int species) {
    const auto box =
        picture_box(stage.data, stage.data.pictures().species_pic(species), frame_style(stage));
    // A species without a picture clears the window, so the creature shown before does not stay.
    stage.windows.creature =
        box ? std::optional(box->layer(stage.data.creatures().palette(species))) : std::nullopt;
}

bool show_wall_word(WorldStage& stage, const std::string& word) {
    const Overworld& world = stage.world;
    const MapGraphicsData& tilesets = stage.data.tilesets();
    // Assigned even when no layer could be made, so a failed word also removes the one before it,
    // and the caller hears false.
    stage.windows.wall = Gen2GlyvaneWall::layer(
        stage.data, frame_style(stage), word,
        TileStrip(tilesets.map_tile_indices(world.map, world.tileset)),
        Gen2WorldPalette::map_palettes(stage.data, *world.map,
                                       world_light(world))[Gen2GlyvaneWall::PALETTE_SLOT]);
    return stage.windows.wall.has_value();
}

void show_money(WorldStage& stage, const events::MoneyWindowOpened& asked) {
    using Balance = Gen2MartPage::Balance;
    const auto page = Gen2MartPage::from_data(stage.data, frame_style(stage));
    // Without a page the window stays as it was. Any kind but the two named below shows money
    // alone.
    if (page) {
        const Balance kind = asked.kind == events::MoneyWindow::COIN_CASE ? Balance::COINS
                             : asked.kind == events::MoneyWindow::MONEY_AND_COINS
                                 ? Balance::MONEY_AND_COINS
                                 : Balance::MONEY;
        stage.windows.money = page->balance_window(kind, asked.money, asked.coins).layer();
    }
}

void close_money_and_caller(WorldStage& stage) {
    stage.windows.money.reset();
    stage.windows.caller.reset();
    // Forgets the phase together with the box, so the first phase of the next call counts as new.
    stage.windows.caller_phase = -1;
}

void advance_place_sign(WorldStage& stage) {
    MapWindows& windows = stage.windows;
    // The countdown stops at 0 and does not go below it: a count of 1 becomes 0 and hides the
    // sign, while a count of 0 does nothing. It runs before a new sign is set up, which therefore
    // keeps its full number of passes.
    if (windows.sign_passes > 0 && --windows.sign_passes == 0) {
        hide_place_sign(stage);
    }
    // Taking the landmark out and leaving -1 makes each request count once; negative means that
    // none is waiting.
    const int landmark = std::exchange(stage.world.map_name_sign, -1);
    if (landmark < 0) {
        return;
    }
    // The old sign goes even if no new one can be made for this landmark.
    hide_place_sign(stage);
    const auto page = Gen2SignPage::from_data(stage.data, frame_style(stage));
    if (const auto sign =
            page ? page->place(stage.data.town_map().landmark_name(landmark)) : std::nullopt) {
        windows.sign = sign->layer();
        windows.sign_passes = MAP_NAME_SIGN_PASSES;
    }
}

void hide_place_sign(WorldStage& stage) {
    stage.windows.sign.reset();
    stage.windows.sign_icon.reset();
    // Cleared along with the layers, so no old count is left to hide a later sign too soon.
    stage.windows.sign_passes = 0;
}

bool show_notice(WorldStage& stage, const std::string& title, const std::string& line,
                 const Record& icon) {
    const auto page = Gen2SignPage::from_data(stage.data, frame_style(stage));
    if (!page) {
        return false;
    }
    const PagePanel notice = page->notice(title, line);
    // Only after the page is known to exist, so a notice that fails leaves the present sign alone.
    // It also takes away the icon of the sign before, which would otherwise remain beside a notice
    // without one.
    hide_place_sign(stage);
    stage.windows.sign = notice.layer();
    stage.windows.sign_passes = MAP_NAME_SIGN_PASSES;
    const auto shown = NoticeIcon::from_record(icon);
    // The icon is optional: without a usable record or picture the notice is shown all the same,
    // and the result is still true.
    if (const auto picture =
            shown ? shown->picture(stage.data, map_time_of_day(stage.world), Gen2MenuPage::ink())
                  : std::nullopt) {
        const Point corner = pixels_of_cell(notice.cell);
        stage.windows.sign_icon =
            Layer{share(*picture), static_cast<double>(corner.x + Gen2SignPage::ICON.x),
                  static_cast<double>(corner.y + Gen2SignPage::ICON.y)};
    }
    return true;
}

void hide_place_sign_for(WorldStage& stage, const ScriptResults& results) {
    const auto furnishes = [](const ScriptResult& result) {
        const ScriptKind kind = result.source ? result.source->kind : ScriptKind::NONE;
        return kind == ScriptKind::CALLBACK || (kind == ScriptKind::SCENE && !result.deferred);
    };
    // The sign stays only if all results are callbacks or scenes that were not deferred; a single
    // other one hides it, also one without a source. An empty list passes the test and leaves the
    // sign alone.
    if (!std::all_of(results.begin(), results.end(), furnishes)) {
        hide_place_sign(stage);
    }
}

void advance_phone_box(WorldStage& stage) {
    // Runs before the ring is looked at, because hanging up has to go on when no ring is active.
    advance_hang_up(stage);
    MapWindows& windows = stage.windows;
    if (!phone_ring_active(stage.world)) {
        // Closes only once after a call. Without this check, a money window opened without any
        // call would be closed on every pass.
        if (windows.caller_phase >= 0) {
            close_money_and_caller(stage);
        }
        return;
    }
    using Phase = Gen2WorldPhoneRing::Phase;
    const Gen2WorldPhoneRing& ring = *stage.world.phone.ring;
    const Phase phase = ring.phase();
    // Each phase is handled once, on its first call, so the ring sounds once for each time the
    // phase becomes RINGING.
    if (static_cast<int>(phase) == windows.caller_phase) {
        return;
    }
    windows.caller_phase = static_cast<int>(phase);
    windows.caller.reset();
    hide_place_sign(stage);
    if (phase == Phase::RINGING) {
        play_effect(stage, Gen2Sfx::SFX_CALL, true);
    }
    const PhoneContact* contact =
        stage.data.facilities().phone_contact(stage.world.phone.request->phone->contact_id);
    // There is no box before the first ring. A contact that is not found only costs the box; the
    // sound has already been played.
    if (phase != Phase::PRE_RING && contact) {
        windows.caller = caller_box(stage, ring, *contact);
    }
}

} // namespace tavrel

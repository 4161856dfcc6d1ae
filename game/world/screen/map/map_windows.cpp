/*
 * Makes the small layers that lie over the map and keeps them in stage.windows until something
 * resets them; show_map_windows merely hands over those that are there. The functions that run
 * once a frame compare a stored phase or count down passes, so a box is built and a sound played
 * when something changes and not on each frame. A place's name and a mod's notice share the same
 * layer and counter, so the later one replaces the earlier.
 */
#include "game/world/screen/map/map_windows.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/options/options.h"
#include "game/render/host/screen_host.h"
#include "game/render/page/games/glyvane_pages.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/sign_page.h"
#include "game/render/text/font.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_results.h"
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
    constexpr Size BOX{20, 4};
    const auto font = Gen2Font::from_data(&stage.data);
    // Without a font there is no box, but the call still rings: the caller's window just stays
    // empty.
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

/// A script tells only the name of whom it lets phone.
PhoneContact who_phones(const WorldStage& stage) {
    // A call of the world's own comes first and is looked up by its contact's id; an unknown id
    // gives an empty contact. Otherwise the script's pending request supplies a label and nothing
    // else, an empty one if it is no phone call.
    if (const auto& call = stage.world.phone.request) {
        const PhoneContact* contact =
            stage.data.facilities().phone_contact(call->phone->contact_id);
        return contact ? *contact : PhoneContact();
    }
    const RuntimeRequest* asked = pending_runtime_request(stage.world);
    const auto* call = asked ? asked->as<requests::PhoneCall>() : nullptr;
    return {.label = call ? caller_of(stage.data, *call) : ""};
}

/// Signs are written in the map's own text colours.
Palette sign_colors(const WorldStage& stage) {
    constexpr int TEXT_SLOT = 7;
    const Palette colors = map_palette(stage, TEXT_SLOT);
    // Four shades need four colours; with fewer, the menus' ink is used.
    return colors.size() < 4 ? Gen2MenuPage::ink() : colors;
}

} // namespace

void show_map_windows(const WorldStage& stage, ScreenHost& host) {
    const MapWindows& windows = stage.windows;
    // A sign is seen from the pass after the one that has raised it.
    const bool raised = windows.sign_passes == MAP_NAME_SIGN_PASSES;
    // The counter holds its full value only until the first counted pass, which is how a sign just
    // raised is told from one that stands. The sign is handed over before the other windows, so
    // they cover it where they overlap.
    for (const auto* window : {&windows.sign, &windows.sign_icon}) {
        if (*window && !raised) {
            host.display(**window);
        }
    }
    for (const auto* window :
         {&windows.money, &windows.caller, &windows.wall, &windows.companion}) {
        if (*window) {
            host.display(**window);
        }
    }
}

void show_creature(WorldStage& stage, int species, const std::string& special) {
    PictureRef picture = stage.data.pictures().gen1_special_pic(special);
    // The special picture wins; the species counts only if there is none by that name.
    if (!picture) {
        picture = stage.data.pictures().species_pic(species);
    }
    const Palette colors = map_palette(stage);
    auto box = picture_box(stage.data, picture, frame_style(stage));
    // A picture that cannot be made leaves the creature shown before in place.
    if (!box || colors.size() < 4) {
        return;
    }
    const auto font = Gen2Font::from_data(&stage.data);
    // With a text open the arrow is left out here.
    if (font && ScriptHabits::of(stage.data).pictures_have_an_arrow && !stage.text_box.visible) {
        // The arrow goes into the bottom row, second column from the right: in a box of 9 by 9
        // tiles that is column 7 of row 8, counted from 0.
        const Size size{box->shades.width, box->shades.height};
        font->draw_code(Gen2TextBox::CURSOR_CODE, box->shades,
                        {size.width - 2 * TILE, size.height - TILE});
    }
    stage.windows.creature = box->layer(colors);
}

Palette map_palette(const WorldStage& stage, int slot) {
    const Overworld& world = stage.world;
    // Here the slot plays no part: whichever is asked for, the answer is the same.
    if (ScriptHabits::of(stage.data).maps_have_one_palette) {
        return Gen2WorldPalette::gen1_map_colors(stage.data, *world.map, world.first.last_map);
    }
    const int time = map_time_of_day(world);
    // Environment and time of day choose the row of slots, and the slot picks the palette from it.
    // It has to be a valid index, as nothing checks it here.
    const auto slots = Gen2WorldPalette::palette_slots(world.map->environment, time);
    return stage.data.tilesets().world_palette(slots[static_cast<std::size_t>(slot)]);
}

bool show_wall_word(WorldStage& stage, const std::string& word) {
    const Overworld& world = stage.world;
    const MapGraphicsData& tilesets = stage.data.tilesets();
    // The result is stored even if it is empty, so a word that cannot be shown also takes away the
    // one before.
    stage.windows.wall =
        Gen2GlyvaneWall::layer(stage.data, frame_style(stage), word,
                               TileStrip(tilesets.map_tile_indices(world.map, world.tileset)),
                               map_palette(stage, Gen2GlyvaneWall::PALETTE_SLOT));
    return stage.windows.wall.has_value();
}

void show_money(WorldStage& stage, const events::MoneyWindowOpened& asked) {
    using Balance = Gen2MartPage::Balance;
    const auto page = Gen2MartPage::from_data(stage.data, frame_style(stage));
    if (page) {
        // Any kind not named here falls through to plain money.
        const Balance kind = asked.kind == events::MoneyWindow::COIN_CASE ? Balance::COINS
                             : asked.kind == events::MoneyWindow::MONEY_AND_COINS
                                 ? Balance::MONEY_AND_COINS
                             : asked.kind == events::MoneyWindow::GAME_CORNER ? Balance::GAME_CORNER
                                                                              : Balance::MONEY;
        stage.windows.money = page->balance_window(kind, asked.money, asked.coins).layer();
    }
}

void close_money_and_caller(WorldStage& stage) {
    stage.windows.money.reset();
    stage.windows.caller.reset();
    // No phase equals -1, so the next call's first frame counts as a change and builds its box,
    // even if it begins in the phase where the last one ended.
    stage.windows.caller_phase = -1;
}

void clear_map_windows(WorldStage& stage) {
    stage.text_box.visible = false;
    stage.windows.creature.reset();
    stage.windows.wall.reset();
    // The place sign and the companion's window are left standing: they have to be taken away by
    // others.
    close_money_and_caller(stage);
}

void advance_place_sign(WorldStage& stage) {
    MapWindows& windows = stage.windows;
    // Counted before a new sign is raised, so that one starts with its full number. With 2 left,
    // the next pass leaves 1 and the one after it hides the sign. Frames without a pass do not
    // count.
    if (stage.pass.now && windows.sign_passes > 0 && --windows.sign_passes == 0) {
        hide_place_sign(stage);
    }
    // Taking the landmark out leaves -1 behind, so each arrival raises its sign once.
    const int landmark = std::exchange(stage.world.map_name_sign, -1);
    if (landmark < 0) {
        return;
    }
    // The old name goes even if the new place turns out to have no sign to show.
    hide_place_sign(stage);
    const auto page = Gen2SignPage::from_data(stage.data, frame_style(stage));
    if (const auto sign =
            page ? page->place(stage.data.town_map().landmark_name(landmark)) : std::nullopt) {
        windows.sign = sign->layer(sign_colors(stage));
        windows.sign_passes = MAP_NAME_SIGN_PASSES;
    }
}

void hide_place_sign(WorldStage& stage) {
    stage.windows.sign.reset();
    stage.windows.sign_icon.reset();
    stage.windows.sign_passes = 0;
}

bool show_notice(WorldStage& stage, const std::string& title, const std::string& line,
                 const Record& icon) {
    const auto page = Gen2SignPage::from_data(stage.data, frame_style(stage));
    // Left before anything is hidden: a notice that cannot be shown does not cost the player the
    // place's name.
    if (!page) {
        return false;
    }
    const PagePanel notice = page->notice(title, line);
    // This also clears the icon of an earlier notice, which would otherwise stay beside a text
    // that has none of its own.
    hide_place_sign(stage);
    stage.windows.sign = notice.layer(sign_colors(stage));
    stage.windows.sign_passes = MAP_NAME_SIGN_PASSES;
    const auto shown = NoticeIcon::from_record(icon);
    // A notice without a usable icon still counts as shown.
    if (const auto picture =
            shown ? shown->picture(stage.data, map_time_of_day(stage.world), sign_colors(stage))
                  : std::nullopt) {
        const Point corner = pixels_of_cell(notice.cell);
        stage.windows.sign_icon =
            Layer{share(*picture), static_cast<double>(corner.x + Gen2SignPage::ICON.x),
                  static_cast<double>(corner.y + Gen2SignPage::ICON.y)};
    }
    return true;
}

void hide_place_sign_for(WorldStage& stage, const ScriptResults& results) {
    // Callbacks and scenes that are not deferred pass as furnishing; a result without a source
    // does not.
    const auto furnishes = [](const ScriptResult& result) {
        const ScriptKind kind = result.source ? result.source->kind : ScriptKind::NONE;
        return kind == ScriptKind::CALLBACK || (kind == ScriptKind::SCENE && !result.deferred);
    };
    // One other result among them is enough to hide the sign. An empty list hides nothing.
    if (!std::all_of(results.begin(), results.end(), furnishes)) {
        hide_place_sign(stage);
    }
}

void advance_hang_up(WorldStage& stage) {
    const pending::Wait* wait = pending_script_wait(stage.world);
    int& shown = stage.windows.hang_up_phase;
    if (!wait || wait->scene != pending::Wait::Scene::HANG_UP) {
        // Forgetting the phase lets the next hang-up begin with its first one again.
        shown = -1;
        return;
    }
    const int left = script_wait_remaining(stage.world);
    // The wait counts down, the phases count up: of 100 frames with 70 left, 30 have elapsed, and
    // were WAIT_FRAMES 20, that would be phase 1. A negative rest counts as the very beginning.
    const int elapsed = left < 0 ? 0 : wait->frames - left;
    const int phase = elapsed / Gen2WorldPhoneRing::WAIT_FRAMES;
    if (phase == shown) {
        return;
    }
    shown = phase;
    const PhoneHangUp::Phase now = PhoneHangUp::phase_at(elapsed);
    if (now == PhoneHangUp::Phase::CLICK) {
        play_effect(stage, Gen2Sfx::SFX_HANG_UP, true); // the last word's press still clicks
    }
    stage.text_box.visible = true;
    stage.text_box.show_text(PhoneHangUp::line(stage.data.facilities().phone(), now), false);
    stage.text_box.finish(); // slow letters would come too late
}

void advance_phone_ring(WorldStage& stage) {
    using Phase = Gen2WorldPhoneRing::Phase;
    if (!phone_ring_active(stage.world)) {
        return;
    }
    MapWindows& windows = stage.windows;
    // A copy, stepped ahead to learn which phase this frame brings. The world's own ring moves on
    // only in advance_phone_ring_frame below, so both have to be stepped once for each frame that
    // is not held back.
    Gen2WorldPhoneRing ring = *stage.world.phone.ring;
    // While the last tone sounds, the whole frame is skipped: neither copy nor world moves, and
    // the ring becomes longer by that much.
    if (ring.opens_ring() && stage.services.sound.still_waiting(windows.ring_watch)) {
        return; // no tone cuts the one before it short
    }
    windows.ring_watch = {};
    ring.advance_frame();

    // After the last ring the name stands there until the call's text is closed.
    const Phase phase = ring.phase();
    // The new phase is stored and compared in one go. The box is cleared at each change and built
    // again except before a ring.
    if (std::exchange(windows.caller_phase, static_cast<int>(phase)) != static_cast<int>(phase)) {
        hide_place_sign(stage);
        windows.caller.reset();
        if (phase == Phase::RINGING) {
            play_effect(stage, Gen2Sfx::SFX_CALL, true);
        }
        if (phase != Phase::PRE_RING) {
            windows.caller = caller_box(stage, ring, who_phones(stage));
        }
    }
    if (const ScriptResults results = advance_phone_ring_frame(stage.world); !results.empty()) {
        show_script_results(stage, results);
    }
}

} // namespace tavrel

#include "game/world/screen/player/used_field_moves.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/field/field_moves.h"
#include "game/world/overworld/field/item_uses.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/party_summary.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/field_tail.h"
#include "game/world/screen/map/gen1_journeys.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;
using Wait = TailStep::Wait;

/// Who uses it, as texts call him.
std::string user_name(const WorldStage& stage, int member) {
    const auto& party = stage.world.party;
    if (member < 0) {
        return stage.world.player.name.empty() ? "PLAYER" : stage.world.player.name;
    }
    return party && member < party->count() ? party->members[static_cast<std::size_t>(member)].name
                                            : "#MON";
}

int species_of(const WorldStage& stage, int member) {
    const auto& party = stage.world.party;
    return party && member >= 0 && member < party->count()
               ? party->members[static_cast<std::size_t>(member)].species
               : 0;
}

std::optional<FieldMove> staged_move(int move) {
    constexpr std::pair<int, FieldMove> MOVES[] = {
        {MOVE_CUT, FieldMove::CUT},
        {MOVE_SURF, FieldMove::SURF},
        {MOVE_WHIRLPOOL, FieldMove::WHIRLPOOL},
        {MOVE_STRENGTH, FieldMove::STRENGTH},
        {MOVE_WATERFALL, FieldMove::WATERFALL},
        {MOVE_FLASH, FieldMove::FLASH},
        {MOVE_HEADBUTT, FieldMove::HEADBUTT},
        {MOVE_ROCK_SMASH, FieldMove::ROCK_SMASH},
    };
    const auto* found = std::ranges::find(MOVES, move, &std::pair<int, FieldMove>::first);
    return found == std::end(MOVES) ? std::nullopt : std::optional(found->second);
}

// What is said

/// The first generation's cartridges have the words.
std::string gen1_text(const WorldStage& stage, std::string_view run, std::string_view name,
                      const std::string& user) {
    std::string text = stage.data.texts().special_text(run, name);
    text = Gen2TextStream::fill_all_markers(text, "<PLAYER", stage.world.player.name);
    return Gen2TextStream::fill_all_markers(text, Gen2TextStream::RAM_MARKER, user);
}

std::string gen1_refusal(const WorldStage& stage, std::string_view reason,
                         const std::string& user) {
    struct Row {
        std::string_view reason, run, name;
    };
    constexpr Row ROWS[] = {
        {"badge_required", "field_move", "new_badge_required"},
        {"nothing_to_cut", "cut", "nothing_to_cut"},
        {"cannot_surf", "item_use", "no_surfing"},
        {"no_place_to_get_off", "surf", "no_place_to_get_off"},
        {"cycling_is_fun", "strength", "cycling_is_fun"},
        {"current_too_fast", "strength", "current_too_fast"},
        {"indoors", "field_move", "cannot_fly_here"},
        {"not_outdoors", "field_move", "cannot_teleport_now"},
        {"not_enough_health", "field_move", "not_healthy_enough"},
    };
    const auto* row = std::ranges::find(ROWS, reason, &Row::reason);
    return row == std::end(ROWS) ? gen1_text(stage, "item_use", "not_time", user)
                                 : gen1_text(stage, row->run, row->name, user);
}

std::string refusal_text(const WorldStage& stage, int move, std::string_view reason,
                         const std::string& user) {
    if (stage.world.gen1) {
        return gen1_refusal(stage, reason, user);
    }
    if (move == MOVE_SWEET_SCENT) {
        return used_text(move, user) + std::string(Gen2TextStream::PAGE_BREAK) +
               std::string(SWEET_SCENT_NOTHING_TEXT);
    }
    const bool needs_badge = badge_for_move(move) >= 0 && move != MOVE_FLY;
    return std::string(reason == "badge_required" && needs_badge      ? BADGE_REQUIRED_TEXT
                       : reason == "nothing_to_cut"                   ? CUT_NOTHING_TEXT
                       : reason == "already_surfing"                  ? ALREADY_SURFING_TEXT
                       : reason == "cannot_surf" && move == MOVE_SURF ? CANT_SURF_TEXT
                                                                      : CANT_USE_TEXT);
}

std::string used_line(const WorldStage& stage, int move, const std::string& user) {
    if (!stage.world.gen1) {
        return used_text(move, user);
    }
    const auto& surf = stage.world.field_moves[static_cast<std::size_t>(FieldMove::SURF)];
    switch (move) {
        case MOVE_CUT:
            return gen1_text(stage, "cut", "used_cut", user);
        case MOVE_SURF:
            return surf && surf->mode == MovementMode::SURF
                       ? gen1_text(stage, "surf", "got_on", user)
                       : "";
        case MOVE_STRENGTH:
            return gen1_text(stage, "strength", "used_strength", user);
        case MOVE_FLASH:
            return gen1_text(stage, "field_move", "flash_lights_area", user);
        case MOVE_TELEPORT:
            return gen1_text(stage, "field_move", "warp_to_last_center", user);
        default:
            return "";
    }
}

/// Shows what is used; the work follows once it has been read, or has stood long enough.
void announce(WorldStage& stage, int move, const std::string& user, Then work) {
    const bool gen1 = stage.world.gen1;
    const std::string line = used_line(stage, move, user);
    const bool runs_on = line.empty() || move == MOVE_STRENGTH || move == MOVE_TELEPORT ||
                         (move == MOVE_FLASH && !gen1);
    constexpr int TELEPORT_FRAMES = 120, GEN1_TELEPORT_FRAMES = 60;
    show_map_text(stage, {.text = line,
                          .waits = !runs_on,
                          .hold_frames = move != MOVE_TELEPORT ? 0
                                         : gen1                ? GEN1_TELEPORT_FRAMES
                                                               : TELEPORT_FRAMES});
    stage.message.next.clear();
    if (move == MOVE_STRENGTH) {
        stage.message.next.push_back(gen1 ? gen1_text(stage, "strength", "can_move_boulders", user)
                                          : move_boulders_text(user));
    }
    stage.message.after = std::move(work);
}

// What it does

void finish(WorldStage& stage, FieldMove move) {
    const FieldMoveEffect effect = complete_field_move(stage.world, move);
    stage.redraw = true;
    if (!effect) {
        stage.note("The field move failed: " + effect.reason);
        return;
    }
    switch (move) {
        case FieldMove::CUT: {
            const bool grass = effect.plan.animation == CutAnimation::GRASS;
            if (stage.world.gen1) {
                show_script_results(stage, stage.world.gen1_scripts->show_cut(stage.world, grass));
                break;
            }
            play_effect(stage, Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN, true);
            stage.effects.start_cut(effect.plan.cell, grass, stage.world.player.facing,
                                    stage.world.player.cell);
            break;
        }
        case FieldMove::SURF:
            play_map_music(stage);
            break;
        case FieldMove::WATERFALL: {
            constexpr int SFX_BUBBLES = 81;
            play_effect(stage, SFX_BUBBLES, true);
            break;
        }
        case FieldMove::FLASH:
            show_current_map(stage);
            break;
        default:
            break;
    }
}

void calm_whirlpool(WorldStage& stage) {
    add_to_tail(stage, Wait::EFFECT, [&stage] { play_effect(stage, Gen2Sfx::SFX_SURF); });
    add_to_tail(stage, Wait::EFFECT, [&stage] { finish(stage, FieldMove::WHIRLPOOL); });
}

void light_cave(WorldStage& stage) {
    if (stage.world.gen1) {
        finish(stage, FieldMove::FLASH);
        return;
    }
    constexpr int FRAMES = 2;
    stage.text_box.visible = true;
    add_to_tail(stage, Wait::EFFECT, [&stage] { play_effect(stage, Gen2Sfx::SFX_FLASH); });
    add_to_tail(stage, Wait::EFFECT, [&stage] {
        start_script_fade(stage, {228, 144, 64, 0}, true, FRAMES);
    });
    add_to_tail(stage, Wait::FADE, [&stage] {
        finish(stage, FieldMove::FLASH);
        start_script_fade(stage, {0, 64, 144, 228}, false, FRAMES);
    });
    add_to_tail(stage, Wait::FADE, [&stage] {
        clear_script_fade(stage);
        stage.text_box.visible = false;
    });
}

void shake_tree(WorldStage& stage) {
    const HeadbuttEffect effect = complete_headbutt(stage.world, stage.encounter_random);
    if (!effect) {
        stage.note("The field move failed: " + effect.reason);
        return;
    }
    play_effect(stage, Gen2Sfx::SFX_SANDSTORM, true);
    stage.effects.start_headbutt_tree(effect.cell);
    stage.redraw = true;
    add_to_tail(stage, Wait::SPRITES, [&stage, found = effect.encounter] {
        if (found) {
            meet_wild(stage, *found);
        } else {
            show_map_texts(stage, {std::string(HEADBUTT_NOTHING_TEXT)});
        }
    });
}

void do_work(WorldStage& stage, FieldMove move) {
    switch (move) {
        case FieldMove::WHIRLPOOL:
            return calm_whirlpool(stage);
        case FieldMove::FLASH:
            return light_cave(stage);
        case FieldMove::HEADBUTT:
            return shake_tree(stage);
        case FieldMove::ROCK_SMASH:
            return show_script_results(stage, smash_rock_from_menu(stage.world));
        default:
            return finish(stage, move);
    }
}

Result begin_staged_move(WorldStage& stage, FieldMove staged, int move, int member) {
    const FieldMoveRequest request =
        request_field_move(stage.world, staged, species_of(stage, member));
    if (request) {
        announce(stage, move, user_name(stage, member),
                 [&stage, staged] { do_work(stage, staged); });
    }
    return request;
}

void cry_of(WorldStage& stage, int species) {
    if (species > 0) {
        stage.services.sound.play(stage.data.sounds().cry(species));
    }
}

void land(WorldStage& stage) {
    stage.sprites_hidden = false;
    stage.redraw = true;
    if (stage.world.companion) {
        stage.world.companion->set_hidden(false);
    }
    after_map_settled(stage, false);
}

/// The flapping of wings, every eight frames.
void flap(WorldStage& stage, int times) {
    constexpr int FRAMES = 8;
    std::vector<events::ScheduledSound> sounds;
    for (int time = 0; time < times; ++time) {
        sounds.push_back({.frame = time * FRAMES, .index = Gen2Sfx::SFX_FLY});
    }
    start_sounds(stage, sounds);
}

int flying_icon(const WorldStage& stage) {
    const int member = std::max(party_slot_with_move(stage.world, MOVE_FLY), 0);
    return stage.data.sprites().mon_menu_icon(species_of(stage, member));
}

} // namespace

void leave_by_escape(WorldStage& stage) {
    if (stage.world.gen1) {
        start_gen1_journey(stage, Gen1Journey::ESCAPE);
    } else if (complete_escape(stage.world)) {
        play_effect(stage, Gen2Sfx::SFX_WARP_TO, true);
        show_map_after_journey(stage);
        after_map_settled(stage, false);
    }
}

void use_field_move(WorldStage& stage, int move, int member) {
    Overworld& world = stage.world;
    const std::string user = user_name(stage, member);
    const auto refuse = [&](std::string_view reason) {
        const std::string text = refusal_text(stage, move, reason, user);
        if (member < 0 || move == MOVE_SWEET_SCENT) {
            show_map_texts(stage, {text});
        } else {
            return_to_party(stage, member, text);
        }
    };
    if (const auto staged = staged_move(move)) {
        if (const Result request = begin_staged_move(stage, *staged, move, member); !request) {
            refuse(request.reason);
        } else if (move == MOVE_STRENGTH) {
            cry_of(stage, species_of(stage, member));
        }
        return;
    }
    if (move == MOVE_DIG || move == MOVE_TELEPORT) {
        const EscapeRequest escape =
            move == MOVE_DIG ? dig_request(world) : teleport_request(world);
        if (!escape) {
            refuse(escape.reason);
            return;
        }
        announce(stage, move, user, [&stage] { leave_by_escape(stage); });
        return;
    }
    if (move == MOVE_SWEET_SCENT) {
        const SweetScent scent = sweet_scent_request(world, stage.encounter_random);
        if (!scent || !scent.encounter) {
            refuse("no_encounter");
            return;
        }
        announce(stage, move, user, [&stage, met = *scent.encounter] { meet_wild(stage, met); });
        return;
    }
    if (move == MOVE_FLY) {
        const FlyRequest fly = fly_request(world);
        if (!fly) {
            refuse(fly.reason);
        } else if (!open_fly_map(stage, fly,
                                 [&stage, member] { return_to_party(stage, member); })) {
            stage.note("There is no map to fly by");
        }
        return;
    }
    refuse("");
}

void use_confirmed_move(WorldStage& stage, int move, int member) {
    if (const auto staged = staged_move(move)) {
        begin_staged_move(stage, *staged, move, member);
    }
}

void fly_to(WorldStage& stage, int spawn) {
    constexpr int LEAVING_FLAPS = 9, LANDING_FLAPS = 1;
    if (stage.world.gen1) {
        start_gen1_journey(stage, Gen1Journey::FLY, spawn);
        return;
    }
    const int icon = flying_icon(stage);
    stage.sprites_hidden = true;
    stage.effects.start_fly(icon, false);
    flap(stage, LEAVING_FLAPS);
    add_to_tail(stage, Wait::SPRITES, [&stage, icon, spawn] {
        if (!warp_to_spawn(stage.world, spawn, MAP_ENTRY_FLY)) {
            land(stage);
            return;
        }
        show_map_after_journey(stage);
        stage.effects.start_fly(icon, true);
        flap(stage, LANDING_FLAPS);
        add_to_tail(stage, Wait::SPRITES);
        add_to_tail(stage, Wait::EFFECT, [&stage] { land(stage); });
    });
}

} // namespace tavrel

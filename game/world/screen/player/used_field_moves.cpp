/*
 * Carries out a field move that was picked from the party, lent by a machine or confirmed on the
 * map. A request first checks whether the move is possible; a refusal is told on the map or in the
 * party. Otherwise announce() shows a line and stores the work in the message, so the world
 * changes once the text is over. do_work() then sends the move to its scene, and finish()
 * completes those without a completing function of their own. Steps that wait for a sound, a fade
 * or an animation go into the stage's tail in the order in which they must happen.
 */
#include "game/world/screen/player/used_field_moves.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/world/overworld/field/field_item_requests.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/field_tail.h"
#include "game/world/screen/map/journeys.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/field_use_habits.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"
#include "game/world/state/party_summary.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;
using Wait = TailStep::Wait;

/// Who uses it, as texts call him.
std::string user_name(const WorldStage& stage, int member) {
    const auto& party = stage.world.party;
    // A negative member stands for a machine, so the player himself is named, or "PLAYER" while he
    // has no name.
    if (member < 0) {
        return stage.world.player.name.empty() ? "PLAYER" : stage.world.player.name;
    }
    // Without a party, or with an index past its end, the general word is used and nothing is read
    // out of range.
    return party && member < party->count() ? party->members[static_cast<std::size_t>(member)].name
                                            : "#MON";
}

// Translates a move number into the kind that request_field_move() and complete_field_move()
// understand. Dig, Teleport, Sweet Scent and Fly are not in the table and give nullopt;
// use_field_move() has branches of its own for them.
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

/// Shows what is used; the work follows once it has been read, or has stood long enough.
void announce(WorldStage& stage, int move, const std::string& user, Then work) {
    const FieldUseHabits& habits = FieldUseHabits::of(stage.data);
    const std::string line = habits.used(stage, move, user);
    // These texts go by themselves: an empty line has nothing to be read, and Strength, Teleport
    // and, depending on the game's habits, Flash do not wait for a press.
    const bool runs_on = line.empty() || move == MOVE_STRENGTH || move == MOVE_TELEPORT ||
                         (move == MOVE_FLASH && !habits.flash_is_read);
    show_map_text(stage, {.text = line,
                          .waits = !runs_on,
                          .hold_frames = move == MOVE_TELEPORT ? habits.teleport_frames : 0});
    // Lines still queued from an earlier text would otherwise come between this one and the work.
    stage.message.next.clear();
    // The second line of Strength goes into the queue, so the work waits for both.
    if (move == MOVE_STRENGTH) {
        stage.message.next.push_back(habits.moves_boulders(stage, user));
    }
    stage.message.after = std::move(work);
}

// What it does

void finish(WorldStage& stage, FieldMove move) {
    // The request was checked before the text was shown; completing the move can still fail here,
    // which leaves a note and no effect on the screen.
    const FieldMoveEffect effect = complete_field_move(stage.world, move);
    stage.redraw = true;
    if (!effect) {
        stage.note("The field move failed: " + effect.reason);
        return;
    }
    switch (move) {
        case FieldMove::CUT: {
            const bool grass = effect.plan.animation == CutAnimation::GRASS;
            // Where Cut is a script, its results bring their own show, so the sound and the cut
            // effect below are skipped.
            if (FieldUseHabits::of(stage.data).cut_is_scripted) {
                show_script_results(stage, stage.world.gen1_scripts->show_cut(stage.world, grass));
                break;
            }
            play_effect(stage, Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN, true);
            stage.effects.start_cut(effect.plan.cell, grass, stage.world.player.facing,
                                    stage.world.player.cell);
            break;
        }
        case FieldMove::SURF:
            // The player is on the water by now, so the music is chosen anew after the move is
            // complete and not before.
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
        // Strength changes the world and has nothing to show here. Whirlpool also ends up here,
        // its sound having been played by calm_whirlpool().
        default:
            break;
    }
}

// The first step waits for an effect that may still be playing, the second for the Surf sound just
// started. The whirlpool is therefore completed after that sound has ended.
void calm_whirlpool(WorldStage& stage) {
    add_to_tail(stage, Wait::EFFECT, [&stage] { play_effect(stage, Gen2Sfx::SFX_SURF); });
    add_to_tail(stage, Wait::EFFECT, [&stage] { finish(stage, FieldMove::WHIRLPOOL); });
}

void light_cave(WorldStage& stage) {
    // Without the fades the cave is lit at once and nothing enters the tail.
    if (!FieldUseHabits::of(stage.data).flash_takes_time) {
        finish(stage, FieldMove::FLASH);
        return;
    }
    constexpr int FRAMES = 2;
    // The box stays visible through both fades; the last step of the tail hides it again.
    stage.text_box.visible = true;
    add_to_tail(stage, Wait::EFFECT, [&stage] { play_effect(stage, Gen2Sfx::SFX_FLASH); });
    add_to_tail(stage, Wait::EFFECT, [&stage] {
        start_script_fade(stage, {228, 144, 64, 0}, true, FRAMES);
    });
    // The cave is lit between the two fades, while the last order of the first is still in force.
    // The second runs through the same four orders backwards, from 0 to 228, and so ends where the
    // first began.
    add_to_tail(stage, Wait::FADE, [&stage] {
        finish(stage, FieldMove::FLASH);
        start_script_fade(stage, {0, 64, 144, 228}, false, FRAMES);
    });
    add_to_tail(stage, Wait::FADE, [&stage] {
        // The last order of a fade stays in force after it has ended, so it has to be cleared by
        // hand.
        clear_script_fade(stage);
        stage.text_box.visible = false;
    });
}

void shake_tree(WorldStage& stage) {
    // What falls from the tree is settled here, before the animation, and carried to its end. A
    // failure leaves a note and queues nothing.
    const HeadbuttEffect effect = complete_headbutt(stage.world, stage.encounter_random);
    if (!effect) {
        stage.note("The field move failed: " + effect.reason);
        return;
    }
    play_effect(stage, Gen2Sfx::SFX_SANDSTORM, true);
    stage.effects.start_headbutt_tree(effect.cell);
    stage.redraw = true;
    // The encounter is copied into the step, because `effect` is gone by the time the tree has
    // stopped shaking.
    add_to_tail(stage, Wait::SPRITES, [&stage, found = effect.encounter] {
        if (found) {
            meet_wild(stage, *found);
        } else {
            show_map_texts(stage, {std::string(HEADBUTT_NOTHING_TEXT)});
        }
    });
}

// Runs after the announcement. Headbutt and Rock Smash are completed by functions of their own and
// do not pass through finish(); Whirlpool and Flash reach it from their scenes, the rest directly.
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
    // Nothing is shown if the request fails. It is handed back instead, since use_field_move()
    // tells the reason and use_confirmed_move() drops it.
    const FieldMoveRequest request =
        request_field_move(stage.world, staged, species_of_member(stage, member));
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

} // namespace

void use_field_move(WorldStage& stage, int move, int member) {
    Overworld& world = stage.world;
    const std::string user = user_name(stage, member);
    // A machine has no member to go back to, so its refusal is told on the map, as is that of
    // Sweet Scent. Other refusals return to the party at the member who was asked.
    const auto refuse = [&](std::string_view reason) {
        const std::string text = FieldUseHabits::of(stage.data).refused(stage, move, reason, user);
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
            // The cry comes on top of the text that begin_staged_move() has just put up, not after
            // it.
            cry_of(stage, species_of_member(stage, member));
        }
        return;
    }
    if (move == MOVE_DIG || move == MOVE_TELEPORT) {
        // Dig and Teleport differ in their check and their text; the way out is the same for both.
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
        // A use that is not possible and one that attracts nobody are told alike. The creature is
        // drawn before the text, so the text cannot promise one that does not come.
        if (!scent || !scent.encounter) {
            refuse("no_encounter");
            return;
        }
        announce(stage, move, user, [&stage, met = *scent.encounter] { meet_wild(stage, met); });
        return;
    }
    if (move == MOVE_FLY) {
        // Fly announces nothing: the choice of a town comes first. The callback leads back to the
        // party.
        const FlyRequest fly = fly_request(world);
        if (!fly) {
            refuse(fly.reason);
        } else if (!open_fly_map(stage, fly,
                                 [&stage, member] { return_to_party(stage, member); })) {
            stage.note("There is no map to fly by");
        }
        return;
    }
    // A move that none of the branches above knows is refused without a reason of its own.
    refuse("");
}

void use_confirmed_move(WorldStage& stage, int move, int member) {
    // A move outside the table does nothing here, and the result of the request is dropped, so a
    // refusal stays silent.
    if (const auto staged = staged_move(move)) {
        begin_staged_move(stage, *staged, move, member);
    }
}

} // namespace tavrel

/*
 * Asks whether a party member or the holder of an item should use a field move on what stands in
 * the way, and carries out STRENGTH and ROCK SMASH itself. An ask_for function first finds who
 * could act, then either refuses or opens a YES/NO question through ask, whose callback writes the
 * answer to run.value. Longer deeds are chains of steps: a show, say, play or move takes the
 * function that goes on after it, so callbacks hold copies of what they need. The tile moves end
 * in an event that names the move and the party slot.
 */
#include "game/world/script/deeds/field_move_prompts.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/world/rules/encounters/tree_encounters.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/deeds/battles.h"
#include "game/world/script/deeds/movements.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using namespace Gen2WorldFieldMove;

constexpr std::string_view STRENGTH_MAY_MOVE_TEXT = "A #MON may be\nable to move this.",
                           STRENGTH_ASK_TEXT =
                               "A #MON may be\nable to move this.\uE000Want to use\nSTRENGTH?",
                           BOULDERS_MOVE_TEXT = "Boulders may now\nbe moved!",
                           ROCK_MAY_SMASH_TEXT = "Maybe a #MON\ncan break this.",
                           ROCK_ASK_TEXT =
                               "This rock looks\nbreakable.\uE000Want to use ROCK\nSMASH?";

struct Prompt {
    int move;
    std::string_view question;
    std::string_view refusal; ///< empty: nothing is said
};
// The last row is also the fallback of ask_for_field_move, so a row added at the end changes what
// a move without its own row asks.
constexpr Prompt PROMPTS[] = {
    {MOVE_CUT, "This tree can be\nCUT!\uE000Want to use CUT?", "This tree can be\nCUT!"},
    {MOVE_SURF, "The water is calm.\nWant to SURF?", ""},
    {MOVE_WHIRLPOOL, "A whirlpool is in\nthe way.\uE000Want to use\nWHIRLPOOL?",
     "It's a vicious\nwhirlpool!\uE000A #MON may be\nable to pass it."},
    {MOVE_WATERFALL, "Do you want to use\nWATERFALL?", "Wow, it's a huge\nwaterfall."},
    {MOVE_HEADBUTT, "A #MON could be\nin this tree.\uE000Want to HEADBUTT\nit?", ""},
};

/// Who can do it: a member of the party, or the player with an item.
struct Source {
    // Stays -1 when an item does the work. ask_for_field_move passes it on in FieldMoveConfirmed,
    // so it is no index into the party until it has been checked.
    int slot = -1;
    std::string user;
    int species = 0; ///< 0 for the player
};

Source member_source(const PartySummary& party, int slot) {
    return {slot, party.members[slot].name, party.members[slot].species};
}

// A party member that knows the move comes before an item. The item counts only if the request
// lists it for this move with a quantity above 0; with neither there is no source, and the caller
// has to refuse.
std::optional<Source> source_of(const Run& run, const PartySummary& party, int move) {
    if (const int slot = party.slot_with_move(move); slot >= 0) {
        return member_source(party, slot);
    }
    const auto item = run.request->field_move_items.find(move);
    if (item == run.request->field_move_items.end() || item->second <= 0) {
        return std::nullopt;
    }
    return Source{.user = run.player_name.empty() ? "PLAYER" : run.player_name};
}

// A negative badge number means that the move needs no badge, so a flag is looked up only from 0
// upwards.
bool has_badge_for(const Run& run, int move) {
    const int badge = badge_for_move(move);
    return badge < 0 || run.engine_flag(badge_flag(badge, run.quenloe));
}

/// A question whose last page stays above YES and NO.
void ask(Run& run, std::string_view text, std::string command, Run::Picked then) {
    run.show({.text = std::string(text), .prompt = false},
             [command = std::move(command), then = std::move(then)](Run& r) {
                 r.ask({.command = command, .text = r.standing_text}, then, Run::Cancel::COUNTS);
             });
}

void use_strength(Run& run, const Source& source) {
    run.staged.engine_flags.set(engine_flag(ENGINE_STRENGTH_ACTIVE, run.quenloe), true);
    run.show({.text = used_text(MOVE_STRENGTH, source.user), .prompt = false}, [source](Run& r) {
        // The step keeps its own copy of the name because it may run after the cry, when this
        // callback has already returned.
        const Run::Step tell = [user = source.user](Run& later) {
            later.say(move_boulders_text(user), Run::end);
        };
        // Species 0 marks the player, who has no cry, so the boulder text follows at once. For a
        // creature the text waits as the next step of the sound.
        if (source.species > 0) {
            r.play({.kind = requests::Sound::CRY, .species = source.species}, tell);
        } else {
            tell(r);
        }
    });
}

/// What slept below the rock.
void meet_rock_mirelk(Run& run) {
    // With nothing below the rock, the value becomes 0 and the frames are cleared, so no script
    // frame is left to return to.
    const auto met = Gen2WorldTreemon::rock_encounter(run.data, run.request->map, run.random());
    if (!met) {
        run.value = 0;
        run.frames.clear();
        return;
    }
    // The setup has to be in place before the map change, because fight runs as the step after it.
    prepare_battle(run,
                   {.kind = BattleSetup::Kind::WILD, .mirelk = met->species, .level = met->level});
    run.change_map(events::BattleMapReload{}, fight);
}

} // namespace

// Ability is checked before the active flag: a player without the move or badge reads the refusal
// even if STRENGTH is already active.
void ask_for_strength(Run& run) {
    enum { ASKED, UNABLE, ALREADY_ACTIVE };
    const PartySummary* party = run.party({{"standard_index", 14}});
    if (!party) {
        return;
    }
    const std::optional<Source> source = source_of(run, *party, MOVE_STRENGTH);
    if (!source || !has_badge_for(run, MOVE_STRENGTH)) {
        run.value = UNABLE;
        return run.say(std::string(STRENGTH_MAY_MOVE_TEXT), Run::end);
    }
    if (run.engine_flag(engine_flag(ENGINE_STRENGTH_ACTIVE, run.quenloe))) {
        run.value = ALREADY_ACTIVE;
        return run.say(std::string(BOULDERS_MOVE_TEXT), Run::end);
    }
    // ASKED is provisional. The callback replaces it with 1 for YES and 0 for any other row.
    run.value = ASKED;
    ask(run, STRENGTH_ASK_TEXT, "strength_ask", [source = *source](Run& r, int row) {
        r.value = row == 0;
        row == 0 ? use_strength(r, source) : r.finish();
    });
}

void ask_for_rock_smash(Run& run) {
    const PartySummary* party = run.party({{"standard_index", 15}});
    if (!party) {
        return;
    }
    // Only a party member counts here: neither the request's items nor a badge is looked at,
    // unlike in the other two questions.
    const int slot = party->slot_with_move(MOVE_ROCK_SMASH);
    if (slot < 0) {
        return run.say(std::string(ROCK_MAY_SMASH_TEXT), Run::end);
    }
    ask(run, ROCK_ASK_TEXT, "rock_smash_ask",
        [source = member_source(*party, slot)](Run& r, int row) {
            r.value = row == 0;
            if (row != 0) {
                return r.finish();
            }
            r.show({.text = used_text(MOVE_ROCK_SMASH, source.user)}, smash_rock);
        });
}

// Each stage starts the next from its callback: earlier sounds end, the blow is heard, the screen
// shakes, the rock plays its movement and only then is deleted. Deleting it sooner would take away
// the object whose movement is being waited for.
void smash_rock(Run& run) {
    constexpr int QUAKE = 84;
    const Bytes BREAKING = {87, 10, 71};
    run.play({.kind = requests::Sound::SOUND_WAIT}, [BREAKING](Run& quiet) {
        quiet.play_sound(Gen2Sfx::SFX_STRENGTH, [BREAKING](Run& struck) {
            shake(struck, QUAKE, [BREAKING](Run& shaken) {
                // Read once and kept by value, so that movement, deletion and flag concern the
                // same object.
                const int rock = shaken.last_talked;
                move_object(shaken, rock, BREAKING, [rock](Run& broken) {
                    // The rock goes and its flag is staged before meet_rock_mirelk, which may
                    // reload the map for a battle.
                    broken.emit(events::ObjectDeleted{rock});
                    broken.emit(events::ObjectEventFlag{rock, true});
                    stage_object_flag(broken, rock, true);
                    meet_rock_mirelk(broken);
                });
            });
        });
    });
}

void ask_for_field_move(Run& run) {
    const PartySummary* party = run.party({{"kind", "field_move_prompt"}});
    if (!party) {
        return;
    }
    const int move = run.request->move;
    const Prompt* prompt = std::ranges::find(PROMPTS, move, &Prompt::move);
    // A move without a row leaves prompt at the end of the array. One step back gives the HEADBUTT
    // row, so prompt can be read from here on.
    if (prompt == std::end(PROMPTS)) {
        --prompt;
    }
    const std::optional<Source> source = source_of(run, *party, move);
    // The tile must fit as well as source and badge. SURF without its badge has an empty refusal,
    // so it ends silently with value 0; CUT says its refusal and leaves the value alone.
    if (!source || !has_badge_for(run, move) || !run.request->tile_ok) {
        if (!prompt->refusal.empty()) {
            return run.say(std::string(prompt->refusal), Run::end);
        }
        run.value = 0;
        return run.finish();
    }
    ask(run, prompt->question, "field_move_ask", [move, slot = source->slot](Run& r, int row) {
        r.value = row == 0;
        if (row == 0) {
            r.emit(events::FieldMoveConfirmed{move, slot});
        }
        r.finish();
    });
}

} // namespace tavrel

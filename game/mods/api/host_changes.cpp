/*
 * Lets a mod's script add or change game content, texts and move effects. Most methods read their
 * arguments from the ModCall, work out a row's kind and number, and meet in patch(), which hands
 * the fields to the content overlay. What the overlay says goes through told() and then back to
 * the script. A change that was accepted is also noted on mods.desk, where advice about it is
 * gathered. Texts take the same way through patch_text() and the text overlay, and steps and
 * effects of moves go to rules.effects.
 */
#include "game/battle/moves/gen2_turn.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/gen2/script/world_script.h"
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/content_advice.h"
#include "game/mods/host/encounter_patch.h"
#include "game/mods/host/mod_host.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// For refusals that are found here, before an overlay is asked. They pass through told() as the
// overlay's own do, so callers return right after it and nothing has been changed.
void answer_refusal(ModCall& call, const std::string& reason, const std::string& detail) {
    answer_result(call, told(call, Result::failure(reason, detail)));
}

/// The author learns which of his rows cannot be used.
void answer_content(ModCall& call, const std::string& row, const ContentResult& changed) {
    // A copy, since only what told() gets shall name the row. With the row "species 300" and the
    // detail "hp", told() gets "species 300: hp", while the script's record still says "hp".
    Result outcome = changed;
    // Only reasons that begin with "invalid_" get the row's name in front; the detail of other
    // refusals, and of a success, goes on as it is.
    if (changed.reason.starts_with("invalid_")) {
        outcome.detail = row + ": " + changed.detail;
    }
    told(call, outcome);
    // Made from changed and not from outcome: a ContentResult has its own to_record(), and the
    // row's name is left out of it.
    call.answer(changed.to_record());
}

// Call this only once the overlay has taken the change, as register_content() and patch() do. The
// advice on the fields is given at once; the row itself is noted for later only while a stage
// exists.
void advise(ModCall& call, ContentKind kind, std::int64_t number, const Record& fields) {
    Gen2ModHost& mods = host(call);
    advise_on_fields(mods.desk, call.mod(), kind, number, fields);
    if (mods.world.stage()) { // else all rows are looked at when the game begins
        mods.desk.changed_rows.emplace(kind, number);
    }
}

/// A save is read, and has to know all that it holds, before a script hears of it.
bool comes_too_late(Gen2ModHost& mods, std::optional<ContentKind> kind, std::int64_t number) {
    // The order of the tests matters: an unknown kind is an empty optional, equals none of the
    // three and ends the test before *kind is read. It then counts as not too late, and define()
    // gets to see the unknown word. A number that is already defined passes too, which is how
    // fields of a new species can still be changed during play.
    return (kind == ContentKind::SPECIES || kind == ContentKind::MOVE ||
            kind == ContentKind::ITEM) &&
           !mods.registering() && !mods.library.content_overlay()->defines(*kind, number);
}

// The kind stays a word here because define() takes it so. Outside of register(), "move" with a
// number 300 that nobody has defined is refused as "content_comes_too_late", with the detail "move
// 300"; a "trainer" 300 goes on to define().
void register_content(ModCall& call) {
    Gen2ModHost& mods = host(call);
    const std::string kind = call.text(1);
    const std::int64_t number = call.whole(2);
    const std::string name = kind + " " + std::to_string(number);
    // Has to stand before define(), or the overlay would already hold a row that the script is
    // told was refused.
    if (comes_too_late(mods, content_kind_of(kind), number)) {
        return answer_refusal(call, "content_comes_too_late", name);
    }
    const Record row = call.record(3);
    const ContentResult added =
        mods.library.content_overlay()->define(kind, call.mod(), number, row);
    if (added) {
        // The optional is read without a test, so define() must accept no word that
        // content_kind_of() does not know. Keep the two in step when a kind is added.
        advise(call, *content_kind_of(kind), number, row);
    }
    answer_content(call, name, added);
}

// The common end of the patching methods for rows. The caller has already made the number, and has
// refused those that its own arguments cannot give; whether the fields fit is for the checks
// below.
void patch(ModCall& call, ContentKind kind, std::int64_t number, const Record& fields) {
    Gen2ModHost& mods = host(call);
    if (kind == ContentKind::ENCOUNTER) {
        // Which fields an encounter may have depends on the generation, so they are checked before
        // the overlay sees them. A refusal ends here: the overlay is left as it was, and the
        // script gets a plain Result instead of the overlay's record.
        if (const Result checked = check_encounter_patch(fields, number, mods.read_generation());
            !checked) {
            return answer_result(call, told(call, checked));
        }
    }
    // The overlay is told which mod asks, since a changed row has one owner. name_of() turns the
    // kind back into the word that it expects.
    const ContentResult changed =
        mods.library.content_overlay()->patch(name_of(kind), call.mod(), number, fields);
    if (changed) {
        advise(call, kind, number, fields);
    }
    // Numbers of matchups and encounters are made from several arguments, so row_name() names the
    // row and not the bare number.
    answer_content(call, row_name(kind, number), changed);
}

// Both text methods end here: patch_text gives run and name as they are, patch_world_text makes
// them from a place. Only the copy for told() gets the names added; the script's answer is made
// from changed.
void patch_text(ModCall& call, const std::string& run, const std::string& name,
                const std::string& text) {
    Gen2ModHost& mods = host(call);
    const auto& overlay = mods.library.text_overlay();
    const TextPatchResult changed = overlay->patch(run, name, call.mod(), text);
    Result outcome = changed;
    // Without a detail of the overlay's own, the text is named by run and name, on success as
    // well: "menu" and "title" become "menu title".
    if (changed.detail.empty()) {
        outcome.detail = run + " " + name;
    } else if (changed.reason == refusals::DUPLICATE_TEXT) {
        // Two mods want the same text. The owner is asked for after the patch was refused, so both
        // names stand there: the one that holds the text and the one that was turned away.
        outcome.detail += ": " + overlay->owner_of(run, name) + " and " + call.mod();
    }
    told(call, outcome);
    if (changed) {
        // Noted whether or not a game runs, unlike the rows in advise(). Advice on the text itself
        // needs the stage's data and is given here only if there is a stage.
        mods.desk.patched_texts.emplace(run, name);
        if (const auto& stage = mods.world.stage()) {
            advise_on_text(mods.desk, call.mod(), run, name, stage->data);
        }
    }
    call.answer(changed.to_record());
}

/// Rows that are counted from a first one.
template <ContentKind KIND>
void patch_row(ModCall& call) {
    // The kind is fixed by the template, so the number is argument 1 and the fields are argument
    // 2, where patch_content has them at 2 and 3.
    patch(call, KIND, call.whole(1), call.record(2));
}

void run_step(const ModObject& handler, Gen2Turn& turn) {
    // The turn belongs to whoever runs the step. The empty deleter lets a shared_ptr carry it into
    // the handle without destroying it when the last pointer goes.
    const std::shared_ptr<Gen2Turn> thing(&turn, [](Gen2Turn*) {});
    handler.call("effect_command", {ModHandle{&MOD_TURN_API, thing}});
}

// Each row holds the name, the signature, the help and the function. The functions read their
// arguments by position, counted from 1, so a changed signature needs the same change in its
// function.
constexpr ModMethod CHANGES[] = {
    {"register_content", "(kind, number, row) -> result",
     "A new \"species\", \"move\", \"item\", \"trainer\" or \"type\", numbered from 256. What the "
     "row does not name comes from a plain one. New species, moves and items are only taken in "
     "register(), since saves hold them; other fields for those of yours are taken at any time. "
     "Nobody meets a new trainer: change those whom one meets, by patch_content(\"trainer\", ...).",
     register_content},
    {"patch_content", "(kind, number, fields) -> result",
     "Changes fields of a row of the cartridge. One mod owns each row that is changed; its next "
     "patch of the row takes the place of the one before, so name all fields at once.",
     [](ModCall& call) {
         // patch() takes a ContentKind and no word, so an unknown word has to be refused before
         // the optional is read.
         const auto kind = content_kind_of(call.text(1));
         if (!kind) {
             return answer_refusal(call, "unknown_content_kind", call.text(1));
         }
         patch(call, *kind, call.whole(2), call.record(3));
     }},
    {"clear_patches", "(kind) -> result", "Takes this mod's patches back, of one kind or of all.",
     [](ModCall& call) {
         // Three cases: a known word clears that kind, an empty one passes the empty optional on
         // and so means all kinds, and any other word is refused. Without that last test a
         // misspelt kind would clear everything.
         const std::string name = call.text(1);
         const auto kind = content_kind_of(name);
         if (!kind && !name.empty()) {
             return answer_refusal(call, "unknown_content_kind", name);
         }
         // Only patches of rows are in this overlay. What patch_text() changed lies in the text
         // overlay and stays.
         host(call).library.content_overlay()->clear_patches(call.mod(), kind);
         answer_result(call, {});
     }},
    {"patch_type_matchup", "(attacking, defending, fields) -> result",
     "multiplier, in tenths, and negated_by_foresight.",
     [](ModCall& call) {
         // The pair becomes one number, under which the overlay keeps the row. A negative one
         // means that the pair has none; 900 and 2, if refused, are told as "900 against 2".
         const std::int64_t number =
             Gen2ContentOverlay::matchup_number(call.whole(1), call.whole(2));
         if (number < 0) {
             return answer_refusal(
                 call, "invalid_type_matchup",
                 std::to_string(call.whole(1)) + " against " + std::to_string(call.whole(2)));
         }
         patch(call, ContentKind::MATCHUP, number, call.record(3));
     }},
    {"patch_encounter", "(method, group, number, fields) -> result",
     "The wild creatures of a map: \"grass\", \"surf\", \"swarm_grass\" or \"swarm_water\", and "
     "the map's group and number.",
     [](ModCall& call) {
         // Method, group and number are packed into one row number as well. If there is none, the
         // detail shows all three: "lava", 3 and 7 give "lava 3:7".
         const std::int64_t number =
             Gen2ContentOverlay::encounter_number(call.text(1), call.number(2), call.number(3));
         if (number < 0) {
             return answer_refusal(call, "unknown_encounter_method",
                                   call.text(1) + " " + std::to_string(call.number(2)) + ":" +
                                       std::to_string(call.number(3)));
         }
         patch(call, ContentKind::ENCOUNTER, number, call.record(4));
     }},
    {"patch_fishing_group", "(group, fields) -> result", "Groups count from 1.",
     patch_row<ContentKind::FISHING>},
    {"patch_fishing_time_group", "(index, fields) -> result", "Indexes count from 0 from here on.",
     patch_row<ContentKind::FISHING_TIME>},
    {"patch_treemon_set", "(set, fields) -> result", "", patch_row<ContentKind::TREEMON>},
    {"patch_bug_contest_mon", "(index, fields) -> result", "", patch_row<ContentKind::BUG_CONTEST>},
    {"patch_roaming_mon", "(index, fields) -> result", "", patch_row<ContentKind::ROAMING>},
    {"patch_check", "(check, fields) -> result",
     "What a place of the world gives, by its id in data:checks(). A row from there can be given "
     "back changed.",
     [](ModCall& call) {
         // With -1 as fallback, a missing id is refused just as a negative one is; 0 is a valid id
         // and passes.
         if (call.whole(1, -1) < 0) {
             return answer_refusal(call, "not_a_check_id", std::to_string(call.whole(1, -1)));
         }
         patch(call, ContentKind::CHECK, call.whole(1), call.record(2));
     }},
    {"validate_placement", "(patches) -> verdict",
     "Whether a new game still leads to every badge and field HM if checks give this instead. "
     "patches: fields by the number of the check. The verdict has \"ok\" and, of a refusal, what "
     "is \"missing\".",
     [](ModCall& call) {
         // Asks only: the patches go to mods.placements and not to the overlay, so a mod that
         // likes the verdict still has to call patch_check for each of them.
         Gen2ModHost& mods = host(call);
         call.answer(mods.placements.validate(mods.data(), call.record(1)));
     }},
    {"reachable_checks", "(patches, held) -> checks",
     "The checks that a player can get, as a list \"reached\"; held: \"items\" and \"badges\" that "
     "he has from the start.",
     [](ModCall& call) {
         Gen2ModHost& mods = host(call);
         call.answer(mods.placements.reachable(mods.data(), call.record(1), call.record(2)));
     }},
    {"patch_text", "(run, name, text) -> result", "Other words for a text of the cartridge.",
     [](ModCall& call) { patch_text(call, call.text(1), call.text(2), call.text(3)); }},
    {"patch_world_text", "(bank, address, text) -> result",
     "The same for a text of the maps, by its place in the cartridge.",
     [](ModCall& call) {
         // A text of the maps has no name, so its place serves as one. The key must come from
         // pointer_key(), the world script's own function, to stand for the same text there.
         patch_text(call, std::string(Gen2TextOverlay::RUN_WORLD),
                    Gen2WorldScript::pointer_key(call.number(1), call.number(2)), call.text(3));
     }},
    {"register_effect_command", "(name, handler) -> result",
     "A step for move effects: handler(turn) does it.",
     [](ModCall& call) {
         // The handler is captured by value because the step runs in later battles, long after
         // this call and its arguments are gone.
         const ModObject handler = call.object(2);
         const auto run = [handler](Gen2Turn& turn) { run_step(handler, turn); };
         // Anything but a function is passed on as an empty Command, so register_command() can see
         // that there is nothing to run.
         answer_fields(call,
                       told(call, host(call).rules.effects.register_command(
                                      call.mod(), call.text(1),
                                      handler.is_function() ? MoveEffects::Command(run)
                                                            : MoveEffects::Command())),
                       {{"command", call.text(1)}});
     }},
    {"register_move_effect", "(number, steps) -> result",
     "What moves with this effect do: names of steps, the engine's, which stand at the end of this "
     "page, or a mod's. Register your own steps first. Effects go to 255.",
     [](ModCall& call) {
         // The order of the list is kept, since it is the order of the steps in the effect.
         std::vector<std::string> steps;
         for (const Value& step : call.list(2)) {
             steps.push_back(as_text(step));
         }
         // The fallback -1 keeps a missing number from being taken for an effect that exists.
         answer_fields(call,
                       told(call, host(call).rules.effects.register_effect(
                                      call.mod(), call.number(1, -1), steps)),
                       {{"effect", call.number(1)}});
     }},
};

} // namespace

// The table is hidden in the unnamed namespace and is reached by this span alone. Both are
// constants made at compile time, so other files may use the span even while their own statics are
// being set up.
constinit const std::span<const ModMethod> HOST_CHANGES{CHANGES};

} // namespace tavrel

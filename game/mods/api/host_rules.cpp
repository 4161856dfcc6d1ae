/*
 * Lets mods take part in rules of the game, from people on the map to the experience that a battle
 * gives. Each row of the table stores a provider, an object with the functions that its help text
 * names, in host(call).rules under a ModRule, the mod's id and an id for the provider. Nothing is
 * called at that time: the game asks the stored providers when the rule comes up. Rows differ only
 * in the rule and in whether the script chooses the id.
 */
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/mod_host.h"

namespace tavrel {

namespace {

// For rules of which a mod may register several providers, told apart by the id in argument 1. The
// rule is a template argument and not a parameter, so that add<ModRule::SHINY_ROLLS> is a plain
// function which the table can hold.
template <ModRule RULE>
void add(ModCall& call) {
    // The store decides whether the id and the object will do. Its result passes through told(),
    // and the id goes back with the answer, so the script knows which registration is meant.
    answer_result(call,
                  told(call, host(call).rules.add(RULE, call.mod(), call.text(1), call.object(2))),
                  call.text(1));
}

/// One for each mod at most, under its own id.
template <ModRule RULE>
void add_own(ModCall& call) {
    // The mod's id is passed twice, as owner and as the provider's id, and the provider moves up
    // to argument 1. For a mod "dusk", register_experience_scale(p) stores p under "dusk" and
    // "dusk", while register_shiny_rolls("odds", p) stores it under "dusk" and "odds".
    answer_result(call,
                  told(call, host(call).rules.add(RULE, call.mod(), call.mod(), call.object(1))),
                  call.mod());
}

// Signature and template must agree: "(id, provider)" goes with add, "(provider)" with add_own.
// With the wrong one, the provider would be read as the id, or the id as the provider. A new rule
// needs its own value in ModRule and a row here, and the help text has to name each function that
// the game will call, since the shape of the object is not checked in this table.
constexpr ModMethod RULES[] = {
    {"register_world_actor", "(id, actor) -> result",
     "Somebody on the map: set_world(world), advance_frame() and sprites(), a list of {id=, icon= "
     "or sprite=, position_cells={x, y}, facing=, frame=, emote=, solid=, colors=}. Perhaps "
     "interact(cell, facing), which answers whether it took the player's A; take_requests(), "
     "asked in each frame for what is new (empty your list when you hand it over: a row that comes "
     "back in each frame counts once, but for cries and steps; with another tag it is another "
     "one), a list of "
     "{kind=\"cry\", species=}, {kind=\"text\" or \"yes_no\", text=, tag=}, "
     "{kind=\"step\", id=, direction={0, 1}, tag=}, {kind=\"battle\" or \"catch_demo\", species=, "
     "level=, tag=} or {kind=\"mirelk_gift\", species=, level=, tag=}; and "
     "request_completed(answer), which hears what came of all but cries: {kind=, tag=, ok=, "
     "reason=}, of a step with id=, cell= and facing=, of a question with accepted=, of a battle "
     "with outcome=, species=, level=, hp= and status=.",
     add<ModRule::WORLD_ACTOR>},
    {"register_visible_encounters", "(id, provider) -> result",
     "Wild creatures that stand on the map: set_context(context), advance_frame(), encounters(), a "
     "list of {id=, cell={x, y}, species=, level=, dvs=, facing=, step=, glow=, pulse=}, and "
     "battle_finished(id, result). A shiny one with pulse glitters; glow={color={red, green, "
     "blue}, amount=}, all from 0 to 1, tints it. Grass and water hide none while there is a "
     "provider. Dropped are rows without an id or with one that was there before, with a field "
     "\"shiny\" (it follows from dvs), on a cell that is not in context.eligible, with a species "
     "or level that context.tables does not have there, and all after the 32nd; the log tells why.",
     add<ModRule::VISIBLE_ENCOUNTERS>},
    {"register_field_move_source", "(id, provider) -> result",
     "allows_field_move(move): whether a machine in the pack stands in for a member who knows it.",
     add<ModRule::FIELD_MOVE_SOURCE>},
    {"register_repel_renewal", "(id, provider) -> result",
     "repel_to_use(context): which repel of the bag to offer when one has worn off; the context "
     "has the \"inventory\" and the steps of all \"repels\", by item.",
     add<ModRule::REPEL_RENEWAL>},
    {"register_shiny_rolls", "(id, provider) -> result",
     "shiny_rolls(context): how often a wild creature's values are rolled for a shiny one. The "
     "context has species, level, method, map_group and map_number.",
     add<ModRule::SHINY_ROLLS>},
    {"register_roam_encounter_chance", "(id, provider) -> result",
     "roam_encounter_chance(context): of 256, to meet a roamer on this map. The largest counts.",
     add<ModRule::ROAM_CHANCE>},
    {"register_wild_substitute", "(id, provider) -> result",
     "substitute_wild(context): {species=, level=, dvs=, hp=, status=, tag=} to meet instead, or "
     "nil. The context has who would come, as for shiny_rolls(), and a \"roll\" from 0 to 255.",
     add<ModRule::WILD_SUBSTITUTE>},
    {"register_run_button", "(id, provider) -> result",
     "runs_while_held(): whether the player runs while B is held.", add<ModRule::RUN_BUTTON>},
    {"register_battle_takeover", "(id, provider) -> result",
     "takes_battle(summary): whether this mod plays a battle itself; create_battle() gives an "
     "object with start(battle, summary), advance_frame(), handle_button(button), told by its name "
     "as \"a\" or \"start\", draw(canvas) and finished(), which answers nil until it ends with "
     "{outcome=\"won\", \"lost\" or \"ran\", seen=}.",
     add<ModRule::BATTLE_TAKEOVER>},
    {"register_battle_info", "(id, provider) -> result",
     "annotate_battle(snapshot): notes over the battle's picture, a list of {at={column, row}, "
     "text= or tile=, field=}.",
     add<ModRule::BATTLE_INFO>},
    {"register_catch_experience", "(provider) -> result",
     "awards_catch_experience(): whether catching a creature gives experience.",
     add_own<ModRule::CATCH_EXPERIENCE>},
    {"register_experience_scale", "(provider) -> result",
     "experience_scale(): what every award is multiplied by.", add_own<ModRule::EXPERIENCE_SCALE>},
    {"register_experience_bystanders", "(provider) -> result",
     "experience_bystander_share(context): which part of an award members get who did not fight.",
     add_own<ModRule::EXPERIENCE_BYSTANDERS>},
};

} // namespace

// The list of these methods for the rest of the program. It is a view and no copy, so a row that
// is added above appears in it without further work.
constinit const std::span<const ModMethod> HOST_RULES{RULES};

} // namespace tavrel

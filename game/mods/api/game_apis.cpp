/*
 * Three sets of methods for mods: one looks things up in the cartridge's data, one keeps a mod's
 * own table in the save, and one takes part in a move while it is carried out. Each method fetches
 * its object from the call, reads its arguments by number from 1 and answers with plain values or
 * records. The first set only reads. The third writes into the running turn, so what a mod sets
 * there is what the turn holds from then on.
 */
#include "game/battle/moves/gen2_turn.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/overlay/text_overlay.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/world/mod_progress.h"
#include "game/save/save_data.h"
#include "game/world/catalogue/catalog.h"

namespace tavrel {

namespace {

// The cartridge

const GameData& data(const ModCall& call) {
    return call.self<const GameData>();
}

// May be null, which callers must test.
const Gen2WorldCatalog* catalog_of(const ModCall& call) {
    // Lifts the budget of the calling mod while the catalogue is fetched, because it serves
    // everybody and not just the mod that asks. The guard needs its name: an unnamed one would be
    // gone before catalog() runs.
    const ModBudget::Free built_for_all(call.machine().budget());
    return data(call).catalog();
}

// A row that does not exist is answered as nil and not as an empty table, so a mod has to test it
// before reading a field.
void answer_row(ModCall& call, const SharedRecord& row) {
    call.answer(row ? Value(*row) : Value());
}

constexpr ModMethod DATA_METHODS[] = {
    {"id", "() -> id", "Of the edition.", [](ModCall& call) { call.answer(data(call).id()); }},
    {"generation", "() -> number", "", [](ModCall& call) { call.answer(data(call).generation()); }},
    {"species", "(number) -> row",
     "Rows of the cartridge with the changes of mods; empty where there is none.",
     [](ModCall& call) {
         answer_row(call, data(call).creatures().species_record(call.number(1)));
     }},
    {"move", "(number) -> row", "",
     [](ModCall& call) { answer_row(call, data(call).moves().move_record(call.number(1))); }},
    {"item", "(number) -> row", "",
     [](ModCall& call) { answer_row(call, data(call).items().item_record(call.number(1))); }},
    {"type", "(number) -> row", "",
     [](ModCall& call) { answer_row(call, data(call).types().type_record(call.number(1))); }},
    {"trainer", "(number) -> row", "",
     [](ModCall& call) { answer_row(call, data(call).trainers().trainer_record(call.number(1))); }},
    {"count", "(kind) -> number",
     "Of \"species\", \"move\", \"item\", \"type\" or \"trainer\", without those of mods. "
     "The numbers of types have gaps, which count, too.",
     [](ModCall& call) {
         const std::string kind = call.text(1);
         const GameData& game = data(call);
         // An unknown kind counts 0 and raises no error.
         call.answer(kind == "species"   ? game.creatures().species_count()
                     : kind == "move"    ? game.moves().move_count()
                     : kind == "item"    ? game.items().item_count()
                     : kind == "type"    ? game.types().type_count()
                     : kind == "trainer" ? game.trainers().trainer_count()
                                         : 0);
     }},
    {"matchup", "(attacking, defending) -> number", "One type against another, in tenths.",
     [](ModCall& call) {
         call.answer(data(call).types().type_matchup(call.number(1), call.number(2)));
     }},
    {"checks", "(kind) -> list",
     "Every place that gives something, with the changes of mods: \"starter\", \"gift\", "
     "\"static\", \"trade\", \"prize\", \"item\", \"badge\" or \"shop\"; without a kind all of "
     "them.",
     [](ModCall& call) {
         const Gen2WorldCatalog* catalog = catalog_of(call);
         const std::string wanted = call.text(1);
         List rows;
         // Without a catalogue the loop does not start and the answer is an empty list, as it is
         // for a kind that matches no name. The cast needs the values of CheckKind to run from 0
         // to CHECK_KINDS - 1 without gaps. Rows come grouped by kind in that order.
         for (int i = 0; catalog && i < CHECK_KINDS; ++i) {
             const auto kind = static_cast<CheckKind>(i);
             if (wanted.empty() || wanted == name_of(kind)) {
                 for (const std::int64_t id : catalog->ids(kind)) {
                     // Dereferenced without a test: every id that ids() lists must be one that
                     // check() finds.
                     rows.emplace_back(*catalog->check(id));
                 }
             }
         }
         call.answer(rows);
     }},
    {"text_runs", "() -> list", "The names of all runs of texts, as \"mart\" and \"day_care\".",
     [](ModCall& call) {
         // A copy, so the name added below does not get into the game's data.
         std::vector<std::string> runs = data(call).texts().text_runs();
         // The texts of maps are kept apart from the other runs, so their run is added by hand.
         // `text_names` and `text` treat the same name as a special case.
         runs.emplace_back(Gen2TextOverlay::RUN_WORLD);
         call.answer(List(runs.begin(), runs.end()));
     }},
    {"text_names", "(run) -> list",
     "The names of a run's texts. The run \"world\" holds what the second generation's maps say, "
     "named by bank and address: \"5:4A2F\".",
     [](ModCall& call) {
         const TextData& texts = data(call).texts();
         const std::string run = call.text(1);
         const auto names =
             run == Gen2TextOverlay::RUN_WORLD ? texts.world_text_names() : texts.text_names(run);
         call.answer(List(names.begin(), names.end()));
     }},
    {"text", "(run, name) -> text", "A text of the cartridge, empty for none.",
     [](ModCall& call) {
         const std::string run = call.text(1), name = call.text(2);
         // The bank is read as decimal and the address as hexadecimal: "5:4A2F" gives bank 5 and
         // address 0x4A2F, which is 18991. The address is unsigned because %x demands it.
         int bank = 0;
         unsigned address = 0;
         // Only a name from which both numbers can be read is looked up among the maps; "5" alone
         // yields one number and so an empty text.
         call.answer(run != Gen2TextOverlay::RUN_WORLD ? data(call).texts().text(run, name)
                     : std::sscanf(name.c_str(), "%d:%x", &bank, &address) == 2
                         ? data(call).maps().world_text_string(bank, static_cast<int>(address)).text
                         : std::string());
     }},
};
constexpr ModTopic DATA_TOPICS[] = {{"", DATA_METHODS}};

// A save

Gen2SaveData& save(const ModCall& call) {
    return call.self<Gen2SaveData>();
}

constexpr ModMethod SAVE_METHODS[] = {
    {"read", "() -> data",
     "What this mod keeps in the save; an empty table at first. Keys that are texts of a number, "
     "such as \"24\", come back as numbers.",
     [](ModCall& call) { call.answer(record_of(save(call).mods, call.mod())); }},
    {"write", "(data) -> result",
     "Keeps it there instead, up to 64 KiB: a table with keys, not a list. An empty one or nil "
     "keeps nothing. It reaches the disk when the player saves.",
     [](ModCall& call) {
         // Either nil or a table with keys is accepted. A list, a number or a text is refused
         // before the save is touched, so what was kept earlier stays.
         const Value data = call.value(1);
         if (!data.is_null() && !data.is_object()) {
             return answer_result(call, Result::failure("invalid_mod_save", call.mod()));
         }
         // The data is filed under the calling mod's own name, the same key that `read` uses, so
         // one mod does not overwrite another's. nil is turned into a record first, and the
         // outcome of set_mod_data is passed on to the mod.
         answer_result(call, save(call).set_mod_data(call.mod(), as_record(data)), call.mod());
     }},
    {"progress", "() -> progress", "How far its player has come.",
     [](ModCall& call) { call.answer(Gen2ModProgress::of_save(save(call))); }},
    {"run_seed", "() -> number", "A number of the run's own.",
     [](ModCall& call) { call.answer(Value(save(call).run_seed)); }},
};
constexpr ModTopic SAVE_TOPICS[] = {{"", SAVE_METHODS}};

// A move that is carried out

Gen2Turn& turn(const ModCall& call) {
    return call.self<Gen2Turn>();
}

// The values are those at the time of the call: after `heal_user`, a mod must ask for `user` again
// to see the new hp.
Record battler_record(const BattleMon& mon) {
    return {{"species", mon.species}, {"level", mon.level},   {"hp", mon.hp},
            {"max_hp", mon.max_hp()}, {"status", mon.status}, {"item", mon.item}};
}

constexpr ModMethod TURN_METHODS[] = {
    {"user", "() -> battler", "species, level, hp, max_hp, status and item.",
     [](ModCall& call) { call.answer(battler_record(turn(call).attacker())); }},
    {"target", "() -> battler", "",
     [](ModCall& call) { call.answer(battler_record(turn(call).defender())); }},
    {"move", "() -> number", "", [](ModCall& call) { call.answer(turn(call).move_number); }},
    {"random", "(low, high) -> number", "The battle's own chance, both ends included.",
     [](ModCall& call) {
         const int low = call.number(1), high = call.number(2);
         // Bounds in the wrong order answer `low` without drawing a number: (5, 2) gives 5 and
         // leaves the battle's chance where it was.
         call.answer(low <= high ? turn(call).random().between(low, high) : low);
     }},
    {"damage", "() -> number", "As reckoned so far.",
     [](ModCall& call) { call.answer(turn(call).damage); }},
    {"set_damage", "(amount)", "",
     [](ModCall& call) {
         // Kept between 0 and the battle's own maximum, so -5 becomes 0.
         turn(call).damage = std::clamp(call.number(1), 0, Gen2Damage::MAX_DAMAGE);
     }},
    {"set_power", "(power)", "In place of the move's, before \"damagecalc\".",
     [](ModCall& call) { turn(call).power_override = std::clamp(call.number(1), 0, 255); }},
    {"set_type", "(type)", "In place of the move's.",
     [](ModCall& call) { turn(call).type_override = std::max(call.number(1), 0); }},
    {"heal_user", "(hp)", "",
     [](ModCall& call) {
         BattleMon& user = turn(call).attacker();
         // Remembered because the call may change nothing, as with an amount of 0; the bar is then
         // left alone.
         const int before = user.hp;
         // A negative amount counts as 0, so healing cannot be used to take hp away.
         user.heal(std::max(call.number(1), 0));
         if (user.hp != before) { // a battle shows all that it is told
             turn(call).hp_bar(turn(call).side);
         }
     }},
    {"fail", "()", "\"But it failed!\", and the move ends.",
     [](ModCall& call) {
         // A move that has already ended does not fail a second time, so calling this again, or
         // after `stop`, does nothing.
         if (!turn(call).ended) {
             turn(call).fail();
         }
     }},
    {"stop", "()", "No further step follows.", [](ModCall& call) { turn(call).end(); }},
};
constexpr ModTopic TURN_TOPICS[] = {{"", TURN_METHODS}};

} // namespace

// With constinit the compiler accepts these objects only if they are complete before the program
// starts running, so other static objects can use them in whatever order those are set up. The
// method tables must therefore stay constant expressions, which is why their functions are lambdas
// without captures.
constinit const ModApi MOD_DATA_API{"data", "What the cartridge holds.", DATA_TOPICS};
constinit const ModApi MOD_SAVE_API{"save", "A saved game.", SAVE_TOPICS};
constinit const ModApi MOD_TURN_API{
    "turn", "A move that is carried out, for steps of a mod's own. It ends with the step.",
    TURN_TOPICS};

} // namespace tavrel

/*
 * Builds the block of battle animations: a table with one near reference per animation number,
 * followed by the programs they point to. The scripts are read first, because the labels for moves
 * and occasions are looked up in them. Moves that repeat another then take over its label, and the
 * occasions fill their fixed numbers last.
 */
#include <algorithm>

#include "cartridge_kit/animation/battle_script.h"
#include "cartridge_kit/animation/battle_things.h"
#include "cartridge_kit/gen2/creatures/move_book.h"

namespace tavrel {

namespace {

// One more than the highest number in OCCASIONS, 277, since the table starts at 0.
constexpr int ANIMATIONS = 278;

/// What moves besides the moves.
constexpr std::pair<std::string_view, int> OCCASIONS[] = {
    {"throw_ball", 256},     {"send_out", 257},     {"call_back", 258},     {"confused", 259},
    {"asleep", 260},         {"burned", 261},       {"poisoned", 262},      {"seeded", 263},
    {"frozen", 264},         {"paralyzed", 265},    {"in_love", 266},       {"in_a_sandstorm", 267},
    {"in_a_nightmare", 268}, {"foe_is_hurt", 271},  {"foe_is_weaker", 272}, {"player_is_hurt", 274},
    {"wobble", 275},         {"hurts_itself", 277},
};

} // namespace

void write_battle_anims(Gen2Kit& kit) {
    BattleThings things(kit);
    BattleScripts scripts(kit);
    scripts.read("battle/occasions.txt");
    scripts.read("battle/moves.txt");
    scripts.read("battle/own_moves.txt");

    // Numbers that neither a move nor an occasion claims, such as 269, keep this label, so the
    // scripts must define "nothing".
    std::vector<std::string> labels(ANIMATIONS, "anims.script.nothing");
    const CountryFile moves(kit, "moves.txt");
    for (const Statement& move : moves.statements()) {
        const std::vector<std::string_view> words = words_of(move);
        const int number = kit.names.find("move", words[1]).value_or(0);
        const std::string label = scripts.label_of(words[1]);
        if (label.empty()) {
            moves.complain(move, std::string(words[1]) + " has no animation");
        }
        labels[static_cast<std::size_t>(number)] = label;
    }
    MoveBook book = read_moves(kit);
    fill_free_numbers(book.moves);
    // Moves count from 1. One whose repeated is 5 gets the label of number 5; the others keep
    // their own. This has to follow the loop above, which sets the labels that are copied here.
    for (std::size_t number = 1; const KitMove& move : book.moves) {
        labels[number] =
            labels[move.repeated > 0 ? static_cast<std::size_t>(move.repeated) : number];
        ++number;
    }
    for (const auto& [occasion, number] : OCCASIONS) {
        labels[static_cast<std::size_t>(number)] = scripts.label_of(occasion);
    }
    KitBlock table;
    // The order of the labels is the numbering, so nothing may be left out or put between them.
    for (const std::string& label : labels) {
        table.add_near(label);
    }
    table.add(scripts.programs());
    kit.place("@battle_anims.scripts", std::move(table));
    things.write();
}

} // namespace tavrel

/*
 * Writes the names and the data of 355 moves, number 0 included, from the moves that Gen2
 * cartridges share. The first and the last row have fixed values, whatever the book says.
 */
#include <algorithm>

#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/gen3/creatures/wide_types.h"
#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

namespace {

constexpr int MOVES = 355;
constexpr std::size_t NAME_BYTES = 13;

/// Moves that programs know a cartridge by, with numbers to match: effect, power, type, accuracy,
/// uses, chance.
struct Known {
    int number;
    std::initializer_list<int> values;
};
constexpr int LAST = MOVES - 1, PSYCHIC = 14;
// These values go into the row as they stand, without wide_type, so the type must already be a
// wide one.
const Known KNOWN[] = {{1, {0, 40, 0, 100, 35, 0}}, {LAST, {204, 140, PSYCHIC, 90, 5, 100}}};
constexpr std::string_view LAST_NAME = "LONG THOUGHT";

} // namespace

void Gen3Topics::write_moves(Gen3Kit& kit) {
    const MoveBook book = read_moves(kit);
    std::vector<KitMove> moves(book.moves.begin(), book.moves.end());
    // Moves 1 to 354 lie at 0 to 353 here. Number 0 has no entry of its own.
    moves.resize(LAST);
    fill_free_numbers(moves);
    KitBlock names, data;
    for (int number = 0; number < MOVES; ++number) {
        // Number 0 borrows the entry of move 1 to stay within the list; its name and effect are
        // replaced below.
        const KitMove& move = moves[static_cast<std::size_t>(std::max(number, 1)) - 1];
        kit.add_name(names, number == 0 ? "-" : number == LAST ? LAST_NAME : move.name, NAME_BYTES);
        KitBlock row;
        row.add({number == 0 ? 0 : move.effect, move.power, wide_type(move.type), move.accuracy,
                 move.uses, move.chance});
        for (const Known& known : KNOWN) {
            if (known.number == number) {
                // Starts the row afresh, or the fixed values would land behind those already
                // added.
                row = KitBlock();
                row.add(known.values);
            }
        }
        // Six values are followed by six zeros, as a row is 12 bytes wide.
        row.fill_to(12);
        data.add(row);
    }
    kit.place_table("move_names", std::move(names));
    kit.place_table("moves", std::move(data));
    kit.expect_text("first_move", book.moves.front().name);
    kit.expect_text("last_move", LAST_NAME);
}

} // namespace tavrel

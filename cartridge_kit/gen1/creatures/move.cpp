/*
 * Makes the moves of the first generation from the book of the second. read_first_moves brings
 * them to their older numbers, fills the gaps and replaces later types; number n stands at index n
 * - 1. write_moves turns that list into names and data rows, choosing older effects on the way. It
 * also reads the book itself, because the machines are listed there by their later numbers.
 */
#include <algorithm>

#include "cartridge_kit/gen1/creatures/population.h"
#include "cartridge_kit/gen2/creatures/move_book.h"

namespace tavrel {

namespace {

// Must not be less than the highest number that first_move_number returns, as that is used as an
// index unchecked.
constexpr std::size_t MOVES = 165;
constexpr int STEEL = 9, DARK = 27, NORMAL = 0;

/// What moves do besides hurting, as both generations number it. Some effects exist twice here, for
/// a small chance and for a greater one; what came later is a plain hit or the nearest thing.
struct Effect {
    // The effect's number in the book, then the one written for the first generation.
    int later, now;
    // The number for the greater chance; 0 if there is no such form.
    int now_often = 0;
};
constexpr Effect EFFECTS[] = {
    {1, 32},   {2, 2, 33}, {3, 3},   {4, 4, 34}, {5, 5, 35}, {6, 6, 36},   {7, 7},   {10, 10},
    {11, 11},  {12, 12},   {13, 13}, {16, 15},   {17, 17},   {18, 18},     {19, 19}, {20, 20},
    {23, 22},  {24, 23},   {27, 27}, {28, 28},   {29, 29},   {31, 31, 37}, {32, 56}, {33, 66},
    {35, 64},  {38, 38},   {39, 39}, {40, 40},   {41, 41},   {42, 42},     {47, 47}, {48, 48},
    {49, 49},  {50, 50},   {51, 51}, {52, 52},   {54, 53},   {58, 58},     {59, 59}, {65, 65},
    {66, 66},  {67, 67},   {68, 68}, {69, 69},   {70, 70},   {72, 71},     {75, 39}, {76, 76},
    {79, 79},  {81, 81},   {82, 82}, {83, 83},   {84, 84},   {85, 85},     {87, 41}, {108, 4},
    {145, 39}, {151, 39},  {152, 6}, {153, 28},  {155, 43},  {156, 11},
};

int effect_of(const KitMove& move) {
    constexpr int OFTEN = 30;
    // Effect 2 becomes 33 with a chance of 30 or more and stays 2 below that. An effect that is
    // not in the table becomes 0.
    const auto* effect = std::ranges::find(EFFECTS, move.effect, &Effect::later);
    return effect == std::end(EFFECTS)                     ? 0
           : move.chance >= OFTEN && effect->now_often > 0 ? effect->now_often
                                                           : effect->now;
}

/// What the first and the last machine teach everywhere.
constexpr int FIRST_MACHINE = 5, LAST_MACHINE = 148;
// The 50 TMs, then the 5 HMs.
constexpr std::size_t MACHINES = 55;

} // namespace

std::vector<KitMove> read_first_moves(Gen1Kit& kit) {
    const MoveBook book = read_moves(kit);
    std::vector<KitMove> moves(MOVES);
    for (std::size_t i = 0; i < book.moves.size(); ++i) {
        // A number of 0 means that the move has no place among the older ones, so it is left out.
        if (const int number = first_move_number(static_cast<int>(i) + 1); number > 0) {
            KitMove& move = moves[static_cast<std::size_t>(number) - 1];
            // Several moves can lead to one number, as 6 and 168 both lead to 6. The first one
            // with a name keeps the place.
            move = move.name.empty() ? book.moves[i] : move;
        }
    }
    // Comes before the loop over the types, so that the moves filled in pass through it too.
    fill_free_numbers(moves);
    for (KitMove& move : moves) {
        move.type = move.type == STEEL || move.type == DARK ? NORMAL : move.type;
    }
    return moves;
}

void Gen1Topics::write_moves(Gen1Kit& kit) {
    const MoveBook book = read_moves(kit);
    const std::vector<KitMove> moves = read_first_moves(kit);
    kit.expect_text("first_move", moves.front().name);
    kit.expect_text("last_move", moves.back().name);

    KitBlock names, data;
    for (int number = 1; const KitMove& move : moves) {
        names.add(kit.string(move.name));
        // Accuracy goes from percent to a byte, rounded down: 100 becomes 255 and 70 becomes 178.
        // Each row begins with the move's own number.
        data.add({number++, effect_of(move), move.power, move.type, move.accuracy * 255 / 100,
                  move.uses});
    }
    kit.place("@move_names", std::move(names));
    kit.place("@moves", std::move(data));

    Bytes machines;
    for (std::size_t i = 0; i < MACHINES; ++i) {
        constexpr int PLAIN = 33;
        // A machine whose move has no older number teaches move 33 instead.
        const int number = first_move_number(book.machines[i]);
        machines.push_back(static_cast<std::uint8_t>(number > 0 ? number : PLAIN));
    }
    // Set after the loop, so these two hold whatever the book says.
    machines.front() = FIRST_MACHINE;
    machines.back() = LAST_MACHINE;
    kit.place("@tmhm_moves", std::move(machines));
}

} // namespace tavrel

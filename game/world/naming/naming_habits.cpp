/*
 * Holds two constant sets of naming rules and picks one by the generation of the game data.
 * Keyboard, name menu and blank check read their differences from the set.
 */
#include "game/world/naming/naming_habits.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

std::string decode_gen2(ByteView codes, std::int64_t offset, std::int64_t limit) {
    return Gen2Text::decode(codes, offset, limit);
}

// The first generation uses this one pair of tables for all kinds of names.
constexpr NamingHabits::Letters LETTERS = {Gen1Layout::ALPHABET_UPPER, Gen1Layout::ALPHABET_LOWER};

constexpr NamingHabits FIRST_GENERATION = {
    .letters = {{LETTERS, LETTERS, LETTERS, LETTERS}},
    .player_length = 7,
    .letter_width = 1,
    .last_row_has_words = false,
    .entry_has_marks = false,
    .start_ends_at_once = true,
    .blanks_make_no_name = false,
    .decode = [](ByteView codes, std::int64_t offset,
                 std::int64_t limit) { return Gen1Text::decode(codes, offset, limit); },
    .cartridge_proposes = true,
    .title_indent = 3,
};

// Letters are two codes apart in a row here, so column 3 reads code 6. The pairs stand in the
// order of the keyboard's kinds, which index them.
constexpr NamingHabits SECOND_GENERATION = {
    .letters = {{{2, 0}, {2, 0}, {3, 1}, {4, 5}}},
    .player_length = 10,
    .letter_width = 2,
    .last_row_has_words = true,
    .entry_has_marks = true,
    .start_ends_at_once = false,
    .blanks_make_no_name = true,
    .decode = decode_gen2,
    .cartridge_proposes = false,
    .title_indent = 2,
};

} // namespace

// Whatever is not GEN1 gets the second set. Both are constants, so the reference may be kept.
const NamingHabits& NamingHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel

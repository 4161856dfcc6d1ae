#pragma once

#include <array>
#include <string>

#include "game/core/bytes.h"

namespace tavrel {

class GameData;

/// In what the two generations differ when somebody or something gets a name.
struct NamingHabits {
    static const NamingHabits& of(const GameData& data);

    // The keyboard, for players, creatures, boxes and letters.

    /// Its letters: numbers of the cartridge's tables.
    struct Letters {
        int upper, lower;
    };
    std::array<Letters, 4> letters;
    int player_length;

    int letter_width;         ///< codes from one letter of a row to the next
    bool last_row_has_words;  ///< for case, deletion and end; otherwise it only changes the case
    bool entry_has_marks;     ///< for the cursor and each free place
    bool start_ends_at_once;  ///< otherwise the cursor goes to the end
    bool blanks_make_no_name; ///< but stand for the usual one
    std::string (*decode)(ByteView codes, std::int64_t offset, std::int64_t limit);

    // What the professor proposes.

    bool cartridge_proposes; ///< names that stand in a table of its own
    int title_indent;        ///< of their menu
};

} // namespace tavrel

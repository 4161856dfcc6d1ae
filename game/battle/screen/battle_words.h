#pragma once

#include <array>
#include <string_view>

namespace tavrel {

class GameData;

/// What a battle says in each generation where the words stand in the program.
///
/// The second generation's cartridges have most of their texts under labels, which
/// Gen2BattleTexts looks up; the first has none.
struct BattleWords {
    static const BattleWords& of(const GameData& data);

    bool labelled; ///< most texts are the cartridge's, by a label

    // Meeting.
    std::string_view hooked, challenge, sent_out;
    std::array<std::string_view, 4> send_out, withdraw; ///< by how the foe does

    // Stats.
    std::array<std::string_view, 8> stats;
    std::string_view rose, rose_far, fell, fell_far;

    // Menus.
    std::string_view bag, which_pp;
    std::string_view about_to_change, already_out, fainted_refuses;

    // Items.
    std::string_view used_item, shared_experience; ///< the latter empty: as always
    std::string_view healed, revived, came_to_its_senses, well;
    std::string_view unpoisoned, unburned, defrosted, woken, unparalysed;

    // Catching.
    std::string_view box_full, caught, new_page;
    std::array<std::string_view, 4> broke_free; ///< by how often the ball has wobbled
};

} // namespace tavrel

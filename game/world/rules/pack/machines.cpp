#include "game/world/rules/pack/machines.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2WorldTMHM {

namespace {

int machine_count(const GameData& data) {
    return static_cast<int>(data.moves().tmhm_moves().size());
}

} // namespace

bool is_tm_hm(int item, int generation) {
    return generation == 1 ? Gen1Layout::machine_number(item) != 0
                           : item >= Gen2Layout::ITEM_TM01 && item <= Gen2Layout::ITEM_BYTE_MAX;
}

bool is_hm(int item, int generation) {
    return generation == 1 ? Gen1Layout::is_hm_item(item)
                           : item >= Gen2Layout::ITEM_HM01 && item <= Gen2Layout::ITEM_BYTE_MAX;
}

int number_for_item(const GameData& data, int item) {
    return data.generation() == 1 ? Gen1Layout::machine_number(item)
                                  : Gen2Layout::tmhm_number_for_item(item, machine_count(data));
}

int item_for_number(const GameData& data, int number) {
    return data.generation() == 1 ? Gen1Layout::machine_item(number)
                                  : Gen2Layout::item_for_tmhm_number(number, machine_count(data));
}

int move_for_item(const GameData& data, int item) {
    const int number = number_for_item(data, item);
    return number > 0 ? data.moves().tmhm_move(number) : 0;
}

bool can_learn(const GameData& data, int species, int move) {
    const int machine = data.moves().tmhm_number_for_move(move);
    return machine > 0 && data.creatures().species(species).learns_machine(machine);
}

bool knows_hm_move(const GameData& data, std::span<const int> moves) {
    return std::ranges::any_of(moves, [&](int move) {
        const int machine = move > 0 ? data.moves().tmhm_number_for_move(move) : 0;
        return machine > 0 && is_hm(item_for_number(data, machine), data.generation());
    });
}

std::string teach_prompt(const GameData& data, int item) {
    using namespace Gen2TextStream;
    const int move = move_for_item(data, item);
    if (move == 0) {
        return {};
    }
    const std::string name = data.moves().move(move).name;
    const std::string stop = data.generation() == 1 ? "!" : ".";
    std::string text = "Booted up ";
    text += is_hm(item, data.generation()) ? "an HM" : "a TM";
    text += stop;
    text += PROMPT_BREAK;
    text += "It contained\n" + name + stop;
    text += PAGE_BREAK;
    return text + "Teach " + name + "\nto a #MON?";
}

std::string not_compatible_text(std::string_view creature, std::string_view move, int generation) {
    using namespace Gen2TextStream;
    const std::string who(creature), what(move);
    if (generation != 1) {
        return what + " is not compatible with " + who + ". It can't learn " + what + ".";
    }
    std::string text = who + " is not\ncompatible with";
    text += SCROLL_BREAK;
    text += what + ".";
    text += PAGE_BREAK;
    return text + "It can't learn\n" + what + ".";
}

std::string knows_move_text(std::string_view creature, std::string_view move, int generation) {
    const std::string who(creature), what(move);
    return generation == 1 ? who + " knows\n" + what + "!" : who + " knows " + what + ".";
}

} // namespace tavrel::Gen2WorldTMHM

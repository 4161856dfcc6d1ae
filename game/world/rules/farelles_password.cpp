/*
 * Turns a password number into the three words of its category and the index of the one that is
 * meant. The upper half picks a row of CATEGORIES, whose kind tells word() where in the game data
 * the names are looked up, and the lower four bits pick the word. Both halves are brought into
 * range before use, so an odd number still gives a full result.
 */
#include "game/world/rules/farelles_password.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"

namespace tavrel {

namespace {

enum class Kind { SPECIES, ITEM, MOVE, LANDMARK, TYPE, STATION };

struct Category {
    Kind kind;
    int width;
    std::array<int, 3> values;
};
// A row is found by its place, so inserting or reordering rows changes what an existing password
// means.
constexpr Category CATEGORIES[] = {
    {Kind::SPECIES, 10, {155, 158, 152}}, {Kind::ITEM, 12, {46, 47, 48}},
    {Kind::ITEM, 12, {18, 9, 13}},        {Kind::ITEM, 12, {5, 4, 2}},
    {Kind::SPECIES, 10, {25, 19, 74}},    {Kind::SPECIES, 10, {163, 167, 96}},
    {Kind::LANDMARK, 16, {1, 3, 12}},     {Kind::TYPE, 6, {2, 7, 22}},
    {Kind::MOVE, 12, {33, 45, 189}},      {Kind::ITEM, 12, {49, 51, 52}},
    {Kind::STATION, 13, {0, 1, 2}},
};
// The values of the STATION row index this array directly and must stay below its length.
constexpr std::string_view STATIONS[] = {"#MON Talk", "#MON Music", "Lucky Channel"};

std::string word(const GameData& data, Kind kind, int value) {
    switch (kind) {
        case Kind::SPECIES:
            return data.creatures().species(value).name;
        case Kind::ITEM:
            return data.items().item(value).name;
        case Kind::MOVE:
            return data.moves().move(value).name;
        case Kind::LANDMARK:
            return data.town_map().landmark_name(value);
        case Kind::TYPE:
            return data.types().type(value).name;
        case Kind::STATION:
            return std::string(STATIONS[value]);
    }
    return {};
}

} // namespace

FarellesPassword farelles_password(const GameData& data, int password) {
    const int last = static_cast<int>(std::size(CATEGORIES)) - 1;
    // 0x42 gives row 4, the species 25, 19 and 74, and word 2, which is species 74. From 0xB0 on,
    // the row is held at the last one, 10.
    const Category& category = CATEGORIES[std::clamp(password >> 4, 0, last)];
    FarellesPassword result{.width = category.width};
    // A lower half of 3 to 15 becomes 2, so that it stays a valid index into the words.
    result.meant = std::min<std::size_t>(password & 0xF, result.words.size() - 1);
    for (std::size_t i = 0; i < result.words.size(); ++i) {
        result.words[i] = word(data, category.kind, category.values[i]);
    }
    return result;
}

} // namespace tavrel

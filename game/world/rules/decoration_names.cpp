/*
 * Builds a decoration's name from its row: the type decides whether the row's number picks a name
 * part or a species, and which fixed part is joined to it.
 */
#include "game/world/rules/decoration_names.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"

namespace tavrel {

std::string decoration_name(const GameData& data, int decoration) {
    enum Type { PLANT = 1, BED, CARPET, POSTER, DOLL, BIG_DOLL };
    // The values run on from 13, so NAME_BIG is 17.
    enum Part { NAME_BED = 13, NAME_CARPET, NAME_POSTER, NAME_DOLL, NAME_BIG };

    const Record& row = data.household().decoration(decoration);
    const int name = small_int_of(row, "name");
    const auto part = [&data](int index) { return data.household().decoration_name_part(index); };
    // Called only for posters and dolls, since for the other types the same number is no species.
    const auto species = [&data, name] { return data.creatures().species(name).name; };
    switch (small_int_of(row, "type")) {
        case PLANT:
            return part(name);
        case BED:
            return part(name) + part(NAME_BED);
        case CARPET:
            return part(name) + part(NAME_CARPET);
        case POSTER:
            return species() + part(NAME_POSTER);
        case DOLL:
            return species() + part(NAME_DOLL);
        case BIG_DOLL:
            return part(NAME_BIG) + species();
        default:
            return {};
    }
}

} // namespace tavrel

/*
 * Searches the party summary for a move and lays the summary out as a record for mods. The members
 * are turned from rows into columns, one list for each field, while the boxed creatures and the
 * companion get entries of their own.
 */
#include "game/world/state/party_summary.h"

#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel {

// Scripts and the cartridge layout must agree on the egg's number; the build stops if either is
// changed alone.
static_assert(PartySummary::SPECIES_EGG == Gen2Layout::EGG_SPECIES);

int PartySummary::slot_with_move(int move) const {
    for (int slot = 0; slot < count(); ++slot) {
        if (members[slot].knows(move)) {
            return slot;
        }
    }
    return -1;
}

Record PartySummary::to_record() const {
    // Takes a pointer to a field and collects that field from every row in order. Position 2 in
    // each member column therefore means the same third member.
    const auto column = [](const auto& rows, auto field) {
        List list;
        for (const auto& row : rows) {
            list.push_back(Value(row.*field));
        }
        return list;
    };
    List moves;
    for (const Member& member : members) {
        // Each member adds a list, even an empty one, which keeps this column in step with the
        // others.
        moves.push_back(List(member.moves.begin(), member.moves.end()));
    }
    Record starter{{"alive", companion.alive},
                   {"surfing", companion.surfing},
                   {"asleep", companion.asleep},
                   {"ailing", companion.ailing}};
    // Without a companion slot the key is absent rather than -1, so a reader has to test for it.
    if (companion.slot >= 0) {
        starter["slot"] = companion.slot;
    }
    // An empty party gives empty columns, a true `lead_fainted` and a `second_species` of 0. The
    // stored columns match each other by position, not the member columns.
    return {{"count", count()},
            {"vellrus", vellrus},
            {"species", column(members, &Member::species)},
            {"moves", std::move(moves)},
            {"names", column(members, &Member::name)},
            {"eggs", column(members, &Member::egg)},
            {"fainted", column(members, &Member::fainted)},
            {"lead_fainted", lead_fainted()},
            {"second_species", second_species()},
            {"storage_full", storage_full},
            {"box_free_space", box_free_space},
            {"happiness", column(members, &Member::happiness)},
            {"own_ot", column(members, &Member::own_ot)},
            {"owned_species", List(owned_species.begin(), owned_species.end())},
            {"held_items", column(members, &Member::held_item)},
            {"levels", column(members, &Member::level)},
            {"id_numbers", column(members, &Member::id_number)},
            {"stored_id_numbers", column(stored, &Stored::id_number)},
            {"stored_species", column(stored, &Stored::species)},
            {"starter_zumbrel", std::move(starter)}};
}

} // namespace tavrel

/*
 * Boils a save down to the plain values that the overworld and its scripts read, without changing
 * it. summary_of() goes over the party and the boxes once and gathers members, owned species,
 * storage and the walking companion; choice_of() describes a single member in more detail. Both
 * hand out copies, so a summary is out of date as soon as the party changes and has to be built
 * again.
 */
#include "game/world/hosts/save_summary.h"

#include <set>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"

namespace tavrel {

namespace {

// Hides what is inside an egg. Boxed creatures and the player's choice go through this, while
// member_of() keeps the real species and sets a flag beside it.
int script_species(const Gen2SaveMon& mon) {
    return mon.is_egg ? PartySummary::SPECIES_EGG : mon.species;
}

PartySummary::Member member_of(const GameData& data, const Gen2SaveData& save,
                               const Gen2SaveMon& mon) {
    PartySummary::Member member{.species = mon.species,
                                .name = display_name(mon, data),
                                .level = mon.level,
                                .moves = {},
                                .held_item = mon.item,
                                .happiness = mon.happiness,
                                .id_number = mon.ot_id,
                                .own_ot = mon.ot_id == save.player_id,
                                .egg = mon.is_egg,
                                .fainted = mon.hp <= 0};
    // Empty move slots are left out and the rest close up, so a position here is not a move slot:
    // 33, 0, 45, 0 becomes 33, 45.
    std::ranges::copy_if(mon.moves, std::back_inserter(member.moves),
                         [](int move) { return move != 0; });
    return member;
}

std::vector<int> owned_species(const Gen2SaveData& save) {
    // The set drops duplicates and sorts, so the list comes out in rising order with each species
    // once.
    std::set<int> species;
    const auto add = [&](const Gen2SaveMon& mon) {
        if (SaveBattleAdapter::is_own_mon(save, mon)) {
            species.insert(mon.species);
        }
    };
    std::ranges::for_each(save.party, add);
    for (const Gen2SaveBox& box : save.boxes) {
        std::ranges::for_each(box.mons, add);
    }
    return {species.begin(), species.end()};
}

PartySummary::Companion companion_of(const GameData& data, const Gen2SaveData& save) {
    PartySummary::Companion companion;
    for (int index = 0; index < static_cast<int>(save.party.size()); ++index) {
        const Gen2SaveMon& mon = save.party[index];
        // Looked for in every member, whether or not it is the one that walks along, which is why
        // the loop does not stop at the companion.
        companion.surfing |= mon.species == Gen2Layout::SPECIES_ZUMBREL &&
                             std::ranges::count(mon.moves, Gen2Layout::MOVE_SURF) > 0;
        // The test on slot keeps the first match; later ones do not overwrite it.
        if (companion.slot < 0 && SaveBattleAdapter::is_walking_companion(data, save, mon)) {
            companion.slot = index;
            companion.alive = mon.hp > 0;
            companion.asleep = Gen2Status::is_asleep(mon.status);
            companion.ailing = mon.status != 0;
        }
    }
    return companion;
}

} // namespace

PartySummary summary_of(const GameData& data, const Gen2SaveData& save) {
    PartySummary summary;
    for (const Gen2SaveMon& mon : save.party) {
        summary.members.push_back(member_of(data, save, mon));
        // The low four bits decide: 0x13 counts, 0x10 does not.
        summary.vellrus |= (mon.vellrus & 0x0F) != 0;
    }
    // Both have to hold: a full party with a box slot left to deposit into is not full storage.
    summary.storage_full = save.party.size() >= Gen2SaveData::MAX_PARTY && !save.deposit_box_slot();
    summary.box_free_space = save.box_free_space();
    // With an empty party the list stays empty, even if the boxes hold creatures.
    if (!save.party.empty()) {
        summary.owned_species = owned_species(save);
    }
    // Keeps the order of lucky_number_boxes(), so creatures from the current box come first in
    // `stored`.
    for (const int box : lucky_number_boxes(save, data.is_quenloe_profile())) {
        for (const Gen2SaveMon& mon : save.boxes[box].mons) {
            summary.stored.push_back({mon.ot_id, script_species(mon)});
        }
    }
    summary.companion = companion_of(data, save);
    return summary;
}

PartyChoice choice_of(const GameData& data, const Gen2SaveData& save, int party_index) {
    PartyChoice choice;
    // An index outside the party gives -1 and leaves the other fields at their defaults,
    // party_fainted included.
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        choice.party_index = -1;
        return choice;
    }
    const Gen2SaveMon& mon = save.party[party_index];
    choice.party_index = party_index;
    choice.species = script_species(mon);
    choice.species_name = species_name(mon, data);
    choice.nickname = display_name(mon, data);
    choice.dvs = mon.dvs;
    choice.ot_id = mon.ot_id;
    choice.original_trainer = mon.original_trainer;
    choice.happiness = mon.happiness;
    choice.item = mon.item;
    choice.level = mon.level;
    choice.caught_level = mon.caught_level;
    choice.caught_time = mon.caught_time;
    choice.caught_gender = mon.caught_gender;
    choice.caught_location = mon.caught_location;
    choice.fainted = mon.hp <= 0;
    if (mon.mail) {
        // The message is copied only from a member that carries mail; otherwise it stays empty.
        const auto& message = mon.mail->message;
        choice.mail_message.assign(message.begin(), message.end());
    }
    // Covers the whole party in its order, the chosen member included, so party_index can be used
    // on this list too.
    for (const Gen2SaveMon& member : save.party) {
        choice.party_fainted.push_back(member.hp <= 0);
    }
    return choice;
}

std::vector<int> lucky_number_boxes(const Gen2SaveData& save, bool quenloe) {
    constexpr int FIRST_EDITIONS = 9;
    std::vector<int> boxes{save.current_box};
    // With box 3 current and no quenloe the order is 3, 0, 1, 2, 4 to 8. The current box is listed
    // even beyond that range: 12 gives 12 and then 0 to 8.
    for (int box = 0; box < (quenloe ? Gen2SaveData::BOX_COUNT : FIRST_EDITIONS); ++box) {
        if (box != save.current_box) {
            boxes.push_back(box);
        }
    }
    return boxes;
}

} // namespace tavrel

#pragma once

#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a dump says of its trainers, for the import and for its checks.
namespace tavrel::Gen2Import {

struct PartyMember {
    int level = 0, species = 0;
    int item = 0;           ///< 0 also where the party has no items
    std::vector<int> moves; ///< four, of which some may be 0; none where the party has no moves
};

struct Trainer {
    std::string name;
    int type = 0; ///< of the party: TRAINER_MON_NORMAL and so on
    std::vector<PartyMember> party;
};

/// The trainers of each class, class 1 first. The first fault anywhere leaves no class at all.
struct TrainerParties : Result {
    std::vector<std::vector<Trainer>> classes;
    int total = 0;
};
TrainerParties read_trainer_parties(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

struct ClassAttributes {
    int item1 = 0, item2 = 0, base_reward = 0, ai_move_weights = 0, ai_item_switch = 0;

    bool operator==(const ClassAttributes&) const = default;
};
ClassAttributes read_trainer_attributes(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                                        int trainer_class);

int read_trainer_dvs(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                     int trainer_class);

} // namespace tavrel::Gen2Import

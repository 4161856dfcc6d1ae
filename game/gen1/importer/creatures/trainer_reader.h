#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Trainers of the first generation, for their import and its checks. Lists have an entry for each
/// class, class 1 first.
namespace tavrel::Gen1Import {

using Gen1Layout::LayoutProfile;

struct PartyMember {
    int level = 0, species = 0; ///< in the order of the creature index; 0 for no species
    bool operator==(const PartyMember&) const = default;
};

struct TrainerParty {
    std::vector<PartyMember> members;
    bool has_levels = false; ///< each member its own: only such a party knows special moves
    List special_moves;      ///< as the game reads them
};

/// The parties of every class, with their special moves.
std::vector<std::vector<TrainerParty>> read_trainer_parties(const RomFile& rom,
                                                            const LayoutProfile& layout);

/// The layers by which a class chooses its moves.
std::vector<Bytes> read_move_choices(const RomFile& rom, const LayoutProfile& layout);

/// How often a class acts, and how; no name for a routine that nobody knows.
struct TrainerAi {
    int count = 0;
    std::string_view routine;
};
std::vector<TrainerAi> read_trainer_ai(const RomFile& rom, const LayoutProfile& layout);

/// Numbers of classes up to the end byte.
std::vector<int> read_class_list(const RomFile& rom, int offset);

} // namespace tavrel::Gen1Import

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/data/records/gen2_save_mon.h"
#include "game/save/battery/gen1_sram_context.h"
#include "game/save/hall_of_fame.h"

namespace tavrel {

/// Creatures, their lists and the hall of fame in a first-generation battery file.
///
/// The cartridge has one special stat where we have two. Whatever already reads back equal is left
/// alone when writing, and with it the bytes that no reader understands.
namespace Gen1SramMons {

/// A list: a count, the species with an end mark, records, trainers' names, nicknames. Members of
/// the party have longer records than those in boxes.
struct ListForm {
    int capacity;
    int record_size;
    bool party;

    int record(int at, int index) const;
    int trainer(int at, int index) const;
    int nickname(int at, int index) const;
    int size() const; ///< bytes
};
inline constexpr ListForm PARTY{6, 44, true}, BOX{20, 33, false};

std::string read_name(const Gen1SramContext& context, int at);
void write_name(Gen1SramContext& context, int at, const std::string& name);

/// One creature without its names; nothing after a refusal.
std::optional<Gen2SaveMon> read_mon(Gen1SramContext& context, int at, const ListForm& form);
void write_mon(Gen1SramContext& context, int at, const ListForm& form, const Gen2SaveMon& mon);

std::vector<Gen2SaveMon> read_list(Gen1SramContext& context, int at, const ListForm& form);
void write_list(Gen1SramContext& context, int at, const ListForm& form,
                const std::vector<Gen2SaveMon>& mons);

/// `wins` is how often the player has won in all: the file keeps the last 50 teams.
HallOfFame read_hall(Gen1SramContext& context, int at, int wins);
void write_hall(Gen1SramContext& context, int at, int wins, const HallOfFame& teams);

} // namespace Gen1SramMons

} // namespace tavrel

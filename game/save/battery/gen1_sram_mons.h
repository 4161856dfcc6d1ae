#pragma once

#include <string>

#include "game/save/battery/gen1_sram_context.h"
#include "game/save/battery/sram_mons.h"
#include "game/save/hall_of_fame.h"

namespace tavrel {

/// How the first generation writes a creature: 33 bytes, and in the party 11 more. The cartridge
/// has one special stat where we have two.
class Gen1MonForm final : public SramMonForm {
public:
    static constexpr int BOX_MON_SIZE = 33, PARTY_MON_SIZE = 44;

    Gen1MonForm(const GameData& data, bool party) : data_(data), party_(party) {}

    Gen2SaveMon read(const SramBytes& file, int record, int listed) const override;
    void write(SramBytes& file, int record, const Gen2SaveMon& mon) const override;
    int listed(const Gen2SaveMon& mon) const override;
    std::string name(const SramBytes& file, int at) const override;

private:
    Bytes encode(const std::string& text) const override;
    std::string_view character(int code) const override;

    const GameData& data_;
    const bool party_;
};

/// Lists of creatures and the hall of fame in a first-generation battery file.
namespace Gen1SramMons {

/// What this place holds. Whom nobody can name is noted in the context as left out.
std::vector<Gen2SaveMon> read_party(Gen1SramContext& context, int at);
std::vector<Gen2SaveMon> read_box(Gen1SramContext& context, int at, int box);

void write_party(Gen1SramContext& context, int at, const std::vector<Gen2SaveMon>& mons);
void write_box(Gen1SramContext& context, int at, const std::vector<Gen2SaveMon>& mons);
inline constexpr int BOX_SIZE = 1122;

/// `wins` is how often the player has won in all: the file keeps the last 50 teams.
HallOfFame read_hall(Gen1SramContext& context, int at, int wins);

/// Teams that are as the file has them, by their wins, keep their bytes.
void write_hall(Gen1SramContext& context, int at, int wins_before, const HallOfFame& teams);

/// What the file tells of both is the same: it knows neither trainers nor DVs.
bool reads_the_same(const HallOfFameTeam& a, const HallOfFameTeam& b);

} // namespace Gen1SramMons

} // namespace tavrel

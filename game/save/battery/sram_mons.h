#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/gen2_save_mon.h"
#include "game/save/battery/sram_bytes.h"

namespace tavrel {

class GameData;

/// Where a battery file of either generation lists creatures: a count, their species with an end
/// mark, records, trainers' names, nicknames.
struct SramMonList {
    static constexpr int NAME_LENGTH = Gen2MonBytes::MON_NAME_LENGTH, END = 255;

    int at, capacity, record_size;

    constexpr int species(int index) const { return at + 1 + index; }
    constexpr int record(int index) const { return species(capacity + 1) + index * record_size; }
    constexpr int trainer(int index) const { return record(capacity) + index * NAME_LENGTH; }
    constexpr int nickname(int index) const { return trainer(capacity) + index * NAME_LENGTH; }
    constexpr int size() const { return nickname(capacity) - at; }
};

/// How a generation writes a creature and the names of a list.
class SramMonForm {
public:
    virtual ~SramMonForm() = default;

    /// The creature of a record without its names, as it stands there. `listed` is what the list
    /// calls it, in case the record names nobody.
    virtual Gen2SaveMon read(const SramBytes& file, int record, int listed) const = 0;
    virtual void write(SramBytes& file, int record, const Gen2SaveMon& mon) const = 0;
    virtual int listed(const Gen2SaveMon& mon) const = 0;

    virtual std::string name(const SramBytes& file, int at) const = 0;

    /// Writes a name unless it stands there already.
    void put_name(SramBytes& file, int at, const std::string& name) const;

protected:
    virtual Bytes encode(const std::string& text) const = 0;
    virtual std::string_view character(int code) const = 0;
};

/// Those who were read, and the places of those whom nobody can name.
struct SramMons {
    std::vector<Gen2SaveMon> mons;
    std::vector<int> places, nameless;
};

/// A list that counts more than it has room for is read as far as it goes.
SramMons read_mons(const SramBytes& file, const SramMonList& list, const SramMonForm& form,
                   const GameData& data);

/// Whoever is as the file has him keeps his record, byte for byte, wherever he stands now; so does
/// a whole list in which nobody has changed. Whoever has no trainer belongs to the player.
void write_mons(SramBytes& file, const SramMonList& list, const SramMonForm& form,
                const GameData& data, const std::vector<Gen2SaveMon>& mons,
                const std::string& player);

/// Whether both are the same but for their letters, which lie elsewhere in a battery file.
bool reads_the_same(Gen2SaveMon a, Gen2SaveMon b);

/// "Nobody can name the Mirelk at places 1 and 4 of box 3."; empty if there is none.
std::string told_of_nameless(const std::vector<int>& places, const std::string& where);

// Cartridges hold what no rule foresees: whoever has played for twenty years has traded with
// strangers and tried every trick. What the game cannot use is set right.

/// The creature, able to play; nothing if nobody can name its species.
std::optional<Gen2SaveMon> mended(Gen2SaveMon mon, const GameData& data);

/// As much of the name as fits; "PLAYER" for an empty one.
std::string mended_player_name(std::string name);

} // namespace tavrel

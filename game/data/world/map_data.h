#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/place_table.h"
#include "game/data/records/gen2_world_map.h"

namespace tavrel {

struct DecodedText;
struct TextContext;

/// A script that maps call by its number.
struct StandardScript {
    int bank = -1, address = -1;
    ByteView data;
};

/// The maps of the first two generations, and the byte code that runs on them, found by its place
/// in the cartridge. The third generation has Gen3FieldData instead.
///
/// Groups and maps count from 1 in the second generation; the first has one group, 0, and its maps
/// count from 0.
class MapData : GameTopic {
public:
    explicit MapData(const GameData& data);

    int map_count() const; ///< of any generation

    /// In the order of the cartridge.
    const std::vector<Gen2WorldMap>& world_maps() const;

    /// Null for a map that does not exist.
    const Gen2WorldMap* world_map(int group, int number) const;
    const Gen2WorldMap* world_map_named(std::string_view name) const;

    /// First generation: whether an object that scripts show and hide stands there at the start.
    bool gen1_toggle_on(int toggle) const;

    /// The pointer_key() of everything that is run as a script, sorted. Data that map events point
    /// at is left out.
    std::vector<std::string> world_script_keys() const;

    ByteView world_script(int bank, int address) const;

    /// The same, or what is left of the script that the address lies in; of several the longest.
    ByteView world_script_at(int bank, int address) const;

    std::optional<StandardScript> world_standard_script(int index) const;

    ByteView world_text(int bank, int address) const;

    /// The text made ready for display, in a mod's words if it has some.
    DecodedText world_text_string(int bank, int address) const;
    DecodedText world_text_string(int bank, int address, const TextContext& context) const;

    ByteView world_movement(int bank, int address) const;
    const Record& world_command_queue(int bank, int address) const;

private:
    struct Maps {
        std::vector<Gen2WorldMap> all;
        std::map<std::pair<int, int>, std::size_t> places; ///< by group and number
        std::map<std::string, std::size_t, std::less<>> names;
        std::unordered_map<int, bool> toggles;
    };
    struct ScriptPlace {
        int address = 0;
        ByteView data;

        /// Of this script and those before it the one that reaches farthest.
        int far_address = 0;
        ByteView far_data;
    };
    using Bank = std::vector<ScriptPlace>; ///< by address

    const Maps& maps() const;
    const std::unordered_map<int, Bank>& banks() const;

    PlaceTable scripts_, texts_, movements_, command_queues_;
    mutable std::optional<Maps> maps_;
    mutable std::optional<std::unordered_map<int, Bank>> banks_;
};

} // namespace tavrel

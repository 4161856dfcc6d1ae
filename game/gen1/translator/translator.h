#pragma once

#include <bitset>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/nodes/script_node.h"
#include "game/gen1/translator/walk_log.h"
#include "game/rom/rom_file.h"

namespace tavrel {

namespace Gen1Translator {
struct ScriptNames;
struct Site;
struct WalkContext;
using MetAddresses = std::bitset<0x10000>;

/// What somebody knows before a script is read.
struct KnownValues {
    std::map<int, int> memory; ///< bytes by address
    std::optional<int> map_text, hidden_argument, cur_map;
    bool behind_text = false; ///< the code goes on a text, and may hand over another one
};

/// The number that a script gives to the state byte of its own map. Whoever reads the map puts the
/// right one in once it is known.
inline constexpr int OWN_STATE = -1;
void bind_own_state(const NodeList& nodes, int byte);

/// Bytes of a movement of the walking companion, up to and with its end; empty when it is none.
List zumbrel_movement(const RomFile& rom, int offset);

} // namespace Gen1Translator

/// Turns the machine code of the first generation's map scripts into script nodes: what the player
/// would see of it. It never runs the code. Routines and bytes are known by where they lie in the
/// edition; what cannot be read is refused, and a script that is refused stays out.
///
/// Make one for a dump and keep it while that is read.
class ScriptTranslator {
public:
    using KnownValues = Gen1Translator::KnownValues;
    using WalkLog = Gen1Translator::WalkLog;

    ScriptTranslator(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);
    ~ScriptTranslator();

    const RomFile& rom;
    const Gen1Layout::LayoutProfile& layout;

    /// Names what is read from now on: the map, and which of its scripts.
    void label(int map, std::string row);
    void label(std::string row);

    /// Where refusals are written down from now on; null for nowhere.
    WalkLog* log = nullptr;

    /// The nodes of a script. With a mask the map has just been entered, with these bits set.
    NodeList translate(int bank, int address, const KnownValues& known = {}, int load_mask = 0);

    /// The same, but nothing for a script that is refused: others may do nothing at all.
    std::optional<NodeList> try_translate(int bank, int address, const KnownValues& known = {},
                                          int load_mask = 0);

    /// Writes down that a whole script gave nothing.
    void log_empty(int offset);

    /// The text under a number that all maps share, with the code that may follow it. Empty when it
    /// cannot be read.
    NodeList shared_text(int bank, int number);

    /// Whether any script so far has named an address.
    bool has_met(int address) const;

private:
    Gen1Translator::WalkContext context(int bank, int load_mask);

    std::unique_ptr<Gen1Translator::ScriptNames> names_;
    std::unique_ptr<Gen1Translator::Site> site_;
    std::unique_ptr<Gen1Translator::MetAddresses> met_;
};

} // namespace tavrel

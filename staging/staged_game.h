#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/game_data.h"
#include "game/mods/host/mod_host.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/overworld/overworld.h"
#include "game/world/screen/world_stage.h"
#include "journey/journey.h"

namespace tavrel {

/// A game that stands in whatever situation one wants to look at:
///
///     StagedGame game(data, library, sound);
///     game.begin();
///     game.show("surf_use");     // the party offers SURF, and it is chosen
///     game.show("surf_use");     // what was said about it has been read
///     game.journey.screen().frame({160, 144});
///
/// It plays with two creatures of its own and writes no save. What cannot be staged on this
/// cartridge, or here, leaves a note: see last_note().
class StagedGame {
public:
    /// The library is the one that has opened the data.
    StagedGame(std::shared_ptr<const GameData> data, GameLibrary& library, SoundPort& heard);
    ~StagedGame() { journey.end(); } // before its mods go

    /// A new game at a place like "24/4 9 14"; nothing stands for a shore where something lives.
    Result begin(const std::string& place = {});

    /// Fails only for a name that there isn't.
    Result show(std::string_view situation, const std::vector<std::string>& with = {});

    /// What the last show() could not do, or has done; empty for nothing to tell.
    std::string last_note();

    Journey journey; ///< whose game it is

    // For the situations

    /// How often this situation has been staged in a row, from 1.
    int times() const { return times_; }

    WorldStage& stage() { return journey.screen().stage(); }
    Overworld& world() { return stage().world; }
    Gen2WorldState& state() { return *world().state; }
    Gen2SaveData& save() { return *stage().save(); }
    Gen2SaveMon& member(std::size_t index) { return save().party[index]; }
    const GameData& data() { return stage().data; }

    /// Some situations look for other things on these cartridges.
    bool first_generation() { return data().generation() == RomRegistry::GEN1; }

    void frames(int count);
    bool wait(const std::function<bool()>& happened, int most = 1200); ///< whether it did
    void press(Button button, int times = 1); ///< with the time that menus take to answer
    void end_fades();

    void note(const std::string& text) { stage().note(text); }
    bool has_party(const char* otherwise, std::size_t members = 1); ///< notes it if not

    /// So many of an item are in the pack, whatever there was.
    void own(int item, int count = 1);

    /// The mod that stands in for all others brings something along.
    Value ask_mod(const std::string& operation, const ModArguments& with = {});

private:
    const std::string id_; ///< the edition's
    Gen2ModHost mods_;
    std::string last_;
    int times_ = 0;
};

} // namespace tavrel

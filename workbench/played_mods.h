#pragma once

#include "game/mods/host/mod_host.h"
#include "services/game_runtime.h"
#include "test_game/test_services.h"
#include "workbench/command.h"

namespace tavrel::workbench {

/// The mods of the data folder, for commands that play: "--mods=" runs all, "--mods=a,b" some. They
/// live through the same as in the window.
class PlayedMods {
public:
    PlayedMods(const Call& call, TestServices& services, GameLibrary& library,
               const std::shared_ptr<const GameData>& data);

    Gen2ModHost host;
    const Services services; ///< with them

    /// Tells them of a new game. What is played then, as it would be read from its slot.
    std::shared_ptr<Gen2SaveData> begin(const std::shared_ptr<Gen2SaveData>& save);

    /// Adds what they said and what was refused to a command's answer.
    void tell(Record& answer) const;

private:
    /// The slot in which the game would be stored.
    struct Slot : SaveSlots {
        std::shared_ptr<Gen2SaveData> load(const std::string&, int) override {
            return std::make_shared<Gen2SaveData>(*stored);
        }
        std::shared_ptr<Gen2SaveData> stored;
    };

    const std::string game_;
    EditionFacts facts_;
    Slot slot_;
    App app_;
    std::optional<Gen2GameRuntime> session_; ///< none without mods
    List said_;
};

} // namespace tavrel::workbench

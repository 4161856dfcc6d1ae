#pragma once

#include "game/mods/host/mod_host.h"
#include "test_game/test_services.h"
#include "workbench/command.h"

namespace tavrel::workbench {

/// The mods of the data folder, for commands that play: "--mods=" runs all, "--mods=a,b" some.
class PlayedMods {
public:
    PlayedMods(const Call& call, TestServices& services, GameLibrary& library,
               const GameData& data);

    Gen2ModHost host;
    const Services services; ///< with them

    /// Adds what they said and what was refused to a command's answer.
    void tell(Record& answer) const;

private:
    const bool asked_;
    List said_;
};

} // namespace tavrel::workbench

#pragma once

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/game_data.h"
#include "game/main/program.h"
#include "game/world/screen/world_screen.h"

namespace tavrel {

class GameData;

/// The program, playing our country from a place on.
struct PlayedMap {
    explicit PlayedMap(const WorldStart& start) {
        built = build_world(program.services, {.data = country}, start);
        stage = built.stage.get();
        if (built) {
            program.app().change_screen(
                [this] { return std::make_unique<Gen2WorldScreen>(std::move(built.stage)); });
        }
    }

    const TemporaryFolder home;
    const Folders folders = home.folders();
    const EditionFacts facts{folders};
    GameLibrary library{folders, facts};
    const std::shared_ptr<const GameData> country =
        library.open_cache(imported_cartridge("quenloe"));
    Program program{Launch{}, folders};
    BuiltWorld built;            ///< which may have failed
    WorldStage* stage = nullptr; ///< the program's, from its next frame on
};

} // namespace tavrel

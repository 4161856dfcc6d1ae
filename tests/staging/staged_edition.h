#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <memory>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/game_data.h"
#include "game/rom/edition_facts.h"
#include "game/world/catalogue/catalog.h"
#include "test_game/test_services.h"

namespace tavrel {

/// Our country on the edition that the test is run for, to be staged.
class StagedEdition : public testing::TestWithParam<const char*> {
protected:
    const Folders folders{std::filesystem::path()};
    const EditionFacts facts{};
    GameLibrary library{folders, facts, world_catalogs()};
    std::shared_ptr<const GameData> data = library.open_cache(imported_cartridge(GetParam()));
    SilentPort silence;
};

} // namespace tavrel

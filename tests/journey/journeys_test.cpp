#include <filesystem>

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files.h"
#include "game/data/game_library.h"
#include "journey/journey.h"

namespace tavrel {
namespace {

/// Every text file beside this test is played from its first line to its last.
TEST(Journeys, EndWhereTheyShould) {
    const Folders folders{std::filesystem::path()};
    const EditionFacts facts;
    GameLibrary library(folders, facts);
    const std::shared_ptr<const GameData> data =
        library.open_cache(imported_cartridge(RomRegistry::QUENLOE));
    int played = 0;
    for (const auto& entry : std::filesystem::directory_iterator(TAVREL_JOURNEYS)) {
        if (entry.path().extension() == ".txt") {
            SCOPED_TRACE(entry.path().filename());
            const Result end = Journey(data).play(*read_text_file(entry.path()));
            EXPECT_TRUE(end.ok) << end.message;
            ++played;
        }
    }
    EXPECT_GT(played, 0);
}

} // namespace
} // namespace tavrel

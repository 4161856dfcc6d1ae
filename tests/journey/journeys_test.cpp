#include <filesystem>

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/game_library.h"
#include "journey/journey.h"

namespace tavrel {
namespace {

/// The stories of a folder, which ends with a slash; those of none lie beside this test.
std::vector<std::string> journeys(const std::string& folder = "") {
    std::vector<std::string> names;
    for (const auto& entry :
         std::filesystem::directory_iterator(std::filesystem::path(TAVREL_JOURNEYS) / folder)) {
        if (entry.path().extension() == ".txt") {
            names.push_back(folder + entry.path().stem().string());
        }
    }
    std::ranges::sort(names);
    return names;
}

void expect_end(std::string_view edition, const std::string& story) {
    const Folders folders{std::filesystem::path()};
    const EditionFacts facts;
    GameLibrary library(folders, facts);
    const std::shared_ptr<const GameData> data = library.open_cache(imported_cartridge(edition));
    const std::filesystem::path file = std::filesystem::path(TAVREL_JOURNEYS) / (story + ".txt");
    const Result end = Journey(data).play(read_story(file));
    EXPECT_TRUE(end.ok) << end.message;
}

class Journeys : public testing::TestWithParam<std::string> {};

/// Every text file beside this test is played from its first line to its last.
TEST_P(Journeys, EndsWhereItShould) {
    expect_end(RomRegistry::QUENLOE, GetParam());
}

TEST(Story, GoesFromTheBedToTheOtherSideInTheOtherEditionsToo) {
    expect_end(RomRegistry::BELVAN, "the_other_side");
    expect_end(RomRegistry::CORRITH, "the_other_side");
}

/// The first generation numbers its maps in another way, and trainers there speak of themselves
/// only when asked again, so it has stories of its own.
TEST(Story, IsToldInTheFirstGeneration) {
    for (const std::string& edition : RomRegistry::ids_of_generation(RomRegistry::GEN1)) {
        for (const std::string& story : journeys("first/")) {
            SCOPED_TRACE(edition + ": " + story);
            expect_end(edition, story);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Told, Journeys, testing::ValuesIn(journeys()),
                         [](const auto& info) { return info.param; });

} // namespace
} // namespace tavrel

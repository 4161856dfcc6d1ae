#include <gtest/gtest.h>

#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/moves/move_effect.h"
#include "game/data/creatures/move_data.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

TEST(OurCountry, WhoeverTossesACoinDrawsAMoveThatExists) {
    constexpr int LEAVES_NOBODY = 153;
    KitCartridge kit("quenloe");
    const MoveBook told = read_moves(kit);
    for (const char* edition : {"quenloe", "tarsel"}) {
        const TestGame game(imported_cartridge(edition));
        for (int number = 1; number <= game->moves().move_count(); ++number) {
            const std::string& name = game->moves().move(number).name;
            EXPECT_TRUE(!name.empty() && std::ranges::count(told.moves, name, &KitMove::name) == 1)
                << edition << " " << number << " " << name;
        }
        EXPECT_EQ(game->moves().move(LEAVES_NOBODY).effect, Gen2MoveEffect::SELFDESTRUCT);
    }
}

} // namespace
} // namespace tavrel

/*
 * Chooses the opening by generation. When the first generation's own opening comes back null, the
 * second generation's is tried, and its null is passed on to the caller.
 */
#include "game/world/cutscenes/opening_screen.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/cutscenes/gen1/gen1_splash_screen.h"
#include "game/world/cutscenes/splash_screen.h"

namespace tavrel {

std::unique_ptr<OpeningScreen> OpeningScreen::open(const Services& services, const GameData& data) {
    if (data.generation() == RomRegistry::GEN1) {
        if (auto opening = Gen1SplashScreen::open(services, data)) {
            return opening;
        }
    }
    return Gen2SplashScreen::open(services, data);
}

} // namespace tavrel

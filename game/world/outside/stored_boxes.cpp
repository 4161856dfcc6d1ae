/*
 * Opens the box menus on a save without a running game. The menus need a world, so one is made
 * from the save, or a fresh one at the default start, and bundled with services whose sound is
 * silent. The menu screen is given a share of that bundle and a way to write the save.
 */
#include "game/world/outside/stored_boxes.h"

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_store.h"
#include "game/world/menus/boxes/box_menu.h"
#include "game/world/menus/gen1/pc.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/world_api.h"
#include "game/world/screen/world_building.h"

namespace tavrel {
namespace {

/// Menus lie over a world, even where nobody plays in it.
struct ResumedWorld {
    // Every service is the caller's own but the sound. The values go by position, so they have to
    // follow the order of the fields in Services.
    ResumedWorld(const Services& services, std::unique_ptr<Gen2WorldAPI> opened)
        : api(std::move(opened)), quiet{services.folders,  services.log,      services.clock,
                                        services.random,   services.deferred, services.options,
                                        services.settings, services.rules,    services.input,
                                        silence,           services.mods,     services.session} {}

    std::unique_ptr<Gen2WorldAPI> api;
    // Stands before quiet, which is built with it.
    SilentPort silence;
    Services quiet;
};

} // namespace

std::unique_ptr<MenuScreen> open_stored_boxes(const Services& services, const GameData& data,
                                              Gen2SaveStore& store, Gen2SaveData& save) {
    const WorldStart start;
    auto api = save.world ? Gen2WorldAPI::open_snapshot(data, *save.world)
                          : Gen2WorldAPI::open(data, start.map, start.cell);
    // Both ways of opening the world can fail, and then there is no menu.
    if (!api) {
        return nullptr;
    }
    // Held by a shared pointer because the menu works with the quiet services and the world inside
    // it; the share in .resumed keeps them alive after this function returns.
    const auto resumed = std::make_shared<ResumedWorld>(services, std::move(api));
    const MenuWorld world{.services = resumed->quiet,
                          .api = *resumed->api,
                          .save = &save,
                          .store = &store,
                          .random = services.random,
                          .write = [&store, &save, &data] { return store.save(save, data); },
                          .resumed = resumed};
    std::unique_ptr<MenuScreen> opened;
    // The first generation has its own PC, which makes the screen itself; otherwise the box menu
    // is opened on a new screen.
    if (data.generation() == RomRegistry::GEN1) {
        opened = open_gen1_pc(world, requests::Pc::Mode::GEN1_TOBRIXS_PC);
    } else {
        opened = std::make_unique<MenuScreen>(world);
        opened->open<BoxMenu>(BoxMenu::Mode::MOVE); // the one that reaches every box, both ways
    }
    return opened;
}

} // namespace tavrel

/*
 * Keeps opened game data per edition and opens it again only when the stamp of its manifest
 * differs. open() and state() both go through look(), so they speak of the same stamp.
 */
#include "game/launcher/import/cartridge_caches.h"

namespace tavrel {

CartridgeCaches::CartridgeCaches(const Folders& folders, const EditionFacts& facts,
                                 GameLibrary& library)
    : folders_(folders), facts_(facts), library_(library) {}

std::filesystem::path CartridgeCaches::directory(std::string_view game_id) const {
    return RomCache::directory_for(folders_, game_id, facts_.sha1_for(game_id));
}

const CartridgeCaches::Opened& CartridgeCaches::look(const std::string& game_id) {
    Opened& opened = opened_[game_id];
    const std::filesystem::path manifest = directory(game_id) / RomCache::MANIFEST;
    std::error_code no_time, no_size;
    const Stamp stamp{std::filesystem::last_write_time(manifest, no_time),
                      std::filesystem::file_size(manifest, no_size)};
    // A manifest that cannot be read, or an edition without facts, resets the entry to MISSING,
    // without data and with an empty stamp.
    if (no_time || no_size || !facts_.has(game_id)) {
        opened = {};
    } else if (stamp != opened.stamp) {
        // Stored even if opening fails, so an unusable cache is not tried again at every look.
        opened.stamp = stamp;
        opened.data = library_.open(game_id);
        opened.state = opened.data ? CacheState::USABLE : RomCache(directory(game_id)).state();
    }
    return opened;
}

std::shared_ptr<GameData> CartridgeCaches::open(const std::string& game_id) {
    return look(game_id).data;
}

CacheState CartridgeCaches::state(const std::string& game_id) {
    return look(game_id).state;
}

Result CartridgeCaches::clear(const std::string& game_id) {
    // Forgets the stamp too. Data already handed out lives on with its holders.
    opened_.erase(game_id);
    return RomCache(directory(game_id)).clear();
}

} // namespace tavrel

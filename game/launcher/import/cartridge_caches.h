#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "game/data/game_library.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

/// What has been imported. Data once opened is shared until its cache changes on the disk, so that
/// the shelf may ask as often as it likes.
class CartridgeCaches {
public:
    /// Everything handed in must live longer.
    CartridgeCaches(const Folders& folders, const EditionFacts& facts, GameLibrary& library);

    /// Null where there is no usable cache.
    std::shared_ptr<GameData> open(const std::string& game_id);
    CacheState state(const std::string& game_id);

    /// Where an edition's cache lies or would lie.
    std::filesystem::path directory(std::string_view game_id) const;

    /// Deletes one, with all that lies in it.
    Result clear(const std::string& game_id);

private:
    /// Changes whenever a manifest is written: it is the last file of an import and the first that
    /// goes.
    struct Stamp {
        std::filesystem::file_time_type written;
        std::uintmax_t size = 0;
        bool operator==(const Stamp&) const = default;
    };
    struct Opened {
        Stamp stamp;
        CacheState state = CacheState::MISSING;
        std::shared_ptr<GameData> data;
    };
    const Opened& look(const std::string& game_id);

    const Folders& folders_;
    const EditionFacts& facts_;
    GameLibrary& library_;
    std::map<std::string, Opened, std::less<>> opened_;
};

} // namespace tavrel

/*
 * Opens caches by edition or folder and remembers per edition what was found. Every question about
 * an edition passes through look(), which compares the manifest's time and size with those last
 * seen and forgets the opened data when they differ. open() then fills the entry by way of
 * open_directory() and open_cache(), where manifest and files are checked. shiny_pair() opens a
 * second-generation cartridge for itself, copies the colours and lets it go.
 */
#include "game/data/game_library.h"

#include "game/core/files/files.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/data/reading.h"
#include "game/gen1/layout/species.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

/// Species that both generations have.
constexpr int SHARED_SPECIES = Gen1Layout::SPECIES_COUNT;

} // namespace

GameLibrary::GameLibrary(const Folders& folders, const EditionFacts& facts, CatalogMaker catalogs)
    : folders_(folders),
      facts_(facts),
      catalogs_(std::move(catalogs)),
      content_(std::make_shared<Gen2ContentOverlay>()),
      texts_(std::make_shared<Gen2TextOverlay>()) {}

std::filesystem::path GameLibrary::directory(std::string_view game_id) const {
    return RomCache::directory_for(folders_, game_id, facts_.played_sha1(game_id));
}

// The reference points into a std::map, so it stays valid while other editions are added.
GameLibrary::Opened& GameLibrary::look(std::string_view game_id) {
    Opened& opened = opened_[std::string(game_id)];
    const std::filesystem::path manifest = directory(game_id) / RomCache::MANIFEST;
    // With error codes a missing manifest is an ordinary answer and throws nothing.
    std::error_code no_time, no_size;
    const Stamp stamp{std::filesystem::last_write_time(manifest, no_time),
                      std::filesystem::file_size(manifest, no_size)};
    if (no_time || no_size || facts_.played_sha1(game_id).empty()) {
        // Only the library's hold on the data ends here; whoever still has the shared pointer can
        // go on using it.
        opened = {};
    } else if (stamp != opened.stamp) {
        opened = {stamp, RomCache(directory(game_id)).state(), nullptr};
    }
    return opened;
}

std::shared_ptr<GameData> GameLibrary::open(std::string_view game_id) {
    Opened& opened = look(game_id);
    // A damaged cache is tried again at each call, because its files can come back without a
    // change to the manifest, which look() would not notice.
    if (!opened.data &&
        (opened.state == CacheState::USABLE || opened.state == CacheState::DAMAGED)) {
        opened.data = open_directory(directory(game_id));
        opened.state = opened.data ? CacheState::USABLE : CacheState::DAMAGED;
    }
    return opened.data;
}

std::shared_ptr<GameData> GameLibrary::open_for_play(std::string_view game_id) {
    Opened& opened = look(game_id);
    const RomCache cache(directory(game_id));
    // Dropping the data makes open() go through the full check again, which then marks the edition
    // as damaged and gives null.
    if (opened.data && !cache.check(cache.read_manifest())) {
        opened.data.reset();
    }
    return open(game_id);
}

std::unique_ptr<GameData> GameLibrary::open_directory(const std::filesystem::path& directory) {
    return open_cache(RomCache(directory));
}

std::unique_ptr<GameData> GameLibrary::open_cache(RomCache cache) {
    Record manifest = cache.read_manifest();
    if (RomCache::state_of(manifest) != CacheState::USABLE || !cache.check(manifest)) {
        return nullptr;
    }
    return std::make_unique<GameData>(*this, std::move(cache), std::move(manifest));
}

// A folder goes first and is opened anew each time; only an edition's id leads to the shared data.
std::shared_ptr<GameData> GameLibrary::open_argument(std::string_view folder_or_id) {
    std::shared_ptr<GameData> data = open_directory(path_of(folder_or_id));
    return data ? data : open(folder_or_id);
}

std::shared_ptr<GameData> GameLibrary::open_any() {
    for (const Edition& edition : RomRegistry::editions()) {
        if (edition.playable) {
            if (auto data = open(edition.id)) {
                return data;
            }
        }
    }
    return nullptr;
}

const std::array<Color, 2>* GameLibrary::shiny_pair(int species, std::string_view name) {
    if (!shiny_pairs_) {
        // Filled before the search, so a search without result is not repeated. The extra place
        // lets the species number serve as index, with 0 unused.
        shiny_pairs_.emplace(SHARED_SPECIES + 1);
        for (const std::string& id : RomRegistry::ids_of_generation(RomRegistry::GEN2)) {
            const auto data = open_directory(directory(id)); // only to look at it
            if (!data) {
                continue;
            }
            for (int number = 1; number <= SHARED_SPECIES; ++number) {
                const SharedRecord row = data->creatures().species_record(number);
                const Palette pair = colors_of(list_of(record_of(*row, "palette"), "shiny"), 0, 2);
                if (!pair.empty()) {
                    (*shiny_pairs_)[number] = {text_of(*row, "name"), {pair[0], pair[1]}};
                }
            }
            // The first cartridge that opens is enough, even if some species had no colours in it.
            break;
        }
    }
    if (species < 1 || species > SHARED_SPECIES) {
        return nullptr;
    }
    const std::optional<ShinyPair>& pair = (*shiny_pairs_)[species];
    // The pointer leads into the library's own list, which is not changed after it has been
    // filled.
    return pair && pair->name == name ? &pair->colors : nullptr;
}

} // namespace tavrel

#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"

namespace tavrel {

class CheckSource;
class EditionFacts;
class GameData;
class Gen2ContentOverlay;
class Gen2TextOverlay;
class Gen2WorldCatalog;
class RomCache;
enum class CacheState;
struct Folders;

/// How the catalogue of a cartridge's checks is made and stored.
struct CatalogMaker {
    using Shared = std::shared_ptr<const Gen2WorldCatalog>;

    std::function<Shared(const GameData&, const Value& stored)> restore; ///< null if out of date
    std::function<Shared(const GameData&)> build;
    std::function<Value(const Gen2WorldCatalog&)> to_value;
    std::function<const CheckSource*(const Gen2WorldCatalog&)> checks; ///< what it is for givers
};

/// Opens imported cartridges, and keeps what all that are open share: the changes of mods, and the
/// colours that the first generation borrows from the second. Make one at start; it must live
/// longer than what it opens.
class GameLibrary {
public:
    GameLibrary(const Folders& folders, const EditionFacts& facts, CatalogMaker catalogs = {});

    /// Where an edition's cache lies or would lie.
    std::filesystem::path directory(std::string_view game_id) const;

    /// What its manifest says, or what opening it has found. Ask as often as you like.
    CacheState state(std::string_view game_id) { return look(game_id).state; }

    // These give null where there is no usable cache, or where it lacks a file.

    /// Everybody who asks gets the same, until its cache changes on the disk.
    std::shared_ptr<GameData> open(std::string_view game_id);

    /// The same after another look at its files: one may have gone since it was opened.
    std::shared_ptr<GameData> open_for_play(std::string_view game_id);

    /// The first playable edition that has been imported.
    std::shared_ptr<GameData> open_any();

    /// A folder or an edition.
    std::shared_ptr<GameData> open_argument(std::string_view folder_or_id);

    // Anew each time.

    std::unique_ptr<GameData> open_directory(const std::filesystem::path& directory);
    std::unique_ptr<GameData> open_cache(RomCache cache);

    const std::shared_ptr<Gen2ContentOverlay>& content_overlay() const { return content_; }
    const std::shared_ptr<Gen2TextOverlay>& text_overlay() const { return texts_; }
    const CatalogMaker& catalogs() const { return catalogs_; }

    /// The shiny colours of a first-generation species in an imported cartridge of the second, or
    /// null if another creature has its number there. That cartridge is looked for once, when the
    /// first colours are needed.
    const std::array<Color, 2>* shiny_pair(int species, std::string_view name);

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
        CacheState state{};
        std::shared_ptr<GameData> data;
    };
    Opened& look(std::string_view game_id);

    const Folders& folders_;
    const EditionFacts& facts_;
    CatalogMaker catalogs_;
    std::shared_ptr<Gen2ContentOverlay> content_;
    std::shared_ptr<Gen2TextOverlay> texts_;
    struct ShinyPair {
        std::string name; ///< of the species
        std::array<Color, 2> colors;
    };
    std::optional<std::vector<std::optional<ShinyPair>>> shiny_pairs_;
    std::map<std::string, Opened, std::less<>> opened_;
};

} // namespace tavrel

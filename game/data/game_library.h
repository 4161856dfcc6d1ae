#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/core/folders.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_data.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

/// How the catalogue of a cartridge's checks is made and stored.
struct CatalogMaker {
    using Shared = std::shared_ptr<const Gen2WorldCatalog>;

    std::function<Shared(const GameData&, const Value& stored)> restore; ///< null if out of date
    std::function<Shared(const GameData&)> build;
    std::function<Value(const Gen2WorldCatalog&)> to_value;
};

/// Opens imported cartridges, and keeps what all that are open share: the changes of mods, and the
/// colours that the first generation borrows from the second. Make one at start; it must live
/// longer than what it opens.
class GameLibrary {
public:
    GameLibrary(const Folders& folders, const EditionFacts& facts, CatalogMaker catalogs = {});

    // These give null where there is no usable cache.

    std::unique_ptr<GameData> open(std::string_view game_id);
    std::unique_ptr<GameData> open_directory(const std::filesystem::path& directory);
    std::unique_ptr<GameData> open_cache(RomCache cache);

    /// A folder or an edition.
    std::unique_ptr<GameData> open_argument(std::string_view folder_or_id);

    /// The first playable edition that has been imported.
    std::unique_ptr<GameData> open_any();

    const std::shared_ptr<Gen2ContentOverlay>& content_overlay() const { return content_; }
    const std::shared_ptr<Gen2TextOverlay>& text_overlay() const { return texts_; }
    const CatalogMaker& catalogs() const { return catalogs_; }

    /// The shiny colours of a first-generation species in an imported cartridge of the second, or
    /// null. That cartridge is looked for once, when the first colours are needed.
    const std::array<Color, 2>* shiny_pair(int species);

private:
    const Folders& folders_;
    const EditionFacts& facts_;
    CatalogMaker catalogs_;
    std::shared_ptr<Gen2ContentOverlay> content_;
    std::shared_ptr<Gen2TextOverlay> texts_;
    std::optional<std::vector<std::optional<std::array<Color, 2>>>> shiny_pairs_;
};

} // namespace tavrel

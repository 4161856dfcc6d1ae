#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {

/// The sections that GameData reads. Those up to MATCHUPS are read when a cartridge is opened, the
/// others when somebody first asks.
enum class Section {
    SPECIES,
    MOVES,
    TMHM_MOVES,
    HAPPINESS_CHANGES,
    NAME_INPUT_CHARS,
    TEXT_BUFFERS,
    INTRO_TEXT,
    DEX_ORDERS,
    ITEMS,
    WORLD_TRADES,
    TYPES,
    ABILITIES,
    TRAINERS,
    MATCHUPS,
    MAPS,
    SCRIPTS,
    STANDARD_SCRIPTS,
    TEXT,
    MOVEMENTS,
    COMMAND_QUEUES,
    TILESETS,
    ENCOUNTERS,
    PALETTES,
    ROOFS,
    ANIMATION_ASSETS,
    SPRITES,
    OVERWORLD_EFFECTS,
    PARTY_MENU_ICON_PALETTES,
    SPRITE_PALETTES,
    MENUS,
    MARTS,
    FRUIT_TREES,
    SPAWNS,
    PHONE,
    AUDIO,
    BATTLE_ANIMS,
    BATTLE_TOWER,
    PIC_ANIMS
};
inline constexpr int SECTION_COUNT = static_cast<int>(Section::PIC_ANIMS) + 1;

/// What all topics of GameData stand on: the manifest, the sections and byte files of one cache,
/// each read at most once, and the changes of mods.
///
/// A section that was missing at the first look stays empty. References and views stay valid as
/// long as this object.
class GameTables {
public:
    GameTables(RomCache cache, Record manifest);
    GameTables(const GameTables&) = delete;
    GameTables& operator=(const GameTables&) = delete;

    const RomCache& cache() const { return cache_; }
    const Record& manifest() const { return manifest_; }

    /// A section by the kind of value that it must hold; anything else reads as empty.
    const List& list(Section section) const { return as_list(value(section)); }
    const Record& record(Section section) const { return as_record(value(section)); }

    /// The section's value for a reader that makes something else of it; it is not kept.
    Value take(Section section) const;

    /// A row of a list, sharing the whole; an empty record where there is none.
    SharedRecord row(Section section, std::int64_t index) const;

    /// Shares a record that lies inside a section.
    SharedRecord share(Section section, const Record& inner) const;

    /// The bytes that a row (or an entry of a payload map) names in its section's side file.
    ByteView bytes(Section section, const Record& row) const;
    ByteView bytes(Section section, const Value& entry) const {
        return bytes(section, as_record(entry));
    }

    /// A compressed byte file by its name in the cache, or by the function that names files of its
    /// kind and a number: `file(RomCache::world_tile, 3)`. Never null.
    using NumberedName = std::string (*)(int);
    const SharedBytes& file(const std::string& name) const;
    const SharedBytes& file(NumberedName name, int number) const;

    // The changes of mods.

    const std::shared_ptr<Gen2ContentOverlay>& content() const { return content_; }
    const std::shared_ptr<Gen2TextOverlay>& texts() const { return texts_; }
    void set_content(std::shared_ptr<Gen2ContentOverlay> overlay);
    void set_texts(std::shared_ptr<Gen2TextOverlay> overlay);
    bool has_content() const { return content_ && !content_->is_empty(); }

    /// Changes whenever rows may read differently, also by another overlay.
    std::pair<int, std::int64_t> content_stamp() const {
        return {overlays_seen_, content_ ? content_->revision() : 0};
    }

    /// The same for texts.
    std::pair<int, std::int64_t> text_stamp() const;

    /// The row as mods want it. Merged rows are kept until the next change.
    SharedRecord overlaid(ContentKind kind, std::int64_t number, const SharedRecord& base) const;

    /// The same for row `number`, counted from 1, of a list.
    SharedRecord numbered(ContentKind kind, Section section, std::int64_t number) const;

private:
    struct Merged {
        SharedRecord base, row;
    };

    const Value& value(Section section) const;

    RomCache cache_;
    Record manifest_;
    mutable std::array<std::shared_ptr<const Value>, SECTION_COUNT> sections_;
    mutable std::array<std::optional<Bytes>, SECTION_COUNT> blobs_;
    mutable std::map<std::string, SharedBytes> files_;
    mutable std::unordered_map<NumberedName, std::unordered_map<int, SharedBytes>> numbered_files_;

    std::shared_ptr<Gen2ContentOverlay> content_;
    std::shared_ptr<Gen2TextOverlay> texts_;
    int overlays_seen_ = 0;
    mutable std::map<std::pair<ContentKind, std::int64_t>, Merged> merged_;
    mutable std::pair<int, std::int64_t> merged_stamp_{-1, -1};
};

/// An empty row, for what does not exist.
const SharedRecord& no_row();

} // namespace tavrel

#pragma once

#include <array>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/files/folders.h"
#include "game/core/record.h"
#include "game/core/result.h"

namespace tavrel {

namespace refusals {
inline constexpr char IMPORT_RUNNING[] = "import_running";
} // namespace refusals

class JsonText;

/// What can be said of a cache by its manifest; of a DAMAGED one check() has said more.
enum class CacheState { MISSING, STALE, INCOMPLETE, USABLE, DAMAGED };

/// "missing", "stale", "incomplete", "usable" or "damaged".
const char* name_of(CacheState state);

/// The byte runs of one section. Rows never hold bytes themselves: each gets a span into the
/// section's side file, and GameData hands the bytes out again.
class SectionBytes {
public:
    /// Keeps the run and sets the row's "payload" to its [offset, length].
    void put(Record& row, ByteView run) { row["payload"] = add(run); }

    /// Keeps the run and gives its span.
    List add(ByteView run) {
        const auto [offset, length] = place(run);
        return {offset, length};
    }
    std::array<std::size_t, 2> place(ByteView run);

    const Bytes& all() const { return all_; }

private:
    Bytes all_;
};

/// Byte runs by key, in the order in which the keys came: scripts, texts and movements.
class PayloadMap {
public:
    /// A key that is there already keeps its place and gets the new run.
    void set(const std::string& key, Bytes run);
    bool has(const std::string& key) const { return places_.count(key) != 0; }

    /// The run of a key, empty if there is none.
    const Bytes& at(const std::string& key) const;

    const std::vector<std::pair<std::string, Bytes>>& entries() const { return entries_; }
    std::size_t size() const { return entries_.size(); }

private:
    std::vector<std::pair<std::string, Bytes>> entries_;
    std::unordered_map<std::string, std::size_t> places_;
};

/// Everything that an import decodes from one cartridge: JSON sections, their byte runs, pixel
/// indexes and tables. Importers write it, GameData reads it.
///
/// An import calls clear() and prepare(), writes its sections in any order, and the manifest with
/// "format_version", "game_id", "sha1" and "complete" last: until then the cache is incomplete, so
/// an import that stopped midway is never taken for a cartridge.
///
/// All names are relative to the cache. A copy looks at the same cache.
class RomCache {
public:
    static const int FORMAT_VERSION; ///< caches of any other are imported anew

    /// The folder of one dump: its edition and the first eight digits of its digest.
    static std::filesystem::path directory_for(const Folders& folders, std::string_view game_id,
                                               std::string_view sha1);

    explicit RomCache(std::filesystem::path directory) : directory_(std::move(directory)) {}

    /// A cache without a disk, for tests and for looking at a dump without importing it.
    static RomCache in_memory();

    /// The same on top of another cache: what has not been written here is read there.
    static RomCache in_memory_over(RomCache below);

    /// Empty for a cache in memory.
    const std::filesystem::path& directory() const { return directory_; }

    CacheState state() const { return state_of(read_head()); }
    bool is_usable() const { return state() == CacheState::USABLE; }
    static CacheState state_of(const Record& manifest);

    /// Deletes it for the user; "import_running" while any program imports a cartridge.
    Result remove();

    /// Takes back the manifest, then removes all the rest. It fails only if the manifest stays:
    /// then the old cache is whole and an import must not go on. Links are removed, never followed.
    /// Whoever calls it holds the lock of an import.
    ///
    /// Of a cache that was whole there stays a manifest that says so, until the next one is
    /// written: who plays its dump is asked to import it again, and no elder dump takes its place.
    Result clear();

    /// The same in small steps, for there are hundreds of files: deletes one, the manifest first.
    /// False when there is none left that it can delete; clear() does the rest.
    bool clear_one();

    /// Makes the folders that byte files go to.
    Result prepare();

    /// The digest of its dump, if the cache is whole or was so before an import that has not ended.
    std::string whole_sha1() const;

    // Writing. A result that failed names the file; an import stops there.

    /// The manifest also promises all files that are there by then, as "files" with their lengths.
    Result write_json(const std::string& name, const Value& value);

    /// Writes the value and, beside it, the byte runs that its rows name. Lists of numbers that
    /// stand under "bytes" at any depth become such runs too.
    Result write_section(const std::string& name, Value value, SectionBytes bytes = {});
    Result write_section(const std::string& name, JsonText& rows, const SectionBytes& bytes);

    Result write_payload_map(const std::string& name, const PayloadMap& map);

    /// A compressed file of one byte per pixel or entry.
    Result write_indices(const std::string& name, ByteView indices);

    // Reading. What is missing or broken reads as empty.

    Record read_manifest() const;

    /// Whether every file that the manifest promises is there, can be read and is as long as it
    /// was. The result names the first that is not.
    Result check(const Record& manifest) const;
    std::optional<Value> read_json(const std::string& name) const;
    Bytes read_indices(const std::string& name) const;

    /// The byte runs of a section, by the section's name.
    Bytes read_blob(const std::string& name) const { return read_indices(blob_name(name)); }

    /// "world_text.json" gives "world_text.bin".
    static std::string blob_name(const std::string& name);

    // Sections.

    static constexpr const char* MANIFEST = "manifest.json";
    static constexpr const char* SPECIES = "species.json";
    static constexpr const char* MOVES = "moves.json";
    static constexpr const char* TMHM_MOVES = "tmhm_moves.json";
    static constexpr const char* HAPPINESS_CHANGES = "happiness_changes.json";
    static constexpr const char* NAME_INPUT_CHARS = "name_input_chars.json";
    static constexpr const char* TEXT_BUFFERS = "text_buffers.json";
    static constexpr const char* INTRO_TEXT = "intro_text.json";
    static constexpr const char* DEX_ORDERS = "dex_orders.json";
    static constexpr const char* ITEMS = "items.json";
    static constexpr const char* WORLD_TRADES = "world_trades.json";
    static constexpr const char* TYPES = "types.json";
    static constexpr const char* MATCHUPS = "matchups.json";
    static constexpr const char* ABILITIES = "abilities.json";
    static constexpr const char* TRAINERS = "trainers.json";
    static constexpr const char* PIC_ANIMS = "pic_anims.json";
    static constexpr const char* BATTLE_TOWER = "battle_tower.json";
    static constexpr const char* WORLD_CATALOG = "world_catalog.json";
    static constexpr const char* WORLD_MAPS = "world_maps.json";
    static constexpr const char* WORLD_SCRIPTS = "world_scripts.json";
    static constexpr const char* WORLD_STANDARD_SCRIPTS = "world_standard_scripts.json";
    static constexpr const char* WORLD_TEXT = "world_text.json";
    static constexpr const char* WORLD_MOVEMENTS = "world_movements.json";
    static constexpr const char* WORLD_COMMAND_QUEUES = "world_command_queues.json";
    static constexpr const char* WORLD_TILESETS = "world_tilesets.json";
    static constexpr const char* WORLD_ENCOUNTERS = "world_encounters.json";
    static constexpr const char* WORLD_PALETTES = "world_palettes.json";
    static constexpr const char* WORLD_ROOFS = "world_roofs.json";
    static constexpr const char* WORLD_ANIMATION_ASSETS = "world_animation_assets.json";
    static constexpr const char* OVERWORLD_EFFECTS = "overworld_effects.json";
    static constexpr const char* OVERWORLD_SPRITES = "overworld_sprites.json";
    static constexpr const char* OVERWORLD_SPRITE_PALETTES = "overworld_sprite_palettes.json";
    static constexpr const char* WORLD_MENUS = "world_menus.json";
    static constexpr const char* WORLD_MARTS = "world_marts.json";
    static constexpr const char* WORLD_PHONE = "world_phone.json";
    static constexpr const char* WORLD_AUDIO = "world_audio.json";
    static constexpr const char* WORLD_FRUIT_TREES = "world_fruit_trees.json";
    static constexpr const char* WORLD_SPAWNS = "world_spawns.json";
    static constexpr const char* BATTLE_ANIMS = "battle_anims.json";
    static constexpr const char* PARTY_MENU_ICON_PALETTES = "overworld_icons/palettes.json";

    // Byte files.

    static constexpr const char* MON_MENU_ICONS = "overworld_icons/species.idx";
    static constexpr const char* HELD_ITEM_ICONS = "overworld_icons/held_item.idx";
    static std::string pic(std::string_view atlas);
    static std::string tile(std::string_view sheet);
    static std::string world_tile(int tileset);
    static std::string overworld_sprite(int sprite);
    static std::string overworld_icon(int icon);
    static std::string battle_anim_gfx(int sheet);

private:
    struct Memory;

    /// The numbers, flags and texts of the manifest, in a tenth of the time: a start asks for every
    /// cartridge before it shows anything.
    Record read_head() const;
    Result take_back_manifest();

    std::filesystem::path directory_;
    std::shared_ptr<Memory> memory_;
};

/// A list of numbers as bytes, each cut to its lowest eight bits; anything else gives none.
Bytes packed_bytes(const Value& value);

/// Bytes as a list of numbers, for rows that keep a short run inline.
List number_list(ByteView bytes);

} // namespace tavrel

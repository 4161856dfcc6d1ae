/*
 * Joins what one opened cartridge consists of: its tables, the words for its edition and one
 * object per topic, which the accessors hand out. The constructor moves cache and manifest into
 * the tables, reads the edition's facts back from there and then builds the topics on top. The
 * catalogue of checks is made later, on first demand, and goes through the cache on disk. Changes
 * of mods are passed to the tables, and overlaid_check() takes back those parts of a changed check
 * that could not be given.
 */
#include "game/data/game_data.h"

#include "game/data/cartridge_habits.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_library.h"
#include "game/data/game_tables.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/rom/cartridge_words.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

constexpr int MAX_GIVEN = 99; ///< of one thing, as many as the pack has room for

// The topics are built in the order of the members, each from a GameData whose topics_ is not set
// yet. A topic's constructor may therefore read the tables, but must not ask for another topic.
struct GameData::Topics {
    explicit Topics(const GameData& data)
        : creatures(data),
          moves(data),
          items(data),
          types(data),
          trainers(data),
          pictures(data),
          sprites(data),
          animations(data),
          tilesets(data),
          maps(data),
          encounters(data),
          services(data),
          sounds(data),
          gen1_places(data),
          gen3_field(data),
          texts(data),
          palettes(data),
          household(data),
          town_map(data),
          cinema(data),
          minigames(data),
          link(data) {}

    CreatureData creatures;
    MoveData moves;
    ItemData items;
    TypeData types;
    TrainerData trainers;
    PictureData pictures;
    SpriteData sprites;
    BattleAnimData animations;
    MapGraphicsData tilesets;
    MapData maps;
    EncounterData encounters;
    FacilityData services;
    SoundData sounds;
    Gen1SpecialData gen1_places;
    Gen3FieldData gen3_field;
    TextData texts;
    ScreenPaletteData palettes;
    HouseholdData household;
    TownMapData town_map;
    CinemaData cinema;
    MinigameData minigames;
    LinkData link;
};

// The tables are fetched here already, so GameData has to make them before its topics.
GameTopic::GameTopic(const GameData& data)
    : data_(data), tables_(data.tables()), habits_(CartridgeHabits::of(data)) {}

// The order in which the header declares the members matters. The manifest is moved into tables_
// first, so id, hash, generation and words are read from there and no longer from the parameter. A
// manifest without a generation counts as the second.
GameData::GameData(GameLibrary& library, RomCache cache, Record manifest)
    : library_(library),
      tables_(std::make_unique<GameTables>(std::move(cache), std::move(manifest))),
      id_(text_of(tables_->manifest(), "game_id")),
      sha1_(text_of(tables_->manifest(), "sha1")),
      generation_(small_int_of(tables_->manifest(), "generation", RomRegistry::GEN2)),
      words_(std::make_unique<const CartridgeWords>(id_, record_of(tables_->manifest(), "words"))),
      topics_(std::make_unique<Topics>(*this)) {
    // The overlays come in after the topics are made: what a topic reads while it is being built
    // is still without the changes of mods.
    tables_->set_content(library.content_overlay());
    tables_->set_texts(library.text_overlay());
}

// Defined here because Topics is incomplete in the header, and unique_ptr needs the whole type to
// delete it.
GameData::~GameData() = default;

std::string GameData::title() const {
    return std::string(RomRegistry::title_for(id_));
}

// Tests for the two exceptions, so editions of the first and third generation give true as well.
bool GameData::is_quenloe_profile() const {
    return id_ != RomRegistry::BELVAN && id_ != RomRegistry::CORRITH;
}

const CreatureData& GameData::creatures() const {
    return topics_->creatures;
}

const MoveData& GameData::moves() const {
    return topics_->moves;
}

const ItemData& GameData::items() const {
    return topics_->items;
}

const TypeData& GameData::types() const {
    return topics_->types;
}

const TrainerData& GameData::trainers() const {
    return topics_->trainers;
}

const PictureData& GameData::pictures() const {
    return topics_->pictures;
}

const SpriteData& GameData::sprites() const {
    return topics_->sprites;
}

const BattleAnimData& GameData::animations() const {
    return topics_->animations;
}

const MapGraphicsData& GameData::tilesets() const {
    return topics_->tilesets;
}

const MapData& GameData::maps() const {
    return topics_->maps;
}

const EncounterData& GameData::encounters() const {
    return topics_->encounters;
}

const FacilityData& GameData::facilities() const {
    return topics_->services;
}

const SoundData& GameData::sounds() const {
    return topics_->sounds;
}

const Gen1SpecialData& GameData::gen1_places() const {
    return topics_->gen1_places;
}

const Gen3FieldData& GameData::gen3_field() const {
    return topics_->gen3_field;
}

const TextData& GameData::texts() const {
    return topics_->texts;
}

const ScreenPaletteData& GameData::palettes() const {
    return topics_->palettes;
}

const HouseholdData& GameData::household() const {
    return topics_->household;
}

const TownMapData& GameData::town_map() const {
    return topics_->town_map;
}

const CinemaData& GameData::cinema() const {
    return topics_->cinema;
}

const MinigameData& GameData::minigames() const {
    return topics_->minigames;
}

const LinkData& GameData::link() const {
    return topics_->link;
}

// Tries three sources in turn: the catalogue already in memory, the one stored in the cache, and a
// new one. A build that gives null is not kept, so the next call tries again.
const Gen2WorldCatalog* GameData::catalog() const {
    const CatalogMaker& maker = library_.catalogs();
    // Without a build function nothing is read from the cache either, even if restore is there.
    if (catalog_ || !maker.build) {
        return catalog_.get();
    }
    RomCache cache = tables_->cache();
    if (const auto stored = cache.read_json(RomCache::WORLD_CATALOG); stored && maker.restore) {
        catalog_ = maker.restore(*this, *stored);
    }
    // Reached with null when nothing was stored, when there is no restore function or when restore
    // found the stored value out of date. The new catalogue then replaces what was stored.
    if (!catalog_) {
        catalog_ = maker.build(*this);
        if (catalog_ && maker.to_value) {
            // Without it the next opening builds the catalogue again; nothing else is lost.
            cache.write_json(RomCache::WORLD_CATALOG, maker.to_value(*catalog_));
        }
    }
    return catalog_.get();
}

const CheckSource* GameData::checks() const {
    const auto& checks = library_.catalogs().checks;
    // The catalogue is asked for only if there is a function to turn it into a CheckSource, which
    // spares making it for nothing.
    const Gen2WorldCatalog* const known = checks ? catalog() : nullptr;
    return known ? checks(*known) : nullptr;
}

const std::filesystem::path& GameData::directory() const {
    return tables_->cache().directory();
}

/// What a mod puts in a place, but for what nobody can be given: a story may wait for it, so the
/// cartridge's own stays.
SharedRecord GameData::overlaid_check(std::int64_t check, const SharedRecord& base) const {
    const SharedRecord changed = tables_->overlaid(ContentKind::CHECK, check, base);
    // Compares pointers, not contents: the same record back means that no mod touched this check.
    // Without a base there is nothing to fall back on, so the mod's row stands as it is.
    if (changed == base || !base) {
        return changed;
    }
    // Judges one value by its key. A quantity must lie between 0 and 99. Item 0 passes only where
    // the cartridge's own row has a species, any other item must be known to the item table, and a
    // species must have a name.
    const auto can_be_given = [&](std::string_view key, int value) {
        if (key == "quantity") {
            return value >= 0 && value <= MAX_GIVEN;
        }
        return key == "item"
                   ? (value == 0 && has(*base, "species")) || items().item(value).number != 0
                   : !creatures().species(value).name.empty();
    };
    SharedRecord row = changed;
    // Each key is judged on its own, so one bad value does not cost the mod its others. If the
    // cartridge gives 1 and the mod says 120, the quantity goes back to 1, while 50 would stay.
    // Where the cartridge's own value fails the test too, the mod's is kept.
    for (const char* const key : {"species", "requested_species", "item", "quantity"}) {
        const int own = small_int_of(*base, key), now = small_int_of(*changed, key);
        if (now != own && can_be_given(key, own) && !can_be_given(key, now)) {
            // Records are shared and constant, so the repair is made in a copy. It starts from
            // row, not from changed, to keep the repairs of earlier keys.
            Record mended = *row;
            mended[key] = own;
            row = std::make_shared<const Record>(std::move(mended));
        }
    }
    return row;
}

bool GameData::has_content_overlay() const {
    return tables_->has_content();
}

std::int64_t GameData::content_revision() const {
    return tables_->content() ? tables_->content()->revision() : 0;
}

// Replaces the overlay for this cartridge alone; others that are open keep theirs.
void GameData::set_content_overlay(std::shared_ptr<Gen2ContentOverlay> overlay) {
    tables_->set_content(std::move(overlay));
}

void GameData::set_text_overlay(std::shared_ptr<Gen2TextOverlay> overlay) {
    tables_->set_texts(std::move(overlay));
}

} // namespace tavrel

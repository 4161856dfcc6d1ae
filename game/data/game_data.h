#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "game/data/creatures/item_data.h"
#include "game/data/creatures/species_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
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
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/service_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

class GameLibrary;
class Gen2WorldCatalog;

/// Everything that an imported cartridge of any generation holds, for every engine, page and screen
/// to read: `data.species(3)`, `data.world_map(24, 4)`, `data.menu_text("save")`. GameLibrary opens
/// it.
///
/// The accessors stand in one header for each topic, the base classes below. None of them fails;
/// what the cartridge lacks reads as nothing. What they hand out by reference or as a view stays
/// valid as long as this object; rows that mods may change come as shared records. Callers that
/// want to change a row copy it.
///
/// Only the thread of the game may ask.
class GameData final : public SpeciesData,
                       public ItemData,
                       public TypeData,
                       public TrainerData,
                       public PictureData,
                       public SpriteData,
                       public BattleAnimData,
                       public MapGraphicsData,
                       public MapData,
                       public Gen3FieldData,
                       public ServiceData,
                       public SoundData,
                       public EncounterData,
                       public TextData,
                       public ScreenPaletteData,
                       public HouseholdData,
                       public TownMapData,
                       public CinemaData,
                       public MinigameData,
                       public LinkData,
                       public Gen1SpecialData {
public:
    /// For GameLibrary, which hands in what all cartridges share.
    GameData(GameLibrary& library, RomCache cache, Record manifest);
    ~GameData();

    const std::string& id() const { return id_; } ///< the edition
    const std::string& sha1() const { return sha1_; }
    int generation() const { return generation_; }
    std::string title() const;

    /// The folder of its cache; empty for data made in memory.
    const std::filesystem::path& directory() const { return tables_.cache().directory(); }

    /// False for the first two editions of the second generation, which lack much of what the third
    /// and all others have.
    bool is_quenloe_profile() const;

    /// The world's checks, read from the cache or made on first use. Null only where nobody handed
    /// the library a catalogue.
    const Gen2WorldCatalog* catalog() const;

    // The changes of mods. All cartridges share the library's overlays unless told otherwise.

    SharedRecord overlaid_check(std::int64_t check, const SharedRecord& base) const;
    bool has_content_overlay() const { return tables_.has_content(); }

    /// Rises with every change: tables made of rows are then made anew.
    std::int64_t content_revision() const;
    void set_content_overlay(std::shared_ptr<Gen2ContentOverlay> overlay);
    void set_text_overlay(std::shared_ptr<Gen2TextOverlay> overlay);

    const GameTables& tables() const { return tables_; } ///< for the topics
    GameLibrary& library() const { return library_; }

private:
    GameLibrary& library_;
    GameTables tables_;
    std::string id_, sha1_;
    int generation_;
    mutable std::shared_ptr<const Gen2WorldCatalog> catalog_;
};

} // namespace tavrel

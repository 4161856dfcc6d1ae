#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "game/core/record.h"

namespace tavrel {

class BattleAnimData;
class CinemaData;
class CreatureData;
class EncounterData;
class GameLibrary;
class GameTables;
class Gen1SpecialData;
class CheckSource;
class Gen2ContentOverlay;
class Gen2TextOverlay;
class Gen2WorldCatalog;
class Gen3FieldData;
class HouseholdData;
class ItemData;
class LinkData;
class MapData;
class MapGraphicsData;
class MinigameData;
class MoveData;
class PictureData;
class RomCache;
class ScreenPaletteData;
class FacilityData;
class SoundData;
class SpriteData;
class TextData;
class TownMapData;
class TrainerData;
class TypeData;
struct CartridgeWords;

/// Everything that an imported cartridge of any generation holds, for every engine, page and screen
/// to read, by topic. Include the header of the topic that you ask:
///
///     #include "game/data/creatures/creature_data.h"
///
///     const Species& species = data.creatures().species(25);
///
/// GameLibrary opens it. No accessor fails; what the cartridge lacks reads as nothing. What they
/// hand out by reference or as a view stays valid as long as this object, except for what lies
/// inside a row that a mod changes.
///
/// Only the thread of the game may ask.
class GameData final {
public:
    /// For GameLibrary, which hands in what all cartridges share.
    GameData(GameLibrary& library, RomCache cache, Record manifest);
    ~GameData();

    const std::string& id() const { return id_; } ///< the edition
    const std::string& sha1() const { return sha1_; }
    int generation() const { return generation_; }
    std::string title() const;

    /// False for the first two editions of the second generation, which lack much of what the third
    /// and all others have.
    bool is_quenloe_profile() const;

    /// What the program itself calls things and people of this cartridge.
    const CartridgeWords& words() const { return *words_; }

    // What fights: "game/data/creatures/".

    const CreatureData& creatures() const; ///< species
    const MoveData& moves() const;         ///< and machines
    const ItemData& items() const;
    const TypeData& types() const; ///< and abilities
    const TrainerData& trainers() const;

    // What is drawn: "game/data/graphics/".

    const PictureData& pictures() const;      ///< pictures of creatures and trainers, tile sheets
    const SpriteData& sprites() const;        ///< of the overworld, and menu icons
    const BattleAnimData& animations() const; ///< of battles
    const MapGraphicsData& tilesets() const;  ///< and the colours of maps

    // Where it happens: "game/data/world/".

    const MapData& maps() const; ///< with their scripts and texts
    const EncounterData& encounters() const;
    const FacilityData& facilities() const; ///< shops, phone, fruit trees, places to arrive at
    const SoundData& sounds() const;
    const Gen1SpecialData& gen1_places() const;
    const Gen3FieldData& gen3_field() const;

    // What screens show: "game/data/screens/".

    const TextData& texts() const;
    const ScreenPaletteData& palettes() const;
    const HouseholdData& household() const; ///< PCs, decorations, mail, eggs
    const TownMapData& town_map() const;
    const CinemaData& cinema() const; ///< openings, trade animation, credits
    const MinigameData& minigames() const;
    const LinkData& link() const;

    /// The world's checks, read from the cache or made on first use. Null only where nobody handed
    /// the library a catalogue.
    const Gen2WorldCatalog* catalog() const;

    /// The same for whoever gives something and only asks what mods have made of it.
    const CheckSource* checks() const;

    // The changes of mods. All cartridges share the library's overlays unless told otherwise.

    SharedRecord overlaid_check(std::int64_t check, const SharedRecord& base) const;
    bool has_content_overlay() const;

    /// Rises with every change: tables made of rows are then made anew.
    std::int64_t content_revision() const;
    void set_content_overlay(std::shared_ptr<Gen2ContentOverlay> overlay);
    void set_text_overlay(std::shared_ptr<Gen2TextOverlay> overlay);

    /// The folder of its cache; empty for data made in memory.
    const std::filesystem::path& directory() const;

    const GameTables& tables() const { return *tables_; } ///< for the topics
    GameLibrary& library() const { return library_; }

private:
    struct Topics;

    GameLibrary& library_;
    std::unique_ptr<GameTables> tables_;
    std::string id_, sha1_;
    int generation_;
    std::unique_ptr<const CartridgeWords> words_;
    std::unique_ptr<Topics> topics_;
    mutable std::shared_ptr<const Gen2WorldCatalog> catalog_;
};

} // namespace tavrel

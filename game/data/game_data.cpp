#include "game/data/game_data.h"

#include "game/data/game_library.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

const GameTables& GameTopic::tables() const {
    return data_.tables();
}

GameData::GameData(GameLibrary& library, RomCache cache, Record manifest)
    : SpeciesData(*this),
      ItemData(*this),
      TypeData(*this),
      TrainerData(*this),
      PictureData(*this),
      SpriteData(*this),
      BattleAnimData(*this),
      MapGraphicsData(*this),
      MapData(*this),
      Gen3FieldData(*this),
      ServiceData(*this),
      SoundData(*this),
      EncounterData(*this),
      TextData(*this),
      ScreenPaletteData(*this),
      HouseholdData(*this),
      TownMapData(*this),
      CinemaData(*this),
      MinigameData(*this),
      LinkData(*this),
      Gen1SpecialData(*this),
      library_(library),
      tables_(std::move(cache), std::move(manifest)),
      id_(text_of(tables_.manifest(), "game_id")),
      sha1_(text_of(tables_.manifest(), "sha1")),
      generation_(small_int_of(tables_.manifest(), "generation", RomRegistry::GEN2)) {
    tables_.set_content(library.content_overlay());
    tables_.set_texts(library.text_overlay());
}

GameData::~GameData() = default;

std::string GameData::title() const {
    return std::string(RomRegistry::title_for(id_));
}

bool GameData::is_quenloe_profile() const {
    return id_ != RomRegistry::BELVAN && id_ != RomRegistry::CORRITH;
}

const Gen2WorldCatalog* GameData::catalog() const {
    const CatalogMaker& maker = library_.catalogs();
    if (catalog_ || !maker.build) {
        return catalog_.get();
    }
    RomCache cache = tables_.cache();
    if (const auto stored = cache.read_json(RomCache::WORLD_CATALOG); stored && maker.restore) {
        catalog_ = maker.restore(*this, *stored);
    }
    if (!catalog_) {
        catalog_ = maker.build(*this);
        if (catalog_ && maker.to_value) {
            // Without it the next opening builds the catalogue again; nothing else is lost.
            cache.write_json(RomCache::WORLD_CATALOG, maker.to_value(*catalog_));
        }
    }
    return catalog_.get();
}

SharedRecord GameData::overlaid_check(std::int64_t check, const SharedRecord& base) const {
    return tables_.overlaid(ContentKind::CHECK, check, base);
}

std::int64_t GameData::content_revision() const {
    return tables_.content() ? tables_.content()->revision() : 0;
}

void GameData::set_content_overlay(std::shared_ptr<Gen2ContentOverlay> overlay) {
    tables_.set_content(std::move(overlay));
}

void GameData::set_text_overlay(std::shared_ptr<Gen2TextOverlay> overlay) {
    tables_.set_texts(std::move(overlay));
}

} // namespace tavrel

#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/records/gen3_map.h"
#include "game/data/records/gen3_script.h"
#include "game/data/records/gen3_sprites.h"
#include "game/gen3/gen3_group.h"
#include "game/gen3/world/tileset.h"

namespace tavrel {

enum class Section;

/// The third generation's maps, scripts and field graphics. Other generations have nothing here.
///
/// All rows are made when somebody first asks for one of their kind, and stay where they are as
/// long as this object: hold them by reference or pointer.
class Gen3FieldData : GameTopic {
public:
    explicit Gen3FieldData(const GameData& data);
    ~Gen3FieldData();

    Gen3Group group() const; ///< ask once and keep it

    // Maps.

    const std::map<MapId, Gen3Map>& maps() const;
    const Gen3Map* map(MapId id) const; ///< null for none

    // What a map is drawn from; an empty one where it is missing.
    const Gen3MapBlocks& blocks(const Gen3Map& map) const;
    const Gen3Tileset& tileset(const Gen3Map& map, bool secondary) const;

    bool surfable(int behavior) const;

    // Scripts, by their places in the cartridge.

    const Gen3Instruction* instruction(int offset) const; ///< null for none
    std::optional<ByteView> text(int offset) const;
    std::optional<ByteView> movement(int offset) const; ///< up to and with its end mark
    int standard_script(int index) const;               ///< -1 for none
    int native_script(std::string_view routine) const;  ///< -1 for none

    // Objects.

    /// A row that does not exist where there is none. Thessol has a second, short table.
    const Gen3ObjectGraphics& object_graphics(int index, bool second_table = false) const;
    const Gen3ObjectPalettes& object_palettes() const;
    const std::vector<Gen3MovementType>& movement_types() const;
    const Gen3Berry& berry(int berry) const; ///< from 1

    // Field effects and weather.

    /// Null where the edition has no template for the effect, which Gen3Effect names.
    const Gen3EffectGraphics* effect_graphics(int effect) const;
    const Gen3EffectGraphics* shadow_graphics(int size) const;

    const Gen3WeatherGraphics* weather() const; ///< null for none
    ByteView field_move_streaks(bool outdoors) const;
    ByteView wobrelle_spots() const;

private:
    struct Graphics; // of maps, and the pictures of all the rest
    struct Scripts;

    Value stored(Section section) const;
    const Graphics& graphics() const;
    const Scripts& scripts() const;

    mutable std::optional<std::map<MapId, Gen3Map>> maps_;
    mutable std::unique_ptr<Graphics> graphics_;
    mutable std::unique_ptr<Scripts> scripts_;
};

} // namespace tavrel

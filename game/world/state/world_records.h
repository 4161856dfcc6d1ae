#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "game/core/bounded.h"
#include "game/core/handheld.h"
#include "game/core/numbers.h"
#include "game/core/record.h"
#include "game/data/records/map_place.h"

/// The small records that a world's values are made of. Each writes and reads its own stored form.
namespace tavrel {

/// As stored: a list of two numbers. Reading gives -1 for what is not there.
Value to_stored(MapId map);
Value to_stored(Cell cell);
void read_stored(const Value& stored, MapId& field);
void read_stored(const Value& stored, Cell& field);

/// How far each map's story has come. A map whose scene is 0 is not the same as one without entry.
class MapScenes {
public:
    const int* find(MapId map) const;
    int of(MapId map) const; ///< 0 without entry
    void set(MapId map, int scene) { scenes_[map] = scene; }

    auto begin() const { return scenes_.begin(); }
    auto end() const { return scenes_.end(); }
    bool empty() const { return scenes_.empty(); }

    /// As stored and in scripts' events: "24:7".
    static std::string map_scene_key(MapId map);

    Record to_record() const;
    static MapScenes from_record(const Value& stored);
    bool operator==(const MapScenes&) const = default;

private:
    std::map<MapId, int> scenes_;
};

/// A legendary creature that wanders from route to route.
struct Roamer {
    int species = 0; ///< 0: the slot is free
    int level = 0;
    MapId map;   ///< none: off the map, and stays there
    int hp = 0;  ///< left over from the last meeting; 0: full
    int dvs = 0; ///< 0: not drawn yet

    static void fields(auto& self, auto&& field) {
        field("species", self.species);
        field("level", self.level);
        field("map_group", self.map.group);
        field("map_number", self.map.number);
        field("hp", self.hp);
        field("dvs", self.dvs);
    }
    bool operator==(const Roamer&) const = default;
};

/// When the bug-catching contest began.
struct ContestStart {
    int day = 0, hour = 0, minute = 0, second = 0;

    static void fields(auto& self, auto&& field) {
        field("day", self.day);
        field("hour", self.hour);
        field("minute", self.minute);
        field("second", self.second);
    }
    bool operator==(const ContestStart&) const = default;
};

/// The creature that was caught in the contest, as it stood when it was caught.
struct ContestMon {
    int species = 0; ///< 0: none
    int level = 1;
    std::array<int, MOVE_SLOTS> moves{}, pp{};
    int status = 0;
    int hp = 0, max_hp = 0;
    int attack = 0, defense = 0, speed = 0, special_attack = 0, special_defense = 0;
    int dvs = 0;
    int item = 0;

    Record to_record() const; ///< empty for none
    static ContestMon from_record(const Value& stored);
    bool operator==(const ContestMon&) const = default;
};

/// The longest fish that was ever shown, and who caught it.
struct BestFlundrel {
    Byte feet, inches;
    std::string ot;

    static void fields(auto& self, auto&& field) {
        field("feet", self.feet);
        field("inches", self.inches);
        field("ot", self.ot);
    }
    bool operator==(const BestFlundrel&) const = default;
};

/// What stands in the player's room: a decoration for each place, 0 for none.
struct Decorations {
    static constexpr std::array<std::string_view, 8> SLOTS = {
        "bed",     "carpet",   "plant",         "poster",
        "console", "big_doll", "left_ornament", "right_ornament"};
    static int slot_of(std::string_view name); ///< -1 for an unknown name

    std::array<Byte, SLOTS.size()> placed;

    int of(std::string_view name) const;

    Record to_record() const;
    static Decorations from_record(const Value& stored);
    bool operator==(const Decorations&) const = default;
};

/// The looks of objects that change during the story: sprites from FIRST on stand for these.
struct VariableSprites {
    static constexpr int FIRST = 240, COUNT = 16;

    std::array<Byte, COUNT> sprites = at_the_start(); ///< 0: none

    int of(int slot) const; ///< 0 for a number that stands for none

    Record to_record() const;
    static VariableSprites from_record(const Value& stored);
    bool operator==(const VariableSprites&) const = default;

private:
    static constexpr std::array<Byte, COUNT> at_the_start() {
        std::array<Byte, COUNT> sprites;
        constexpr int FROM_THE_FIFTH[] = {82, 4, 53, 10, 10, 10, 10, 40, 40};
        for (std::size_t i = 0; i < std::size(FROM_THE_FIFTH); ++i) {
            sprites[4 + i] = FROM_THE_FIFTH[i];
        }
        return sprites;
    }
};

/// First generation: the creatures that the player and the rival chose; 0 until then.
struct Gen1Starters {
    Natural player, rival;

    Record to_record() const;
    static Gen1Starters from_record(const Value& stored);
    bool operator==(const Gen1Starters&) const = default;
};

/// First generation: bytes that scripts keep under names of their own. 0 is the same as none.
class Gen1Bytes {
public:
    int of(const std::string& name) const;
    bool set(const std::string& name, int value); ///< whether that changed it
    auto begin() const { return bytes_.begin(); }
    auto end() const { return bytes_.end(); }

    Record to_record() const;
    static Gen1Bytes from_record(const Value& stored);
    bool operator==(const Gen1Bytes&) const = default;

private:
    std::map<std::string, int> bytes_;
};

/// First generation: the fossil that is being revived, and what it will be.
struct Gen1Fossil {
    Byte item, mon;

    static void fields(auto& self, auto&& field) {
        field("item", self.item);
        field("mon", self.mon);
    }
    bool operator==(const Gen1Fossil&) const = default;
};

/// First generation: what a state of a map's script leaves for the next one, which may ask how a
/// fight ended. No save of the player's holds it, but a game that is written by itself does: that
/// may fall between the two.
struct Gen1Aftermath {
    // Ends with the map.
    Gen1Bytes volatiles;
    int text_table = -1; ///< that texts are read from, -1 for the map's own
    bool lost = false;   ///< the last battle

    // Stays as long as the world.
    int battle_result = 0;             ///< the cartridge's number, as gen1_result_of() has them
    Clamped<-1, 0xFF> last_object{-1}; ///< talked to or moved
    Byte saved_coord_index;
    Counts scratch; ///< bytes of memory by address

    static void fields(auto& self, auto&& field) {
        field("volatiles", self.volatiles), field("text_table", self.text_table);
        field("lost", self.lost), field("battle_result", self.battle_result);
        field("last_object", self.last_object);
        field("saved_coord_index", self.saved_coord_index), field("scratch", self.scratch);
    }
    bool operator==(const Gen1Aftermath&) const = default;
};

} // namespace tavrel

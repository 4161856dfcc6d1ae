/*
 * Answers the third generation's questions about maps, scripts, pictures and weather. Three stores
 * are filled at first use and then kept: the maps, the bytes of the pictures, and the scripts with
 * the tables stored beside them. Building the scripts first builds the pictures, because script
 * records name pictures only by offset and the bytes come from the other section. Later lookups
 * search the kept stores, and what is not found comes back as a shared empty entry, an empty view,
 * null, an empty optional or -1, depending on the method.
 */
#include "game/data/world/gen3_field_data.h"

#include <algorithm>
#include <array>
#include <string>
#include <unordered_map>

#include "game/core/text.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/data/world/gen3_map_rows.h"
#include "game/data/world/gen3_sprite_rows.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

using Runs = std::unordered_map<int, ByteView>;

/// The entry under a key, or an empty one that lives for ever.
template <typename Table>
const typename Table::mapped_type& entry_of(const Table& table,
                                            const typename Table::key_type& key) {
    // The result is a reference, so the empty entry must outlive the call; a temporary would
    // dangle. Callers cannot tell a missing entry from a stored empty one.
    static const typename Table::mapped_type NONE{};
    const auto found = table.find(key);
    return found == table.end() ? NONE : found->second;
}

// The same rule for numbered rows: a negative index or one past the end gives the shared empty
// row.
template <typename Row>
const Row& row_of(const std::vector<Row>& rows, int index) {
    static const Row NONE{};
    return index >= 0 && index < static_cast<int>(rows.size())
               ? rows[static_cast<std::size_t>(index)]
               : NONE;
}

// Unlike entry_of, this tells a missing run from one that is stored but has no bytes.
std::optional<ByteView> run_of(const Runs& runs, int offset) {
    const auto found = runs.find(offset);
    return found == runs.end() ? std::nullopt : std::optional(found->second);
}

// Record keys are text, while lookups use numbers; a key that is no number becomes -1.
int number_of_key(std::string_view key) {
    return static_cast<int>(number_of_text(key, -1));
}

} // namespace

/// What the section of tilesets holds: the third generation keeps all its pictures there.
struct Gen3FieldData::Graphics {
    // `stored` is needed only while this runs. The caller drops its section afterwards, so no
    // member may refer to its records.
    Graphics(const GameTables& tables, const Record& stored) {
        const auto bytes = [&tables](const Record& row) {
            return tables.bytes(Section::TILESETS, row);
        };
        for (const auto& [key, layout] : record_of(stored, "layouts")) {
            blocks[number_of_key(key)] = Gen3MapRows::blocks_of(as_record(layout), bytes);
        }
        for (const auto& [key, tileset] : record_of(stored, "tilesets")) {
            tilesets[number_of_key(key)] = Gen3MapRows::tileset_of(as_record(tileset), bytes);
        }
        // Makes one store of bytes, keyed by the offsets that the records of the scripts' section
        // use.
        const auto runs_of = [&](std::string_view store) {
            Runs runs;
            for (const auto& [key, row] : record_of(stored, store)) {
                runs[number_of_key(key)] = bytes(as_record(row));
            }
            return runs;
        };
        images = runs_of("sprite_images");
        palettes = runs_of("object_palettes");
        weather = runs_of("weather");
        streaks = runs_of("field_move_streaks");
        spots = runs_of("wobrelle_spots");
    }

    std::unordered_map<int, Gen3MapBlocks> blocks;
    std::unordered_map<int, Gen3Tileset> tilesets;
    Runs images, palettes, weather, streaks, spots;
};

/// What the section of scripts holds.
struct Gen3FieldData::Scripts {
    // Several names, such as "weather" and "field_move_streaks", occur in both sections: here they
    // hold offsets, in `graphics` the bytes under those offsets.
    Scripts(const GameTables& tables, const Record& stored, const Graphics& graphics) {
        read_instructions(tables, record_of(stored, "instructions"));
        const auto runs_of = [&](std::string_view store) {
            Runs runs;
            for (const auto& [key, row] : record_of(stored, store)) {
                runs[number_of_key(key)] = tables.bytes(Section::SCRIPTS, as_record(row));
            }
            return runs;
        };
        texts = runs_of("texts");
        movements = runs_of("movements");
        standard = numbers_of(stored, "standard");
        for (const auto& [name, offset] : record_of(stored, "native")) {
            native[std::string(name)] = as_small_int(offset, -1);
        }
        // The mask keeps each index within the array, which has MASK + 1 places.
        for (const int behavior : numbers_of(stored, "surfable_behaviors")) {
            surfable.at(static_cast<std::size_t>(behavior & Gen3Behavior::MASK)) = true;
        }

        // The rows ask for pictures and palettes through these two functions; an offset that
        // `graphics` lacks yields an empty view.
        const Gen3SpriteRows rows(
            stored, [&](int offset) { return entry_of(graphics.images, offset); },
            [&](int offset) { return entry_of(graphics.palettes, offset); });
        objects = rows.objects("object_graphics");
        second_objects = rows.objects("kettrin_graphics");
        shadows = rows.shadows();
        effects = rows.effects();
        palettes = rows.object_palettes();
        berries = rows.berries();
        movement_types = rows.movement_types();

        read_weather(record_of(stored, "weather"), graphics.weather);
        for (const int offset : numbers_of(stored, "field_move_streaks")) {
            // An unknown offset still adds an empty view, so the later ones keep their places, on
            // which field_move_streaks() relies.
            streaks.push_back(entry_of(graphics.streaks, offset));
        }
        spots = entry_of(graphics.spots, small_int_of(stored, "wobrelle_spots", -1));
    }

    void read_instructions(const GameTables& tables, const Record& rows) {
        instructions.reserve(rows.size());
        for (const auto& [key, value] : rows) {
            const Record& row = as_record(value);
            Gen3Instruction instruction;
            instruction.offset = number_of_key(key);
            instruction.next = small_int_of(row, "next_offset", -1);
            instruction.command = gen3_command(text_of(row, "command"));
            const List& operands = list_of(row, "operands");
            // An instruction has a fixed number of operand places; operands beyond them are
            // dropped, and operand_count tells how many places are filled.
            const std::size_t count = std::min(operands.size(), instruction.operands.size());
            instruction.operand_count = static_cast<std::uint8_t>(count);
            for (std::size_t i = 0; i < count; ++i) {
                // Operands are kept as unsigned 32-bit patterns: a stored -1 becomes 4294967295.
                instruction.operands[i] = static_cast<std::uint32_t>(as_int(operands[i]));
            }
            instruction.bytes = tables.bytes(Section::SCRIPTS, row);
            instructions.push_back(instruction);
        }
        // instruction() searches by halves and needs rising offsets. The order of text keys would
        // not do, as "1000" sorts before "200".
        std::sort(instructions.begin(), instructions.end(),
                  [](const auto& one, const auto& other) { return one.offset < other.offset; });
    }

    void read_weather(const Record& row, const Runs& runs) {
        // Without a record `weather` stays unset, and weather() then returns null instead of an
        // empty set of pictures.
        if (row.empty()) {
            return;
        }
        Gen3WeatherGraphics& made = weather.emplace();
        made.palette = entry_of(runs, small_int_of(row, "palette", -1));
        for (const int offset : numbers_of(row, "drought")) {
            made.drought.push_back(entry_of(runs, offset));
        }
        for (const auto& [name, offset] : record_of(row, "sheets")) {
            made.sheets.emplace(name, entry_of(runs, as_small_int(offset, -1)));
        }
        made.summed = flag_of(row, "summed");
    }

    std::vector<Gen3Instruction> instructions; ///< by their places
    Runs texts, movements;
    std::vector<int> standard;
    // One flag for each masked behavior, all false until the list sets them.
    std::array<bool, Gen3Behavior::MASK + 1> surfable{};
    // The transparent comparison lets native_script() search with a string_view without making a
    // string.
    std::map<std::string, int, std::less<>> native;

    std::vector<Gen3ObjectGraphics> objects, second_objects;
    std::vector<Gen3EffectGraphics> shadows;
    std::map<int, Gen3EffectGraphics> effects;
    Gen3ObjectPalettes palettes;
    std::vector<Gen3Berry> berries;
    std::vector<Gen3MovementType> movement_types;
    std::optional<Gen3WeatherGraphics> weather;
    // Indoors first, then outdoors.
    std::vector<ByteView> streaks;
    ByteView spots;
};

Gen3FieldData::Gen3FieldData(const GameData& data) : GameTopic(data) {}
// Defined here because Graphics and Scripts are complete types only in this place, as deleting
// them through a unique_ptr requires.
Gen3FieldData::~Gen3FieldData() = default;

Gen3Group Gen3FieldData::group() const {
    return gen3_group(data_.id());
}

// Where maps are not field data the section is not taken at all, and the stores are built from an
// empty Value.
Value Gen3FieldData::stored(Section section) const {
    return habits().maps_are_field_data ? tables().take(section) : Value();
}

const Gen3FieldData::Graphics& Gen3FieldData::graphics() const {
    if (!graphics_) {
        const Value section = stored(Section::TILESETS);
        graphics_ = std::make_unique<Graphics>(tables(), as_record(section));
    }
    return *graphics_;
}

const Gen3FieldData::Scripts& Gen3FieldData::scripts() const {
    if (!scripts_) {
        const Value section = stored(Section::SCRIPTS);
        // graphics() runs before the constructor, so the first question about scripts also loads
        // the tilesets. Graphics must never ask for scripts in turn, or the two would call each
        // other without end.
        scripts_ = std::make_unique<Scripts>(tables(), as_record(section), graphics());
    }
    return *scripts_;
}

const std::map<MapId, Gen3Map>& Gen3FieldData::maps() const {
    if (!maps_) {
        maps_.emplace();
        const Value section = stored(Section::MAPS);
        for (const auto& [key, header] : as_record(section)) {
            Gen3Map map = Gen3MapRows::map_of(as_record(header));
            // The id comes from the header, not from the record's key. It is copied before the map
            // is moved, and if two headers had the same id, the first would stay.
            maps_->emplace(map.id, std::move(map));
        }
    }
    return *maps_;
}

// The pointer leads into the kept maps, which do not change once filled.
const Gen3Map* Gen3FieldData::map(MapId id) const {
    const auto found = maps().find(id);
    return found == maps().end() ? nullptr : &found->second;
}

// Maps name their layout by number, so several maps can share the same blocks.
const Gen3MapBlocks& Gen3FieldData::blocks(const Gen3Map& map) const {
    return entry_of(graphics().blocks, map.layout);
}

const Gen3Tileset& Gen3FieldData::tileset(const Gen3Map& map, bool secondary) const {
    return entry_of(graphics().tilesets, secondary ? map.secondary_tileset : map.primary_tileset);
}

bool Gen3FieldData::surfable(int behavior) const {
    // The range is checked first because the index below is not. A number above the mask is
    // refused here, not masked as it is when the list is read.
    return behavior >= 0 && behavior <= Gen3Behavior::MASK &&
           scripts().surfable[static_cast<std::size_t>(behavior)];
}

const Gen3Instruction* Gen3FieldData::instruction(int offset) const {
    const std::vector<Gen3Instruction>& all = scripts().instructions;
    const auto found =
        std::lower_bound(all.begin(), all.end(), offset,
                         [](const Gen3Instruction& row, int place) { return row.offset < place; });
    return found == all.end() || found->offset != offset ? nullptr : &*found;
}

std::optional<ByteView> Gen3FieldData::text(int offset) const {
    return run_of(scripts().texts, offset);
}

std::optional<ByteView> Gen3FieldData::movement(int offset) const {
    return run_of(scripts().movements, offset);
}

int Gen3FieldData::standard_script(int index) const {
    const std::vector<int>& scripts = this->scripts().standard;
    return index >= 0 && index < static_cast<int>(scripts.size())
               ? scripts[static_cast<std::size_t>(index)]
               : -1;
}

int Gen3FieldData::native_script(std::string_view routine) const {
    const auto found = scripts().native.find(routine);
    return found == scripts().native.end() ? -1 : found->second;
}

const Gen3ObjectGraphics& Gen3FieldData::object_graphics(int index, bool second_table) const {
    return row_of(second_table ? scripts().second_objects : scripts().objects, index);
}

const Gen3ObjectPalettes& Gen3FieldData::object_palettes() const {
    return scripts().palettes;
}

const std::vector<Gen3MovementType>& Gen3FieldData::movement_types() const {
    return scripts().movement_types;
}

const Gen3Berry& Gen3FieldData::berry(int berry) const {
    // Berries count from 1: berry 1 is row 0, and berry 0 becomes index -1, which gives the empty
    // berry.
    return row_of(scripts().berries, berry - 1);
}

const Gen3EffectGraphics* Gen3FieldData::effect_graphics(int effect) const {
    const auto found = scripts().effects.find(effect);
    return found == scripts().effects.end() ? nullptr : &found->second;
}

const Gen3EffectGraphics* Gen3FieldData::shadow_graphics(int size) const {
    // Sizes are indexes from 0. Null lets the caller tell a missing shadow from an empty one,
    // which row_of would hide.
    const std::vector<Gen3EffectGraphics>& shadows = scripts().shadows;
    return size >= 0 && size < static_cast<int>(shadows.size())
               ? &shadows[static_cast<std::size_t>(size)]
               : nullptr;
}

const Gen3WeatherGraphics* Gen3FieldData::weather() const {
    return scripts().weather ? &*scripts().weather : nullptr;
}

ByteView Gen3FieldData::field_move_streaks(bool outdoors) const {
    // Only a complete pair is used; with any other number of streaks the view is empty, so neither
    // index can run past the end.
    return scripts().streaks.size() == 2 ? scripts().streaks[outdoors ? 1 : 0] : ByteView();
}

ByteView Gen3FieldData::wobrelle_spots() const {
    return scripts().spots;
}

} // namespace tavrel

/*
 * Reads what stands on a map: border block, warps, signs and objects, then which objects can be
 * toggled, and in a separate call the hidden events. The object block has no index, so EventReader
 * moves one offset through it, and each part must be read to its end for the next to begin at the
 * right byte. Toggles are attached to objects by position, so read_events adds them only after the
 * block was read without a refusal. read_hidden_events needs the number, bank and script address
 * of the draft.
 */
#include "game/core/text.h"
#include "game/gen1/importer/world/map_reader.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/tilesets.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// Reads the object block of a map from front to back.
class EventReader {
public:
    // The collision size must already be in map.row, since it is taken here once and limits where
    // warps and signs may stand.
    EventReader(const RomFile& rom, const LayoutProfile& layout, int offset, MapDraft& map)
        : rom_(rom),
          layout_(layout),
          map_(map),
          at_(offset),
          width_(small_int_of(map.row, "collision_width")),
          height_(small_int_of(map.row, "collision_height")) {}

    Result read(int blocks) {
        if (!rom_.in_bounds(at_)) {
            return refuse("Map %d's object block is outside the ROM.", map_.number);
        }
        const int border = take();
        // The border is either the mark for no tile or a block of the tileset. In a tileset of 100
        // blocks, 99 is the last one accepted.
        if (border != TILESET_NO_TILE && border >= blocks) {
            return refuse("Map %d's border block is %d in a %d-block tileset.", map_.number, border,
                          blocks);
        }
        map_.row["border_block"] = border;
        Result result = read_warps();
        if (result.ok) {
            result = read_signs();
        }
        if (result.ok) {
            result = read_objects();
        }
        // Behind the objects stands one more entry for each warp. These are not read, only
        // counted, to prove that the whole block lies in the map's bank; ending exactly at the
        // bank's end is allowed.
        const int end = at_ + static_cast<int>(map_.warps.size()) * WARP_TO_SIZE;
        if (result.ok && end > RomFile::bank_end(map_.bank)) {
            return refuse("Map %d's object block runs past bank $%02X.", map_.number, map_.bank);
        }
        return result;
    }

private:
    template <class... Values>
    static Result refuse(const char* format, Values... values) {
        return Result::refusal(format_text(format, values...));
    }

    // Moves on without a check of its own, which is why the loops below ask holds() for a whole
    // record before they take its first byte.
    int take() { return rom_.u8(at_++); }
    bool holds(int size) const { return rom_.in_bounds(at_, size); }

    // Only the upper limits need a test, as both values come from unsigned bytes. In a map 20
    // cells wide, x may be 19 but not 20.
    Result check_cell(const char* what, int x, int y) const {
        return x < width_ && y < height_
                   ? Result()
                   : refuse("Map %d has a %s at %d,%d outside its %dx%d cells.", map_.number, what,
                            x, y, width_, height_);
    }

    Result read_warps() {
        const int count = take();
        if (count > MAX_WARP_EVENTS) {
            return refuse("Map %d has %d warps.", map_.number, count);
        }
        for (int i = 0; i < count; ++i) {
            if (!holds(WARP_EVENT_SIZE)) {
                return refuse("Map %d's warps are truncated.", map_.number);
            }
            // The ROM stores y before x. Declarators in one statement are evaluated from left to
            // right; as arguments of one function call, these reads would have no fixed order.
            const int y = take(), x = take(), destination = take(), target = take();
            if (Result cell = check_cell("warp", x, y); !cell.ok) {
                return cell;
            }
            map_.warps.push_back(Record{{"x", x},
                                        {"y", y},
                                        {"destination", destination},
                                        {"map_group", 0},
                                        {"map_number", target}});
        }
        return {};
    }

    Result read_signs() {
        const int count = take();
        if (count > MAX_SIGN_EVENTS) {
            return refuse("Map %d has %d signs.", map_.number, count);
        }
        for (int i = 0; i < count; ++i) {
            if (!holds(SIGN_EVENT_SIZE)) {
                return refuse("Map %d's signs are truncated.", map_.number);
            }
            const int y = take(), x = take(), text = take();
            if (Result cell = check_cell("sign", x, y); !cell.ok) {
                return cell;
            }
            // The text is only a number here; type and script are 0 for every sign.
            map_.signs.push_back(
                Record{{"x", x}, {"y", y}, {"type", 0}, {"script", 0}, {"text", text}});
        }
        return {};
    }

    Result read_objects() {
        const int count = take();
        if (count > MAX_OBJECT_EVENTS) {
            return refuse("Map %d has %d objects.", map_.number, count);
        }
        for (int i = 0; i < count; ++i) {
            // An object's length depends on its last fixed byte, the text with its flags. The
            // first test must come first, since the second one reads that byte.
            if (!holds(OBJECT_EVENT_SIZE) ||
                !holds(OBJECT_EVENT_SIZE +
                       Gen1Translator::object_extra_bytes(rom_.u8(at_ + OBJECT_EVENT_SIZE - 1)))) {
                return refuse("Map %d's objects are truncated.", map_.number);
            }
            read_object();
        }
        return {};
    }

    // Takes six bytes, then two more for a trainer or a creature, or one for an item. This has to
    // agree with object_extra_bytes, by which the caller checked the length.
    void read_object() {
        const int sprite = take(), y = take(), x = take(), movement = take(), range = take(),
                  text = take();
        // Unlike those of warps and signs, these coordinates are stored with a bias, which is
        // taken off here. The text byte also carries the two flags tested below, so it is masked.
        Record object{{"sprite", sprite},
                      {"y", y - OBJECT_COORD_BIAS},
                      {"x", x - OBJECT_COORD_BIAS},
                      {"movement", object_movement(movement, range)},
                      {"text", text & OBJECT_TEXT_MASK}};
        if (text & OBJECT_TRAINER_FLAG) {
            const int opponent = take(), number = take();
            // One byte serves two kinds of opponent: from OPPONENT_ID_OFFSET on it is a trainer
            // class, counted from 0, and below that the index of a creature, whose second byte is
            // then its level.
            if (opponent >= OPPONENT_ID_OFFSET) {
                object["trainer_class"] = opponent - OPPONENT_ID_OFFSET;
                object["trainer_number"] = number;
            } else {
                object["species"] = dex_of_index(rom_, layout_, opponent);
                object["level"] = number;
            }
        } else if (text & OBJECT_ITEM_FLAG) {
            object["item"] = take();
        }
        map_.objects.push_back(std::move(object));
    }

    const RomFile& rom_;
    const LayoutProfile& layout_;
    MapDraft& map_;
    int at_, width_, height_;
};

/// Who can come and go, and is there at the start of a game.
void carry_toggles(const RomFile& rom, const LayoutProfile& layout, MapDraft& map) {
    const int table = layout.toggleable_states;
    const int first = RomFile::linear(
        RomFile::bank_of(table), rom.u16le(layout.toggleable_pointers + map.number * POINTER_SIZE));
    // The rows of all maps stand in one table, those of one map together. So the first row with
    // another map number ends the list.
    for (int row = first; rom.in_bounds(row, TOGGLE_STATE_SIZE) && rom.u8(row) == map.number;
         row += TOGGLE_STATE_SIZE) {
        const int slot = rom.u8(row + 1);
        // Slots count from 1, and a row for an object that the map does not have is passed over.
        if (slot < 1 || slot > std::ssize(map.objects)) {
            continue;
        }
        Record& object = map.objects[static_cast<std::size_t>(slot) - 1].as_object();
        // Counted from the start of the whole table and not from this map's first row, so that no
        // two rows share an index.
        object["toggle_index"] = (row - table) / TOGGLE_STATE_SIZE;
        object["toggle_on"] = rom.u8(row + 2) == TOGGLE_ON;
    }
}

/// The list of what a map hides; -1 for none. Maps and lists stand in two tables, or in one.
int hidden_list(const RomFile& rom, const LayoutProfile& layout, int map) {
    const int maps = layout.hidden_event_maps, lists = layout.hidden_event_pointers;
    // With two tables, a row is just the map number, and the pointer has the same place in the
    // other table. With one, the pointer follows the map number: row 2 then has its map at maps +
    // 2 * size and its pointer one byte behind.
    const int size = lists > 0 ? 1 : HIDDEN_EVENT_MAP_SIZE;
    for (int row = 0;
         rom.in_bounds(maps + row * size) && rom.u8(maps + row * size) != HIDDEN_EVENT_END; ++row) {
        if (rom.u8(maps + row * size) == map) {
            const int pointer = lists > 0 ? lists + row * POINTER_SIZE : maps + row * size + 1;
            // In both forms the pointer counts within the bank of the map table.
            return banked(RomFile::bank_of(maps), rom.u16le(pointer));
        }
    }
    return -1;
}

} // namespace

Result read_events(const RomFile& rom, const LayoutProfile& layout, int offset, int blocks,
                   MapDraft& map) {
    Result result = EventReader(rom, layout, offset, map).read(blocks);
    if (result.ok) {
        carry_toggles(rom, layout, map);
    }
    return result;
}

void read_hidden_events(ScriptTranslator& translator, MapDraft& map) {
    const RomFile& rom = translator.rom;
    int row = hidden_list(rom, translator.layout, map.number);
    // Most of the work is skipped for a map without a list, and its `hidden` stays empty; this is
    // no failure.
    if (row < 0) {
        return;
    }
    // Worked out once for the map and handed to each of its events.
    const auto gym = Gen1Translator::gym_names(translator, map.bank, map.script);
    // `index` moves together with `row`, so each event knows its place in the list.
    for (int index = 0; rom.in_bounds(row, HIDDEN_EVENT_SIZE) && rom.u8(row) != HIDDEN_EVENT_END;
         row += HIDDEN_EVENT_SIZE, ++index) {
        map.hidden.push_back(Gen1Translator::hidden_event(translator, row, index, map.number, gym));
    }
}

} // namespace tavrel::Gen1Import

/*
 * Reads the palettes of field objects, the tables that pair a palette with its reflections, and
 * the sets of palette tags, then checks that every tag gathered from the objects and the sets in
 * use has a palette. Colours go to `palettes`; tags and offsets go to `members`. The check walks
 * the object rows that read_objects() left in `members`, so that reader has to run first. A broken
 * table or a missing tag ends the read before `members` is changed.
 */
#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/core/text.h"
#include "game/gen3/importer/world/object_reader.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;
using namespace Gen3SpriteFormat;

namespace {

// A palette's row starts with its pointer and has the tag behind it; a reflection's row starts
// with the tag and has its pointer at 4.
constexpr int ENTRY_BYTES = 8; ///< of a table of palettes, and of one of reflections

std::vector<int> read_tags(const RomFile& rom, int at, int count) {
    std::vector<int> tags;
    for (int i = 0; i < count; ++i) {
        tags.push_back(rom.u16le(at + 2 * i));
    }
    return tags;
}

List to_list(const std::vector<int>& numbers) {
    return List(numbers.begin(), numbers.end());
}

/// The tags of a reflected palette by that of the palette itself, one for each set.
using Reflections = std::map<int, std::vector<int>>;

/// Empty if the table is broken.
Reflections read_reflections(const RomFile& rom, int at) {
    Reflections reflections;
    // Only the tag has to fit here, since the closing row needs no pointer. If the loop ends
    // without that row, the rows read so far are dropped.
    for (; rom.in_bounds(at, 2); at += ENTRY_BYTES) {
        const int tag = rom.u16le(at);
        if (tag == NO_PALETTE_TAG) {
            return reflections;
        }
        const int tags = read_pointer(rom, at + 4, 2 * PALETTE_SETS, 2);
        if (tags < 0) {
            break;
        }
        // The first row of a tag counts; a later one with the same tag changes nothing.
        reflections.try_emplace(tag, read_tags(rom, tags, PALETTE_SETS));
    }
    return {};
}

Record to_record(const Reflections& reflections) {
    Record row;
    for (const auto& [tag, tags] : reflections) {
        row[std::to_string(tag)] = to_list(tags);
    }
    return row;
}

/// The tags by which an object's colours and their reflections are looked up.
void add_needed_tags(const Record& object, const Reflections& player, const Reflections& special,
                     std::set<int>& needed) {
    const int reflection = small_int_of(object, "reflection_palette_tag");
    if (reflection != NO_PALETTE_TAG && !flag_of(object, "disable_reflection_palette_load")) {
        needed.insert(reflection);
    }
    const int slot = small_int_of(object, "palette_slot");
    // An object in another slot adds no palette tag of its own; the caller adds those of the sets.
    if (slot != PLAYER_PALETTE && slot != SPECIAL_PALETTE) {
        return;
    }
    const int tag = small_int_of(object, "palette_tag");
    needed.insert(tag);
    const Reflections& reflections = slot == PLAYER_PALETTE ? player : special;
    if (const auto found = reflections.find(tag); found != reflections.end()) {
        // This needs USED_PALETTE_SETS to be no more than PALETTE_SETS, the length of each list.
        needed.insert(found->second.begin(), found->second.begin() + USED_PALETTE_SETS);
    }
}

} // namespace

Result read_object_palettes(const RomFile& rom, const LayoutProfile& layout, ByteRuns& palettes,
                            Record& members) {
    const Result broken = Result::refusal("The palettes of objects are broken.");
    std::set<int> tags;
    List rows;
    int at = layout.object_palettes;
    for (; rom.u32le(at) != 0; at += ENTRY_BYTES) {
        const int colors = read_pointer(rom, at, PALETTE_BYTES, 2);
        if (colors < 0) {
            return broken;
        }
        const int tag = rom.u16le(at + POINTER_SIZE);
        tags.insert(tag);
        rows.push_back(List{tag, colors});
        palettes.keep(colors, rom.view(colors, PALETTE_BYTES));
    }
    const Reflections player = read_reflections(rom, layout.player_reflection_palettes);
    const Reflections special = read_reflections(rom, layout.special_reflection_palettes);
    // `at` still stands on the row that ended the loop, which has to lie wholly inside the dump
    // too.
    if (!rom.in_bounds(at, ENTRY_BYTES) || player.empty() || special.empty()) {
        return broken;
    }
    std::set<int> needed;
    List sets;
    for (int set = 0; set < PALETTE_SETS; ++set) {
        const int place = read_pointer(rom, layout.object_palette_tags + set * POINTER_SIZE,
                                       2 * PALETTES_IN_SET, 2);
        if (place < 0) {
            return broken;
        }
        const std::vector<int> set_tags = read_tags(rom, place, PALETTES_IN_SET);
        // The sets beyond those in use are stored as well, but their tags may lack a palette.
        if (set < USED_PALETTE_SETS) {
            needed.insert(set_tags.begin(), set_tags.end());
        }
        sets.push_back(to_list(set_tags));
    }
    for (const char* key : {"object_graphics", "kettrin_graphics"}) {
        for (const Value& object : list_of(members, key)) {
            add_needed_tags(as_record(object), player, special, needed);
        }
    }
    // The set is sorted, so the lowest missing tag is the one reported.
    for (const int tag : needed) {
        if (!tags.contains(tag)) {
            return Result::refusal(format_text("No palette of objects has the tag %d.", tag));
        }
    }
    members["object_palettes"] = Record{{"rows", std::move(rows)},
                                        {"tag_sets", std::move(sets)},
                                        {"player_reflections", to_record(player)},
                                        {"special_reflections", to_record(special)}};
    return {};
}

} // namespace tavrel::Gen3Import

/*
 * Shows the decorations of the player's room and describes them when a script asks. What stands in
 * a slot is read from the saved state, and the household data gives its looks. Blocks and sprites
 * are changed by events, while event flags are staged to match. The tables of places, carpet parts
 * and objects hold the fixed positions and numbers, and the methods walk through them.
 */
#include "game/world/script/deeds/decorations.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/world/rules/decoration_names.h"
#include "game/world/script/command_table.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

int placed(const Run& run, std::string_view slot) {
    return run.state.values().maptile_decorations.of(slot);
}

/// The block or the sprite that shows what stands in a slot; 0 for nothing.
int looks_of(const Run& run, std::string_view slot) {
    return small_int_of(run.data.household().decoration(placed(run, slot)), "sprite");
}

void describe_poster(Run& run) {
    // Decoration 16 is the town map, and 17 to 19 are posters of creatures. Any other number, such
    // as 0 or 20, finishes without a text.
    constexpr int TOWN_MAP = 16, FIRST_CREATURE = 17, LAST_CREATURE = 19, SPECIAL_TOWN_MAP = 38;
    const int decoration = placed(run, "poster");
    if (decoration == TOWN_MAP) {
        return run.show({.text = "It's the TOWN MAP.", .joy_wait = true}, [](Run& r) {
            r.frames.clear(); // the map is the last thing that happens
            run_special(r, SPECIAL_TOWN_MAP);
        });
    }
    if (decoration < FIRST_CREATURE || decoration > LAST_CREATURE) {
        return run.finish();
    }
    // For these posters the "name" field holds the number of a species, not a text.
    const int shown = small_int_of(run.data.household().decoration(decoration), "name");
    run.say("It's a poster of a\ncute " + run.data.creatures().species(shown).name + ".", Run::end);
}

struct Block {
    std::string_view slot;
    int x, y;
};
constexpr Block BLOCKS[] = {{"bed", 0, 4}, {"plant", 7, 4}, {"poster", 6, 0}};

// A piece of the carpet, with its position and its distance from the carpet's first block.
struct CarpetPart {
    int x, y;
    int block; ///< after the carpet's first
};
// One carpet takes up four positions but three different blocks: with 10 as its first block they
// are 10, 11, 12 and 11.
constexpr CarpetPart CARPET[] = {{0, 0, 0}, {0, 2, 1}, {2, 2, 2}, {4, 2, 1}};

// Ties a slot to the event flag that says it is empty and to the variable sprite that shows what
// is in it.
struct Object {
    std::string_view slot;
    int event_flag, variable_sprite;
};
constexpr Object OBJECTS[] = {{"console", 1857, 240},
                              {"left_ornament", 1858, 241},
                              {"right_ornament", 1859, 242},
                              {"big_doll", 1860, 243}};

} // namespace

void describe_decoration(Run& run, int place) {
    enum Place { POSTER, LEFT_DOLL, RIGHT_DOLL, BIG_DOLL, CONSOLE };
    // Indexed by Place, so both have to keep the same order. The poster and the big doll are empty
    // here because their cases don't look up a slot.
    constexpr std::string_view SLOTS[] = {"", "left_ornament", "right_ornament", "", "console"};
    switch (place) {
        case POSTER:
            return describe_poster(run);
        case BIG_DOLL:
            return run.say("A giant doll! It's\nfluffy and cuddly.", Run::end);
        case LEFT_DOLL:
        case RIGHT_DOLL:
        case CONSOLE:
            return run.say(
                "It's an adorable\n" + decoration_name(run.data, placed(run, SLOTS[place])) + ".",
                Run::end);
        default:
            run.fail("invalid_decoration_description", {{"description", place}});
    }
}

void show_decoration_blocks(Run& run, int special) {
    constexpr int POSTER_FLAG = 716;
    for (const Block& place : BLOCKS) {
        // An empty slot sends no event, so the map's own block stays.
        if (const int block = looks_of(run, place.slot); block > 0) {
            run.emit(events::MapBlockChanged{place.x, place.y, block});
        }
    }
    if (const int carpet = looks_of(run, "carpet"); carpet > 0) {
        for (const CarpetPart& part : CARPET) {
            run.emit(events::MapBlockChanged{part.x, part.y, carpet + part.block});
        }
    }
    // Set while a poster hangs, the other way round from the flags of the objects, which are set
    // for an empty slot.
    run.staged.event_flags.set(POSTER_FLAG, looks_of(run, "poster") > 0);
    run.emit(events::DecorationsApplied{special, "toggle_maptile_decorations",
                                        run.state.values().maptile_decorations.to_record()});
}

void show_decoration_objects(Run& run, int special) {
    Record shown;
    for (const Object& object : OBJECTS) {
        const int sprite = looks_of(run, object.slot);
        // Staged for empty slots too, so that a flag left from an earlier arrangement is
        // corrected.
        run.staged.event_flags.set(object.event_flag, sprite == 0);
        if (sprite > 0) {
            run.emit(events::VariableSpriteChanged{object.variable_sprite, sprite});
            // Holds just the sprites in use, by the number of their variable sprite; empty slots
            // are left out of the final event.
            shown[std::to_string(object.variable_sprite)] = sprite;
        }
    }
    run.emit(events::DecorationsApplied{special, "toggle_decorations_visibility", shown});
}

} // namespace tavrel

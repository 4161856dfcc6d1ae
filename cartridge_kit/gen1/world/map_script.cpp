/*
 * Writes a map's script as assembler text: the table of its texts, the hooks that run after
 * loading, and a table of states through which the current scene is called. The whole is laid out
 * by write_map(), which takes the body of each scene from write_scene(). The events and the state
 * work together: begin_scene() notes the scene in events, and find_scene() gets it back from them
 * when a battle has reset the state. Tables amid the code stand behind a return or a jump, so that
 * they are not run.
 */
#include <array>

#include "cartridge_kit/gen1/world/script_writer.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// Hooks that look where the player stands, that lead to the map below through holes, and that name
/// a gym: its town and its leader. All others are called when the map is loaded.
constexpr std::string_view EACH_STEP = "steps", HOLES = "holes", NAMES = "names";

} // namespace

void ScriptWriter::write_map(const FirstMap& first) {
    const KitMap& map = first.map;
    // Taken early, since the script names the table of states before it is written.
    const std::string states = new_label();
    line_ = map.line;
    // Keeps the order of first.texts, so that the number from text() is the position in this
    // table, from 1.
    code("maps." + map.name + ".texts:");
    for (const std::string& script : first.texts) {
        code("word " + script);
    }
    code("maps." + map.name + ".script:");
    const bool opens_by_switches = std::ranges::any_of(
        map.signs, [](const KitMap::Sign& sign) { return sign.script == "bin"; });
    for (const KitMap::Hook& hook : map.hooks) {
        if (hook.when == NAMES) {
            codef("ld hl, %s_town | ld de, %s_leader | call load_gym_names", hook.script.c_str(),
                  hook.script.c_str());
        }
        if (hook.when == NAMES || hook.when == EACH_STEP || hook.when == HOLES) {
            continue;
        }
        // Bit 5 is merely tested here and cleared behind the last hook; cleared at once, it would
        // be lost for a second one. The address is loaded anew, as the called code may change hl.
        code("ld hl, map_script_flags | bit 5, [hl] | call nz, " + hook.script + "#code");
        if (opens_by_switches) { // also as soon as both have been found
            // Clearing a bit leaves the flags alone, so the call still goes by what bit 6 was
            // before.
            code("ld hl, map_script_flags | bit 6, [hl] | res 6, [hl] | call nz, " + hook.script +
                 "#code");
        }
    }
    // The map's own byte goes in as a, and what comes back in a is stored there, which is how a
    // state can change.
    codef(
        "ld hl, map_script_flags | res 5, [hl] | ld de, %s | ld a, [map_scripts + %d] |"
        "call execute_map_script | ld [map_scripts + %d], a | ret",
        states.c_str(), first.state, first.state);
    std::vector<std::string> bodies;
    const auto begin = [&] {
        bodies.push_back(new_label());
        code(bodies.back() + ":");
    };
    // Scene 0 is state 0 and the two parts of a battle follow as 1 and 2, so scene 1 is state 3,
    // just as scene_state() reckons. Further states have to come behind the scenes, or those
    // numbers would no longer fit.
    for (int scene = 0; scene < first.scenes(); ++scene) {
        begin();
        write_scene(first, scene);
        code("jp check_map_trainers");
        if (scene == 0) {
            begin();
            code("jp start_trainer_battle");
            begin();
            code("jp end_trainer_battle");
        }
    }
    bodies.insert(bodies.end(), states_[&first].begin(), states_[&first].end());
    code(states + ":");
    for (const std::string& body : bodies) {
        code("word " + body);
    }
    code("word 0");
}

void ScriptWriter::write_arrows(std::span<const KitMap::Arrow> arrows) {
    const std::string table = new_label(), next = new_label();
    // An answer of 255 means that no arrow is here, and the scene goes on behind the tables.
    // Otherwise the walk starts and the rest of the scene is left out.
    codef(
        "ld a, [player_y] | ld b, a | ld a, [player_x] | ld c, a | ld hl, %s |"
        "call decode_arrow_movement | cp 255 | jr z, %s | call start_simulating_joypad | ret",
        table.c_str(), next.c_str());
    code(table + ":");
    // Paths are gathered apart, because the table must stay in one piece up to its 255. An arrow
    // of three steps has the button, 3 and 255 as its path.
    std::string paths;
    for (const KitMap::Arrow& arrow : arrows) {
        const std::string path = new_label();
        codef("byte %d, %d | word %s", arrow.y, arrow.x, path.c_str());
        paths += format_text("%s: | byte %d, %d, 255 |", path.c_str(), button_of(arrow.direction),
                             arrow.steps);
    }
    code("byte 255 |" + paths + next + ":");
}

/// Remembers which scene it is, as the state is forgotten.
void ScriptWriter::begin_scene(const FirstMap& map, int scene) {
    // Leaves one of the map's scene events set, or none for scene 0. Flags lie eight to a byte:
    // event 590 would be bit 6 of byte 73.
    for (int other = 1; other < map.scenes() && !map.state_is_the_games(); ++other) {
        const int event = number_of("event", map.scene_event(other));
        codef("ld hl, event_flags + %d | %s %d, [hl]", event / 8, other == scene ? "set" : "res",
              event % 8);
    }
}

/// Goes on with the scene that a battle has put back. Games that are older than its event have only
/// the state, and remember it from now on.
void ScriptWriter::find_scene(const FirstMap& map, int scene) {
    for (int later = 1; later < map.scenes() && !map.state_is_the_games(); ++later) {
        // Scene 0 tries the later ones in turn, while a later scene looks at its own event alone.
        if (scene != 0 && scene != later) {
            continue;
        }
        const std::string next = new_label(), event = map.scene_event(later);
        ask(std::array<std::string_view, 2>{"happened", event}, scene == 0, next);
        if (scene == 0) {
            // For scene 1 this sets state 3. It returns at once, so that nothing more of scene 0
            // happens in this pass.
            codef("ld a, %d | ld [cur_map_script], a | ret", FirstMap::scene_state(later));
        } else {
            begin_scene(map, scene);
        }
        code(next + ":");
    }
}

/// Whoever steps on a cell with a script hears it like a text.
void ScriptWriter::write_scene(const FirstMap& first, int scene) {
    find_scene(first, scene);
    code("ld a, [simulated_joypad_index] | and a | ret nz"); // while a script lets him walk
    if (!first.map.arrows.empty()) {
        write_arrows(first.map.arrows);
    }
    for (const KitMap::Hook& hook : first.map.hooks) {
        if (hook.when == EACH_STEP) {
            code("call " + hook.script + "#code");
        } else if (const FirstMap* below = country_.find(hook.script);
                   below && hook.when == HOLES) {
            codef(
                "ld a, %d | ld [dungeon_warp_destination], a | ld hl, above_%s |"
                "call @is_player_on_dungeon_warp",
                below->map.number, hook.script.c_str());
        }
    }
    // Cells are gathered by script, so that several with the same one need a single test. Steps at
    // x 9 and x 10 in row 6 become "6, 9, 6, 10, ", which the 255 closes.
    std::map<std::string, std::string> cells;
    for (const KitMap::Step& step : first.map.steps) {
        if (step.scene == scene) {
            cells[step.script] += format_text("%d, %d, ", step.y, step.x);
        }
    }
    for (const auto& [script, list] : cells) {
        const std::string label = new_label(), next = new_label();
        // Off these cells the next script gets its turn. After a text it returns, so one pass
        // shows one text at most and does not get to the check for trainers.
        codef(
            "ld hl, %s | call player_coords_in_array | jp nc, %s | ld a, %d |"
            "ldh [text_id_hram], a | call display_text_id | ret",
            label.c_str(), next.c_str(), first.text(script));
        code(label + ": | byte " + list + "255");
        code(next + ":");
    }
}

} // namespace tavrel

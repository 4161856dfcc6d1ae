/*
 * Works out what a press of A leads to and returns it as steps for a runner. A script hidden on
 * the faced cell or on a shelf is taken alone; otherwise the steps of a card key door come first
 * and those of a sign, a person or the companion follow, in that order of preference. The text of
 * a sign or person is tried as a trainer, a facility, a script and at last as plain words, until
 * one of them yields steps. Asking has effects of its own: a person is turned to the player and
 * remembered in last_object before any step runs.
 */
#include "game/world/gen1/talk.h"

#include <algorithm>

#include "game/core/numbers.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/companion_talk.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/resolution.h"
#include "game/world/gen1/sounds.h"
#include "game/world/gen1/trainers.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/trainer_approach.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// What is hidden on the faced cell, or stands on a shelf above it. Null for neither; an empty
/// script still keeps everything else silent.
const List* hidden_script(const Gen1World& gen1, Cell faced) {
    const auto& hidden = gen1.world.map->events.hidden_events;
    const auto event = std::ranges::find(hidden, faced, &HiddenEvent::cell);
    if (event != hidden.end()) {
        // The list is returned even when it is empty, and a pointer that is not null is what makes
        // talk_steps stop looking.
        return &list_of(event->row, "script");
    }
    // Shelves answer only to a player who looks up at them; hidden events do not ask for a
    // direction here.
    if (gen1.world.player.facing != FACING_UP) {
        return nullptr;
    }
    const auto& shelves = gen1.world.tileset->bookshelves;
    const auto shelf = shelves.find(gen1_tile_drawn_at(gen1.world, faced));
    // Unlike a hidden event, a shelf with an empty script counts as none, so a door, a sign or a
    // person can still answer.
    if (shelf == shelves.end() || as_list(shelf->second).empty()) {
        return nullptr;
    }
    return &as_list(shelf->second);
}

/// A closed door, and the block that takes its place.
Steps card_key_steps(const Gen1World& gen1, Cell faced) {
    using namespace Gen1Layout;
    const int tile = gen1_tile_drawn_at(gen1.world, faced);
    const bool top_floor = gen1.world.map->number == ORVEX_CO_TOP_FLOOR;
    // A map without card key data has no such doors, whatever its tiles are. One more tile counts
    // as a door on the top floor alone, where the opened block is another one too.
    if (gen1.world.map->events.card_key.empty() ||
        (!is_one_of(tile, CARD_KEY_DOOR_TILES) &&
         !(top_floor && tile == CARD_KEY_TOP_FLOOR_TILE))) {
        return {};
    }
    // Without the key there are just the words; the door stays as it is.
    if (gen1.state().item_quantity(ITEM_CARD_KEY) < 1) {
        return {facility_text(gen1, "card_key", "card_key_fail")};
    }
    return {facility_text(gen1, "card_key", "card_key_success"),
            step::Block{block_of(faced), top_floor ? CARD_KEY_TOP_FLOOR_BLOCK : CARD_KEY_OPEN_BLOCK,
                        true, true},
            step::MapLoad{MAP_LOADED_1_BIT}, sounds::effect(Gen1Sfx::SFX_GO_INSIDE)};
}

/// The text of a sign or a person, and who says it.
struct Speaker {
    // Texts count from 1, so 0 means that nothing was found. An object of -1 is a sign or nobody.
    int text = 0, object = -1;
};
Speaker sign_at(const Gen1World& gen1, Cell faced) {
    for (const EventPlace event : active_events_at(gen1.world, faced)) {
        if (event.kind == EventPlace::SIGN) {
            const int text =
                gen1.world.map->events.bg_events[static_cast<std::size_t>(event.index)].text;
            // A sign without a text is passed over and the search goes on, so the first one with
            // words is taken.
            if (text > 0) {
                return {text};
            }
        }
    }
    return {};
}

/// Nobody answers in the middle of a step.
Speaker person_at(const Gen1World& gen1, Cell cell) {
    for (const EventPlace event : active_events_at(gen1.world, cell)) {
        if (event.kind == EventPlace::OBJECT) {
            const Gen2WorldObject& object =
                gen1.world.objects[static_cast<std::size_t>(event.index)];
            if (object.event.text > 0 && !object.is_stepping()) {
                return {object.event.text, event.index};
            }
        }
    }
    return {};
}

void turn_to_player(Gen1World& gen1, int object) {
    // An object of -1 has nobody to turn, and a script can keep people as they stand by setting
    // no_npc_face_player.
    if (object >= 0 && volatile_value(gen1, "no_npc_face_player") == 0) {
        std::vector<ScriptEvent> unheard;
        const Cell cell = gen1.world.objects[static_cast<std::size_t>(object)].cell;
        // The events of the turn are dropped, as the caller returns steps and has no list for
        // them.
        turn_object(gen1, object, facing_toward(cell, gen1.world.player.cell), unheard);
    }
}

// Also called when nothing was found, with text 0 and object -1. Each kind of text is asked only
// if the one before gave no steps, so the order decides for a record that would fit several.
Steps speak(Gen1World& gen1, const Speaker& speaker) {
    const Record& text = map_text(gen1, speaker.text, gen1.memory.text_table);
    Resolution talk = Resolution::begin(gen1, speaker.object);
    Steps steps = trainer_steps(talk, text, speaker.object);
    if (steps.empty()) {
        steps = facility_steps(gen1, text, speaker.text);
    }
    if (steps.empty()) {
        steps = resolve_script(gen1, nodes_from(list_of(text, "script")), speaker.object);
    }
    if (steps.empty()) {
        // Whatever went wrong, the first words are there.
        if (const std::string words = text_of(text, "text"); !words.empty()) {
            // Begun anew and not taken from talk, which trainer_steps was free to change.
            steps.push_back(text_step(Resolution::begin(gen1, speaker.object), words));
        }
    }
    return steps;
}

Steps sign_or_person(Gen1World& gen1, Cell faced) {
    Speaker speaker = sign_at(gen1, faced);
    if (speaker.text == 0) {
        // People are looked for at object_facing_cell, which need not be the faced cell that signs
        // and the companion are compared with.
        speaker = person_at(gen1, object_facing_cell(gen1.world));
        // Set to -1 when nobody is there, while a sign leaves the earlier person in place. A
        // battle without an object of its own takes this one as its source.
        gen1.memory.last_object = speaker.object;
        turn_to_player(gen1, speaker.object);
    }
    const auto& companion = gen1.world.companion;
    // The companion comes last: with a sign or a person found, it neither turns nor speaks.
    if (speaker.text == 0 && companion && companion->visible() && companion->cell() == faced) {
        companion->face_player();
        return companion_talk(gen1);
    }
    return speak(gen1, speaker);
}

} // namespace

Steps talk_steps(Gen1World& gen1) {
    const Cell faced = facing_cell(gen1.world);
    if (const List* script = hidden_script(gen1, faced)) {
        return resolve_script(gen1, nodes_of(gen1, *script));
    }
    Steps steps = card_key_steps(gen1, faced);
    // Added to the door's steps and not put in their place, so a sign or person found there still
    // speaks after the door's text.
    add(steps, sign_or_person(gen1, faced));
    return steps;
}

const Record& map_text(const Gen1World& gen1, int id, int table) {
    const Gen2WorldMap& map = *gen1.world.map;
    const auto other = map.alternate_texts.find(table);
    // A table that the map does not have falls back on the map's own texts, just as -1 does.
    if (table >= 0 && other != map.alternate_texts.end()) {
        // Texts count from 1 and the entries of a table from 0: id 3 reads entry 2.
        return as_record(value_at(other->second, id - 1));
    }
    return map.text_at(id);
}

} // namespace tavrel

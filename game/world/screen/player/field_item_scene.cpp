/*
 * Plays out on the map what a used pack item led to, going by the effect in the FieldItemUse it is
 * given. An effect ends in a text, a sound, a change of music, the results of a script, or an
 * action such as the escape or the cast. Actions that must wait for a message are handed over as
 * its follow-up, either through say or by setting stage.message.after. Which form is taken, and
 * for how long a message stands, comes from FieldUseHabits.
 */
#include "game/world/screen/player/field_item_scene.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/text_filling.h"
#include "game/world/menus/pack/field_items.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/screen/map/fishing_line.h"
#include "game/world/screen/map/journeys.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/field_use_habits.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

/// The cartridge's own words, or ours where it has none.
std::string text_of_item(const WorldStage& stage, std::string_view name, std::string_view fallback,
                         const std::string& item = {}) {
    /// Where the first generation's cartridges have them.
    struct Place {
        // The name is what callers ask for; run and text together are the key under which
        // special_text has the same words.
        std::string_view name, run, text;
    };
    constexpr Place PLACES[] = {{"got_on_bike", "bicycle", "got_on"},
                                {"got_off_bike", "bicycle", "got_off"},
                                {"flute_no_effect", "vell_flute", "no_effect"}};
    const TextData& texts = stage.data.texts();
    std::string text = texts.menu_text(name);
    // Three sources are tried in turn: menu_text, then special_text if the name is in the table,
    // then the fallback. A name outside the table, such as "escape_rope", goes straight from an
    // empty menu text to the fallback.
    if (const auto* place = std::ranges::find(PLACES, name, &Place::name);
        text.empty() && place != std::end(PLACES)) {
        text = texts.special_text(place->run, place->text);
    }
    text = text.empty() ? fallback : text;
    // The fallback is filled in like the cartridge's words, which is why the callers' own lines
    // may hold the same marks.
    return filled(text, {item}, {{"<PLAYER>", stage.world.player.name}});
}

void say(WorldStage& stage, const std::string& text, Then after = {}) {
    show_map_texts(stage, {text}, std::move(after));
}

void ride(WorldStage& stage, const FieldItemUse& use) {
    // A refused dismount changes nothing, so it returns before the music and the redraw.
    if (use.bike.kind == BikeResult::CANT_GET_OFF) {
        say(stage, text_of_item(stage, "cant_get_off_bike", "You can't get off\nhere!"));
        return;
    }
    // A registered bicycle is used without a word, but the music and the picture below are still
    // renewed.
    if (!use.registered) {
        const std::string& bike = stage.data.items().item(use.item).name;
        say(stage,
            use.bike.kind == BikeResult::ON
                ? text_of_item(stage, "got_on_bike", "<PLAYER> got on the\n<RAM_>.", bike)
                : text_of_item(stage, "got_off_bike", "<PLAYER> got off\nthe <RAM_>.", bike));
    }
    play_map_music(stage);
    stage.redraw = true;
}

void leave_by_rope(WorldStage& stage) {
    // The stage is held by reference because this runs only after the message; the stage has to
    // outlive it.
    const auto go = [&stage] { leave_by_escape(stage); };
    // With 30 frames, an empty message that does not wait for a button holds the map still, and
    // the escape follows. With 0, the line is read first and the escape comes after it.
    if (const int frames = FieldUseHabits::of(stage.data).silent_rope_frames; frames > 0) {
        show_map_text(stage, {.waits = false, .hold_frames = frames});
        // show_map_text is given no follow-up here, so it is hung on the message once that has
        // been put up.
        stage.message.after = go;
    } else {
        say(stage, text_of_item(stage, "escape_rope", "Used an\nESCAPE ROPE."), go);
    }
}

void cast(WorldStage& stage, const FieldItemUse& use) {
    const int frames = FieldUseHabits::of(stage.data).told_rod_frames;
    // The rod is copied out of the use now, since the cast may happen after the use is gone. It is
    // read even if no line is shown, so a use with the ROD effect must carry a rod.
    const auto fish = [&stage, rod = *use.rod] { cast_line(stage, rod); };
    // Without a told line there is no message to wait for, so the cast starts within this call and
    // no sound is played.
    if (frames == 0) {
        fish();
        return;
    }
    play_effect(stage, Gen2Sfx::SFX_FULL_HEAL);
    show_map_text(stage, {.text = stage.world.player.name + " used\n" +
                                  stage.data.items().item(use.item).name + "!",
                          .waits = false,
                          .hold_frames = frames});
    stage.message.after = fish;
}

} // namespace

// Each case returns by itself, and NONE shows nothing. The reference to the use is needed only
// during this call: what runs later keeps its own copy of what it needs.
void show_used_item(WorldStage& stage, const FieldItemUse& use) {
    using Gen2WorldPack::FieldEffect;
    switch (use.effect) {
        case FieldEffect::BICYCLE:
            return ride(stage, use);
        case FieldEffect::ESCAPE_ROPE:
            return leave_by_rope(stage);
        case FieldEffect::ROD:
            return cast(stage, use);
        case FieldEffect::DOWSEL: {
            // The sounds belong to a find alone; the text that follows is shown either way.
            if (use.found) {
                start_sounds(stage, dowsel_sounds());
            }
            const std::string& dowsel = stage.data.items().item(use.item).name;
            return say(stage,
                       use.found
                           ? text_of_item(stage, "dowsel_nearby",
                                          "Yes! <RAM_>\nindicates there's\nan item nearby.", dowsel)
                           : text_of_item(stage, "dowsel_nope", "Nope! <RAM_>\nisn't responding.",
                                          dowsel));
        }
        case FieldEffect::SACRED_ASH:
            return say(stage, text_of_item(stage, "sacred_ash", "#MON were all\nhealed!"));
        case FieldEffect::VELL_FLUTE:
            // If the flute woke something, play_flute works on the world and its results are shown
            // in place of a text. The plain line is for a tune without effect.
            if (use.flute.woke) {
                return show_script_results(stage, play_flute(stage.world, use.flute));
            }
            return say(stage, text_of_item(stage, "flute_no_effect", "Played the #\nFLUTE."));
        case FieldEffect::CARD_KEY:
        case FieldEffect::BASEMENT_KEY:
        case FieldEffect::SPRITZEL:
            // All three items share this path: a script that came with the use is run and its
            // results are shown, and the line below stands in when there is none.
            if (use.script) {
                return show_script_results(stage, run_script(stage.world, *use.script));
            }
            return say(stage,
                       text_of_item(stage, "spritzel", "Sprinkled water.\nBut nothing\nhappened…"));
        case FieldEffect::NONE:
            return;
    }
}

} // namespace tavrel

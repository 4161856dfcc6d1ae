/*
 * Makes the steps of a trainer out of the header in his text: his words, the music and a battle
 * whose answer comes back to after_battle. The header's event flag decides between the two ways.
 * While it is not set he speaks and fights; a win or a catch sets it, and from then on he has just
 * his words for afterwards. Objects without a trainer class take the same path, but with a wild
 * creature's battle. What scripts know travels in the Resolution, which speech updates only when a
 * script of the trainer has worked out.
 */
#include "game/world/gen1/trainers.h"

#include <algorithm>
#include <utility>

#include "game/core/numbers.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/map_script.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/resolution.h"
#include "game/world/gen1/sites.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// The state of a map's script after a trainer's battle.
constexpr int AFTER_BATTLE = 2;

/// What a trainer says to the player, and what he does meanwhile: whoever has him speak knows it
/// afterwards. Whatever goes wrong, the words are there.
Steps speech(Resolution& from, const Record& header, const std::string& text, int object,
             const step::Scratch& bit) {
    // Works on a copy with no steps yet. A script that cannot be resolved, or yields nothing,
    // leaves the caller's knowledge untouched, and the plain words are used instead.
    Resolution to{from, from.run, {}, from.behind};
    to.run.object = object;
    to.run.scratch.set(bit.address, bit.value);
    // The name is put together from the kind of speech: "before" looks for "before_script", and
    // "before" itself holds the plain words.
    const List& script = list_of(header, text + "_script");
    if (!script.empty() && lead_into(to, nodes_of(to, script)) && !to.steps.empty()) {
        // The trainer stood in as the object for his own script; the caller gets its own object
        // back along with what was learned.
        to.run.object = from.run.object;
        from.run = std::move(to.run);
        from.parted = to.parted;
        return std::move(to.steps);
    }
    const std::string words = text_of(header, text);
    return words.empty() ? Steps() : Steps{text_step(from, words)};
}

/// The script of a trainer's last words, which were said in the battle.
Steps end_script(const Gen1World& gen1, const Record& header, int object) {
    Resolution to = Resolution::begin(gen1, object);
    // These are the words that trainer_battle has put into win_line. If the script cannot be
    // resolved there are no steps, since they have been said already.
    to.run.told = text_of(header, "end");
    return resolve(to, nodes_from(list_of(header, "end_script"))) ? std::move(to.steps) : Steps();
}

/// The map looks again after the battle, and who was beaten stays so.
Steps after_battle(Gen1World& gen1, const Record& header, int object, BattleOutcome outcome) {
    // No battle took place, so neither the map nor the flag may change.
    if (outcome == BattleOutcome::NONE) {
        return {};
    }
    gen1.world.first.map_load_pending = Gen1Layout::MAP_LOAD_BOTH;
    const int byte = script_byte_of(gen1, gen1.world.map->number);
    // A map without a script byte, or without steps for this state, keeps the state it is in. A
    // lost battle gets this far too.
    if (byte >= 0 && !state_nodes(gen1, AFTER_BATTLE).empty()) {
        gen1.state().change([byte](WorldValues& values) {
            return values.gen1_map_scripts.set(byte, AFTER_BATTLE);
        });
    }
    // Any other outcome leaves the flag alone, so the trainer is there to be fought again.
    if (outcome != BattleOutcome::WON && outcome != BattleOutcome::CAUGHT) {
        return {};
    }
    gen1.state().set_event_flag(small_int_of(header, "event_flag", -1));
    // A creature is toggled as an object of the map; for a trainer the event flag is all that
    // changes. The masks are loaded after that, so they follow the new state.
    if (const ObjectEvent* row = object_row(gen1, object); row && row->trainer_class <= 0) {
        toggle_object(gen1, toggle_index_of(gen1, object), true);
    }
    load_object_masks(gen1.world);
    return end_script(gen1, header, object);
}

} // namespace

std::string trainer_text(const Overworld& world, std::string_view name, std::string_view trainer) {
    return with_names(world, world.data.texts().special_text("link_battle", name), {trainer});
}

Steps trainer_steps(Resolution& from, const Record& text, int object, bool seen) {
    const Record& header = record_of(text, "trainer");
    // No steps tells speak() to try the next kind of text.
    if (header.empty()) {
        return {};
    }
    const int flag = small_int_of(header, "event_flag", -1);
    // Eight flags share a byte, and the lowest three bits of the number give the place in it: flag
    // 21 is 2 * 8 + 5, so 21 & 7 is 5.
    const step::Scratch bit{from.data().texts().special_text_ram("trainer_header_flag_bit"),
                            flag & 7}; // which scripts of the trainer read
    if (is_flag_set(from, flag)) {
        return speech(from, header, "after", object, bit);
    }
    const ObjectEvent* row = object_row(from, object);
    const int trainer_class = row ? row->trainer_class : 0;
    Steps steps = speech(from, header, "before", object, bit);
    if (!seen) {
        announce_trainer(from, trainer_class, steps);
    }
    // A sign has no row and so gets a trainer's battle with class 0 and number 1; a creature needs
    // a row without a class.
    BattleSetup setup = row && trainer_class <= 0
                            ? standing_creature(from, object)
                            : trainer_battle(from, trainer_class, row ? row->trainer_number : 1,
                                             text_of(header, "end"));
    setup.trainer_flag = flag;
    // The header is captured by copy, because the answer comes long after this function has
    // returned.
    steps.push_back(step::Ask{requests::Battle{std::move(setup)},
                              [header, object](Gen1World& gen1, const RuntimeAnswer& answer) {
                                  return after_battle(gen1, header, object, answer.outcome);
                              },
                              object});
    // Put in front last, so the bit is in memory before the first words are shown. speech() set it
    // just for working out its own script.
    put_first(steps, {bit});
    return steps;
}

void announce_trainer(const Gen1World& gen1, int trainer_class, Steps& steps) {
    const int song =
        gen1.data()
            .trainers()
            .trainer_class(trainer_class > 0 ? trainer_class : Gen1Layout::YOUNGSTER_CLASS)
            .encounter_music;
    if (volatile_value(gen1, "gym_leader") != 0 || song <= 0) {
        return;
    }
    const step::Event music = sounds::music(Gen1Layout::MEET_TRAINER_MUSIC_BANK, song);
    const auto* last = steps.empty() ? nullptr : steps.back().as<step::Text>();
    // A text that waits for a press is split in two, so that the music begins when the words are
    // printed and the press is still to come. Added behind the text, it would begin after the
    // press.
    if (last && last->press) {
        // last points into the step that is replaced here and must not be used after this line.
        steps.back() = step::Text{last->text, false};
        steps.push_back(step::Button{.shown = {music.event}});
    } else {
        steps.push_back(music);
    }
}

BattleSetup trainer_battle(const Resolution& from, int trainer_class, int number,
                           std::string_view beaten) {
    const std::string name = is_one_of(trainer_class, Gen1Layout::RIVAL_CLASSES)
                                 ? with_names(from, "<RIVAL>")
                                 : from.data().trainers().trainer_class(trainer_class).name;
    BattleSetup setup{.kind = BattleSetup::Kind::TRAINER,
                      .trainer_group = trainer_class,
                      .trainer_id = std::max(number - 1, 0),
                      .trainer_name = name};
    setup.defeated_line = trainer_text(from.world, "defeated", name);
    if (!beaten.empty()) {
        // text_step is used for its text alone, so the words are prepared just as they would be on
        // the map.
        setup.win_line = name + ": " + text_step(from, beaten).text;
    }
    if (trainer_class == Gen1Layout::RIVAL1_CLASS) {
        setup.loss_line = trainer_text(from.world, "rival1_win", name);
    }
    return setup;
}

BattleSetup standing_creature(const Gen1World& gen1, int object) {
    const ObjectEvent* row = object_row(gen1, object);
    if (!row) {
        return {};
    }
    // Species and level are read back from the site's record and not from the row, which only
    // supplies what the site starts from.
    const Record wild = site_of(gen1, CheckKind::STATIC, SiteSource::OBJECT, object,
                                {{"species", row->species}, {"level", row->level}});
    return {.kind = BattleSetup::Kind::WILD,
            .mirelk = small_int_of(wild, "species"),
            .level = small_int_of(wild, "level")};
}

} // namespace tavrel

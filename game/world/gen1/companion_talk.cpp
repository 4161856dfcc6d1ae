/*
 * Builds the list of steps with which the companion answers when it is talked to. An emotion is
 * either named by the caller or worked out from the map, the state of the companion in the party
 * and its feelings. That number selects a script from the game's tables, and each row of the
 * script is turned into one or more steps. Nothing is played here: the steps are handed back in
 * the order of the rows for the caller to run.
 */
#include "game/world/gen1/companion_talk.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/world/gen1/map_script.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_snapshot.h"
#include "game/world/state/world_state.h"

namespace tavrel {

using namespace Gen1Layout;

namespace {

/// The first row whose limit is not below the value, else the last one. Rows open with their limit.
Bytes row_for(const std::vector<Bytes>& rows, int value) {
    // Rows have to stand in rising order of their limits, since the first match wins. With limits
    // 50, 100 and 200, a value of 100 takes the second row, 101 the third, and 230 falls through
    // to the last. No rows at all give an empty row.
    const auto found = std::ranges::find_if(
        rows, [value](const Bytes& row) { return !row.empty() && row[0] >= value; });
    return found != rows.end() ? *found : rows.empty() ? Bytes() : rows.back();
}

// A place past the end of the row reads as 0, so an empty row from row_for can be passed on
// without a check.
int byte_at(const Bytes& row, int place) {
    return place < std::ssize(row) ? row[static_cast<std::size_t>(place)] : 0;
}

/// A mood chooses the column of the table, happiness the row.
int felt_emotion(const Record& tables, const Gen1ZumbrelRecord& feelings) {
    // Byte 1 of the mood's row is itself a place in the happiness row. Byte 0 there is the limit,
    // so a mood row that ends in 3 takes the third emotion behind it.
    const int column = byte_at(row_for(byte_lists_of(list_of(tables, "moods")), feelings.mood), 1);
    return byte_at(row_for(byte_lists_of(list_of(tables, "happiness")), feelings.happiness),
                   column);
}

int emotion_in_tobrixs_house(Gen1World& gen1) {
    const int state =
        gen1.state().values().gen1_map_scripts.of(script_byte_of(gen1, TOBRIXS_HOUSE));
    // The state of the house's script is asked before the event flag, which only decides between
    // the two emotions left for all other states.
    return state == TOBRIXS_HOUSE_SCRIPT_HEALED                    ? ZUMBREL_EMOTION_TOBRIX_HEALED
           : state == TOBRIXS_HOUSE_SCRIPT_ARRIVED                 ? ZUMBREL_EMOTION_TOBRIX_ARRIVED
           : gen1.state().is_event_flag_active(MET_TOBRIX_2_EVENT) ? ZUMBREL_EMOTION_TOBRIX_MET
                                                                   : ZUMBREL_EMOTION_TOBRIX_UNMET;
}

int emotion_now(Gen1World& gen1) {
    const int map = gen1.world.map->number;
    const bool follows = gen1.world.companion->following();
    // The order of the checks is the order of precedence: place first, then sleep or ailment, then
    // the tower, and feelings last.
    if (map == MIRELK_FAN_CLUB && !gen1.world.first.companion_script_active) {
        return ZUMBREL_EMOTION_FAN_CLUB_PUPNAP;
    }
    // These places count only while it does not follow. On other maps a companion that stays
    // behind is judged like one that follows.
    if (!follows) {
        switch (map) {
            case MIRELK_FAN_CLUB:
                return ZUMBREL_EMOTION_FAN_CLUB_LEFT;
            case OSSARD_VELLCENTER:
                return ZUMBREL_EMOTION_OSSARD_ASLEEP;
            case TOBRIXS_HOUSE:
                return emotion_in_tobrixs_house(gen1);
            default:
                break;
        }
    }
    const auto member = gen1.world.party ? gen1.world.party->companion : PartySummary::Companion();
    // Sleep wins if both are set.
    if (member.asleep || member.ailing) {
        return member.asleep ? ZUMBREL_EMOTION_ASLEEP : ZUMBREL_EMOTION_AILING;
    }
    // The range test relies on the floors having consecutive map numbers.
    if (map >= MIRELK_TOWER_1F && map <= MIRELK_TOWER_7F) {
        return ZUMBREL_EMOTION_TOWER;
    }
    const Gen1ZumbrelRecord feelings = gen1.world.companion->stored();
    // A modifier counts from 1, with 0 for none, so 1 reads the first entry of the table. While
    // one is set, mood and happiness are not consulted.
    return feelings.emotion_modifier > 0
               ? ZUMBREL_MODIFIER_EMOTIONS[static_cast<std::size_t>(feelings.emotion_modifier - 1)]
               : felt_emotion(gen1.data().gen1_places().gen1_zumbrel(), feelings);
}

/// Some answers go on only where they belong: it follows the player again.
Steps subcommand_steps(const Gen1World& gen1, int command) {
    if (command == ZUMBREL_SUBCMD_REDRAW) {
        return {wait_frames(ZUMBREL_REDRAW_FRAMES)};
    }
    const int map = command == ZUMBREL_SUBCMD_OSSARD     ? OSSARD_VELLCENTER
                    : command == ZUMBREL_SUBCMD_FAN_CLUB ? MIRELK_FAN_CLUB
                    : command == ZUMBREL_SUBCMD_TOBRIXS  ? TOBRIXS_HOUSE
                                                         : -1;
    // An unknown command leaves -1 here, so it ends in no steps just like a known one given on the
    // wrong map.
    if (map != gen1.world.map->number) {
        return {};
    }
    Steps steps{step::Companion{"following", 1}};
    if (command != ZUMBREL_SUBCMD_TOBRIXS) {
        steps.push_back(step::Companion{"turn_away"});
    }
    return steps;
}

Steps command_steps(const Gen1World& gen1, const Record& row) {
    const std::string command = text_of(row, "cmd");
    const int value = small_int_of(row, "value");
    if (command == "text") {
        return {step::Text{text_of(row, "text")}};
    }
    if (command == "emote") {
        // The wait keeps the next row from starting while the emote still shows.
        return {step::Companion{command, value}, wait_frames(EMOTE_FRAMES)};
    }
    if (command == "movement") {
        return {step::CompanionMovement{byte_list_of(row, "bytes")}, wait_for_movement()};
    }
    if (command == "delay") {
        return {wait_frames(value)};
    }
    if (command == "subcmd") {
        return subcommand_steps(gen1, value);
    }
    if (command == "zumpic") {
        // The length is left open here: the wait ends with the picture, not after a count of
        // frames.
        return {wait_frames(
            UNTIL_IT_ENDS,
            events::Presentation{.kind = events::Show::COMPANION_PICTURE, .index = value})};
    }
    if (command == "pcm") {
        return {sounds::companion_clip(gen1, value)};
    }
    // Any other command goes on under its own name, with its value, for the companion to act upon.
    return {step::Companion{command, value}};
}

} // namespace

Steps companion_talk(Gen1World& gen1, int emotion) {
    Steps steps;
    if (!gen1.world.companion) {
        return steps;
    }
    const List& emotions = list_of(gen1.data().gen1_places().gen1_zumbrel(), "emotions");
    const bool chosen = emotion < 0;
    const int index = chosen ? emotion_now(gen1) : emotion;
    // A number beyond the table gives no answer, not an error.
    if (index >= std::ssize(emotions)) {
        return steps;
    }
    // Only an emotion found here is preceded by the pause of a text box. A caller who names one,
    // as the flute does, gets the bare script.
    if (chosen) {
        steps.push_back(wait_frames(TEXT_INIT_FRAMES));
    }
    for (const Value& row : as_list(value_at(emotions, index))) {
        add(steps, command_steps(gen1, as_record(row)));
    }
    return steps;
}

} // namespace tavrel

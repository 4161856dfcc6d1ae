/*
 * Holds one constant table for each generation, with functions for the wording of field moves and
 * numbers and flags for their timing and staging. FieldUseHabits::of picks the table from the game
 * data, so callers read a habit without asking for the generation themselves. The first table
 * looks its words up in the loaded texts by run and name; the second builds them from fixed texts
 * and shared helpers. Both tables last as long as the program, so the reference that is handed out
 * may be kept.
 */
#include "game/world/screen/player/field_use_habits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"
#include "game/world/hosts/item_use.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/screen/world_stage.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

// The first generation's cartridges have the words.

std::string cartridge_text(const WorldStage& stage, std::string_view run, std::string_view name,
                           const std::string& user) {
    // The user is the only value filled in by position; the player's name replaces its own mark,
    // so a text may name both.
    return filled(stage.data.texts().special_text(run, name), {user},
                  {{"<PLAYER>", stage.world.player.name}});
}

// The move is ignored: here the reason alone decides the wording. It stays in the signature
// because both tables share one function type.
std::string cartridge_refusal(const WorldStage& stage, int /*move*/, std::string_view reason,
                              const std::string& user) {
    struct Row {
        std::string_view reason, run, name;
    };
    constexpr Row ROWS[] = {
        {refusals::BADGE_REQUIRED, "field_move", "new_badge_required"},
        {refusals::NOTHING_TO_CUT, "cut", "nothing_to_cut"},
        {refusals::CANNOT_SURF, "item_use", "no_surfing"},
        {refusals::NO_PLACE_TO_GET_OFF, "surf", "no_place_to_get_off"},
        {refusals::CYCLING_IS_FUN, "strength", "cycling_is_fun"},
        {refusals::CURRENT_TOO_FAST, "strength", "current_too_fast"},
        {refusals::INDOORS, "field_move", "cannot_fly_here"},
        {refusals::NOT_OUTDOORS, "field_move", "cannot_teleport_now"},
        {refusals::NOT_ENOUGH_HEALTH, "field_move", "not_healthy_enough"},
    };
    // A reason without a row, such as ALREADY_SURFING, gets the general "not_time" text, so a new
    // reason works at once but needs a row to have words of its own.
    const auto* row = std::ranges::find(ROWS, reason, &Row::reason);
    return row == std::end(ROWS) ? cartridge_text(stage, "item_use", "not_time", user)
                                 : cartridge_text(stage, row->run, row->name, user);
}

std::string cartridge_line(const WorldStage& stage, int move, const std::string& user) {
    // The entry for surfing may be unset, so it is tested before its mode is read. Only a request
    // that leads to SURF mode gets the "got_on" line; otherwise the text is empty.
    const auto& surf = stage.world.field_moves[static_cast<std::size_t>(FieldMove::SURF)];
    switch (move) {
        case MOVE_CUT:
            return cartridge_text(stage, "cut", "used_cut", user);
        case MOVE_SURF:
            return surf && surf->mode == MovementMode::SURF
                       ? cartridge_text(stage, "surf", "got_on", user)
                       : "";
        case MOVE_STRENGTH:
            return cartridge_text(stage, "strength", "used_strength", user);
        case MOVE_FLASH:
            return cartridge_text(stage, "field_move", "flash_lights_area", user);
        case MOVE_TELEPORT:
            return cartridge_text(stage, "field_move", "warp_to_last_center", user);
        // An empty text means that this table has no line for the move.
        default:
            return "";
    }
}

// The frame counts also choose between two ways of showing an item: 30 makes the escape by rope a
// wordless pause, and 80 puts up a line before a rod is cast.
constexpr FieldUseHabits FIRST_GENERATION = {
    .used = cartridge_line,
    .refused = cartridge_refusal,
    .moves_boulders =
        [](const WorldStage& stage, const std::string& user) {
            return cartridge_text(stage, "strength", "can_move_boulders", user);
        },
    .teleport_frames = 60,
    .flash_is_read = true,
    .flash_takes_time = false,
    .cut_is_scripted = true,
    .silent_rope_frames = 30,
    .told_rod_frames = 80,
};

// The second generation's are ours.

std::string refusal(const WorldStage& /*stage*/, int move, std::string_view reason,
                    const std::string& user) {
    // This comes before any look at the reason, so a refused Sweet Scent always reads as used,
    // then, on a new page, as having brought nothing.
    if (move == MOVE_SWEET_SCENT) {
        return used_text(move, user) + std::string(Gen2TextStream::PAGE_BREAK) +
               std::string(SWEET_SCENT_NOTHING_TEXT);
    }
    // A negative badge means that the move needs none. Fly is left out on purpose of the test:
    // refused for BADGE_REQUIRED, it passes every case below and ends at CANT_USE_TEXT.
    const bool needs_badge = badge_for_move(move) >= 0 && move != MOVE_FLY;
    // The first match wins. CANNOT_SURF has its own words only when the move is Surf; for another
    // move the same reason falls through to the general text.
    return std::string(reason == refusals::BADGE_REQUIRED && needs_badge      ? BADGE_REQUIRED_TEXT
                       : reason == refusals::NOTHING_TO_CUT                   ? CUT_NOTHING_TEXT
                       : reason == refusals::ALREADY_SURFING                  ? ALREADY_SURFING_TEXT
                       : reason == refusals::CANNOT_SURF && move == MOVE_SURF ? CANT_SURF_TEXT
                                                                              : CANT_USE_TEXT);
}

// The zeros are choices too: the rope's line is told and read before the escape, and a rod is cast
// at once without a line.
constexpr FieldUseHabits SECOND_GENERATION = {
    .used = [](const WorldStage& /*stage*/, int move,
               const std::string& user) { return used_text(move, user); },
    .refused = refusal,
    .moves_boulders = [](const WorldStage& /*stage*/,
                         const std::string& user) { return move_boulders_text(user); },
    .teleport_frames = 120,
    .flash_is_read = false,
    .flash_takes_time = true,
    .cut_is_scripted = false,
    .silent_rope_frames = 0,
    .told_rod_frames = 0,
};

} // namespace

// Only GEN1 gets the first table; whatever else the data reports gets the second.
const FieldUseHabits& FieldUseHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel

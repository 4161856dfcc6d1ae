/*
 * Supplies the wording, sounds and cursor rules for replacing a move when a creature wants to
 * learn another. A constant set of rules exists for the second generation and two for the first,
 * and of() picks one by the game's data. The text methods fill the placeholders of the chosen set,
 * so callers need not know which generation they serve. The options come from the creature's known
 * moves and mark those that may not be forgotten.
 */
#include "game/data/creatures/move_forget.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// The placeholders are filled in the order in which they stand, so a change to their number or
// order here must be matched in the text methods below and in the first generation's set.
constexpr Gen2MoveForget SECOND_GENERATION{
    .hm_moves = Gen2Layout::TMHM_HM_COUNT,
    .cursor_goes_round = true,
    .ask =
        "%s is\ntrying to learn\uE001%s.\uE000But %s\ncan't learn more\uE001than four moves."
        "\uE000Delete an older\nmove to make room\uE001for %s?",
    .which = "Which move should\nbe forgotten?",
    .stop = "Stop learning\n%s?",
    .did_not_learn = "%s\ndid not learn\uE001%s.",
    .forgot = "1, 2 and…%s Poof!%s\uE000%s forgot\n%s.\uE000And…",
    .learned = "%s learned\n%s!",
    .cant_forget_hm = "HM moves can't be\nforgotten now.",
    .poof_sound = Gen2Sfx::SFX_SWITCH_MIRELK,
    .learned_sound = 0,
    .poof_is_waited_for = false,
};

// The first generation's two sets differ only in whether the poof sound is waited for.
constexpr Gen2MoveForget first_generation(bool poof_is_waited_for) {
    return {
        .hm_moves = Gen1Layout::HM_COUNT,
        .cursor_goes_round = false,
        .ask =
            "%s is\ntrying to learn\uE001%s!\uE000But, %s\ncan't learn more\uE001than 4 moves!"
            "\uE000Delete an older\nmove to make room\uE001for %s?",
        .which = "Which move should\nbe forgotten?",
        .stop = "Abandon learning\n%s?",
        .did_not_learn = "%s\ndid not learn\uE001%s!",
        .forgot = "1, 2 and...%s Poof!%s\uE000%s forgot\n%s!\uE000And...",
        .learned = "%s learned\n%s!",
        .cant_forget_hm = "HM techniques\ncan't be deleted!",
        .poof_sound = Gen1Sfx::SFX_SWAP,
        .learned_sound = Gen1Sfx::SFX_GET_ITEM_1,
        .poof_is_waited_for = poof_is_waited_for,
    };
}
constexpr Gen2MoveForget FIRST_GENERATION = first_generation(false),
                         OSTRIN = first_generation(true);

} // namespace

// The edition matters only within the first generation; every other generation gets the second's
// rules. The reference is to a constant and stays valid.
const Gen2MoveForget& Gen2MoveForget::of(const GameData& data) {
    return data.generation() != RomRegistry::GEN1 ? SECOND_GENERATION
           : data.id() == RomRegistry::OSTRIN     ? OSTRIN
                                                  : FIRST_GENERATION;
}

bool Gen2MoveForget::is_hm_move(int move) const {
    // Only the first hm_moves entries of the shared list count, so hm_moves must not exceed its
    // length.
    return std::find(HM_MOVES, HM_MOVES + hm_moves, move) != HM_MOVES + hm_moves;
}

std::vector<ForgetOption> Gen2MoveForget::options(const GameData* data,
                                                  std::span<const int> moves) {
    std::vector<ForgetOption> options;
    if (data == nullptr) {
        return options;
    }
    const int count = std::min(MOVE_SLOTS, static_cast<int>(moves.size()));
    // The first 0 ends the list: {33, 0, 45} offers only slot 0. Moves beyond the fourth are not
    // offered either.
    for (int slot = 0; slot < count && moves[slot] != 0; ++slot) {
        const int move = moves[slot];
        const std::string& name = data->moves().move(move).name;
        // An HM move is still listed, but marked as not forgettable. A move without a name appears
        // as "MOVE".
        options.push_back({slot, move, name.empty() ? "MOVE" : name, !of(*data).is_hm_move(move)});
    }
    return options;
}

int Gen2MoveForget::step_cursor(int cursor, int step, int count) const {
    if (count <= 0) {
        return 0;
    }
    // Only the sign of the step counts, so -5 moves by one like -1.
    const int next = std::clamp(cursor, 0, count - 1) + (step > 0) - (step < 0);
    // With four entries, a step down from 3 leads to 0 if the cursor goes round and otherwise
    // stays at 3. The count is added first because the remainder of a negative number is negative:
    // from 0 upwards, (-1 + 4) % 4 gives 3.
    return cursor_goes_round ? (next + count) % count : std::clamp(next, 0, count - 1);
}

std::string Gen2MoveForget::ask_text(std::string_view creature, std::string_view move) const {
    return filled(ask, {creature, move, creature, move});
}

std::string Gen2MoveForget::stop_text(std::string_view move) const {
    return filled(stop, {move});
}

std::string Gen2MoveForget::did_not_learn_text(std::string_view creature,
                                               std::string_view move) const {
    return filled(did_not_learn, {creature, move});
}

std::string Gen2MoveForget::forgot_text(std::string_view creature, std::string_view move) const {
    using namespace Gen2TextStream;
    // The pause and the sound share the first placeholder, since the sound's mark depends on the
    // edition and cannot stand in the fixed text.
    const std::string poof = std::string(PAUSE_MARK) +
                             sound_token(poof_sound, poof_is_waited_for ? SOUND_MARK : PLAY_MARK);
    return filled(forgot, {poof, PAUSE_MARK, creature, move});
}

std::string Gen2MoveForget::learned_text(std::string_view creature, std::string_view move) const {
    // The sound is added after the filling, as the template has no placeholder for it.
    return filled(learned, {creature, move}) + Gen2TextStream::sound_token(learned_sound);
}

} // namespace tavrel

#include "game/data/creatures/move_forget.h"

#include <algorithm>

#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"

namespace tavrel {

namespace {

struct Texts {
    std::string_view ask, which, stop, did_not_learn, forgot, learned, cant_forget_hm;
    int poof_sound, learned_sound;
};

constexpr Texts GEN2_TEXTS{
    "%s is\ntrying to learn\uE001%s.\uE000But %s\ncan't learn more\uE001than four moves."
    "\uE000Delete an older\nmove to make room\uE001for %s?",
    "Which move should\nbe forgotten?",
    "Stop learning\n%s?",
    "%s\ndid not learn\uE001%s.",
    "1, 2 and…%s Poof!%s\uE000%s forgot\n%s.\uE000And…",
    "%s learned\n%s!",
    "HM moves can't be\nforgotten now.",
    32,
    0,
};
constexpr Texts GEN1_TEXTS{
    "%s is\ntrying to learn\uE001%s!\uE000But, %s\ncan't learn more\uE001than 4 moves!"
    "\uE000Delete an older\nmove to make room\uE001for %s?",
    "Which move should\nbe forgotten?",
    "Abandon learning\n%s?",
    "%s\ndid not learn\uE001%s!",
    "1, 2 and...%s Poof!%s\uE000%s forgot\n%s!\uE000And...",
    "%s learned\n%s!",
    "HM techniques\ncan't be deleted!",
    174,
    134,
};

const Texts& texts_of(int generation) {
    return generation == 1 ? GEN1_TEXTS : GEN2_TEXTS;
}

} // namespace

bool Gen2MoveForget::is_hm_move(int move, int generation) {
    const int count = generation == 1 ? GEN1_HM_MOVE_COUNT : static_cast<int>(std::size(HM_MOVES));
    return std::find(HM_MOVES, HM_MOVES + count, move) != HM_MOVES + count;
}

std::vector<ForgetOption> Gen2MoveForget::options(const GameData* data,
                                                  std::span<const int> moves) {
    std::vector<ForgetOption> options;
    if (data == nullptr) {
        return options;
    }
    const int count = std::min(MOVE_SLOTS, static_cast<int>(moves.size()));
    for (int slot = 0; slot < count && moves[slot] != 0; ++slot) {
        const int move = moves[slot];
        const std::string& name = data->moves().move(move).name;
        options.push_back(
            {slot, move, name.empty() ? "MOVE" : name, !is_hm_move(move, data->generation())});
    }
    return options;
}

int Gen2MoveForget::step_cursor(int cursor, int step, int count, int generation) {
    if (count <= 0) {
        return 0;
    }
    const int next = std::clamp(cursor, 0, count - 1) + (step > 0) - (step < 0);
    return generation == 1 ? std::clamp(next, 0, count - 1) : (next + count) % count;
}

std::string Gen2MoveForget::ask_text(std::string_view creature, std::string_view move,
                                     int generation) {
    return filled(texts_of(generation).ask, {creature, move, creature, move});
}

std::string Gen2MoveForget::which_text(int generation) {
    return std::string(texts_of(generation).which);
}

std::string Gen2MoveForget::stop_text(std::string_view move, int generation) {
    return filled(texts_of(generation).stop, {move});
}

std::string Gen2MoveForget::did_not_learn_text(std::string_view creature, std::string_view move,
                                               int generation) {
    return filled(texts_of(generation).did_not_learn, {creature, move});
}

std::string Gen2MoveForget::forgot_text(std::string_view creature, std::string_view move,
                                        int generation, bool ostrin) {
    using namespace Gen2TextStream;
    const Texts& texts = texts_of(generation);
    const std::string poof =
        std::string(PAUSE_MARK) + sound_token(texts.poof_sound, ostrin ? SOUND_MARK : PLAY_MARK);
    return filled(texts.forgot, {poof, PAUSE_MARK, creature, move});
}

std::string Gen2MoveForget::learned_text(std::string_view creature, std::string_view move,
                                         int generation) {
    const Texts& texts = texts_of(generation);
    return filled(texts.learned, {creature, move}) +
           Gen2TextStream::sound_token(texts.learned_sound);
}

std::string Gen2MoveForget::cant_forget_hm_text(int generation) {
    return std::string(texts_of(generation).cant_forget_hm);
}

} // namespace tavrel

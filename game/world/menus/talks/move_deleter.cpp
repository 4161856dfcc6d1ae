/*
 * Runs the talk in which a party creature loses one move: a question, the party, the list of
 * moves, a confirmation, then the removal. Each step hands a copy of the talk to the continuation
 * of the next one. A "no", a cancelled list or an unsuitable creature leads to finish(), which
 * ends the screen. The creature travels as a party index and is looked up again where it is
 * needed.
 */
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/world/menus/party/move_menu.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"

namespace tavrel {

namespace {

/// Makes a creature forget one of its moves, whichever it is.
struct MoveDeleter : ScriptTalk {
    void begin() const {
        ask("intro", [*this](bool yes) { yes ? ask_whom() : finish("come_again"); });
    }

private:
    void finish(std::string_view ending) const { end_with(ending); }

    void ask_whom() const {
        say("which_mon", [*this] { choose_member([*this](int index) { ask_which(index); }); });
    }

    void ask_which(int index) const {
        if (index < 0) {
            return finish("come_again");
        }
        const Gen2SaveMon& mon = member(index);
        if (mon.is_egg) {
            return finish("egg");
        }
        // The second slot alone decides: moves are expected to lie without gaps from slot 0, and
        // the only move must stay.
        if (mon.moves[1] == 0) {
            return finish("knows_one");
        }
        say("which_move", [*this, index] {
            const auto shown = std::make_shared<int>(index); // for as long as the page is open
            menu.open<MoveMenu>(*shown, [*this, shown](int slot) {
                if (slot < 0) {
                    finish("come_again");
                    return;
                }
                const int move = member(*shown).moves[static_cast<std::size_t>(slot)];
                confirm(*shown, slot, menu.data().moves().move(move).name);
            });
        });
    }

    void confirm(int index, int slot, const std::string& move) const {
        ask(
            "ask_delete",
            [*this, index, slot](bool yes) { yes ? forget(index, slot) : finish("come_again"); },
            move);
    }

    void forget(int index, int slot) const {
        Gen2SaveMon& mon = member(index);
        // Carries the forgotten move to the end while the others keep their order. With four
        // slots, forgetting slot 1 swaps 1 with 2, then 2 with 3.
        for (int next = slot + 1; next < Gen2SaveMon::MAX_MOVES; ++next) {
            mon.swap_move_slots(next - 1, next);
        }
        // The forgotten move lies last now, so clearing the last slot leaves no gap.
        mon.moves.back() = mon.pp.back() = mon.pp_ups.back() = 0;
        menu.play(Gen2Sfx::SFX_MOVE_DELETED, true);
        // The question that was answered stays on the screen until the sound is over.
        listen([*this] { finish("forgot"); });
    }
};

} // namespace

void talk_with_move_deleter(MenuScreen& menu) {
    MoveDeleter{{menu, "move_deleter"}}.begin();
}

} // namespace tavrel

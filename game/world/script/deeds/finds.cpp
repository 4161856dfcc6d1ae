/*
 * Puts found, picked and given items into the pack and runs the errand of the special ball. A find
 * checks its input, changes the pack, and only if that worked stages the mark that it was taken
 * and tells the player. Such changes wait in run.staged; the shrine alone applies its changes
 * straight to the state, because a battle follows. The errand moves through the stages held,
 * checking, ready and finished, and the stage in the world values decides what the examiner does.
 */
#include "game/world/script/deeds/finds.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/rom/cartridge_words.h"
#include "game/world/script/deeds/battles.h"
#include "game/world/script/deeds/belongings.h"
#include "game/world/script/deeds/movements.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

/// Takes what lies there; false, and says so, if the pack is full.
bool pick_up(Run& run, int quantity) {
    // The pack is changed first and its answer decides. Callers hide the object or set its flag
    // only on true, so a full pack leaves the thing where it lies.
    const int item = run.request->item;
    if (!change_item(run, item, quantity)) {
        run.say("<PLAYER> found\n" + item_name(run, item) + "!\nBut <PLAYER> has\nno space left…",
                Run::end);
        return false;
    }
    return true;
}

void tell_found(Run& run, int sound) {
    const int item = run.request->item;
    run.say("<PLAYER> found\n" + item_name(run, item) + "!",
            [item, sound](Run& r) { play_receipt(r, item, sound, Run::end); });
}

void pick_fruit(Run& run, int tree, int item) {
    // The first tree of the day lets all bear again.
    const int visited = engine_flag(ENGINE_ALL_FRUIT_TREES, run.quenloe);
    if (!run.engine_flag(visited)) {
        // The marks are staged as false, which goes before the state in the lookup below. If tree
        // 5 was picked yesterday, the state still says picked, but the staged false is found first
        // and the tree bears again.
        for (const int picked : run.state.values().picked_fruit_trees) {
            run.staged.fruit_trees.set(picked, false);
        }
        run.staged.engine_flags.set(visited, true);
    }
    if (run.staged.fruit_trees.get(tree, run.state.fruit_tree_picked(tree))) {
        return run.say("There's nothing\nhere…", Run::end);
    }
    const std::string fruit = item_name(run, item, "FRUIT");
    // With a full pack the tree is not marked, so the fruit can still be fetched later the same
    // day.
    if (!change_item(run, item, 1)) {
        return run.say("Hey! It's\n" + fruit + "!\nBut the PACK is\nfull…", Run::end);
    }
    run.staged.fruit_trees.set(tree, true);
    run.say("Hey! It's\n" + fruit + "!\nObtained\n" + fruit + "!",
            [item](Run& r) { play_receipt(r, item, 0, Run::end); });
}

/// A text about the ball, which it calls "<ERRAND_BALL>".
void say_of_ball(Run& run, std::string_view text) {
    run.say(run.data.words().in(text), Run::end);
}

/// The ball changes hands and the errand comes to its next stage.
void exchange_bc_ball(Run& run, int difference, int stage, std::string_view text) {
    // The difference is 1 when the player receives the ball and -1 when it is handed over. If the
    // pack refuses, the stage stays as it was, a wait staged by the caller is dropped and the text
    // gives the reason, so the same step can be tried again.
    if (!change_item(run, Gen2Layout::BC_BALL_ITEM, difference)) {
        run.staged.bc_ball_wait.reset();
        text = difference > 0 ? "There is no room\nfor the <ERRAND_BALL>."
                              : "You don't have the\n<ERRAND_BALL>.";
    } else {
        run.staged.bc_ball_stage = stage;
    }
    say_of_ball(run, text);
}

/// The ball is gone and the errand over before the battle, however that ends.
void place_bc_ball(Run& run, int row) {
    constexpr int GUARDIAN = 251, LEVEL = 30;
    const int held = run.item_quantity(Gen2Layout::BC_BALL_ITEM);
    // The quantity is looked up only after the answer. A row other than the first, or no ball in
    // the pack, ends the script without a battle.
    if (row != 0 || held <= 0) {
        return run.finish();
    }
    ChangeSet placed;
    // The set takes the quantity that remains, not a difference: one ball held leaves 0.
    placed.items.set(Gen2Layout::BC_BALL_ITEM, held - 1);
    placed.bc_ball_stage = BC_BALL_FINISHED;
    // If the state refuses the changes, the script fails here, before a battle is prepared.
    if (const auto kept = run.state.apply_changes(placed); !kept.ok) {
        return run.fail(kept.reason, kept.to_record());
    }
    run.battle_type = BattleType::THYRWEN;
    prepare_battle(run, {.kind = BattleSetup::Kind::WILD, .mirelk = GUARDIAN, .level = LEVEL});
    fight(run);
}

} // namespace

void find_item_ball(Run& run) {
    const int item = run.request->item, ball = run.request->object_index;
    if (item <= 0) {
        return run.fail("invalid_item_ball", {{"item", item}, {"quantity", run.request->quantity}});
    }
    // A quantity of 0 or less counts as one.
    if (pick_up(run, std::max(run.request->quantity, 1))) {
        // The ball's flag is kept together with its item, so that neither can be lost alone.
        run.emit(events::ObjectVisibility{ball, false});
        // This is the counterpart of the event just emitted: if the run is undone, the ball is to
        // be seen again.
        run.undo_with(events::ObjectVisibility{ball, true});
        stage_object_flag(run, ball, true);
        tell_found(run, Gen2Sfx::SFX_ITEM);
    }
}

void find_hidden_item(Run& run) {
    const int item = run.request->item, flag = run.request->flag;
    // Flag 0 is accepted, while item 0 means that there is nothing to find.
    if (item <= 0 || flag < 0) {
        return run.fail("invalid_hidden_item", {{"item", item}, {"flag", flag}});
    }
    if (pick_up(run, 1)) {
        run.staged.event_flags.set(flag, true);
        tell_found(run, 0);
    }
}

void receive_item_gift(Run& run) {
    const int item = run.request->item;
    const std::string& name = run.data.items().item(item).name;
    // An item without a name is refused as well, because the texts that follow need one.
    if (item <= 0 || name.empty()) {
        return run.fail("invalid_item_gift", {{"item", item}});
    }
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_4, name, "item_name", {{"item", item}});
    change_item(run, item, std::max(run.request->quantity, 1));
    tell_received(run, item);
}

void find_fruit_tree(Run& run, int tree) {
    const int item = run.data.facilities().fruit_tree_item(tree);
    if (item <= 0) {
        return run.fail("invalid_fruit_tree", {{"tree_id", tree}, {"item", item}});
    }
    // Whether the tree still bears is decided in pick_fruit, after this text has been read.
    run.say("It's a fruit-\nbearing tree.", [tree, item](Run& r) { pick_fruit(r, tree, item); });
}

// The stage and the wait come from the state as it was kept, not from this run's staged changes.
// DELIVERY gives the ball at any stage. PRUVIN takes it at BC_BALL_HELD and at BC_BALL_CHECKING
// either puts the player off or returns it; at other stages only the closing text is left.
void carry_bc_ball(Run& run) {
    using Quest = ScriptRequest::BallQuest;
    const WorldValues& world = run.state.values();
    const Quest action = run.request->action;
    if (action == Quest::DELIVERY) {
        exchange_bc_ball(run, 1, BC_BALL_HELD, "Please take this\n<ERRAND_BALL> to <BALL_MAKER>.");
    } else if (action == Quest::PRUVIN && world.bc_ball_stage == BC_BALL_HELD) {
        // Staged before the exchange, because exchange_bc_ball drops it again if the player has no
        // ball to hand over.
        run.staged.bc_ball_wait = 1;
        exchange_bc_ball(run, -1, BC_BALL_CHECKING,
                         "I'll examine this\n<ERRAND_BALL>. Come back\ntomorrow.");
    } else if (action == Quest::PRUVIN && world.bc_ball_stage == BC_BALL_CHECKING) {
        // A wait of 1 still puts the player off; at 0 the ball comes back.
        if (world.bc_ball_wait > 0) {
            say_of_ball(run, "I'm still checking\nthe <ERRAND_BALL>.");
        } else {
            exchange_bc_ball(run, 1, BC_BALL_READY,
                             "The forest is\nrestless! Take the\n<ERRAND_BALL> to its\nshrine.");
        }
    } else if (action == Quest::SHRINE) {
        run.show(
            {.text = run.data.words().in("Place the <ERRAND_BALL>\nin the shrine?"),
             .prompt = false},
            [](Run& r) { r.ask({.command = "bc_ball", .text = r.standing_text}, place_bc_ball); });
    } else {
        say_of_ball(run, "Take the <ERRAND_BALL>\nto <BALL_MAKER>.");
    }
}

} // namespace tavrel

/*
 * Plays seeded random battles through a BattlePlayer and checks, each time the menu comes up, that
 * the picture on screen agrees with the state of the battle. Arena supplies a game with patched
 * moves and random parties. At each stop view_of turns the Battle into a BattleView, lie_of draws
 * that on a fresh ScreenHost beside the player's own screen, and difference names the cells that
 * disagree or gives an empty string. Because the second picture comes from the state alone,
 * whatever an earlier scene left behind shows up.
 */
#include "cartridge_kit/imported_cartridge.h"
#include "game/data/game_data.h"
#include "test_game/test_game.h"
#include "tests/battle/battle_player.h"
#include "tests/battle/tournament.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

/// What the screen has to show while the player chooses: nothing but what the battle itself knows.
BattleView view_of(const Battle& battle) {
    const bool gen1 = battle.data.generation() == 1;
    BattleView view;
    view.map = BattleTileMap::with_battlers(gen1);
    for (const Side side : SIDES) {
        const BattleMon& mon = battle.mon(side);
        BattleView::Battler& battler = view.battlers[side];
        battler.species = mon.species;
        battler.form = glyvane_form_of(mon);
        battler.shiny = Gen2Stats::is_shiny(mon.dvs);
        battler.substitute = mon.has(Gen2Substatus::SUBSTITUTE);
        battler.minimized = mon.minimized;
        battler.panel = {mon.display_name(),
                         mon.level,
                         std::string(Gen2Status::abbreviation(mon.status)),
                         std::string(BattleMon::gender_glyph(mon.gender())),
                         mon.hp,
                         mon.max_hp()};
        battler.panel_visible = true;
        // The first generation hides nobody without a scene of it, and whoever was stopped on the
        // way is seen though nothing reaches it.
        if (mon.is_hidden() && (!gen1 || (battle.battle_scene_on && mon.charged_move != 0))) {
            // In the first generation a hidden battler leaves the map only with battle scenes on
            // and charged_move still set; otherwise it stays in the picture. In other generations
            // being hidden is enough.
            view.map.clear_battler(side, gen1);
        }
    }
    const BattleMon& player = battle.mon(Side::PLAYER);
    view.exp_pixels = exp_bar_pixels(player.growth_rate(), player.level, player.exp, battle.rules);
    return view;
}

/// Where two pictures differ above menus and texts: the first and the last cell; empty: nowhere.
std::string difference(const Picture& seen, const Picture& expected) {
    constexpr int TEXT_TOP = 96, CELL = 8;
    // The bounds start inside out, so the first differing pixel sets all four, and right stays -1
    // when none differs. Pixels (17, 9) and (40, 30) give "cells 2 1 to 5 3".
    int left = ScreenHost::WIDTH, top = TEXT_TOP, right = -1, bottom = -1;
    for (int y = 0; y < TEXT_TOP; ++y) {
        for (int x = 0; x < ScreenHost::WIDTH; ++x) {
            if (seen.at(x, y) != expected.at(x, y)) {
                left = std::min(left, x), right = std::max(right, x);
                top = std::min(top, y), bottom = std::max(bottom, y);
            }
        }
    }
    return right < 0 ? ""
                     : format_text("cells %d %d to %d %d", left / CELL, top / CELL, right / CELL,
                                   bottom / CELL);
}

/// Our country's creatures, as they look there, with moves that have every effect there is.
struct Arena {
    explicit Arena(const char* edition) : game(imported_cartridge(edition)) {
        // The fields that tournament_move names follow its formulas here and not the cartridge.
        // Members are initialised before this body runs, so moves is ready for use.
        for (int move = 1; move <= moves; ++move) {
            game.content().patch("move", "test", move,
                                 tournament_move(move, game->generation() == 1));
        }
    }

    /// Not those whose scene takes the creature's picture away: here they do something else.
    int any_move(Random& random) const {
        constexpr int TELEPORT = 100, MINIMIZE = 107, SELFDESTRUCT = 120, EXPLOSION = 153,
                      SUBSTITUTE = 164;
        constexpr int TAKE_AWAY[] = {TELEPORT, MINIMIZE, SELFDESTRUCT, EXPLOSION, SUBSTITUTE};
        // One draw is made in either case: a forbidden move becomes move 1 and is not drawn again.
        const int move = random.between(1, moves);
        return std::ranges::find(TAKE_AWAY, move) != std::end(TAKE_AWAY) ? 1 : move;
    }

    Party party(Random& random, int size) const {
        std::vector<BattleMon> mons;
        const int level = random.between(5, 60);
        while (static_cast<int>(mons.size()) < size) {
            const int knows[] = {any_move(random), any_move(random), any_move(random),
                                 any_move(random)};
            mons.push_back(*BattleMon::create(*game, {}, random.between(1, 60),
                                              level + random.between(0, 5), knows,
                                              BattleMon::random_dvs(random)));
            mons.back().ot_id = 1;
        }
        return *Party::create(std::move(mons));
    }

    const TestGame game;
    // Must stay below game: members are initialised in the order of their declaration, and this
    // one asks game for its generation.
    const int moves = game->generation() == 1 ? 165 : 251;
};

/// Where the screen shows something else than the battle; empty: nowhere.
std::string lie_of(BattlePlayer& player, Gen2BattlePicture& truth) {
    ScreenHost host;
    host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
    truth.show(view_of(player.screen.battle()), host);
    return difference(flatten(player.screen.frame({160, 144})), flatten(host.frame()));
}

TEST(RandomBattles, ABellIsSeenToCure) {
    // Outside the first generation tournament_move gives move 146 the effect 146 * 5 % 157 = 102.
    // Another formula there would give this test another move.
    constexpr int BELL = 146; // in the arena
    const Arena arena("quenloe");
    Gen2BattlePicture truth(*arena.game);
    Random random(1);
    BattleOrder order;
    order.battle = Battle::create(
        *arena.game, random, {.player = arena.party(random, 1), .enemy = arena.party(random, 1)});
    // Taken before order is moved into the player. The move hands over the pointer and not the
    // Battle itself, so the reference stays good while the player keeps the battle.
    Battle& battle = *order.battle;
    battle.player().moves = {{BELL, 5}};
    battle.player().status = Gen2Status::POISON;
    battle.enemy().moves = {{BELL, 5}};
    BattlePlayer player(*arena.game, std::move(order));
    ASSERT_TRUE(player.comes_to_menu());
    player.press(Button::A);
    player.press(Button::A);
    ASSERT_TRUE(player.comes_to_menu());
    EXPECT_EQ(battle.player().status, Gen2Status::NONE);
    EXPECT_EQ(lie_of(player, truth), "");
}

/// Whatever happened in a turn: when the player chooses again, the picture tells the truth.
TEST(RandomBattles, ThePictureShowsTheBattleAsItIs) {
    constexpr Button BUTTONS[] = {Button::A,    Button::A,     Button::A,  Button::A,   Button::B,
                                  Button::DOWN, Button::RIGHT, Button::UP, Button::LEFT};
    constexpr int BATTLES = 8; // hundreds find more, and take minutes
    for (const char* edition : {"quenloe", "tarsel"}) {
        const Arena arena(edition);
        const GameData& data = *arena.game;
        Gen2BattlePicture truth(data);
        int compared = 0;
        for (int seed = 1; seed <= BATTLES; ++seed) {
            SCOPED_TRACE(testing::Message() << edition << " " << seed);
            // This one generator decides the kind of battle, the parties and the presses, so
            // edition and seed are enough to repeat a failure. An extra draw shifts those after it
            // and turns the seed into another battle.
            Random random(static_cast<std::uint64_t>(seed));
            const bool trainer = random.between(0, 1) == 1;
            BattleOrder order;
            order.battle = Battle::create(data, random,
                                          {.player = arena.party(random, 3),
                                           .enemy = arena.party(random, trainer ? 3 : 1),
                                           .is_trainer_battle = trainer});
            if (trainer) {
                order.battle->init_enemy_trainer(1);
            }
            BattlePlayer player(data, std::move(order), random.between(0, 3) != 0);
            player.world.next_throw = {.ok = true, .wobbles = 2};
            for (int turn = 0; turn < 60 && !player.screen.finished(); ++turn) {
                // Not reaching the menu ends the battle without a failure; the count after the
                // loop catches an edition where too little was compared.
                if (!player.comes_to_menu()) {
                    break;
                }
                const std::string wrong = lie_of(player, truth);
                if (!wrong.empty()) {
                    // The last entries of read, at most eight, tell what led to the difference;
                    // min keeps the range inside read when it holds fewer.
                    ADD_FAILURE() << wrong << " after "
                                  << testing::PrintToString(std::vector(
                                         player.read.end() -
                                             std::min<std::ptrdiff_t>(8, std::ssize(player.read)),
                                         player.read.end()));
                    break;
                }
                ++compared;
                // Four random presses may or may not complete a turn, so compared counts stops at
                // the menu and not turns played.
                for (int presses = 0; presses < 4; ++presses) {
                    player.press(BUTTONS[random.between(0, std::size(BUTTONS) - 1)]);
                }
            }
        }
        // Eight battles have to give at least 16 comparisons, or battles that break off early
        // would pass as a success.
        EXPECT_GT(compared, 15);
    }
}

} // namespace
} // namespace tavrel

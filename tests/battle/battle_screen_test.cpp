/*
 * Plays whole battles on the screen and checks what is said, shown, heard and reported at the end.
 * A test builds a BattleOrder with the fixture, gives it to a BattlePlayer and presses buttons;
 * mostly it then looks at the pages read or at what World recorded. Meddler stands for a mod that
 * hears, alters and draws, and Ear for a sound port that keeps time by the player's frames. Later
 * tests put hooks into the battle that annotate it, and the last ones feed in nonsense and random
 * buttons to show that battles still end.
 */
#include "game/battle/screen/battle_screen.h"

#include <gmock/gmock.h>

#include <map>
#include <set>

#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/moves/gen2_turn.h"
#include "game/core/json.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_events.h"
#include "game/core/mods/mod_views.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/input/input_event.h"
#include "tests/battle/battle_player.h"
#include "tests/battle/tournament.h"

namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

using Outcome = BattleEnding::Outcome;

constexpr int POTION = World::POTION;

/// Hears of everything, changes it, and draws.
struct Meddler : ModHooks, ModEvents, ModViews {
    ModEvents& events() override { return *this; }
    ModViews& views() override { return *this; }
    bool is_heard(Channel) const override { return true; }
    // Hands the message out once and clears it, so one event leads to one "OH!".
    std::string take_battle_message() override { return std::exchange(says, ""); }
    Record publish(Channel, Record event) override {
        // Kept as it came in, before anything is changed below, so tests see what the battle
        // really told.
        told.push_back(event);
        if (text_of(event, "type") == speaks_of) {
            says = "OH!";
        }
        for (auto& field : event) {
            // Replaces whole numbers at the top level of the event; those inside nested records
            // and lists stay as they are.
            if (number && field.value().is_int64()) {
                field.value() = *number;
            }
        }
        // Comes after number and so wins over it for the same field.
        for (const auto& [key, value] : change) {
            event[key] = value;
        }
        if (dice) {
            for (const auto& [key, values] : anything()) {
                const List& list = as_list(values);
                // Each known field is written with a chance of one in four, even if the event did
                // not have it. The dice are the mod's own, so they do not disturb the rolls of the
                // battle.
                if (dice->between(0, 3) == 0) {
                    event[key] = list[dice->between(0, static_cast<int>(list.size()) - 1)];
                }
            }
        }
        return event;
    }

    /// What most events take, whether it makes sense there or not.
    static const Record& anything() {
        static const Record VALUES{{"side", {0, 1}},
                                   {"target", {0, 1}},
                                   {"from", {0, 1}},
                                   {"to", {0, 1}},
                                   {"index", {0, 1, 2, 3}},
                                   {"slot", {0, 1, 2, 3}},
                                   {"species", {1, 25, 150}},
                                   {"move", {1, 33, 165}},
                                   {"hp", {0, 1, 9}},
                                   {"max_hp", {1, 30, 999}},
                                   {"level", {1, 100}},
                                   {"status", {0, 7, 64}},
                                   {"statuses", List{List{0, 8}, List{64, 7}}},
                                   {"stat", {"attack", "evasion", "ability"}},
                                   {"weather", {0, 1, 2, 3}},
                                   {"gender", {"male", "female", "genderless"}},
                                   {"reason", {"", "sleep", "disabled", "trainer", "get_out"}},
                                   {"how", {"", "item", "speed"}},
                                   {"new_stats", List{Record{{"hp", 1}}, Record{{"hp", 999}}}},
                                   {"enemy_turn", {false, true}},
                                   {"param", {0, 1, 255}},
                                   {"quiet", {false, true}},
                                   {"raised", {false, true}}};
        return VALUES;
    }

    /// Chooses another view whenever it gets some input.
    struct Renderer : ModRenderer {
        explicit Renderer(Meddler& mod) : mod(mod) {}
        bool uses_hardware_viewport() const override { return true; }
        bool offers(std::string_view) const override { return true; }
        // Remembers the views it is given. Of the other operations it answers input alone, and
        // true tells the screen that the input has been used.
        Value tell(std::string_view operation, const List& arguments) override {
            if (operation == "set_view") {
                mod.views_seen.push_back(as_record(arguments.at(0)));
            }
            if (operation != "handle_battle_input") {
                return {};
            }
            mod.input = as_record(arguments.at(0));
            // Has to be false before the change of view is announced, so that
            // create_battle_renderer yields nothing when it is asked again.
            mod.draws = false;
            mod.view_changed(BUILT_IN);
            return true;
        }
        SharedPicture draw(Size size, const OwnPicture&) override {
            ++mod.drawn;
            return share(Picture(size.width, size.height));
        }
        Meddler& mod;
    };
    std::unique_ptr<ModRenderer> create_battle_renderer() override {
        // Null leaves the drawing to the program.
        return draws ? std::make_unique<Renderer>(*this) : nullptr;
    }

    std::optional<int> number; ///< in the place of all others
    Record change;             ///< fields to write over
    std::string speaks_of;     ///< says "OH!" when such an event is told
    std::string says;
    std::optional<Random> dice; ///< writes anything anywhere
    std::vector<Record> told, views_seen;
    Record input;
    bool draws = false;
    int drawn = 0;
};

/// Every effect takes a second, and keeps away those with greater numbers that nobody waits for.
struct Ear : SilentPort {
    SoundResult play(const Sound& sound) override {
        const bool effect =
            sound.kind == SoundKind::EFFECT || sound.kind == SoundKind::WAITED_EFFECT;
        // A plain effect is refused while another with a smaller number sounds. If 10 began at
        // frame 100, a 20 at frame 130 is lost, a 5 takes over, and from frame 160 anything is
        // played. Waited effects get through in any case.
        const bool refused = sounds() && sound.kind == SoundKind::EFFECT && sound.index > running;
        if (effect && !refused) {
            running = sound.index;
            end = now() + LENGTH;
            effects.insert(running);
            // Tells whether the battle had already reported its end when this effect began.
            // Without endings it stays false.
            on_the_map = endings && !endings->empty();
        }
        return {};
    }
    bool still_waiting(SoundWatch& /*watch*/, bool /*music*/) override { return sounds(); }
    bool sounds() const { return now() < end; }
    // Time stands still at 0 until a test has set frame, which it can do only once the player
    // exists. After that it is the player's own count of frames, so a test has to advance through
    // watch or count itself.
    int now() const { return frame ? *frame : 0; }

    static constexpr int LENGTH = 60;
    const int* frame = nullptr;
    const std::vector<BattleEnding>* endings = nullptr;
    // With an end of 0 nothing sounds at the start, and the first effect is accepted whatever its
    // number.
    int running = -1, end = 0;
    bool on_the_map = false; ///< the last one began when the battle was over
    std::set<int> effects;
};

struct BattleScreen : testing::Test {
    explicit BattleScreen(const std::string& edition = "quenloe")
        : game(imported_cartridge(edition)) {}
    BattleMon mon(int species, int level, std::vector<int> moves = {}) {
        // Without moves given, the battler gets those that its species knows at this level.
        return *BattleMon::create(
            *game, {}, species, level,
            moves.empty() ? game->creatures().moves_at_level(species, level) : moves);
    }
    /// Its next level, a point away, teaches a fifth move.
    BattleMon about_to_learn() {
        BattleMon mon = this->mon(HEDGELING, 14);
        // How much a level takes depends on the growth rate of the species. With one point less
        // than the total for level 15, any experience at all brings the new level.
        const int rate = game->creatures().species(HEDGELING).growth_rate;
        mon.exp = Gen2Experience::total_exp_at(rate, 15, {}, true) - 1;
        return mon;
    }
    /// One against one, while a mod looks on.
    BattleOrder duel(BattleHooks& hooks, std::vector<int> moves = {}) {
        // No trainer and a single battler on either side, so nobody can be changed and no question
        // about it comes up. The battle keeps a pointer to the hooks, which therefore have to
        // outlive it.
        BattleOrder order;
        order.battle = Battle::create(*game, random,
                                      {.player = *Party::create({mon(HEDGELING, 12, moves)}),
                                       .enemy = *Party::create({mon(PUDDLEPUP, 5)}),
                                       .hooks = &hooks});
        return order;
    }
    // A trainer of 0 means a wild battle. A greater one names the opponent, who then also has a
    // text for when he is beaten. The player has a second battler, so a trainer with several leads
    // to the question whether to change.
    BattleOrder order(std::vector<BattleMon> foes, int trainer = 0) {
        BattleOrder order;
        order.battle = Battle::create(*game, random,
                                      {.player = *Party::create({mon(HEDGELING, 12), mon(4, 12)}),
                                       .enemy = *Party::create(std::move(foes)),
                                       .is_trainer_battle = trainer > 0});
        if (trainer > 0) {
            order.battle->init_enemy_trainer(trainer);
            order.win_text = "You are good!";
        }
        return order;
    }

    static constexpr int HEDGELING = 1, PUDDLEPUP = 7, CRUMBLET = 10, GRUMBLE = 45;
    const TestGame game;
    // Battles made by one fixture share these random numbers, so a second battle in a test goes on
    // where the first one stopped and does not repeat it.
    Random random{3};
};

struct FirstBattleScreen : BattleScreen {
    FirstBattleScreen() : BattleScreen("tarsel") {}
};

TEST_F(BattleScreen, AWildBattleIsWonByPressingA) {
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 4)}));
    player.attack_to_the_end();
    EXPECT_THAT(player.read, Contains("Wild PUDDLEPUP appeared!"));
    EXPECT_THAT(player.read, Contains("HEDGELING used BUMP!"));
    EXPECT_THAT(player.read, Contains(HasSubstr("EXP. Points!")));
    EXPECT_EQ(player.outcome(), Outcome::WON);
}

TEST_F(BattleScreen, ATrainerSendsTheNextAndPays) {
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 3), mon(CRUMBLET, 3)}, 5));
    // The host refuses to save. The battle has to report its end once all the same, with the
    // winner and the prize told.
    player.world.kept = Result::failure("disk_full");
    player.world.prize = 120;
    // Declines each change, so that the same battler meets both opponents.
    player.attack_without_changes();
    EXPECT_THAT(player.read, Contains(HasSubstr("CRUMBLET!")));
    EXPECT_THAT(player.read, Contains("You are good!"));
    EXPECT_THAT(player.world.seen, ElementsAre(PUDDLEPUP, CRUMBLET)) << "for the index";
    EXPECT_THAT(player.read, Contains(HasSubstr("got ¥120")));
    ASSERT_EQ(player.world.endings.size(), 1U) << "a save that cannot be written changes nothing";
    EXPECT_EQ(player.world.endings[0].winner, Side::PLAYER);
}

TEST_F(BattleScreen, MotherGetsHerShareOfThePrize) {
    using Line = PrizeMoney::Line;
    for (const auto& [line, told] : {std::pair(Line::SENT_SOME_TO_MOM, "Sent some to MOM!"),
                                     std::pair(Line::SENT_HALF_TO_MOM, "Sent half to MOM!"),
                                     std::pair(Line::SENT_ALL_TO_MOM, "Sent all to MOM!")}) {
        // A battle of its own for each line, because World gives one answer for the whole battle.
        // The money found is set besides the prize, to show that both are told.
        BattlePlayer player(*game, order({mon(PUDDLEPUP, 3)}, 5));
        player.world.prize = 120;
        player.world.found = 15;
        player.world.prize_line = line;
        player.attack_to_the_end();
        EXPECT_THAT(player.read, Contains(HasSubstr(told)));
        EXPECT_THAT(player.read, Contains("TOVAN picked up ¥15!")) << "which lay on the ground";
    }
}

TEST_F(FirstBattleScreen, ABeatenTrainerHasTheLastWord) {
    BattleOrder order = this->order({mon(CRUMBLET, 3)}, 5);
    order.defeated_text = "PUPIL is beaten!";
    BattlePlayer player(*game, std::move(order));
    player.attack_to_the_end();
    ASSERT_GE(player.read.size(), 2U);
    EXPECT_THAT(player.read, Contains("PUPIL is beaten!"));
    // Both texts belong to the defeat, and their order counts: first that he is beaten, then what
    // the trainer himself says.
    EXPECT_EQ(player.read.back(), "You are good!");
}

TEST_F(FirstBattleScreen, ASafariNamesWhoThrowsAndWhoEats) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 5)});
    // The type is set on the finished battle but before the screen gets it, as the screen shows
    // another menu for it.
    order.battle->battle_type = BattleType::SAFARI;
    BattlePlayer player(*game, std::move(order));
    player.read_on();

    // BAIT stands above RUN, whatever letters are in front of it.
    const Picture menu = flatten(player.screen.frame({160, 144}));
    // True if some pixel of the 8 by 8 tile is dark. Column 14 and row 16, for instance, cover the
    // pixels from (112, 128) on.
    const auto written = [&menu](int column, int row) {
        constexpr int SIDE = 8, DARK = 128;
        int dark = 0;
        for (int place = 0; place < SIDE * SIDE; ++place) {
            const Point at{column * SIDE + place % SIDE, row * SIDE + place / SIDE};
            dark += menu.at(at.x, at.y).r < DARK;
        }
        return dark > 0;
    };
    EXPECT_TRUE(written(14, 14) && written(14, 16));

    // From the first entry to the one on its right, which is BAIT.
    player.press(Button::RIGHT);
    player.press(Button::A);
    player.read_on();
    EXPECT_THAT(player.read, Contains("TOVAN throws some crumbs."));
    EXPECT_THAT(player.read, Contains("PUDDLEPUP munches away."));
}

TEST_F(FirstBattleScreen, WhoRunsFromASafariIsMissed) {
    constexpr int TOO_FAST = 200;
    BattleOrder order = this->order({mon(PUDDLEPUP, 5)});
    order.battle->battle_type = BattleType::SAFARI;
    // Written straight into the stored stats, as a PUDDLEPUP of level 5 would be far slower. The
    // enemy flees after eating, and the battle counts that as RAN although the player did not run.
    order.battle->enemy().gen1_stats->speed = TOO_FAST;
    BattlePlayer player(*game, std::move(order));
    player.read_on();
    player.press(Button::RIGHT);
    player.press(Button::A);
    player.read_on();
    EXPECT_THAT(player.read, Contains("PUDDLEPUP munches away."));
    EXPECT_THAT(player.read, Contains("Wild PUDDLEPUP fled!"));
    EXPECT_EQ(player.outcome(), Outcome::RAN);
}

TEST_F(FirstBattleScreen, OverTheCableEveryPageGoesOnByItself) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 5)}, 5);
    order.battle->is_link_battle = true;
    // Without PP the first move is refused when it is chosen, which brings up the page that has to
    // go away by itself.
    order.battle->player().moves[0].pp = 0;
    BattlePlayer player(*game, std::move(order));
    const auto comes_to = [&player](std::string_view menu) {
        // Advances without pressing anything. The bound turns a page that waits for a button into
        // a failed check instead of an endless loop.
        for (int frame = 0; frame < 3000 && player.screen.menu_stage() != menu; ++frame) {
            player.screen.advance_frame();
        }
        return player.screen.menu_stage() == menu;
    };
    EXPECT_TRUE(comes_to("main")) << "also past a text of three lines";
    // Straight to the screen and not through press, which would first watch until something waits
    // and might let the refusal pass by unseen.
    player.screen.handle_button(Button::A);
    player.screen.handle_button(Button::A);
    EXPECT_EQ(player.screen.menu_stage(), "refused");
    EXPECT_TRUE(comes_to("move"));
}

TEST_F(FirstBattleScreen, OverTheCableNobodyChoosesForThePlayer) {
    constexpr int LONGER_THAN_A_PAGE = 100;
    BattleOrder order = this->order({mon(PUDDLEPUP, 5)}, 5);
    order.battle->is_link_battle = true;
    BattlePlayer player(*game, std::move(order));
    const auto wait = [&player](int frames) {
        for (; frames > 0; --frames) {
            player.screen.advance_frame();
        }
    };
    // Goes by frames alone, since no button may be needed to reach the first menu.
    while (!player.screen.menu_open()) {
        wait(1);
    }
    for (const Button button : {Button::RIGHT, Button::A, Button::A, Button::A}) {
        player.screen.handle_button(button); // who is called is out already
    }
    // The first press closes the refusal, the second comes while the list is open again. The waits
    // are fixed because nothing here announces that a page has been read.
    for (const int reading : {60, 30}) {
        wait(reading);
        player.screen.handle_button(Button::A); // and back in the list
    }
    // Long enough for something to be chosen without the player, if that could happen.
    wait(LONGER_THAN_A_PAGE);
    const Picture list = flatten(player.screen.frame({160, 144}));
    bool moves = false;
    for (int frame = 0; frame < LONGER_THAN_A_PAGE; ++frame) {
        wait(1);
        // Compares with the first picture. The battlers in the list keep moving, so a difference
        // within 100 frames shows that the list itself is still open and not a menu on top of it.
        moves |= flatten(player.screen.frame({160, 144})) != list;
    }
    EXPECT_TRUE(moves) << "under another menu it would hold still";
}

TEST_F(BattleScreen, GoesByThePlayersSettings) {
    for (const bool plain : {false, true}) {
        SCOPED_TRACE(plain);
        // Both settings go opposite ways: first the battle scene with questions about changing,
        // then no scene and the style that does not ask.
        BattlePlayer player(*game, order({mon(PUDDLEPUP, 3), mon(CRUMBLET, 3)}, 5), !plain, plain);
        player.attack_without_changes();
        EXPECT_EQ(player.outcome(), Outcome::WON);
        // The enemy has two battlers, so the question comes up in the first round and must not in
        // the second.
        EXPECT_EQ(player.changes_offered > 0, !plain);
        EXPECT_EQ(player.screen.battle().battle_scene_on, !plain);
    }
}

TEST_F(BattleScreen, EveryEntryOfTheMenuWorks) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
    // The egg takes place 1 in the list, between the two battlers, so the cursor has to pass it
    // while the battle itself knows nothing of it.
    order.eggs = {{1, "EGG"}};
    order.has_index = true;
    BattlePlayer player(*game, std::move(order));
    player.read_on();

    // The egg between them stays, the other one comes.
    for (const Button button : {Button::RIGHT, Button::A, Button::DOWN, Button::A, Button::A,
                                Button::A, Button::DOWN, Button::A, Button::A}) {
        // Opens the list, tries the egg in second place, reads the refusal and goes one further
        // down to species 4.
        player.press(button);
    }
    player.read_on();
    EXPECT_THAT(player.read, Contains("An EGG can't battle!"));
    EXPECT_EQ(player.screen.battle().mon(Side::PLAYER).species, 4);

    // A potion for the same one, after the change has cost health.
    for (const Button button :
         {Button::LEFT, Button::DOWN, Button::A, Button::A, Button::A, Button::A}) {
        // The menu still stands on the entry at the right, hence LEFT before DOWN to reach the
        // pack. The potion then goes to the battler that the list offers.
        player.press(button);
    }
    player.read_on();
    EXPECT_THAT(player.world.used, Contains(POTION));

    // A ball that does not hold, one that does.
    player.world.next_throw = {.ok = true, .wobbles = 1};
    // No DOWN this time, as the cursor has stayed on the pack; RIGHT turns from the potion to the
    // balls.
    for (const Button button : {Button::A, Button::RIGHT, Button::A, Button::A}) {
        player.press(button);
    }
    player.read_on();
    // Were the battle over here, the presses for the second ball would go nowhere and the checks
    // below would fail without saying why.
    ASSERT_FALSE(player.screen.finished());
    player.world.next_throw = {.ok = true, .wobbles = 3, .caught = true};
    // Menu, pocket and ball are still where they were left, so three presses of A throw the next
    // one.
    for (int presses = 0; presses < 3; ++presses) {
        player.press(Button::A);
    }
    player.read_on();
    EXPECT_EQ(player.outcome(), Outcome::CAUGHT);
    EXPECT_EQ(player.world.entries, std::vector{PUDDLEPUP});
    EXPECT_EQ(player.world.endings[0].nickname, "PUDDLES");
    // The host is asked to save once, after the index entry and the nickname.
    EXPECT_EQ(player.world.saved, 1) << "with what the party has learned of it";
}

TEST_F(BattleScreen, WhoeverIsHeldTightStaysOut) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
    // Set on the battler before the screen starts, so the very first attempt to change has to
    // fail.
    order.battle->player().trapped_turns = 3;
    BattlePlayer player(*game, std::move(order));
    player.read_on();
    for (const Button button : {Button::RIGHT, Button::A, Button::DOWN, Button::A, Button::A}) {
        player.press(button);
    }
    // The last press has only been handed in; this lets the refusal appear before the newest page
    // is read.
    player.watch();
    EXPECT_THAT(player.read.back(), HasSubstr("can't come back"));
    EXPECT_EQ(player.screen.battle().mon(Side::PLAYER).species, HEDGELING);
}

/// Both stand side by side, with what they are worth.
TEST_F(BattleScreen, TheSecondCatchOfAContestMayTakeThePlaceOfTheFirst) {
    std::vector<Picture> seen;
    // Two battles that differ in the level of the earlier catch alone. If the pictures taken at
    // the question differ, the level is shown.
    for (const int level : {5, 6}) {
        BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
        order.battle->battle_type = BattleType::CONTEST;
        BattlePlayer player(*game, std::move(order));
        player.world.next_throw = {.ok = true,
                                   .wobbles = 3,
                                   .caught = true,
                                   .contest = true,
                                   .held = {CRUMBLET, level, 20}};
        player.read_on();
        // In a contest the ball is an entry of the main menu, so one A throws it without the pack.
        player.press(Button::DOWN);
        player.press(Button::A);
        // Stops at the question without answering it, so that the picture can be taken. A says yes
        // afterwards, which is what replaces records.
        player.read_to("Switch");
        EXPECT_THAT(player.read, Contains("You already caught a CRUMBLET."));
        seen.push_back(flatten(player.screen.frame({160, 144})));
        player.attack_to_the_end();
        ASSERT_EQ(player.world.endings.size(), 1U);
        EXPECT_EQ(player.world.endings[0].replaces, true);
    }
    EXPECT_NE(seen[0], seen[1]);
}

TEST_F(BattleScreen, NobodyIsCaughtWithoutRoomOrBalls) {
    BattlePlayer full(*game, order({mon(PUDDLEPUP, 8)}));
    // Not ok and with full storage: the throw does not take place and the reason is told.
    full.world.next_throw = {.storage_full = true};
    full.throw_ball();
    full.watch();
    EXPECT_THAT(full.read.back(), HasSubstr("BOX is full"));

    BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
    order.battle->battle_type = BattleType::CONTEST;
    BattlePlayer last(*game, std::move(order));
    // In a contest without balls the battle ends before a menu opens, so reading on is enough to
    // finish it.
    last.world.left = 0;
    last.read_on();
    EXPECT_TRUE(last.screen.finished()) << "nothing is left to do there";
}

TEST_F(FirstBattleScreen, TheScopeShowsWhoTheGhostIs) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
    order.ghost = BattleOrder::Ghost::UNVEILED;
    BattlePlayer player(*game, std::move(order));
    const auto face = [&player] {
        constexpr Rect PLACE{96, 0, 56, 56};
        const Picture seen = flatten(player.screen.frame({160, 144}));
        std::vector<Pixel> pixels;
        // Walks through the 56 by 56 pixels of the enemy's place line by line, i % 56 being the
        // column and i / 56 the line.
        for (int i = 0; i < PLACE.width * PLACE.height; ++i) {
            pixels.push_back(seen.at(PLACE.x + i % PLACE.width, PLACE.y + i / PLACE.width));
        }
        return pixels;
    };
    // Stops while the ghost is still there. Reading on to the menu passes the words that unveil
    // it, after which the same place must look different.
    player.read_to("identity");
    const std::vector<Pixel> ghost = face();
    player.read_on();
    EXPECT_THAT(player.read, Contains("Wild PUDDLEPUP appeared!"));
    EXPECT_NE(face(), ghost);
}

TEST_F(BattleScreen, WhoeverTransformedIsCaughtAsAShapeShifter) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 8)});
    order.has_index = true;
    order.caught_before = true; // that one, but no shape-shifter
    BattlePlayer player(*game, std::move(order));
    // The host reports a species other than the one in the battle, and both text and index go by
    // that. Since caught_before speaks of the PUDDLEPUP, it must not keep the entry of the other
    // one from being shown.
    player.world.next_throw.species = CRUMBLET;
    player.throw_ball();
    player.read_on();
    EXPECT_THAT(player.read, Contains(HasSubstr("CRUMBLET was caught")));
    EXPECT_EQ(player.world.entries, std::vector{CRUMBLET});
}

TEST_F(BattleScreen, ThePartyHoldsStillUnderItsMenu) {
    constexpr int FRAMES = 60;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 3)}));
    player.read_on();
    const auto picture = [&player] { return flatten(player.screen.frame({160, 144})); };
    const auto moves = [&] {
        // Each frame is compared with the first and not with the one before, and a single
        // difference is enough.
        const Picture first = picture();
        for (int frame = 0; frame < FRAMES; ++frame) {
            player.screen.advance_frame();
            if (picture() != first) {
                return true;
            }
        }
        return false;
    };
    player.press(Button::RIGHT);
    player.press(Button::A);
    EXPECT_TRUE(moves());
    // Opens the small menu for the battler under the cursor, and under it the list has to stand
    // still.
    player.press(Button::A);
    EXPECT_FALSE(moves());
}

TEST_F(BattleScreen, AMoveThatOnlyFailsIsNamedForAMoment) {
    constexpr int GRUMBLE = 45;
    BattleHooks hooks;
    // Replaces the effect of GRUMBLE by two steps: the text and then the failure. No animation or
    // change of stats can hide how long the name of the move is shown.
    hooks.effects.register_command("test", "fail", [](Gen2Turn& turn) { turn.fail(); });
    ASSERT_TRUE(hooks.effects.register_effect("test", game->moves().move(GRUMBLE).effect,
                                              std::vector<std::string>{"usedmovetext", "fail"}));
    BattlePlayer player(*game, duel(hooks, {GRUMBLE}));
    player.read_on();
    // Sent directly, because the frames right after the second press are the ones to be measured
    // and watch would run past them.
    player.screen.handle_button(Button::A);
    player.screen.handle_button(Button::A);
    Picture last;
    int still = 0, longest = 0;
    do {
        player.screen.advance_frame();
        Picture now = flatten(player.screen.frame({160, 144}));
        // Counts repetitions, so 40 equal pictures in a row give 39. Any new letter sets it back
        // to 0.
        still = now == last ? still + 1 : 0;
        longest = std::max(longest, still);
        last = std::move(now);
    } while (!player.screen.waits() && player.frames++ < player.limit);
    EXPECT_GE(longest, 39) << "no letter comes, and none goes";
}

TEST_F(BattleScreen, AnAnswerNeedsNoOtherPress) {
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 3), mon(CRUMBLET, 3)}, 5));
    // Reads with A up to the question and stops there, so that the B below is its answer.
    for (player.watch(); !player.was_asked_to_change() && player.frames < player.limit;
         player.watch()) {
        player.screen.handle_button(Button::A);
    }
    player.screen.handle_button(Button::B);
    // Time passes without another button. Were the answer to need a second press, the newest page
    // would still be the question.
    for (int frame = 0; frame < 100; ++frame) {
        player.screen.advance_frame();
    }
    // Taken by hand, as these frames did not go through watch.
    player.note_page();
    EXPECT_THAT(player.read.back(), HasSubstr("sent out"));
}

TEST_F(BattleScreen, BReadsOnToAQuestion) {
    struct Case {
        const char *announced, *asked;
        BattleOrder order;
    };
    BattleOrder full = order({mon(PUDDLEPUP, 3)});
    // One point from a level that teaches a fifth move, so a won battle is bound to lead to the
    // question about making room.
    full.battle->player() = about_to_learn();
    Case cases[] = {{"about to", "change", order({mon(PUDDLEPUP, 3), mon(CRUMBLET, 3)}, 5)},
                    {"trying to", "make room", std::move(full)}};
    for (Case& c : cases) {
        SCOPED_TRACE(c.announced);
        // An order owns its battle and can only be moved, which is why the cases are not const and
        // each is used once.
        BattlePlayer player(*game, std::move(c.order));
        const auto has_read = [&](const char* text) {
            return testing::Matches(Contains(HasSubstr(text)))(player.read);
        };
        // Goes on with A as far as the page that announces the matter, then the rest is left to B.
        for (; !has_read(c.announced) && player.frames < player.limit; player.watch()) {
            player.screen.handle_button(Button::A);
        }
        // The question must not have come yet, otherwise B would not be what leads to it.
        EXPECT_FALSE(has_read(c.asked));
        for (int page = 0; page < 5 && !has_read(c.asked); ++page) {
            player.press(Button::B);
            // The page that a press brings is noted only here, before the next round decides
            // whether to press on.
            player.watch();
        }
        EXPECT_TRUE(has_read(c.asked));
    }
}

TEST_F(BattleScreen, ThePackIsThePlayersOwn) {
    constexpr int BICYCLE = 7;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 8)}));
    player.world.owned.push_back({BICYCLE, 1});
    // The pack opens where the host says it was left, in the third pocket, and writes back where
    // it is when the player turns to another.
    player.world.pack_place() = {.pocket = 2, .cursors = {}, .scroll = {}};
    player.world.next_throw = {.ok = true, .wobbles = 1};
    player.read_on();
    // Where it was left lies something that has no use here; beside it the balls.
    for (const Button button : {Button::DOWN, Button::A, Button::A, Button::A, Button::LEFT}) {
        // DOWN and A open the pack, the next two try the bicycle and read the refusal, and LEFT
        // turns to pocket 1 with the balls.
        player.press(button);
    }
    EXPECT_TRUE(player.screen.repeats_directions()) << "only to be left alone";
    EXPECT_EQ(player.world.pack_place().pocket, 1);
    player.press(Button::A);
    // In a menu of two entries a direction held down would jump to and fro, so repeating is off
    // there and on in the list.
    EXPECT_FALSE(player.screen.repeats_directions()) << "USE and QUIT would take turns";
    player.press(Button::A);
    player.read_on();
    EXPECT_THAT(player.read, Contains(HasSubstr("used the VELL BALL")));
}

TEST_F(BattleScreen, ThePackMarksWhatIsMovedAndLeavesMachinesInTheirOrder) {
    constexpr int ANTIDOTE = 9, FIRST_MACHINE = 191;
    const struct {
        int pocket;
        std::vector<BattleHost::BagRow> items;
        bool moves;
    } cases[] = {{0, {{World::POTION, 1}, {ANTIDOTE, 1}}, true},
                 {3, {{FIRST_MACHINE, 1}, {FIRST_MACHINE + 1, 1}}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.pocket);
        BattlePlayer player(*game, order({mon(PUDDLEPUP, 8)}));
        player.world.owned = c.items;
        // Opens the pack at the pocket that the case is about, so no button has to turn to it.
        player.world.pack_place() = {.pocket = c.pocket, .cursors = {}, .scroll = {}};
        player.read_on();
        player.press(Button::DOWN);
        player.press(Button::A);
        const auto first_mark = [&] {
            player.watch();
            const Picture shown = flatten(player.screen.frame({160, 144}));
            std::vector<Pixel> mark;
            for (int i = 0; i < 64; ++i) {
                // The pixels of one tile at column 7 and row 2, where the mark of the first item
                // stands.
                mark.push_back(shown.at(56 + i % 8, 16 + i / 8));
            }
            return mark;
        };
        // The cursor must be off the first item for the comparison. After UP, SELECT and DOWN it
        // is in the same place again, so only the mark can differ.
        player.press(Button::DOWN);
        const auto none = first_mark();
        for (const Button button : {Button::UP, Button::SELECT, Button::DOWN}) {
            player.press(button);
        }
        EXPECT_EQ(first_mark() != none, c.moves);
    }
}

TEST_F(FirstBattleScreen, ABagHoldsWhatHasNoUseHere) {
    constexpr int BICYCLE = 6;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 8)}));
    player.world.owned = {{BICYCLE, 1}};
    player.read_on();
    // SELECT on the single item is pressed on the way and must not get in the way of the A that
    // tries to use it.
    for (const Button button : {Button::DOWN, Button::A, Button::SELECT, Button::A}) {
        player.press(button);
    }
    player.watch();
    // The refusal names the professor, and nothing has been reported to the host as used.
    EXPECT_THAT(player.read.back(), HasSubstr("HOLLICK"));
    EXPECT_TRUE(player.world.used.empty());
}

TEST_F(FirstBattleScreen, TheBagOpensOnAnItem) {
    constexpr int X_ATTACK = 65, X_DEFEND = 66, X_SPEED = 67;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 8)}));
    // Three items, so three times DOWN from the first leads to CANCEL behind them.
    player.world.owned = {{X_ATTACK, 9}, {X_DEFEND, 9}, {X_SPEED, 1}};
    const auto press = [&player](std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            player.press(button);
        }
    };
    player.read_on();
    // Opens the bag, goes down to CANCEL and leaves by it.
    press({Button::DOWN, Button::A, Button::DOWN, Button::DOWN, Button::DOWN, Button::A});
    press({Button::A, Button::A}); // left by CANCEL, it opens on the last
    player.comes_to_menu();
    // The host only notes a use, so the test takes the last item away. The place that the bag
    // remembers is then gone, and it has to open on an item that exists, here the first.
    player.world.owned.pop_back();
    press({Button::A, Button::A}); // which is used up
    EXPECT_THAT(player.world.used, ElementsAre(X_SPEED, X_ATTACK));
}

TEST_F(BattleScreen, AnItemForNothingStaysInTheOpenPack) {
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 8)}));
    player.read_on();
    // A potion for the battler in front, which has lost no HP yet.
    for (const Button button : {Button::DOWN, Button::A, Button::A, Button::A, Button::A}) {
        player.press(button);
    }
    player.watch();
    EXPECT_EQ(player.read.back(), "It won't have any effect.");
    player.press(Button::B); // which reads on as well as A
    EXPECT_TRUE(player.screen.repeats_directions()) << "the pack lists its items";
    player.press(Button::B);
    player.watch();
    EXPECT_TRUE(player.screen.menu_open());
    // An item without effect is not reported as used, so the player still has it and has lost no
    // turn.
    EXPECT_THAT(player.world.used, ElementsAre());
}

TEST_F(BattleScreen, ANewLevelIsReadBarByBarAndAMoveMakesRoom) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 3)});
    order.battle->player() = about_to_learn();
    // Kept before the order is moved into the player and the battle changes the moves.
    const int forgotten = order.battle->player().moves[0].move;
    BattlePlayer player(*game, std::move(order));
    player.attack_to_the_end();
    // The index of the first page with these words, or the number of pages if there is none. A
    // missing page thus counts as later than the others, which is why the last one is looked for
    // once more below.
    const auto place = [&player](std::string_view text) {
        return std::ranges::find_if(player.read,
                                    [text](const std::string& page) {
                                        return page.find(text) != std::string::npos;
                                    }) -
               player.read.begin();
    };
    EXPECT_LT(place("EXP. Points!"), place("is level 15 now!"));
    EXPECT_LT(place("is level 15 now!"), place("can't learn more"));
    EXPECT_THAT(player.read, Contains(HasSubstr("can't learn more")));
    const BattleMon& grown = player.screen.battle().mon(Side::PLAYER);
    EXPECT_EQ(grown.level, 15);
    // A confirms every question, so room is made at the first place in the list.
    EXPECT_NE(grown.moves[0].move, forgotten);
}

TEST_F(BattleScreen, ANewLevelIsHeardOverItsBar) {
    Ear ear;
    BattleOrder order = this->order({mon(PUDDLEPUP, 3)});
    order.battle->player() = about_to_learn();
    BattlePlayer player(*game, std::move(order), ear);
    // The ear needs the player's count of frames, which does not exist before the player does.
    // Without it time would stand still and the first effect would sound for ever.
    ear.frame = &player.frames;
    player.attack_to_the_end();
    EXPECT_THAT(ear.effects, Contains(Gen2Sfx::SFX_HIT_END_OF_EXP_BAR));
}

TEST_F(BattleScreen, WhoeverSlipsAwayIsHeardAndKeepsNobodyWaiting) {
    // A wild one that flees of its own accord in the course of the battle.
    constexpr int STORMARE = 243;
    Ear ear;
    BattlePlayer player(*game, order({mon(STORMARE, 30)}), ear);
    ear.frame = &player.frames;
    ear.endings = &player.world.endings;
    player.attack_to_the_end();
    EXPECT_EQ(player.outcome(), Outcome::RAN);
    // Nothing may start after the sound of running, as running holds the number of the effect that
    // began last.
    EXPECT_EQ(ear.running, Gen2Sfx::SFX_RUN);
    EXPECT_TRUE(ear.on_the_map) << "its music would end what began before";
    // Less than a second has passed since the effect began, so the battle ended without waiting
    // for its sound.
    EXPECT_TRUE(ear.sounds());
}

TEST_F(BattleScreen, TheLessonInCatchingPlaysItself) {
    BattleOrder order = this->order({mon(PUDDLEPUP, 5)});
    order.tutorial = true;
    order.battle->battle_type = BattleType::TUTORIAL;
    BattlePlayer player(*game, std::move(order));
    player.world.next_throw.ends_battle = true;
    // Counts the frames itself because it does not use watch, and the limit would have no force
    // otherwise.
    for (; !player.screen.finished() && player.frames < player.limit; ++player.frames) {
        player.screen.advance_frame();
        // Pressed on every frame. If the screen took it as input, the lesson would go astray and
        // the catch would not come about.
        player.screen.handle_button(Button::B); // the teacher holds the pad
        player.note_page();
    }
    EXPECT_THAT(player.read, Contains("DUDE used the VELL BALL."));
    EXPECT_EQ(player.outcome(), Outcome::CAUGHT);
}

TEST_F(BattleScreen, RunningEndsIt) {
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 2)}));
    player.read_on();
    player.press(Button::DOWN);
    // From the pack to the entry at its right, which is the way out.
    player.press(Button::RIGHT);
    player.press(Button::A);
    player.read_on();
    EXPECT_EQ(player.outcome(), Outcome::RAN);
}

TEST_F(BattleScreen, ModsGetInputWhileNoMenuIsOpen) {
    Meddler mod;
    mod.draws = true;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 4)}), mod);
    const InputEvent event = InputEvent::key(20, true);
    // The input goes to the renderer of the mod, so a first picture is drawn to have one in place.
    player.screen.frame({160, 144});
    EXPECT_EQ(mod.drawn, 1);
    EXPECT_TRUE(player.screen.handle_input(event));
    EXPECT_EQ(text_of(mod.input, "code"), "Q");
    player.screen.frame({160, 144});
    // Handling the input made the mod give up drawing, so the count stays where it was.
    EXPECT_EQ(mod.drawn, 1) << "the program draws again";

    mod.draws = true;
    // Announces the mod's view again, which leads to a new renderer now that draws is true.
    mod.view_changed("mod");
    player.read_on();
    player.screen.frame({160, 144});
    EXPECT_EQ(mod.drawn, 2);
    // The main menu is open here, and the same key is no longer passed to the mod.
    EXPECT_FALSE(player.screen.handle_input(event));
}

TEST_F(BattleScreen, ModsSeeWhoStandsWhereAndHow) {
    struct Elsewhere : BattleScreen {
        using BattleScreen::BattleScreen;
        // The fixture is used as a plain object to get a second edition within one test. gtest
        // leaves this method abstract, so it needs a body to be created at all.
        void TestBody() override {}
    };
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        Elsewhere there(edition);
        Meddler mod;
        mod.draws = true;
        BattlePlayer player(*there.game, there.order({there.mon(PUDDLEPUP, 4)}, 5), mod);
        std::map<std::string, std::set<std::string>> kinds;
        double farthest = 0, smallest = 1;
        while (player.screen.menu_stage() != "main" && player.frames < player.limit) {
            // Draws every sixth frame, which is enough to catch each phase of the entrance and
            // saves most of the time.
            if (player.screen.advance_frame(); ++player.frames % 6 != 0) {
                continue;
            }
            player.screen.frame({160, 144});
            // Pages are read with A as soon as they wait; the loop ends at the first main menu,
            // when both sides have sent somebody out.
            if (player.screen.waits()) {
                player.screen.handle_button(Button::A);
            }
            const Record& battlers = record_of(mod.views_seen.back(), "battlers");
            for (const char* side : {"player", "enemy"}) {
                const Record& one = record_of(battlers, side);
                kinds[side].insert(text_of(one, "kind"));
                // Keeps the greatest distance and the smallest size seen on the way. They have to
                // pass 100 pixels and drop below one half, so the slide and the growing are really
                // passed on and not just their end.
                farthest = std::max(farthest, std::abs(as_real(list_of(one, "offset_pixels")[0])));
                smallest = std::min(smallest, as_real(list_of(one, "scale")[0]));
            }
        }
        // On either side a trainer stands first, then nobody, then a battler, and the mod has to
        // see all three.
        const std::set<std::string> all{"trainer", "none", "mon"};
        EXPECT_EQ(kinds["player"], all);
        EXPECT_EQ(kinds["enemy"], all);
        EXPECT_GT(farthest, 100);
        EXPECT_LT(smallest, 0.5);
        const Record &first = mod.views_seen.front(), &last = mod.views_seen.back();
        EXPECT_EQ(text_of(last, "player_gender"),
                  BattleMon::gender_name(player.screen.battle().mon(Side::PLAYER).gender()));
        const TrainerParty* foes = there.game->trainers().trainer_party(5, 0);
        EXPECT_EQ(text_of(last, "trainer_name"), foes->name) << "without a class";
        EXPECT_EQ(list_of(last, "bg_palette_maps").size(), 8U);
        // The sprites of the intro start 8 pixels higher in the first generation.
        EXPECT_EQ(int_of(as_record(list_of(first, "intro_sprites")[0]), "y"),
                  there.game->generation() == 1 ? 56 : 64);
    }
}

TEST_F(BattleScreen, NotesKnowNoMoreThanThePlayer) {
    struct Notes : BattleHooks {
        bool annotates_battles() const override { return true; }
        std::vector<BattleNote> battle_info_placements(const Record& seen) override {
            // Keeps the stage that the notes were last told, to be compared with the one in the
            // battle.
            attack = small_int_of(record_of(seen, "enemy_stages"), "attack");
            return {};
        }
        int attack = 0;
    } notes;
    BattleOrder order = duel(notes, {GRUMBLE});
    // Taken before the order is moved. The order holds the battle by pointer, so the reference
    // stays good inside the player.
    const Battle& battle = *order.battle;
    BattlePlayer player(*game, std::move(order));
    // Presses A until the turn has begun and the menus are gone.
    for (player.read_on(); player.screen.menu_open();) {
        player.press(Button::A);
    }
    player.screen.frame({160, 144});
    // The battle has worked out the turn already, while the screen has yet to tell it. The notes
    // must show the stage that the player has seen, so 0 here and -1 after reading on.
    EXPECT_EQ(battle.mon(Side::ENEMY).stages[Stat::ATTACK], -1);
    EXPECT_EQ(notes.attack, 0);
    player.read_on();
    player.screen.frame({160, 144});
    EXPECT_EQ(notes.attack, -1);
}

TEST_F(BattleScreen, NotesTellWhomThePlayerHadMetBefore) {
    struct Notes : BattleHooks {
        bool annotates_battles() const override { return true; }
        std::vector<BattleNote> battle_info_placements(const Record& seen) override {
            // Keyed by species, so the last answer for each opponent is the one that counts.
            met[small_int_of(seen, "enemy_species")] = flag_of(seen, "enemy_seen_before");
            return {};
        }
        std::map<int, bool> met;
    } notes;
    BattleOrder order;
    order.battle = Battle::create(*game, random,
                                  {.player = *Party::create({mon(HEDGELING, 12)}),
                                   .enemy = *Party::create({mon(PUDDLEPUP, 3), mon(CRUMBLET, 3)}),
                                   .is_trainer_battle = true,
                                   .hooks = &notes});
    order.battle->init_enemy_trainer(5);
    // Names the second opponent alone, so the two answers have to differ.
    order.seen_before = {CRUMBLET};
    BattlePlayer player(*game, std::move(order));
    while (player.comes_to_menu()) {
        // The notes are asked for when a picture is made, so each main menu is drawn once before
        // the attack goes on.
        player.screen.frame({160, 144});
        player.press(Button::A);
        player.press(Button::A);
    }
    EXPECT_EQ(notes.met, (std::map<int, bool>{{PUDDLEPUP, false}, {CRUMBLET, true}}));
}

TEST_F(BattleScreen, NotesSeeTheMovesWhileTheirListIsOpen) {
    struct Notes : BattleHooks {
        bool annotates_battles() const override { return true; }
        std::vector<BattleNote> battle_info_placements(const Record& seen) override {
            // The number of moves listed at each stage, the last look at a stage replacing those
            // before.
            rows[text_of(seen, "menu_stage")] = list_of(seen, "move_rows").size();
            return {};
        }
        std::map<std::string, std::size_t> rows;
    } notes;
    BattleOrder order = duel(notes);
    // The first move cannot be chosen, which leads to the stage "refused" on the second A.
    order.battle->player().moves[0].pp = 0;
    const std::size_t moves = game->creatures().moves_at_level(HEDGELING, 12).size();
    BattlePlayer player(*game, std::move(order));
    player.read_on();
    // To the moves, to the refusal, back to the moves and back to the main menu.
    for (const Button button : {Button::A, Button::A, Button::A, Button::B}) {
        player.screen.handle_button(button);
        for (int frame = 0; frame < 100; ++frame) { // so a refusal is printed
            player.screen.advance_frame();
        }
        player.screen.frame({160, 144});
    }
    // The list stays readable under the refusal, so the rows are still told there; in the main
    // menu there are none.
    const std::map<std::string, std::size_t> expected{
        {"main", 0}, {"move", moves}, {"refused", moves}};
    EXPECT_EQ(notes.rows, expected);
}

// What a mod learns by an event may be part of its notes.
TEST_F(BattleScreen, NotesAreAskedForAfterEveryEvent) {
    struct Notes : BattleHooks {
        bool annotates_battles() const override { return true; }
        std::vector<BattleNote> battle_info_placements(const Record& seen) override {
            // Set once the same view is passed in twice in a row, which a comparison of views
            // alone would not lead to.
            again |= seen == last;
            last = seen;
            return {};
        }
        Record last;
        bool again = false;
    } notes;
    BattlePlayer player(*game, duel(notes));
    player.read_on();
    const auto look_on = [&] {
        for (int frame = 0; frame < 200; ++frame) {
            player.screen.advance_frame();
            player.screen.frame({160, 144});
        }
    };
    look_on();
    // 200 frames in front of the menu bring no request with an unchanged view.
    EXPECT_FALSE(notes.again) << "nothing has happened";
    player.press(Button::A);
    player.press(Button::A);
    // The events of a turn do: some change nothing in the view, and the notes are asked for again
    // regardless.
    look_on();
    EXPECT_TRUE(notes.again);
}

TEST_F(BattleScreen, NotesMakeWayForTheQuestionForAName) {
    struct Notes : BattleHooks {
        bool annotates_battles() const override { return true; }
        std::vector<BattleNote> battle_info_placements(const Record&) override {
            // 64 dark pixels make one tile, and with no place given it lies in the upper left
            // corner.
            return {{.shades = Bytes(64, 3)}}; // in the corner
        }
    } notes;
    BattleOrder order = duel(notes);
    BattlePlayer player(*game, std::move(order));
    player.world.thinks_of_a_name = true;
    // The name is never given, so neither a menu nor an end is reached. The smaller limit is what
    // ends the reading.
    player.limit = 5000;
    player.read_on();
    const auto corner = [&player] { return flatten(player.screen.frame({160, 144})).at(0, 0); };
    // Taken at the main menu, where the note is to be seen, as a measure for the picture under the
    // question.
    const Pixel noted = corner();
    player.throw_ball();
    player.read_on();
    EXPECT_NE(corner(), noted);
}

TEST_F(BattleScreen, ACatchGivesExperienceWhereAModSaysSo) {
    struct Generous : BattleHooks {
        bool awards_catch_experience() override { return true; }
    } generous;
    BattlePlayer player(*game, duel(generous));
    // Keeps the test short should the battle not come to its end after the catch.
    player.limit = 5000;
    player.throw_ball();
    player.read_on();
    EXPECT_THAT(player.read, testing::Contains(testing::HasSubstr("HEDGELING gained")));
}

TEST_F(FirstBattleScreen, ModsSpeakOfWhatGoesWithoutWordsBeforeAnythingElseHappens) {
    Meddler mod;
    mod.speaks_of = "hit";
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 4)}), mod);
    player.attack_to_the_end();
    // At least five pages, so that two can be dropped and three remain; resize would otherwise
    // fill up with empty ones.
    ASSERT_GT(player.read.size(), 4U);
    // Drops the two pages of the entrance, so the first turn comes first.
    player.read.erase(player.read.begin(), player.read.begin() + 2);
    player.read.resize(3);
    EXPECT_THAT(player.read,
                testing::ElementsAre("HEDGELING used BUMP!", "OH!", "Enemy PUDDLEPUP used BUMP!"));
}

TEST_F(BattleScreen, ModsSpeakInTheirTurnWhileTheBarWaits) {
    const struct {
        // Besides the event, the expected order of words. A mod's word for an event comes after
        // the event's own text and before the next level is told.
        const char* event;
        std::vector<std::string> levels;
    } cases[] = {
        {"exp_gained", {"gained", "OH!", "level 13", "level 14"}},
        {"stat_exp_gained", {"gained", "OH!", "level 13", "level 14"}}, // has no words of its own
        {"grew_level", {"gained", "level 13", "OH!", "level 14", "OH!"}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.event);
        Meddler mod;
        mod.speaks_of = c.event;
        // A level 80 opponent with 1 HP falls at once and is worth two levels. It knows only
        // GRUMBLE, so it cannot hurt the player's battler.
        BattleOrder order = this->order({mon(PUDDLEPUP, 80, {GRUMBLE})});
        order.battle->enemy().hp = 1;
        BattlePlayer player(*game, std::move(order), mod);
        player.attack_to_the_end();
        std::vector<std::string> levels;
        for (const std::string& page : player.read) {
            // Reduces each page to the words that matter here and drops pages that have none, so a
            // list of words shows the order.
            for (const char* word : {"OH!", "gained", "level 13", "level 14"}) {
                if (page.find(word) != std::string::npos) {
                    levels.emplace_back(word);
                }
            }
        }
        EXPECT_EQ(levels, c.levels);
    }
}

TEST_F(BattleScreen, ModsLetThePlayerReadWhatWasSaidBefore) {
    constexpr int READING_FRAMES = 40;
    Meddler mod;
    mod.speaks_of = "used_move";
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 4)}), mod);
    player.read_on();
    player.press(Button::A);
    player.press(Button::A);
    int stands = 0;
    Picture last;
    for (std::string line; line != "OH!" && player.frames < player.limit; ++player.frames) {
        player.screen.advance_frame();
        Picture now = flatten(player.screen.frame({160, 144}));
        line = join_texts(player.screen.text_lines(), " ");
        // Counts how long the same picture has stood and starts at 1 with a new one. As soon as
        // "OH!" is there the count is kept, so it tells how long the page before could be read.
        stands = line == "OH!" ? stands : now == last ? stands + 1 : 1;
        last = std::move(now);
    }
    EXPECT_GE(stands, READING_FRAMES);
}

TEST_F(BattleScreen, ModsHearWhereACatchWent) {
    Meddler mod;
    BattlePlayer player(*game, order({mon(PUDDLEPUP, 4)}), mod);
    // Says that the catch went to the box and that this filled it.
    player.world.next_throw.boxed = player.world.next_throw.box_full = true;
    player.throw_ball();
    player.read_on();
    ASSERT_EQ(player.outcome(), Outcome::CAUGHT);
    const auto caught = std::ranges::find(
        mod.told, "caught", [](const Record& event) { return text_of(event, "type"); });
    ASSERT_NE(caught, mod.told.end());
    EXPECT_EQ(text_of(*caught, "destination"), "box");
    EXPECT_TRUE(flag_of(*caught, "box_full"));
}

TEST_F(BattleScreen, ModsLeadEventsOnlyToWhatThereIs) {
    using Type = BattleEventType;
    Meddler mod;
    World world;
    TestServices services;
    const Services with_mods = services.with(mod);
    // The core is used without a screen, as only the way from an event to the mod and back is
    // looked at. The player has two battlers and the enemy three, which decides the places that
    // are allowed.
    BattleCore core(with_mods, *game,
                    order({mon(PUDDLEPUP, 4, {33, 39}), mon(CRUMBLET, 4), mon(CRUMBLET, 4)}, 5),
                    world);
    // Each event is valid as it stands, so that a value the mod gets wrong has something to fall
    // back on.
    const BattleEvent grew{.type = Type::GREW_LEVEL, .side = Side::PLAYER, .index = 0},
        enters{.type = Type::SENT_OUT,
               .side = Side::ENEMY,
               .index = 2,
               .hp = 9,
               .max_hp = 12,
               .gender = Gender::MALE},
        asleep{.type = Type::STATUS_ALREADY,
               .side = Side::PLAYER,
               .target = Side::ENEMY,
               .status = Gen2Status::SLEEP_MASK},
        disabled{.type = Type::DISABLE_ENDED, .side = Side::PLAYER, .slot = 0},
        rose{.type = Type::STAT_CHANGED,
             .side = Side::PLAYER,
             .target = Side::PLAYER,
             .stat = Stat::SPEED},
        rains{.type = Type::WEATHER_STARTED, .weather = Weather::RAIN},
        stopped{.type = Type::CANNOT_MOVE, .side = Side::PLAYER, .reason = BattleReason::SLEEP},
        fled{.type = Type::FLED, .side = Side::PLAYER, .how = RunMeans::SPEED},
        trained{.type = Type::STAT_EXP_GAINED, .index = 0, .gains = {1, 2, 3, 4, 5}},
        healed{.type = Type::TRAINER_USED_ITEM, .side = Side::ENEMY, .effect = {.healed = 20}};
    const struct {
        const BattleEvent& event;
        const char* key;
        Value written;
        Value becomes; ///< null: what was written
    } cases[] = {
        {grew, "index", 1, {}},
        {grew, "index", 2, 0},
        {grew, "side", 1, {}},
        {grew, "side", 2, 0},
        {grew, "new_stats", Record{{"hp", 44}}, {}},
        {grew, "old_stats", Record{{"hp", 1000}}, Record{{"hp", 0}}},
        {enters, "side", 0, 1}, // the player has no third one
        {enters, "gender", "female", {}},
        {enters, "gender", "both", "male"},
        {enters, "hp", 13, 9},
        {enters, "species", 9999, 0},
        {asleep, "status", Gen2Status::POISON, {}},
        {asleep, "status", 128, Gen2Status::SLEEP_MASK},
        {asleep, "target", 0, {}},
        {disabled, "slot", 1, {}},
        {disabled, "slot", 4, 0},
        {rose, "stat", "attack", {}},
        {rose, "stat", "ability", {}},
        {rose, "stat", "luck", "speed"},
        {rains, "weather", 2, {}},
        {rains, "weather", 4, 1},
        {stopped, "reason", "flinch", {}},
        {stopped, "reason", "boredom", "sleep"},
        {fled, "how", "item", {}},
        {fled, "how", "magic", "speed"},
        {trained, "gains", Record{{"speed", 9}}, {}},
        {healed, "effect", Record{{"healed", 5}}, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << battle_event_name(c.event.type) << " " << c.key << " "
                                        << write_json(c.written));
        // One field at a time is overwritten, so the result can be put down to it.
        mod.change = {{c.key, c.written}};
        const Record told = told_to_mods(core, c.event).to_record();
        const Value& wanted = c.becomes.is_null() ? c.written : c.becomes;
        // For records, only the written parts are compared, because the answer may hold further
        // ones.
        if (const Record* const parts = wanted.if_object()) {
            for (const auto& [key, value] : *parts) {
                EXPECT_EQ(value_of(record_of(told, c.key), key), value) << key;
            }
        } else {
            EXPECT_EQ(value_of(told, c.key), wanted);
        }
    }
}

TEST_F(BattleScreen, NothingThatAModWritesStopsIt) {
    struct Elsewhere : BattleScreen {
        using BattleScreen::BattleScreen;
        void TestBody() override {}
    };
    for (const char* edition : {"quenloe", "tarsel"}) {
        Elsewhere there(edition);
        // Fights to the end by itself instead of using attack_without_changes, so that a picture
        // is drawn at each stop with whatever the mod has written.
        const auto fight = [&](Meddler& mod) {
            BattlePlayer player(*there.game,
                                there.order({there.mon(PUDDLEPUP, 3), there.mon(CRUMBLET, 3)}, 5),
                                mod);
            while (!player.screen.finished() && player.frames < player.limit) {
                player.watch();
                player.screen.frame({160, 144});
                // The newcomer's line may be missing after the question.
                const bool asked =
                    player.was_asked_to_change() && player.screen.menu_stage().empty();
                player.screen.handle_button(asked ? Button::B : Button::A);
            }
            // The mod changes what is told and not what happens, so the player still wins;
            // reaching the limit of frames would fail here too.
            EXPECT_EQ(player.outcome(), Outcome::WON) << testing::PrintToString(player.read);
        };
        // Small values, one byte's maximum and the ends of the range of int, where adding or
        // multiplying would overflow.
        for (const int number : {0, 1, -1, 255, 1 << 30, INT_MIN, INT_MAX}) {
            SCOPED_TRACE(testing::Message() << edition << " " << number);
            Meddler mod;
            mod.number = number;
            fight(mod);
        }
        for (int seed = 1; seed <= 6; ++seed) {
            SCOPED_TRACE(testing::Message() << edition << ", dice " << seed);
            Meddler mod;
            // A seed per round, so a failing mixture can be repeated from the message.
            mod.dice.emplace(seed);
            fight(mod);
        }
    }
}

TEST(CatchingLesson, KeepsEachEditionsRhythm) {
    using Scene = CatchingLesson::Scene;
    struct Case {
        const char *edition, *tutor, *teacher;
        Scene scene;
        std::map<int, Button> presses;
    };
    const Case cases[] = {
        {"quenloe", "dude", "DUDE", Scene::TEXT, {{82, Button::A}}},
        {"quenloe", "dude", "DUDE", Scene::MENU, {{29, Button::DOWN}, {57, Button::A}}},
        {"quenloe", "dude", "DUDE", Scene::PACK, {{57, Button::RIGHT}, {114, Button::A}}},
        {"tarsel", "old_man", "OLD MAN", Scene::TEXT, {}},
        {"tarsel", "old_man", "OLD MAN", Scene::MENU, {{81, Button::DOWN}, {131, Button::A}}},
        {"ostrin", "prof_hollick", "PROF.HOLLICK", Scene::PACK, {{21, Button::A}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.edition << " " << static_cast<int>(c.scene));
        // A game and a lesson for each case, because the lesson counts frames and would carry them
        // over to the next scene.
        const TestGame game = TestGameBuilder(c.edition).build();
        CatchingLesson lesson(*game, c.tutor);
        EXPECT_EQ(lesson.teacher_name, c.teacher);
        // The teacher holds the pad just where presses are to come. The text in tarsel has none,
        // so it is the player's from the start.
        EXPECT_EQ(lesson.holds_pad(c.scene), !c.presses.empty());
        std::map<int, Button> presses;
        // Frames count from 1, so a press noted at 82 came from the 82nd step. 200 go beyond the
        // last press of each case.
        for (int frame = 1; frame <= 200; ++frame) {
            if (const Button button = lesson.advance_frame(c.scene); button != Button::NONE) {
                presses[frame] = button;
            }
        }
        EXPECT_EQ(presses, c.presses);
        EXPECT_FALSE(lesson.holds_pad(c.scene)) << "then the player answers";
    }
}

/// Whatever happens and is pressed, in any kind of battle, something goes on, and fast.
TEST(BattleScreenTournament, NoBattleGetsStuck) {
    constexpr Button BUTTONS[] = {Button::A, Button::A,    Button::A,    Button::A,
                                  Button::B, Button::DOWN, Button::LEFT, Button::UP};
    for (const char* edition : {"quenloe", "belvan", "tarsel", "ostrin"}) {
        const TestGame game = tournament_game(edition);
        for (std::uint64_t seed = 1; seed <= 40; ++seed) {
            SCOPED_TRACE(testing::Message() << edition << " " << seed);
            Tournament tournament(*game, seed);
            // The buttons have random numbers of their own from the same seed, so a failing battle
            // can be played again from edition and seed.
            Random choices(seed);
            BattleOrder order;
            order.battle = tournament.random_battle();
            // Read before the order is moved away. The player would otherwise put its own defaults
            // in place of the settings that the tournament has drawn.
            const bool scene = order.battle->battle_scene_on;
            const bool style_set = order.battle->battle_style_set;
            BattlePlayer player(*game, std::move(order), scene, style_set);
            player.limit = 300'000;
            // Balls never hold, so a battle cannot be cut short by a catch.
            player.world.next_throw = {.ok = true, .wobbles = 2};
            while (!player.screen.finished() && player.frames < player.limit) {
                // A makes up half of the list, which keeps battles going, while the others lead
                // into menus and out of them. Both bounds of between can be drawn, hence the - 1.
                player.press(BUTTONS[choices.between(0, std::size(BUTTONS) - 1)]);
            }
            // Who is sung to sleep for ever still gets to choose.
            EXPECT_TRUE(player.world.endings.size() == 1 || player.menus > 100)
                << player.read.back();
        }
    }
}

} // namespace
} // namespace tavrel

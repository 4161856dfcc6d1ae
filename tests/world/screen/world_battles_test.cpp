/*
 * Runs battles and what surrounds them in a world screen built on an imported cartridge, and
 * checks the party, the texts and the save file afterwards. A test changes the save that it shares
 * with the world, starts a battle with start_battle() or hands a finished one to end_battle(), and
 * lets frames pass. Each frame() advances the screen and then runs the deferred work; button A
 * moves a waiting battle on. What reached the disk is checked by loading the slot again through a
 * store, not by looking at the save in memory.
 */
#include <gmock/gmock.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/screen/battle_screen.h"
#include "game/core/text.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field/events.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/hosts/capture.h"
#include "game/world/hosts/link_partner.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/battles/fight.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/cable_club.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_screen.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/requests.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using testing::Contains;
using testing::HasSubstr;

/// Somebody outdoors, with whom anything may pick a fight.
struct Outdoors {
    Outdoors(const char* edition, MapId map, Cell cell)
        : game(imported_cartridge(edition)), save(std::make_shared<Gen2SaveData>()) {
        *save = *create_development_save(*game, 0, *services.options.rules);
        // Tests switch on a challenge through this pointer, so the save gets a rules object of its
        // own before the world is built.
        save->run_rules = std::make_shared<Gen2Rules>();
        // The data pointer has an empty owner: it points at *game without keeping it alive, so
        // game must outlive the screen.
        BuiltWorld built = build_world(
            services.services,
            {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save, &store},
            {.map = map, .cell = cell});
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
    }
    ~Outdoors() {
        services.deferred.run(); // a battle that a press has closed goes before its world
    }

    WorldStage& stage() { return screen->stage(); }
    // Null while the battle slot holds no such screen. That can be so although battle_under_way()
    // is true, which is why callers check both.
    const Gen2BattleScreen* battle() {
        return dynamic_cast<const Gen2BattleScreen*>(stage().overlays.host(OverlaySlot::BATTLE));
    }
    void frame() {
        screen->advance_frame();
        services.deferred.run();
    }

    /// With A through a whole battle; all that was said.
    std::vector<std::string> fight(FightOrder order) {
        std::vector<std::string> read;
        EXPECT_TRUE(start_battle(stage(), std::move(order)));
        // The limit ends the loop if a battle gets stuck, so a failure shows in the expectations
        // instead of hanging the run.
        for (int frames = 0; frames < 20'000 && battle_under_way(stage()); ++frames) {
            frame();
            if (const Gen2BattleScreen* seen = battle()) {
                // Taken down once a frame, so a text that stands for thirty frames is in the list
                // thirty times. Callers therefore ask whether it contains a text and do not
                // compare the whole list.
                read.push_back(join_texts(seen->text_lines(), " "));
                if (seen->waits()) {
                    screen->handle_button(Button::A);
                }
            }
        }
        return read;
    }

    // The order of these members counts. The store is built from the folder, clock and log of
    // services, and screen comes last so that it is destroyed before the game, save and store its
    // world uses.
    TestServices services;
    Gen2SaveStore store{services.folder.path() / "slots", services.clock, services.log};
    TestGame game;
    std::shared_ptr<Gen2SaveData> save;
    std::unique_ptr<Gen2WorldScreen> screen;
};

TEST(FoughtBattles, ALessonInCatchingLeavesThePartyAlone) {
    const struct {
        const char *edition, *teacher;
        MapId map;
        int gen1_type;
    } cases[] = {{"quenloe", "DUDE", {24, 4}, 0},
                 {"tarsel", "OLD MAN", {0, 0}, Gen1Layout::BATTLE_TYPE_OLD_MAN}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.edition);
        Outdoors here(c.edition, c.map, {9, 14});
        for (Gen2SaveMon& mon : here.save->party) {
            mon.hp = 0; // so the teacher lends two of his
            mon.exp += 7;
        }
        // Copied after the changes above. Should the battle write back a party from before them,
        // exp would be 7 too low and the comparison below would fail.
        const auto party = here.save->party;
        const auto read = here.fight({.wish = {.battle_type = BattleType::TUTORIAL,
                                               .gen1_type = c.gen1_type,
                                               .tutorial = true,
                                               .species = 10,
                                               .level = 5}});
        EXPECT_THAT(read, Contains(HasSubstr(std::string(c.teacher) + " used")));
        // Stops the case if the lent creatures stayed or somebody is missing, since the loop
        // indexes both lists by the same i.
        ASSERT_EQ(here.save->party.size(), party.size());
        for (std::size_t i = 0; i < party.size(); ++i) {
            EXPECT_EQ(here.save->party[i].species, party[i].species);
            EXPECT_EQ(here.save->party[i].exp, party[i].exp);
        }
    }
}

TEST(FoughtBattles, WhoeverLooksSeesThePartyAsTheBattlesMenuFindsIt) {
    Outdoors here("quenloe", {24, 4}, {9, 14});
    // A reference to the pointer itself, not a copy, so it follows the battle: it points at a
    // party while the menu is open and is null at the end.
    const auto& seen = here.stage().world.party_in_battle;
    here.save->party.resize(1); // so nobody is asked for another
    const int before = here.save->party[0].hp;
    ASSERT_TRUE(start_battle(here.stage(), {.wish = {.species = 16, .level = 7}}));
    int hurt = before;
    for (int frames = 0; frames < 50'000 && battle_under_way(here.stage()); ++frames) {
        here.frame();
        if (const Gen2BattleScreen* battle = here.battle(); battle && battle->waits()) {
            // The two are compared when the main menu waits for a choice, not in the middle of a
            // turn.
            if (battle->menu_stage() == "main") {
                EXPECT_EQ(seen->front().hp, battle->battle().mon(Side::PLAYER).hp);
                // Keeps the lowest HP seen. Without a drop below the starting value, the
                // comparison above would also pass for a view that never changes.
                hurt = std::min(hurt, seen->front().hp);
            }
            here.screen->handle_button(Button::A);
        }
    }
    EXPECT_LT(hurt, before);
    EXPECT_EQ(seen, nullptr) << "the save has it now";
}

/// On the map, where poison ends it, the player hears others.
TEST(FoughtBattles, ALostBattleHasWordsOfItsOwn) {
    Outdoors here("tarsel", {0, 0}, {9, 14});
    here.save->party.resize(1);
    // With 1 HP against level 100 and nobody to take over, the battle is as good as lost.
    here.save->party[0].hp = 1;
    EXPECT_THAT(here.fight({.wish = {.species = 16, .level = 100}}),
                Contains(HasSubstr("Nobody is left to fight for PLAYER.")));
}

// Else a gift that was had since the last save could be had again.
TEST(FoughtBattles, WhatIsWrittenAtOnceHasPartyAndWorldOfOneMoment) {
    Outdoors here("quenloe", {24, 4}, {9, 14});
    here.save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // Puts a file on the disk that has neither gift, so a flag found in it later must have been
    // written by end_battle().
    ASSERT_TRUE(save_world(here.stage()));
    int gift = 30;
    for (const BattleOutcome outcome : {BattleOutcome::WON, BattleOutcome::LOST}) {
        // Raised before use: the won battle sets flag 31 and the lost one flag 32, each after the
        // last write.
        here.stage().world.state->set_event_flag(++gift);
        for (Gen2SaveMon& mon : here.save->party) {
            mon.hp = outcome == BattleOutcome::WON ? int{mon.hp} : 0;
        }
        FoughtBattle fought;
        fought.report.outcome = outcome;
        // No battle is fought here; a report with nothing but an outcome is enough to go through
        // the end of one.
        end_battle(here.stage(), std::move(fought));
        const auto written = here.store.load_result(here.save->slot, *here.game);
        ASSERT_TRUE(written) << written.message;
        EXPECT_TRUE(written.save->world->world_state.is_event_flag_active(gift)) << gift;
    }
}

TEST(FoughtBattles, WhatIsWrittenAtOnceLeavesAnotherWindowsGameAloneAndAsks) {
    for (const auto& [edition, map] : {std::pair("quenloe", MapId{24, 4}), {"tarsel", {0, 0}}}) {
        SCOPED_TRACE(edition);
        Outdoors here(edition, map, {9, 14});
        here.save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
        ASSERT_TRUE(save_world(here.stage()));
        Gen2SaveStore other(here.services.folder.path() / "slots", here.services.clock,
                            here.services.log);
        // A second store on the same folder changes the file behind the back of the first, as
        // another window would.
        ASSERT_TRUE(other.rename_slot(here.save->slot, "theirs", *here.game));

        keep_party(here.stage(), "battle");
        int questions = 0;
        for (int frame = 0, open = 0; frame < 3000; ++frame) {
            here.frame();
            // Counts openings, not frames. The exchange returns the old value and stores the new
            // one, which the right side of && then reads: 0 to 1 adds one, 1 to 1 adds nothing.
            questions +=
                !std::exchange(open, here.stage().overlays.is_open(OverlaySlot::SERVICE)) && open;
            // Pressing A at whatever the question offers first must leave the other label in
            // place. The remaining frames would show a second question if one came.
            if (open && frame % 20 == 0) {
                here.screen->handle_button(Button::A);
                here.screen->release_button(Button::A);
            }
        }
        EXPECT_EQ(questions, 1);
        EXPECT_EQ(other.load_result(here.save->slot, *here.game).save->label, "theirs")
            << "nobody says YES by habit";
    }
}

/// Somebody with a single creature, in a run with one catch per area.
struct AllAlone : Outdoors {
    // edition.data() is passed on as a C string, so the view must end in a null character, as the
    // literals used here do. The world already exists when the party is cut down, but it shares
    // this save.
    explicit AllAlone(std::string_view edition)
        : Outdoors(edition.data(), edition == "tarsel" ? MapId{0, 0} : MapId{24, 4}, {9, 14}) {
        save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
        save->party.resize(1);
    }
};

// Whoever closes the window while it is told must not get anybody back.
TEST(FoughtBattles, ALossThatLastsIsOnTheDiskBeforeItIsTold) {
    for (const char* edition : {"tarsel", "quenloe"}) {
        SCOPED_TRACE(edition);
        AllAlone here(edition);
        here.save->party[0].hp = 1;
        ASSERT_TRUE(save_world(here.stage()));
        ASSERT_TRUE(Capture::rename_party_mon(host_of(here.stage()), 0, "NOBODY"));
        here.save->brennock.claim_area(landmark_backup(here.stage().world), 16); // writes nothing
        ASSERT_TRUE(start_battle(here.stage(), {.wish = {.species = 16, .level = 100}}));
        // Goes on from wherever the last call stopped and returns the last text seen. That text
        // lacks the words if the frames ran out, so the result itself has to be checked. Once the
        // battle screen is gone it reads the map's text box, where A is pressed every 20th frame.
        const auto read_until = [&](const char* words) {
            std::string said;
            for (int frames = 0; frames < 20'000 && said.find(words) == std::string::npos;
                 ++frames) {
                here.frame();
                const Gen2BattleScreen* battle = here.battle();
                said = join_texts(
                    battle ? battle->text_lines() : here.stage().text_box.text_lines(), " ");
                if (battle ? battle->waits() : frames % 20 == 0) {
                    here.screen->handle_button(Button::A);
                }
            }
            return said;
        };
        read_until("Go!");
        here.stage().world.state->set_event_flag(700); // has not been saved
        ASSERT_THAT(read_until("for good"), HasSubstr("for good"));
        // Loaded while the loss is still being told. The file must hold the loss already, but not
        // flag 700, which was set in the world after the last save.
        const auto written = here.store.load_result(0, *here.game).save;
        EXPECT_TRUE(written->party.empty());
        EXPECT_EQ(written->brennock.graveyard.size(), 1U);
        EXPECT_TRUE(written->brennock.run_over());
        EXPECT_FALSE(written->world->world_state.is_event_flag_active(700));
        EXPECT_THAT(read_until("is over"), HasSubstr("BRENNOCK is over"));
    }
}

TEST(FoughtBattles, AMatchOverTheCableLeavesThePartyAsItWas) {
    for (const char* edition : {"tarsel", "quenloe"}) {
        SCOPED_TRACE(edition);
        AllAlone here(edition);
        // One HP short of before, so that a party healed or restored by the match would differ
        // from the copy.
        --here.save->party[0].hp;
        const std::vector<Gen2SaveMon> before = here.save->party;
        Gen2SaveMon giant = before[0];
        giant.level = 100;
        // The copied stats belong to the old level and must not be kept for level 100.
        giant.stats.reset();
        giant.hp = 300;
        const auto read = here.fight(
            {.wish = {.kind = BattleWish::Kind::LINK, .enemy_party = {giant}}, .can_lose = true});
        EXPECT_EQ(here.stage().fight.last_outcome, BattleOutcome::LOST);
        // Compares whole creatures, HP included. The one-catch challenge is on as well, yet a loss
        // over the cable must not be one for good.
        EXPECT_EQ(here.save->party, before);
        EXPECT_THAT(read, Not(Contains(HasSubstr("for good"))));
    }
}

TEST(FoughtBattles, ATrainerWhoseBattleCannotBeginLooksAway) {
    Outdoors here("quenloe", {24, 4}, {9, 14});
    // fight() expects start_battle() to accept even this trainer class. What counts is that object
    // 0 ends up looking away, so that he does not challenge again at once.
    here.fight({.wish = {.kind = BattleWish::Kind::TRAINER, .trainer_class = 250}, .opponent = 0});
    EXPECT_EQ(here.stage().world.object_overrides.looking_away.size(), 1u);
}

TEST(FoughtBattles, ATrainerComesUpPixelByPixel) {
    Outdoors here("tarsel", {0, 82}, {17, 12}); // a smuggler looks this way
    const WorldStage& stage = here.stage();
    // object_index is used only after active() has said that somebody is approaching.
    const auto walks = [&stage] {
        return stage.approach.active() &&
               stage.world.objects[static_cast<std::size_t>(stage.approach.object_index)]
                   .is_stepping();
    };
    for (int frame = 0; frame < 300 && !walks(); ++frame) {
        here.frame();
    }
    ASSERT_TRUE(walks());
    const auto look = [&here] { return flatten(here.screen->frame({160, 144})).pixels; };
    // The comma runs a frame first and then asks whether he still walks, so each picture compared
    // was taken during his steps. Two equal pictures in a row would mean that he moves in jumps.
    for (auto before = look(); here.frame(), walks();) {
        auto now = look();
        EXPECT_TRUE(now != before);
        before = std::move(now);
    }
}

TEST(FoughtBattles, WhoeverIsHeldInMidStepStandsStill) {
    Outdoors here("quenloe", {24, 4}, {6, 9});
    const Overworld& world = here.stage().world;
    const auto walks = [&world] {
        return std::ranges::any_of(world.objects,
                                   [](const auto& who) { return who.is_stepping(); });
    };
    for (int frame = 0; frame < 2000 && !walks(); ++frame) {
        here.frame();
    }
    ASSERT_TRUE(walks());
    here.screen->handle_button(Button::START);
    here.frame();
    here.frame();
    // Somebody must still be in mid step, or a standing fraction would prove nothing.
    ASSERT_TRUE(walks()) << "below the menu";
    std::set<double> places;
    for (int frame = 0; frame < 10; ++frame) {
        here.frame();
        // A set keeps each value once, so ten frames with a single entry mean that the step did
        // not advance at all.
        places.insert(world.pass_fraction);
    }
    EXPECT_EQ(places.size(), 1U);
}

TEST(FoughtBattles, NobodyChallengesTheBeatenOnTheWayHome) {
    Outdoors here("tarsel", {0, 82}, {17, 12}); // a smuggler looks this way
    for (Gen2SaveMon& mon : here.save->party) {
        mon.hp = 0;
    }
    FoughtBattle fought;
    fought.report.outcome = BattleOutcome::LOST;
    fought.report.wish.kind = BattleWish::Kind::TRAINER;
    end_battle(here.stage(), std::move(fought));
    // On this same spot the smuggler sets out within 300 frames in the test of his approach. Here
    // he must not, and by the end the player has left map 82 with no script running.
    for (int frame = 0; frame < 300; ++frame) {
        EXPECT_FALSE(here.stage().approach.active());
        here.frame();
    }
    EXPECT_NE(here.stage().world.map->number, 82);
    EXPECT_FALSE(script_busy(here.stage().world));
}

TEST(FoughtBattles, APartnerOverTheCableHasTheLastWord) {
    Outdoors here("tarsel", {0, 0}, {9, 14});
    here.stage().world.state->link_transport.peer =
        LinkPeer{.name = "BO", .party = here.save->party};
    ASSERT_TRUE(open_link_room(here.stage(), {.link_mode = Gen2LinkSession::LINK_COLOSSEUM}));
    // The room takes some frames before its battle opens; the loop ends at the first one that
    // shows it, while the order is still there to look at.
    for (int frames = 0; frames < 1000 && !here.battle(); ++frames) {
        here.frame();
    }
    ASSERT_NE(here.battle(), nullptr);
    const FightOrder& order = here.stage().fight.order;
    EXPECT_THAT(order.win_text, HasSubstr("BO"));
    EXPECT_THAT(order.loss_text, HasSubstr("BO"));
}

} // namespace
} // namespace tavrel

/*
 * Plays the trade room of the link cable and checks how a link partner is found. Visit builds a
 * world around a save with a single creature, puts a peer on the world's link transport, opens the
 * room and lets it settle; the tests then press buttons and step frames. The peer has to be there
 * before the room is opened. The LinkPartner tests need no screen: they search a folder of saves,
 * or convert one creature that arrives.
 */
#include "game/world/screen/scripts/cable_club.h"

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/hosts/link_partner.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/screen/world_screen.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/requests.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

/// Somebody with one creature, and a partner at the other end of the cable.
struct Visit {
    explicit Visit(std::vector<Gen2SaveMon> partners)
        : game(imported_cartridge("quenloe")), save(std::make_shared<Gen2SaveData>()) {
        *save = *create_development_save(*game, 0, *services.options.rules);
        save->party.resize(1);
        // This shared pointer has an empty owner and frees nothing, so the game member must
        // outlive the screen. It does, since members are destroyed in reverse and screen is
        // declared after services, game and save.
        BuiltWorld built =
            build_world(services.services,
                        {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save},
                        {.map = {20, 2}, .cell = {2, 2}});
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
        WorldStage& stage = screen->stage();
        stage.world.state->link_transport.peer =
            LinkPeer{.name = "BO", .party = std::move(partners)};
        opened = open_link_room(stage, {.link_mode = Gen2LinkSession::LINK_TRADECENTER});
        // A room with no peer closes after 160 frames, as a test below shows; 170 lie past that
        // point.
        wait(170);
    }

    void wait(int frames) {
        for (; frames > 0; --frames) {
            screen->advance_frame();
            services.deferred.run();
        }
    }
    void press(Button button, int frames = 2) {
        screen->handle_button(button);
        wait(frames);
    }
    void offer() {
        press(Button::A);
        press(Button::RIGHT);
        press(Button::A, 300);
    }
    bool is_open() const { return screen->stage().overlays.is_open(OverlaySlot::LINK); }

    TestServices services;
    TestGame game;
    std::shared_ptr<Gen2SaveData> save;
    std::unique_ptr<Gen2WorldScreen> screen;
    bool opened = false;
};

TEST(CableClub, TradesOnlyWhatLeavesSomebodyWhoCanFight) {
    const TestGame game(imported_cartridge("quenloe"));
    // Visit keeps party[0] of such a save, so the partner offers party[1]: the check on species
    // below needs the two to differ.
    const Gen2SaveMon fit = create_development_save(*game, 0, Gen2Rules())->party[1];
    Gen2SaveMon fainted = fit, odd = fit;
    fainted.hp = 0;
    odd.level = 101;
    const struct {
        const char* what;
        std::vector<Gen2SaveMon> partners;
        bool traded;
    } cases[] = {{"somebody who is well", {fit}, true},
                 {"the only one has fainted", {fainted}, false},
                 {"no creature is that strong", {odd}, false},
                 {"the partner has nobody", {}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Visit visit(c.partners);
        ASSERT_TRUE(visit.opened);
        visit.offer();
        visit.press(Button::A, 200); // TRADE, or the end of the refusal
        EXPECT_EQ(visit.save->party.at(0).species == fit.species, c.traded);
        EXPECT_EQ(visit.save->party.size(), 1u);
        visit.wait(2700);
        for (int page = 0; page < 3; ++page) {
            visit.press(Button::B, 200);
        }
        visit.press(Button::UP);
        visit.press(Button::A, 60);
        EXPECT_FALSE(visit.is_open()) << "CANCEL leads out";
    }
}

// The first generation asks there whether to save, and nobody answers a white screen.
TEST(CableClub, AQuestionOverTheListsIsSeen) {
    Visit visit({{.species = 1, .level = 5, .hp = 5}});
    // The cast throws std::bad_cast if another kind of screen fills the slot, which fails the test
    // here.
    auto& menu = dynamic_cast<MenuScreen&>(*visit.screen->stage().overlays.host(OverlaySlot::LINK));
    const Picture lists = flatten(menu.frame({160, 144}));
    menu.open<MenuMessage>("Save the game?");
    visit.wait(60);
    EXPECT_NE(flatten(menu.frame({160, 144})), lists);
}

TEST(CableClub, NobodyAtTheOtherEndEndsTheVisit) {
    // Visit puts up a peer even for an empty party. The room is therefore closed and the peer
    // removed before a second room is opened, which lasts 159 frames and is gone after the 160th.
    Visit visit({});
    visit.screen->stage().overlays.close(OverlaySlot::LINK);
    visit.screen->stage().world.state->link_transport.peer.reset();
    ASSERT_TRUE(open_link_room(visit.screen->stage(), {}));
    visit.wait(159);
    EXPECT_TRUE(visit.is_open());
    visit.wait(1);
    EXPECT_FALSE(visit.is_open());
}

TEST(LinkPartner, IsTheFirstOtherSaveThatCanBeRead) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    EXPECT_EQ(find_link_partner(store, *game, 0), std::nullopt);
    for (const int slot : {0, 1, 2, 5}) {
        auto save = create_new_game(*game, slot, "SLOT" + std::to_string(slot), services.random);
        if (slot != 1) { // who has just begun
            save->party = create_development_save(*game, slot, Gen2Rules())->party;
        }
        ASSERT_TRUE(store.save(*save, *game));
    }
    // Slot 0 loses both its file and its backup, so neither can stand in for the other.
    // resize_file throws if a file is missing, so one save must already have written both.
    for (const auto& path :
         {store.path_for(dump_of(*game), 0), store.backup_path_for(dump_of(*game), 0)}) {
        std::filesystem::resize_file(path, 3);
    }
    // From slot 2 the search passes 0, which is damaged, 1, which got no party, and 2 itself, and
    // ends at 5. From slot 5 it ends at 2.
    EXPECT_EQ(find_link_partner(store, *game, 2)->name, "SLOT5");
    EXPECT_EQ(find_link_partner(store, *game, 5)->slot, 2);
}

TEST(LinkPartner, BringsWhatItsCatchRateStandsFor) {
    const TestGame game(imported_cartridge("quenloe"));
    for (const auto& [rate, item] : {std::pair{25, 146}, {255, 173}, {30, 30}}) {
        Gen2SaveMon mon{.species = 4, .catch_rate = rate, .vellrus = 3, .caught_level = 5};
        arrive_from_the_past(*game, mon);
        EXPECT_EQ(mon.item, item);
        EXPECT_EQ(mon.happiness, 70);
        EXPECT_EQ(mon.vellrus + mon.caught_level, 0);
    }
}

} // namespace
} // namespace tavrel

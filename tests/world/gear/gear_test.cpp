/*
 * Tries the gear with its clock, phone and radio cards: moving between the cards one owns, tuning,
 * calling and deleting a contact. The screen works directly on the world, so the tests set flags
 * and values there and read the knob, the running show and the contacts back from it. What the
 * gear asks of others arrives as signals, which the fixture turns into the counters closed and
 * maps and the number called. A test opens the gear, presses buttons and lets frames run wherever
 * an answer takes time.
 */
#include <gtest/gtest.h>

#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/world/gear/gear_screen.h"
#include "game/world/overworld/events/radio.h"
#include "game/world/overworld/world_api.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"
#include "tests/world/played_screen.h"

namespace tavrel {
namespace {

using Card = GearScreen::Card;

/// The gear of somebody who stands in our country.
class GearScreenTest : public testing::Test, protected PlayedScreen<GearScreen> {
protected:
    // May be called again within a test. The world stays the same, so cards given earlier are
    // still owned, and the counters go on from where they were. A failed ASSERT leaves only this
    // method, not the test that called it.
    void open(std::initializer_list<int> cards, Card card = Card::CLOCK) {
        for (const int owned : cards) {
            api_->world().state->set_engine_flag(owned);
        }
        // The radio draws from the random source of the test services.
        world().random.radio = &services_.random;
        screen = GearScreen::open(services_.services, world(), card);
        ASSERT_TRUE(screen);
        listening_.push_back(screen->closed.connect([this] { ++closed; }));
        listening_.push_back(screen->map_asked.connect([this] { ++maps; }));
        listening_.push_back(screen->called.connect([this](int contact) { called = contact; }));
    }
    Overworld& world() { return api_->world(); }

    // No contact is -1, since a real one may have any number from 0.
    int closed = 0, maps = 0, called = -1;

    // Remembers the kind of the last sound, to tell whether a click or the music came later.
    struct Ear : SilentPort {
        SoundResult play(const Sound& sound) override {
            last = sound.kind;
            return {};
        }
        SoundKind last = SoundKind::MUSIC;
    } ear;

private:
    // Built once and shared by the tests of this fixture. It is constant; what a test changes lies
    // in the world, which is opened anew for each.
    static const TestGame& country() {
        static const TestGame game = TestGameBuilder::on_country("quenloe").build();
        return game;
    }
    static MapId start() { return country()->maps().world_maps().front().id(); }

    // The services take the ear by reference, so the ear has to be declared before them.
    TestServices services_{ear};
    std::unique_ptr<Gen2WorldAPI> api_ = Gen2WorldAPI::open(*country(), start());
    std::vector<Connection> listening_;
};

TEST_F(GearScreenTest, SwitchesBetweenTheCardsThatOneHas) {
    open({});
    // With the clock alone neither direction leads anywhere.
    press({Button::LEFT, Button::RIGHT});
    EXPECT_EQ(screen->card(), Card::CLOCK);
    const Picture before = look();
    ++world().time.minute;
    run(1);
    EXPECT_NE(look(), before);
    press({Button::UP, Button::A});
    EXPECT_EQ(closed, 1);

    open({ENGINE_PHONE_CARD, ENGINE_RADIO_CARD});
    press({Button::RIGHT});
    EXPECT_EQ(screen->card(), Card::PHONE);
    // The second press to the right finds no card beyond the radio and stays there.
    press({Button::RIGHT, Button::RIGHT});
    EXPECT_EQ(screen->card(), Card::RADIO);
    // The map is given while the gear is open and counts at once: two steps left from the radio
    // pass the phone and reach the map, which is asked for by a signal. One more leads to the
    // clock.
    world().state->set_engine_flag(ENGINE_MAP_CARD);
    press({Button::LEFT, Button::LEFT});
    EXPECT_EQ(maps, 1);
    EXPECT_EQ(GearScreen::next_card(*world().state, Card::MAP, Button::LEFT), Card::CLOCK);
}

TEST_F(GearScreenTest, NothingOnACardColoursWhatLiesAroundIt) {
    std::set<std::uint32_t> colors;
    for (const Card card : {Card::CLOCK, Card::PHONE, Card::RADIO}) {
        for (int day = 0; day < 7; ++day) {
            world().time.day = day;
            open({ENGINE_PHONE_CARD, ENGINE_RADIO_CARD}, card);
            // The picture is larger than the handheld's 160 by 144, so its first pixel lies
            // outside the card. The bits become a number because a set needs an order. Three cards
            // on seven days must leave one colour.
            colors.insert(
                std::bit_cast<std::uint32_t>(flatten(screen->frame({320, 208})).pixels.front()));
        }
    }
    EXPECT_EQ(colors.size(), 1u);
}

TEST_F(GearScreenTest, TunesWithinTheDial) {
    open({ENGINE_RADIO_CARD}, Card::RADIO);
    // The knob is at its lower end, and DOWN does not take it below 0. Each UP then adds 2, so 14
    // of them make 28.
    press({Button::DOWN});
    EXPECT_EQ(world().state->values().radio_knob, 0);
    for (int i = 0; i < 14; ++i) {
        press({Button::UP});
    }
    EXPECT_EQ(world().state->values().radio_knob, 28);
    const Gen2WorldRadio::Station station = radio_station(world());
    EXPECT_EQ(station.channel, Gen2WorldRadio::MIRELK_MUSIC);
    EXPECT_TRUE(world().radio.show);
    // Kept for its address. Going over to the clock and back must leave the very same show
    // running, while closing the gear ends it.
    const Gen2RadioShow* const heard = world().radio.show.get();
    press({Button::LEFT, Button::RIGHT});
    EXPECT_EQ(screen->card(), Card::RADIO);
    EXPECT_EQ(world().radio.show.get(), heard) << "began anew";
    EXPECT_EQ(ear.last, SoundKind::EFFECT) << "music ends the click before it";
    press({Button::B});
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(world().radio.show);
}

TEST_F(GearScreenTest, CallsAndForgets) {
    // Looks for the first contact with a trainer class, somebody who, unlike Mom, can be deleted.
    int trainer = 0;
    while (world().data.facilities().phone_contact(trainer)->trainer_class == 0) {
        ++trainer;
    }
    world().state->change([&](WorldValues& values) {
        values.phone_contacts = {Gen2WorldPhone::CONTACT_MOM, trainer};
        return true;
    });
    open({ENGINE_PHONE_CARD}, Card::PHONE);
    // Two contacts fill places 0 and 1. Two steps down reach place 2, where A has nobody to call.
    press({Button::DOWN, Button::DOWN, Button::A});
    EXPECT_EQ(called, -1) << "an empty place";

    // Mom stays: beside CALL there is only CANCEL.
    press({Button::UP, Button::UP, Button::A, Button::DOWN, Button::A});
    EXPECT_EQ(world().state->values().phone_contacts.size(), 2);

    bool over = false;
    // Stands in for the call. The flag is captured by reference, so the test decides when the
    // other side has finished, and until then the gear refuses the buttons.
    screen->speech = [&over] { return GearScreen::Speech{{}, over}; };
    press({Button::A, Button::A});
    EXPECT_EQ(called, -1) << "it rings twice";
    run(1);
    ASSERT_EQ(called, Gen2WorldPhone::CONTACT_MOM);
    EXPECT_FALSE(screen->handle_button(Button::A)) << "the call takes the buttons";
    over = true;
    run(1);
    press({Button::A});
    run(10);
    const Picture spoken = look();
    press({Button::A});
    EXPECT_NE(look(), spoken);
    run(140);
    // Down to the trainer, A for the menu, down to its second row, which deletes here, then A to
    // choose and A to confirm. The contact is still there right after that and goes within the
    // next 15 frames.
    press({Button::DOWN, Button::A, Button::DOWN, Button::A, Button::A});
    EXPECT_EQ(world().state->values().phone_contacts.size(), 2) << "the answer is held";
    run(15);
    EXPECT_EQ(world().state->values().phone_contacts, (NumberList{Gen2WorldPhone::CONTACT_MOM}));
}

} // namespace
} // namespace tavrel

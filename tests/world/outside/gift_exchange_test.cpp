/*
 * Tests how a gift is drawn up for a partner and what becomes of one that arrives. parcel_of()
 * makes the sender's parcel from the save and chance; exchange() takes a partner's parcel and
 * changes the section, which carries the day's partners and the gift still to be fetched from one
 * call to the next. begin_day() has to run with the current day for the limits to start afresh.
 */
#include "game/world/outside/gift_exchange.h"

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/save/save_data.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

Gen2MysteryGift open_section() {
    Gen2MysteryGift section;
    section.daily_partners = 0;
    return section;
}

TEST(GiftExchange, TheSendersNumberAndChanceChooseTheGift) {
    Gen2SaveData save;
    save.player_id = 0x8001; // high byte 128, low byte 1
    const struct {
        std::vector<std::int64_t> drawn; ///< a decoration or not, then for each of the two rows
        int item, decoration;
    } cases[] = {{{0, 25, 1, 25, 1}, 3, 2},
                 {{1, 0, 50, 0, 0, 50, 0}, 17, 16},
                 {{0, 0, 0, 50, 0, 0, 50}, 24, 24},
                 {{0, 0, 0, 0, 0, 0, 0}, 33, 32}};
    for (const auto& c : cases) {
        ScriptedRandom random(c.drawn);
        const auto parcel = GiftExchange::parcel_of(save, random);
        EXPECT_EQ(parcel.decoration, c.drawn[0] == 1);
        EXPECT_EQ(parcel.item_row, c.item);
        EXPECT_EQ(parcel.decoration_row, c.decoration);
    }
}

TEST(GiftExchange, GivesOnceToEachPartnerADay) {
    const TestGame game(imported_cartridge("quenloe"));
    Gen2MysteryGift section = open_section();
    GiftExchange::begin_day(section, 138);
    const auto from = [&](int id) {
        const auto outcome =
            GiftExchange::exchange(*game, section, {.id = id, .name = "MIRA", .item_row = 1});
        // A gift left waiting would make the next exchange answer RETRIEVE, as the last test
        // shows, and hide the limits tested here.
        section.backup_item = 0; // fetched
        return outcome;
    };
    EXPECT_EQ(from(1).text, GiftExchange::SENT);
    EXPECT_FALSE(from(2).gift.empty());
    EXPECT_EQ(from(1).text, GiftExchange::ONE_A_DAY);
    // With 1 and 2 these make five partners. The refused second visit of 1 is not counted, or 5
    // would be turned away.
    for (const int id : {3, 4, 5}) {
        EXPECT_EQ(from(id).text, GiftExchange::SENT);
    }
    EXPECT_EQ(from(6).text, GiftExchange::FIVE_A_DAY);
    GiftExchange::begin_day(section, 138);
    EXPECT_EQ(from(6).text, GiftExchange::FIVE_A_DAY) << "still the same day";
    // Any other number begins a new day, even a smaller one: 2 after 138 clears both limits.
    GiftExchange::begin_day(section, 2);
    EXPECT_EQ(from(1).text, GiftExchange::SENT);
    EXPECT_EQ(section.partner_name, "MIRA");
}

TEST(GiftExchange, WaitsUntilBothHaveFetchedTheirs) {
    const TestGame game(imported_cartridge("quenloe"));
    Gen2MysteryGift section = open_section();
    const GiftExchange::Parcel room{.id = 1, .decoration = true, .decoration_row = 1};
    EXPECT_EQ(GiftExchange::exchange(*game, section, {.id = 9, .waits_itself = true}).text,
              GiftExchange::FRIEND_NOT_READY);
    // A refused exchange leaves no trace, so the partner has not used up a turn.
    EXPECT_EQ(section, open_section());

    const auto first = GiftExchange::exchange(*game, section, room);
    EXPECT_EQ(first.text, GiftExchange::SENT_HOME);
    EXPECT_FALSE(first.gift.empty());
    // The decoration goes straight to the room and does not occupy the place of an item waiting to
    // be fetched.
    EXPECT_EQ(section.backup_item, 0);

    GiftExchange::Parcel again = room;
    // A new partner each time, so that the answer does not come from the limit of one gift a day.
    again.id = 2;
    EXPECT_EQ(GiftExchange::exchange(*game, section, again).text, GiftExchange::SENT)
        << "it stands in the room already";
    again.id = 3;
    // The previous gift came as an item and has not been fetched, so it blocks this one.
    EXPECT_EQ(GiftExchange::exchange(*game, section, again).text, GiftExchange::RETRIEVE);
}

} // namespace
} // namespace tavrel

/*
 * Runs short scripts on the bench and checks what they hand to the outside: events for the
 * overworld and the screen, requests for gifts, shops and trades, and the way patches to the
 * content alter them. Events are compared in a mod's words, made from their records. Patches are
 * keyed by the bank and address of a command, so those tests count the bytes of the commands
 * before it. The last test calls a script across banks.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/data/overlay/check_ids.h"
#include "game/data/overlay/content_overlay.h"
#include "tests/world/script/script_bench.h"

/// What scripts tell the overworld, the screen and mods.
namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

/// The event in a mod's words: "type key=value ...", without the map.
std::string in_words(const ScriptEvent& event) {
    std::string words(event.type());
    for (const auto& [key, value] : event.to_record()) {
        if (key != "type" && key != "map_group" && key != "map_number") {
            words += " " + std::string(key) + "=" + boost::json::serialize(value);
        }
    }
    return words;
}

std::vector<std::string> events_of(const std::string& lines) {
    ScriptBench bench("script s\n" + lines + "\n end\n");
    // 255 as a person in the lines stands for this object, as does faceplayer when nobody else was
    // named.
    bench.request.object_index = 4;
    // The third object has event flag 900, so "appear 4", which means object_index 2, also tells
    // that the flag is cleared. Script numbers lie two above object_index: 2 is 0, 3 is 1, and the
    // player is -1.
    bench.request.object_event_flags = {0, 0, 900};
    bench.play("s");
    std::vector<std::string> told;
    for (const ScriptEvent& event : bench.events) {
        if (!event.as<events::StateChanged>()) {
            told.push_back(in_words(event));
        }
    }
    return told;
}

TEST(ScriptEvents, SayWhatBecomesOfPeopleAndMaps) {
    // Lists are compared whole and in order, so an empty one demands that the lines tell nothing
    // apart from StateChanged.
    struct Case {
        const char* lines;
        std::vector<std::string> told;
    };
    // Some numbers depend on what came before. vellpic 0 takes the script value, so it shows 0 on
    // its own and 152 after setval 152; showemote 255 takes the emote that loademote chose, 2.
    // Variable sprites count from 240, hence 3 becomes 243, and sprite 0 is refused.
    const Case cases[] = {
        {" faceplayer", {"object_face_player object_index=4"}},
        {" setlasttalked player\n faceplayer", {}},
        {" turnobject 3 left", {"object_facing object_index=1 facing=2"}},
        {" turnobject 255 up", {"object_facing object_index=4 facing=1"}},
        {" faceobject player 2", {"player_face_object target_index=0"}},
        {" faceobject 2 3", {"object_face_object object_index=0 target_index=1"}},
        {" faceobject player 1", {}},
        {" appear 4",
         {"object_visibility object_index=2 active=true",
          "object_event_flag object_index=2 active=false"}},
        {" follow 2 player", {"object_follow object_index=-1 target_index=0 exact=true"}},
        {" moveobject 2 5 6", {"object_position object_index=0 cell=[5,6]"}},
        {" variablesprite 3 40", {"variable_sprite_changed variable_sprite=243 sprite=40"}},
        {" variablesprite 3 0", {"variable_sprite_change_failed"}},
        {" loademote 2\n showemote 255 player 3",
         {"emote_loaded emote_id=2",
          "object_emote object_index=-1 emote_id=2 visible=true duration=0",
          "object_emote object_index=-1 emote_id=2 visible=false duration=0"}},
        {" changeblock 4 6 12", {"map_block_changed x=4 y=6 block=12"}},
        {" reloadmap\n refreshmap", {"map_reload_requested", "map_refresh_requested"}},
        {" warpcheck\n newloadmap 245",
         {"warp_check_requested", "map_entry_method_requested method=245"}},
        {" wildoff", {"wild_encounters_changed enabled=false"}},
        {" dontrestartmapmusic", {"map_music_restart_disabled"}},
        {" vellpic 0", {"mirelk_picture_requested mirelk=0 special=\"\""}},
        {" setval 152\n vellpic 0\n closevellpic",
         {"mirelk_picture_requested mirelk=152 special=\"\"", "mirelk_picture_closed"}},
        {" halloffame", {"hall_of_fame_requested"}},
        {" delcmdqueue 2", {}},
        {" setval 44\n getnum 0",
         {"text_buffer_changed buffer=0 value=\"44\" kind=\"number\" details={}"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.lines);
        EXPECT_EQ(events_of(c.lines), c.told);
    }
}

TEST(ScriptEvents, NameTheMapOfTheScript) {
    ScriptBench bench("script s\n warpmod 3 5/6\n end\n");
    bench.play("s");
    const ScriptEvent& event = bench.events.at(0);
    // 24/4 is the map of the bench's request, where the script runs; 5/6 is the one that warpmod
    // names. In the record both want the key map_group.
    EXPECT_EQ(event.map, (MapId{24, 4}));
    EXPECT_EQ(event.as<events::BackupWarpChanged>()->map, (MapId{5, 6}));
    EXPECT_EQ(int_of(event.to_record(), "map_group"), 5) << "the event's own map comes first";
}

TEST(ScriptGifts, CarryNamesAndLetters) {
    ScriptBench bench(R"(
string kenya
    KENYA
string webb
    WEBB
script s
    givevell_named 21 10 182 kenya webb
    givevellmail letter
    end
string letter
    DARK CAVE LEADS TO
text and_so_on
    another road, and
    that one to a town
)");
    // Two members fill slots 0 and 1, so the gift lands in slot 2 and the letter with it.
    bench.request.party = party_of({1, 2});
    bench.play("s");
    const auto* gift = bench.asked.at(0).as<requests::Gift>();
    ASSERT_TRUE(gift);
    EXPECT_TRUE(gift->named);
    EXPECT_EQ(gift->nickname, "KENYA");
    EXPECT_EQ(gift->original_trainer, "WEBB");
    const auto* mail = bench.last<events::PartyMailGiven>();
    ASSERT_TRUE(mail);
    EXPECT_EQ(mail->slot, 2) << "the new member";
    EXPECT_EQ(mail->message.size(), 32u);
    EXPECT_EQ(mail->species, 21);

    // With 1 as the answer the gift did not join the party, so no letter is handed over. play()
    // empties the events first, so the letter of the first run cannot be found here.
    bench.answers["mirelk_requested"] = RuntimeAnswer::of(1);
    bench.play("s");
    EXPECT_FALSE(bench.last<events::PartyMailGiven>()) << "it went to a box";
}

TEST(ScriptMods, ChangeWhatPlacesGive) {
    ScriptBench bench(
        "script s\n givevell 25 5 0\n giveitem 1 1\n vellmart 0 3\n giveegg 25 5\n setflag 27\n"
        " trade 0\n end\n");
    // Has to come before address(), which builds the cartridge.
    bench.cartridge.item(1, {{"pocket", 1}}).item(2, {{"pocket", 1}});
    const int at = bench.address("s");
    // The offset is that of the command's first byte. The commands before the trade take 5, 3, 4,
    // 3 and 3 bytes, which puts the six at 0, 5, 8, 12, 15 and 18.
    const auto patch = [&](CheckKind kind, int offset, const Record& fields) {
        const auto number = script_check_id(kind, ScriptBench::BANK, at + offset);
        const auto done = bench.content().patch("check", "mod", number, fields);
        EXPECT_TRUE(done.ok) << done.reason;
    };
    patch(CheckKind::STARTER, 0, {{"species", 133}});
    patch(CheckKind::ITEM, 5, {{"item", 2}, {"quantity", 0}});
    // An item may be a bare number or a record, and only a record with a price sets one; 7 and 9
    // go without an entry.
    patch(CheckKind::SHOP, 8,
          {{"items", List{7, Record{{"item", 8}, {"price", 30}}, Record{{"item", 9}}}}});
    patch(CheckKind::GIFT, 12, {{"species", 172}, {"level", 7}});
    patch(CheckKind::BADGE, 15, {{"badge", 2}});
    patch(CheckKind::TRADE, 18, {{"trade", 4}, {"species", 133}});
    bench.play("s");
    const auto* gift = bench.asked.at(0).as<requests::Gift>();
    EXPECT_EQ(gift->mirelk, 133);
    // Fields that a patch leaves out keep the script's value: the species changed, the level did
    // not.
    EXPECT_EQ(gift->level, 5);
    EXPECT_TRUE(gift->starter);
    EXPECT_EQ(bench.state.item_quantity(1), 0);
    EXPECT_EQ(bench.state.item_quantity(2), 1) << "nobody gives nothing";
    const auto* mart = bench.asked.at(1).as<requests::Mart>();
    EXPECT_EQ(mart->address, 3);
    EXPECT_EQ(mart->items, (std::vector<int>{7, 8, 9}));
    EXPECT_EQ(mart->prices, (std::map<int, int>{{8, 30}}));
    const auto* egg = bench.asked.at(2).as<requests::Gift>();
    EXPECT_EQ(egg->mirelk, 172);
    EXPECT_EQ(egg->level, 7);
    // setflag 27 is the first badge; the patch to badge 2 moves it to flag 29 and leaves 27 unset.
    constexpr int FIRST_BADGE = 27;
    EXPECT_FALSE(bench.state.is_engine_flag_active(FIRST_BADGE));
    EXPECT_TRUE(bench.state.is_engine_flag_active(FIRST_BADGE + 2));
    const auto* trade = bench.asked.at(3).as<requests::Trade>();
    EXPECT_EQ(trade->trade_id, 4);
    EXPECT_EQ(trade->offered_species, 133);
}

TEST(ScriptMods, ChangeWhatIsShownAndAskedBeforehand) {
    ScriptBench bench(R"(
script chosen
    vellpic 25
    givevell 25 5 0
    end
script sold
    checkcoins 40
    takecoins 40
    givevell 30 9 0
    end
)");
    const auto patch = [&](CheckKind kind, int at, const Record& fields) {
        bench.content().patch("check", "mod", script_check_id(kind, ScriptBench::BANK, at), fields);
    };
    // vellpic takes 2 bytes, so the patch sits on givevell, yet the picture shown before it
    // already changes from 25 to 133.
    patch(CheckKind::STARTER, bench.address("chosen") + 2, {{"species", 133}});
    // checkcoins and takecoins take 3 bytes each. The price on the gift behind them rules
    // takecoins too: 100 - 15 leaves 85, where the script's own 40 would leave 60.
    patch(CheckKind::PRIZE, bench.address("sold") + 6, {{"price", 15}});
    bench.play("chosen");
    EXPECT_EQ(bench.last<events::MirelkPicture>()->mirelk, 133);
    ChangeSet purse;
    purse.coins = 100;
    bench.state.apply_changes(purse);
    bench.play("sold");
    EXPECT_EQ(bench.state.coins(), 85);
}

// Scripts that many maps share lie in a bank of their own, with their menus, texts and walks. The
// map has others in the same places.
TEST(ScriptBanks, SharedScriptsFindTheirOwnThings) {
    constexpr int MAP_BANK = 5, CALLER = 0x5000;
    const std::string lines = R"(
menu cups
    TEA
    MILK
movement walk
    step up 1
string name
    FINN
script shared
    getstring name 0
    applymovement player walk
    loadmenu cups
    verticalmenu
    end
)";
    ScriptBench bench(lines);
    add_scripts(bench.cartridge, fill_markers(lines, {{"TEA", "RED"}, {"FINN", "NOBODY"}}),
                MAP_BANK);
    const int shared = bench.address("shared");
    const auto low = static_cast<std::uint8_t>(shared),
               high = static_cast<std::uint8_t>(shared >> 8);
    bench.add_script(MAP_BANK, CALLER, {1, ScriptBench::BANK, low, high, 145}); // farscall, end
    bench.request.bank = MAP_BANK;
    // play() without a name keeps this address; play("shared") would start the script directly,
    // without the far call.
    bench.request.script = CALLER;
    EXPECT_THAT(bench.play(), ElementsAre("(object -1 moves)", "? TEA/MILK"));
    // The run began in bank 5, but the movement is named with bank 20, where the called script
    // lies.
    EXPECT_EQ(bench.last<events::PlayerMovement>()->bank, ScriptBench::BANK);
    EXPECT_EQ(bench.last<events::TextBufferChanged>()->value, "FINN");
}

} // namespace
} // namespace tavrel

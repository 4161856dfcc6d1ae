/*
 * Checks the lines that battle events put on the screen, for "quenloe", which takes many of them
 * from the manifest, and for "tarsel", which has its own wording. The made-up game stores texts
 * that begin with their own label and go on with a row of markers, so an expected line shows both
 * which text was picked and what went into each marker. Tables of cases run through one helper
 * that builds the game and a single shared context. The last two tests call the methods that take
 * names directly, without that context.
 */
#include <gtest/gtest.h>

#include "game/battle/rules/battle.h"
#include "game/battle/screen/show/battle_texts.h"
#include "game/growth/status.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using Event = BattleEventType;

constexpr int TACKLE = 33, WRAP = 35, POTION = 18;
// OF_A_MOD gets the same effect number, 145, as SKULL_BASH, so its charging line has to be found
// through the effect and not the move number. LIKE_NO_OTHER gets 250, which has no line of its own
// and falls back to the general one.
constexpr int SKULL_BASH = 130, OF_A_MOD = 248, LIKE_NO_OTHER = 249; // they take two turns

/// A cartridge whose battle texts spell their own names.
TestGame worded_game(const char* edition) {
    Record texts;
    // An event whose label is not in this list yields an empty line under "quenloe". The recoil
    // case relies on that, so adding its label here would make that case fail.
    for (const char* label :
         {"WrappedByText", "WasTrappedText", "CriticalHitText", "BattleText_EnemyMonFainted",
          "BattleText_MonsReflectFaded", "DisabledMoveText", "BattleText_StringBuffer1GrewToLevel",
          "RageBuildingText", "WontRiseAnymoreText", "AlreadyPoisonedText", "NoPPLeftText",
          "BattleText_UserFledUsingAStringBuffer1"}) {
        // RAM_D073 stands here twice on purpose: the first takes the event's value and the second
        // stays empty, since one value fills one marker. Markers without a value vanish but their
        // spaces stay. "HEDGE 12  RIVAL" is therefore a name, a number, nothing and the trainer,
        // while four spaces before RIVAL mean that all three in the middle were empty.
        texts[label] =
            std::string(label) + " <USER> <TARGET> <RAM_D073> <NUM_D086> <RAM_D073> <ENEMY>";
    }
    return TestGameBuilder(edition)
        .species(1, {{"name", "HEDGE"}})
        .move(TACKLE, {{"name", "TACKLE"}})
        .move(WRAP, {{"name", "WRAP"}})
        .move(SKULL_BASH, {{"effect", 145}})
        .move(OF_A_MOD, {{"effect", 145}})
        .move(LIKE_NO_OTHER, {{"effect", 250}})
        .item(POTION, {{"name", "POTION"}})
        .manifest("battle_text", texts)
        .build();
}

struct Case {
    const char* what;
    BattleEvent event;
    // An empty string means that the event is silent, not that the case is left unchecked.
    std::string line;
};

void expect_lines(const char* edition, const std::vector<Case>& cases) {
    const TestGame game = worded_game(edition);
    const Gen2BattleTexts texts(*game);
    // The names are the enemy's mon, the player's mon and the enemy trainer, then MIRA, which no
    // expected line shows. The player's mon is called "<RAM_%s>" so that it looks like both a
    // marker and a format string. If filled-in text were scanned again or passed on as a format,
    // the cases that name it would come out garbled.
    const BattleTextContext context{.names = {"KILN", "<RAM_%s>", "RIVAL", "MIRA"},
                                    .trainer_battle = true,
                                    .winner = Side::PLAYER,
                                    .defeated_text = "You win!"};
    for (const Case& c : cases) {
        EXPECT_EQ(texts.line(c.event, context), c.line) << c.what;
    }
}

TEST(BattleTexts, TheSecondGenerationSpeaksInTheCartridgesWords) {
    // Which side fills USER depends on the event. Raging reports the player as its side and the
    // enemy as its target, yet USER becomes "Enemy KILN", because the target is the one who rages.
    // A stat that won't rise puts the target into both USER and TARGET. Fainting writes KILN
    // without "Enemy" into the RAM marker, although USER keeps the prefix.
    expect_lines(
        "quenloe",
        {{"a name is never a marker",
          {.type = Event::USED_MOVE, .side = Side::PLAYER, .move = TACKLE},
          "<RAM_%s>\nused TACKLE!"},
         {"a mod's move is told like one of the cartridge's",
          {.type = Event::CHARGING_UP, .side = Side::PLAYER, .move = OF_A_MOD},
          "<RAM_%s>\nlowered its head!"},
         {"or simply",
          {.type = Event::CHARGING_UP, .side = Side::PLAYER, .move = LIKE_NO_OTHER},
          "<RAM_%s>\nis glowing!"},
         {"against its orders",
          {.type = Event::USED_MOVE, .side = Side::ENEMY, .move = TACKLE, .instead = true},
          "Enemy KILN\nused instead,\uE001TACKLE!"},
         {"texts and numbers have markers of their own",
          {.type = Event::GREW_LEVEL, .side = Side::PLAYER, .species = 1, .new_level = 12},
          "BattleText_StringBuffer1GrewToLevel <RAM_%s> Enemy KILN HEDGE 12  RIVAL"},
         {"who rages is the target",
          {.type = Event::RAGE_BUILDING, .side = Side::PLAYER, .target = Side::ENEMY},
          "RageBuildingText Enemy KILN <RAM_%s>    RIVAL"},
         {"the enemy faints without its prefix",
          {.type = Event::FAINTED, .side = Side::ENEMY},
          "BattleText_EnemyMonFainted Enemy KILN <RAM_%s> KILN   RIVAL"},
         {"a trap",
          {.type = Event::TRAPPED, .side = Side::PLAYER, .move = WRAP},
          "WrappedByText <RAM_%s> Enemy KILN    RIVAL"},
         {"a trap without a text of its own",
          {.type = Event::TRAPPED, .side = Side::PLAYER, .move = TACKLE},
          "WasTrappedText <RAM_%s> Enemy KILN    RIVAL"},
         {"whose screen fades",
          {.type = Event::SCREEN_FADED, .side = Side::ENEMY, .screen = Gen2Screens::REFLECT},
          "BattleText_MonsReflectFaded Enemy KILN <RAM_%s> Enemy   RIVAL"},
         {"far up",
          {.type = Event::STAT_CHANGED,
           .side = Side::PLAYER,
           .target = Side::PLAYER,
           .stat = Stat::SP_ATTACK,
           .by = 2},
          "<RAM_%s>'s\nSPCL.ATK\uE007\uE002went way up!"},
         {"no further",
          {.type = Event::STAT_CHANGE_FAILED,
           .side = Side::PLAYER,
           .target = Side::ENEMY,
           .stat = Stat::SPEED,
           .by = 1},
          "WontRiseAnymoreText Enemy KILN Enemy KILN SPEED   RIVAL"},
         {"already",
          {.type = Event::STATUS_ALREADY, .status = Gen2Status::POISON},
          "AlreadyPoisonedText <RAM_%s> Enemy KILN    RIVAL"},
         {"out of breath",
          {.type = Event::NO_PP_LEFT, .side = Side::PLAYER, .move = TACKLE},
          "NoPPLeftText <RAM_%s> Enemy KILN TACKLE   RIVAL"},
         {"a label that the cartridge lacks", {.type = Event::RECOIL}, ""},
         {"a trainer's item",
          {.type = Event::TRAINER_USED_ITEM, .side = Side::ENEMY, .item = POTION},
          "RIVAL\nused POTION\uE001on KILN!"},
         {"a switch",
          {.type = Event::WITHDREW, .side = Side::PLAYER, .name = "HEDGE", .line = 9},
          "HEDGE, good!\nCome back!"},
         {"nobody says it",
          {.type = Event::SENT_OUT, .side = Side::PLAYER, .name = "HEDGE", .quiet = true},
          ""}});
}

// The same manifest texts are present in this game too, but none of these lines uses them: being
// trapped has a text there and still stays silent. A reason without wording of its own, such as
// ATTRACT, ends in "can't move!". The size of a change picks the verb, so -2 gives "greatly fell",
// and a battle won by the player returns the context's defeated_text unchanged.
TEST(BattleTexts, TheFirstGenerationHasItsOwn) {
    expect_lines(
        "tarsel",
        {{"began to nap",
          {.type = Event::CANNOT_MOVE, .side = Side::ENEMY, .reason = BattleReason::BEGAN_TO_NAP},
          "Enemy KILN began\nto nap!"},
         {"disabled",
          {.type = Event::CANNOT_MOVE,
           .side = Side::ENEMY,
           .move = TACKLE,
           .reason = BattleReason::DISABLED},
          "Enemy KILN's\nTACKLE is\uE001disabled!"},
         {"any other reason",
          {.type = Event::CANNOT_MOVE, .side = Side::ENEMY, .reason = BattleReason::ATTRACT},
          "Enemy KILN\ncan't move!"},
         {"the ghost",
          {.type = Event::CANNOT_MOVE, .reason = BattleReason::GET_OUT},
          "GHOST: Get out...\nGet out..."},
         {"greatly",
          {.type = Event::STAT_CHANGED, .target = Side::ENEMY, .stat = Stat::EVASION, .by = -2},
          "Enemy KILN's\nEVADE\uE007\uE002greatly fell!"},
         {"always asleep",
          {.type = Event::STATUS_ALREADY, .target = Side::ENEMY, .status = 8},
          "Enemy KILN's\nalready asleep!"},
         {"silent where the second speaks", {.type = Event::TRAPPED, .move = WRAP}, ""},
         {"shared experience",
          {.type = Event::EXP_GAINED, .name = "HEDGE", .amount = 70, .exp_share = true},
          "HEDGE gained\nwith EXP.ALL,\uE00170 EXP. Points!"},
         {"the beaten trainer", {.type = Event::OVER, .winner = Side::PLAYER}, "You win!"}});
}

// The item's name comes from the game's data, while the mon's name comes from the names passed in.
// "quenloe" fills the manifest's text, where POTION goes into the first RAM marker; "tarsel" uses
// a sentence of its own.
TEST(BattleTexts, WhoGetsAwayNamesWhatHasHelped) {
    const BattleNames names{"KILN", "PUP", "RIVAL", "MIRA"};
    for (const auto& [edition, line] :
         {std::pair("quenloe",
                    "BattleText_UserFledUsingAStringBuffer1 PUP Enemy KILN POTION   RIVAL"),
          std::pair("tarsel", "PUP\nfled using a\uE001POTION!")}) {
        const TestGame game = worded_game(edition);
        // The event carries no type, only the side that flees and the item, since the method
        // itself settles which text is meant.
        EXPECT_EQ(
            Gen2BattleTexts(*game).fled_with_item({.side = Side::PLAYER, .item = POTION}, names),
            line);
    }
}

TEST(BattleTexts, OpeningLines) {
    const TestGame game = worded_game("quenloe");
    const Gen2BattleTexts texts(*game);
    const BattleNames names{"KILN", "HEDGE", "RIVAL", "MIRA"};
    EXPECT_EQ(texts.wild_announcement(names, BattleType::NORMAL, false), "Wild KILN\nappeared!");
    // The battle type alone changes the sentence here: the names and the last argument are the
    // same as in the call above.
    EXPECT_EQ(texts.wild_announcement(names, BattleType::TREE, false),
              "KILN fell\nout of the tree!");
    EXPECT_EQ(texts.challenge(names), "RIVAL\nwants to battle!");
    // The answer depends on the side: the player's withdrawal runs on, the enemy's doesn't. The
    // method is static and needs no game.
    EXPECT_TRUE(Gen2BattleTexts::runs_on({.type = Event::WITHDREW, .side = Side::PLAYER}));
    EXPECT_FALSE(Gen2BattleTexts::runs_on({.type = Event::WITHDREW, .side = Side::ENEMY}));
}

} // namespace
} // namespace tavrel

/*
 * Supplies the battle's fixed texts from two tables, one for the first generation and one for the
 * second, picked by the generation of the loaded game data. The caller gets a reference to a
 * constant that lives as long as the program, so views of its texts may be kept. Many texts are
 * patterns, with %s and %d where names and numbers go; code that fills one without asking for the
 * generation needs the same kinds of values in the same order from both tables.
 */
#include "game/battle/screen/battle_words.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr BattleWords FIRST_GENERATION = {
    .labelled = false,

    .hooked = "The hooked\n%s\uE001attacked!",
    .challenge = "%s wants\nto fight!",
    .sent_out = "%s sent\nout %s!",
    .send_out = {"Go! %s!", "Do it! %s!", "Get'm! %s!", "The enemy's weak!\nGet'm! %s!"},
    .withdraw = {"%s enough!\nCome back!", "%s\nCome back!", "%s OK!\nCome back!",
                 "%s good!\nCome back!"},

    .stats = {"HP", "ATTACK", "DEFENSE", "SPEED", "SPECIAL", "SPECIAL", "ACCURACY", "EVADE"},
    .rose = " rose!",
    .rose_far = "greatly rose!",
    .fell = " fell!",
    .fell_far = "greatly fell!",

    .bag = "ITEM",
    .which_pp = "Restore PP of\nwhich technique?",
    .about_to_change = "%s is\nabout to use\uE001%s!\uE000Will %s\nchange #MON?",
    .already_out = "%s is\nalready out!",
    .fainted_refuses = "There's no will\nto fight!",

    .used_item = "%s used\n%s!",
    .shared_experience = "%s gained\nwith EXP.ALL,\uE001%d EXP. Points!",
    .healed = "%s\nrecovered by %d!",
    .revived = "%s\nis revitalized!",
    .came_to_its_senses = "",
    .well = "%s's\nhealth returned!",
    .unpoisoned = "%s was\ncured of poison!",
    .unburned = "%s's\nburn was healed!",
    .defrosted = "%s was\ndefrosted!",
    .woken = "%s\nwoke up!",
    .unparalysed = "%s's\nrid of paralysis!",

    .box_full = "The #MON BOX\nis full! Can't\uE001use that item!",
    .caught = "All right!\n%s was\uE001caught!",
    .new_page = "New #DEX data\nwill be added for\uE001%s!",
    .broke_free = {"You missed the\n#MON!", "Darn! The #MON\nbroke free!",
                   "Aww! It appeared\nto be caught!", "Shoot! It was so\nclose too!"},
};

// As in the first table, rose and fell bring their own leading space while rose_far and fell_far
// have none; changing that alters how they join onto what stands before them.
constexpr BattleWords SECOND_GENERATION = {
    .labelled = true,

    .hooked = "The hooked\n%s\nattacked!",
    .challenge = "%s\nwants to battle!",
    .sent_out = "%s\nsent out\uE001%s!",
    .send_out = {"Go! %s!", "Do it! %s!", "Go for it,\n%s!", "Your foe's weak!\nGet'm, %s!"},
    .withdraw = {"%s, that's\nenough! Come back!", "%s, come\nback!", "%s, OK!\nCome back!",
                 "%s, good!\nCome back!"},

    .stats = {"HP", "ATTACK", "DEFENSE", "SPEED", "SPCL.ATK", "SPCL.DEF", "ACCURACY", "EVASION"},
    .rose = " went up!",
    .rose_far = "went way up!",
    .fell = " fell!",
    .fell_far = "sharply fell!",

    .bag = "PACK",
    .which_pp = "Restore the PP of\nwhich move?",
    .about_to_change = "%s\nis about to use\uE001%s.\uE000Will %s\nchange #MON?",
    .already_out = "%s\nis already out.",
    .fainted_refuses = "There's no will to\nbattle!",

    .used_item = "%s used the\n%s.",
    .shared_experience = "",
    .healed = "%s\nrecovered %dHP!",
    .revived = "%s\nis revitalized.",
    .came_to_its_senses = "%s came\nto its senses.",
    .well = "%s's\nhealth returned.",
    .unpoisoned = "%s's\ncured of poison.",
    .unburned = "%s's\nburn was healed.",
    .defrosted = "%s\nwas defrosted.",
    .woken = "%s\nwoke up.",
    .unparalysed = "%s's\nrid of paralysis.",

    .box_full = "The #MON BOX\nis full. That\uE001can't be used now.",
    .caught = "Gotcha! %s\nwas caught!",
    .new_page = "%s's data\nwas newly added to\uE001the #DEX.",
    .broke_free = {"Oh no! The #MON\nbroke free!", "Aww! It appeared\nto be caught!",
                   "Aargh!\nAlmost had it!", "Shoot! It was so\nclose too!"},
};

} // namespace

// Only GEN1 gets the first table; a generation with any other number falls to the second.
const BattleWords& BattleWords::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel

/*
 * Holds the texts that an edition's named places should show, and hands them to the lookup behind
 * LayoutProfile::text. One table carries two columns per name; each column is turned into a Record
 * on first use, and the profile's id decides which Record is consulted. A name can be missing from
 * a Record or present with an empty text, and the two cases stay distinct all the way to
 * text_by_facts.
 */
#include "game/gen2/layout/layout_profile.h"
#include "game/import/layout/field_table.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Layout {
namespace {

constexpr const char* NONE = nullptr; ///< nobody asks the edition for it
constexpr const char* FACTS = "";     ///< only the facts know

// One name with its text in either column. It stays a plain aggregate so that rows can be written
// as braced lists; `third` is read for QUENLOE and `first` for every other id.
struct Row {
    const char* name;
    const char* first;
    const char* third;
};

// Shorthand for a row whose two columns agree. It adds no data of its own, so copying it into an
// array of Row loses nothing; a member added here would be cut off.
struct Everywhere : Row {
    constexpr Everywhere(const char* name, const char* text) : Row{name, text, text} {}
};

// Columns run name, first, third. "trainer_last_class", for example, expects "<VILLAINS>" or, for
// QUENLOE, "MYSTICALMAN".
constexpr Row ROWS[] = {
    Everywhere("first_species", "THORNABEL"),
    Everywhere("last_species", "THYRWEN"),
    Everywhere("first_category", "SEED"),
    Everywhere("last_category", "TIMETRAVEL"),
    Everywhere("first_move", "POUND"),
    Everywhere("last_move", "BEAT UP"),
    Everywhere("first_item", "MASTER BALL"),
    Everywhere("fourth_item", "GREAT BALL"),
    Everywhere("first_type", "NORMAL"),
    Everywhere("last_type", "DARK"),
    Everywhere("first_trainer_class", "LEADER"),
    Everywhere("middle_trainer_class", "YOUNGSTER"),
    {"trainer_last_class", "<VILLAINS>", "MYSTICALMAN"},
    Everywhere("first_trainer", "SKYVALD"),
    {"trainer_party_last_trainer", "GRUNT", "MYSTREL"},
    {"battle_tower.first_trainer", NONE, FACTS},
    {"battle_tower.last_trainer", NONE, FACTS},
    Everywhere("first_landmark", "SPECIAL"),
    Everywhere("last_landmark", "FAST SHIP"),
    // Rows of menus and words on walls.
    Everywhere("vellcenter_pc.last_row", "TURN OFF"),
    Everywhere("decorations.first_name", "CANCEL"),
    Everywhere("decorations.second_name", "PUT IT AWAY"),
    {"glyvane_walls.first_word", NONE, "ESCAPE"},
    {"odd_eggs.nickname", NONE, "EGG"},
    {"battle_tower.last_level", NONE, "CANCEL"},
    {"battle_tower.first_choice", NONE, "Challenge"},
    {"battle_tower.second_choice", NONE, "Explanation"},
    {"battle_tower.last_choice", NONE, "Cancel"},

    // How texts begin.
    Everywhere("menu_text.first", "#MON\ndatabase"),
    Everywhere("menu_text.last", "Quit and\nbe judged."),
    Everywhere("menu_text.hollick_no_time", "<PROFESSOR>:"),
    Everywhere("menu_text.no_mon", "You don't have a"),
    Everywhere("menu_text.toss_ask", "Throw away how"),
    Everywhere("menu_text.toss_ask_quantity", "Throw away "),
    Everywhere("menu_text.toss_threw", "Threw away"),
    Everywhere("menu_text.escape_rope", "<PLAYER> used an"),
    Everywhere("menu_text.dowsel_nearby", "Yes! DOWSEL"),
    Everywhere("menu_text.dowsel_nope", "Nope! DOWSEL"),
    Everywhere("menu_text.sacred_ash", "<PLAYER>'s #MON"),
    Everywhere("menu_text.spritzel", "<PLAYER> sprinkled"),
    Everywhere("menu_text.cant_get_off_bike", "You can't get off"),
    Everywhere("menu_text.got_on_bike", "<PLAYER> got on the"),
    Everywhere("menu_text.got_off_bike", "<PLAYER> got off"),
    {"menu_text.coin_case", NONE, "Coins:"},
    {"menu_text.blue_card", NONE, "You now have"},
    Everywhere("menu_text.sent_trophy_home", "There was a trophy"),
    Everywhere("intro_text.hollick_1", "Hello!"),
    Everywhere("intro_text.hollick_2", "This world"),
    Everywhere("intro_text.hollick_4", "People and"),
    Everywhere("intro_text.hollick_5", "But we"),
    Everywhere("intro_text.hollick_6", "Now, what"),
    Everywhere("intro_text.hollick_7", ", are you"),
    {"intro_text.gender", NONE, "Are you a boy?"},
    Everywhere("mart_text.welcome", "Welcome!"),
    Everywhere("name_rater_text.hello", "Hello, hello!"),
    Everywhere("move_deleter_text.intro", "MOVE DELETER"),
    Everywhere("day_care_text.man_intro", "I'm the DAY-CARE"),
    Everywhere("battle_text.CriticalHitText", "A critical hit!"),
    Everywhere("mystery_gift.prompt", "Press A to"),
    Everywhere("printer_strings.checking_link", "CHECKING LINK"),

    // The same of a run of texts, by one of them.
    Everywhere("special_text.flundrel", "Let me measure"),
    Everywhere("special_text.lucky_number", "Congratulations!"),
    Everywhere("special_text.photo_studio", "Which #MON"),
    Everywhere("special_text.bank_of_mom", "Wow, that's a cute"),
    {"special_text.vell_seer", NONE, "I see all."},
    {"special_text.farelle_prize", NONE, "Which prize would"},
    Everywhere("special_text.mystery_gift", "The link has been"),
    Everywhere("special_text.bug_contest", "This Bug-Catching"),
    Everywhere("special_text.trade", "Take good care of"),
    Everywhere("special_text.npc_trade", "OK, connect the"),
    {"special_text.npc_trade_newbie", NONE, "Uh? What happened?"},
};

// Collects one column, chosen by a pointer to member. `&Row::name` has the same type and would
// compile too, so callers must take care to pass `first` or `third`.
Record texts_of(const char* Row::*edition) {
    Record texts;
    for (const Row& row : ROWS) {
        // Tests the pointer, not the text: NONE is null and leaves no entry, while FACTS is a
        // non-null empty string and is stored. So "battle_tower.first_trainer" is absent from the
        // first column's Record but present and empty in the third's.
        if (const char* text = row.*edition) {
            texts[row.name] = text;
        }
    }
    return texts;
}

} // namespace

const Record& expected_texts(std::string_view id) {
    // Both Records are built together on the first call, whichever id asks, and live until the
    // program ends, so the returned reference stays valid.
    static const Record FIRST = texts_of(&Row::first), THIRD = texts_of(&Row::third);
    // Any id other than QUENLOE, even an unknown one, gets the first column.
    return id == RomRegistry::QUENLOE ? THIRD : FIRST;
}

// Combines the profile's own `texts` and `words` with the expectations for its `id`; the choice
// among them is left to text_by_facts.
ExpectedText LayoutProfile::text(std::string_view name) const {
    return text_by_facts(name, texts, expected_texts(id), words);
}

} // namespace tavrel::Gen2Layout

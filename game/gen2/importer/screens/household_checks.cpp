/*
 * Checks the tables of the household screens before an import relies on them: ratings, PC menus,
 * decorations, mom's purchases, the Glyvane words and the Odd Eggs. Most checks call the reader
 * that the manifest uses and then judge what it returned, where an empty list or record means that
 * the data did not read. They test bounds or sizes first and contents afterwards, because the
 * later tests index into what the earlier ones have established. The first violation ends a check
 * with a refusal that says what was found; an empty Result means that it passed.
 */
#include <set>

#include "game/core/text.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/gen2/layout/world/services.h"
#include "game/gen2/script/script_opcodes.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Takes the larger of the two sizes so that one call serves both the PC's "rows", which are a
// record, and its "lists", which are a list.
std::size_t size_of(const Record& record, std::string_view key) {
    return std::max(list_of(record, key).size(), record_of(record, key).size());
}

// Decorations: the kinds end with the big dolls. Of each pair of actions the odd one sets a thing
// up and the even one puts it away.
constexpr int LAST_DECORATION_TYPE = 6;
constexpr int LAST_DECORATION_ACTION = 14;
// True for 1, 3, 5 and so on up to 13; false for 2, for 14, and for 0 or 15, which lie outside the
// pairs.
constexpr bool sets_up(std::int64_t action) {
    return action >= 1 && action <= LAST_DECORATION_ACTION && action % 2 == 1;
}

/// What mom buys: an item or a doll.
constexpr int KIND_ITEM = 1, KIND_DOLL = 2;
// A writetext takes three bytes, so the four opcodes of a script stand at +0, +3, +6 and +9.
constexpr int MOM_SCRIPT_TEXTS = 4, WRITETEXT_BYTES = 3;

/// The parts of a stored creature that an egg must have in common with the others.
constexpr std::size_t MON_SPECIES = 0, MON_LEVEL = 31, MON_NICKNAME = 48;

} // namespace

// The bounds test has to come first, since the loop reads the rows directly.
Result verify_hollick_ratings(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.hollick_ratings, HOLLICK_RATING_COUNT * HOLLICK_RATING_SIZE)) {
        return Result::refusal("The Hollick rating table is outside the cartridge.");
    }
    // Starting below zero lets the first threshold be 0.
    int previous = -1;
    for (int i = 0; i < HOLLICK_RATING_COUNT; ++i) {
        const int threshold = rom.u8(hollick_rating_offset(layout, i));
        // The thresholds must rise strictly: after a 9, another 9 is refused as well as an 8.
        if (threshold <= previous) {
            return Result::refusal(format_text(
                "Hollick rating %d's threshold %d does not follow %d.", i, threshold, previous));
        }
        previous = threshold;
    }
    // After the loop this is the last row's threshold. Rising values alone would also fit a table
    // that is cut off or shifted, so the end must match too.
    if (previous != HOLLICK_RATING_LAST_THRESHOLD) {
        return Result::refusal(format_text("The last Hollick rating stops at %d, not %d.", previous,
                                           HOLLICK_RATING_LAST_THRESHOLD));
    }
    // Only the texts reached through the named stubs are gathered here; the texts of the rating
    // rows are not part of this test.
    Record texts;
    for (const NamedDistance& text : HOLLICK_TEXT_STUBS) {
        texts[text.name] = read_hollick_text(rom, hollick_text_stub_offset(rom, layout, text.name));
    }
    return check_all_read(texts, "Hollick's");
}

Result verify_vellcenter_pc(const RomFile& rom, const LayoutProfile& layout) {
    const Value read = read_vellcenter_pc(rom, layout);
    const Record& pc = as_record(read);
    // The reader returns no rows at all if their block leaves the cartridge, so comparing the
    // number covers that case.
    if (size_of(pc, "rows") != VELLCENTER_PC_ROWS.size()) {
        return Result::refusal("The Mirelk Center PC's rows are outside the cartridge.");
    }
    // read_pc_lists gives all lists or none, so one malformed list shows up here as a size of 0.
    if (size_of(pc, "lists") != VELLCENTER_PC_LISTS ||
        size_of(pc, "players_rows") != VELLCENTER_PC_PLAYERS_ROWS.size() ||
        size_of(pc, "players_lists") != VELLCENTER_PC_PLAYERS_LISTS) {
        return Result::refusal("The Mirelk Center PC's menu tables did not read.");
    }
    // The rows are decoded one behind another, so the last one lands on its expected words only if
    // the rows before it ended where they should.
    const std::string last = text_of(record_of(pc, "rows"), VELLCENTER_PC_ROWS.back());
    if (const ExpectedText expected = layout.text("vellcenter_pc.last_row"); last != expected) {
        return Result::refusal(format_text("The Mirelk Center PC's last row is \"%s\", not \"%s\".",
                                           last.c_str(), expected.c_str()));
    }
    return check_all_read(record_of(pc, "texts"), "The Mirelk Center PC's");
}

// Attributes, names and ids are read separately and each may come back empty. The ids are judged
// last because they point into the attribute rows.
Result verify_decorations(const RomFile& rom, const LayoutProfile& layout) {
    const Value read = read_decorations(rom, layout);
    const List& rows = list_of(as_record(read), "attributes");
    const List& names = list_of(as_record(read), "names");
    const List& ids = list_of(as_record(read), "ids");
    if (rows.empty()) {
        return Result::refusal("The decoration attributes are outside the cartridge.");
    }
    for (const Value& row : rows) {
        const int type = small_int_of(as_record(row), "type");
        if (type < 1 || type > LAST_DECORATION_TYPE) {
            return Result::refusal(format_text("A decoration row carries type %d.", type));
        }
    }
    if (names.size() != DECORATION_NAME_COUNT) {
        return Result::refusal("The decoration names are outside the cartridge.");
    }
    // The search finds nothing in an empty name and in one made of spaces alone, so both are
    // refused.
    for (const Value& name : names) {
        if (as_text(name).find_first_not_of(' ') == std::string::npos) {
            return Result::refusal("A decoration name did not decode.");
        }
    }
    // The size test above makes these two lookups valid. The index is raised as the name is
    // fetched, so the message counts from 1: the first name is reported as "Decoration name 1".
    for (int i = 0; const char* fact : {"decorations.first_name", "decorations.second_name"}) {
        const ExpectedText expected = layout.text(fact);
        const std::string name = as_text(names[i++]);
        if (name != expected) {
            return Result::refusal(format_text("Decoration name %d is \"%s\", not \"%s\".", i,
                                               name.c_str(), expected.c_str()));
        }
    }
    if (ids.empty()) {
        return Result::refusal("The decoration ids are outside the cartridge.");
    }
    // The attribute reader returns all DECORATION_COUNT rows or none, and none was refused above.
    // An id below that count therefore has a row, and the range test must stay ahead of the
    // lookup.
    for (const Value& entry : ids) {
        const int id = as_small_int(entry);
        if (id >= DECORATION_COUNT) {
            return Result::refusal(format_text("A decoration id names row %d.", id));
        }
        // An id has to lead to the odd action of a pair. A row with action 4 would put something
        // away and is refused.
        if (!sets_up(int_of(as_record(value_at(rows, id)), "action"))) {
            return Result::refusal(format_text("Decoration id %d is not a set-up row.", id));
        }
    }
    return {};
}

// Looks at two things: the block's two scripts, read straight from the cartridge, and the purchase
// rows that the reader split into two sets.
Result verify_mom_phone(const RomFile& rom, const LayoutProfile& layout) {
    const Value read = read_mom_phone(rom, layout);
    if (as_record(read).empty()) {
        return Result::refusal("Mom's phone block is outside the cartridge.");
    }
    // The item script opens the block and the doll script follows at its own distance. Only the
    // opcodes are compared, not the text pointers behind them.
    for (const int script : {0, MOM_DOLL_SCRIPT_AT}) {
        for (int i = 0; i < MOM_SCRIPT_TEXTS; ++i) {
            if (rom.u8(layout.mom_phone + script + i * WRITETEXT_BYTES) !=
                Gen2WorldScript::WRITETEXT) {
                return Result::refusal(
                    format_text("Mom's script at +%d is not four writetexts.", script));
            }
        }
    }
    // Only the second set must have strictly rising triggers, and its first may be 0. The first
    // set is not tested for order.
    std::int64_t previous = -1;
    for (const Value& row : list_of(as_record(read), "items_2")) {
        const std::int64_t trigger = int_of(as_record(row), "trigger");
        if (trigger <= previous) {
            return Result::refusal("Mom's ladder does not climb.");
        }
        previous = trigger;
    }
    // The kind is tested in both sets, since a row must name either an item or a doll.
    for (const char* set : {"items_1", "items_2"}) {
        for (const Value& row : list_of(as_record(read), set)) {
            const int kind = small_int_of(as_record(row), "kind");
            if (kind != KIND_ITEM && kind != KIND_DOLL) {
                return Result::refusal(format_text("A momitem row carries kind %d.", kind));
            }
        }
    }
    return {};
}

// The reader empties its list at the first bad letter or empty word, so the size test below stands
// for a clean decoding of all forms.
Result verify_glyvane_words(const RomFile& rom, const LayoutProfile& layout) {
    const Value read = read_glyvane_words(rom, layout);
    const List& words = as_list(read);
    if (words.size() != GLYVANE_FORMS) {
        return Result::refusal("The Glyvane words did not decode.");
    }
    // The reader starts at entry 1, so the leading entry is examined only here: entries 0 and 1
    // must point to the same word.
    const int first = glyvane_word_offset(rom, layout, 0);
    if (first != glyvane_word_offset(rom, layout, 1)) {
        return Result::refusal("The Glyvane word table does not open on form A twice.");
    }
    // The first word must begin right behind the last pointer, which ties the pointers to the
    // table's own position and length.
    if (first != layout.glyvane_words + GLYVANE_WORD_ENTRIES * GLYVANE_WORD_POINTER_SIZE) {
        return Result::refusal("The Glyvane words do not follow their own table.");
    }
    // Form 0 must begin with A, form 1 with B, form 2 with C. Taking the first letter is valid
    // because the reader does not return empty words.
    for (int form = 0; form < GLYVANE_FORMS; ++form) {
        const std::string word = as_text(value_at(words, form));
        if (word[0] != 'A' + form) {
            return Result::refusal(format_text(
                "Glyvane word %d is \"%s\", which is not its own letter.", form, word.c_str()));
        }
    }
    return {};
}

Result verify_glyvane_walls(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.glyvane_walls < 0) {
        return {}; // the first two editions have none
    }
    const Value read = read_glyvane_walls(rom, layout);
    const List& words = as_list(read);
    if (words.size() != GLYVANE_WALL_COUNT) {
        return Result::refusal("The Glyvane wall words did not decode.");
    }
    // The size test above comes first because this indexes the list directly.
    const std::string first = as_text(words[GLYVANEWORDS_ESCAPE]);
    const ExpectedText expected = layout.text("glyvane_walls.first_word");
    if (first != expected) {
        return Result::refusal(format_text("The first Glyvane wall reads \"%s\", not \"%s\".",
                                           first.c_str(), expected.c_str()));
    }
    // The insertion reports false if the word is already in the set, so the second of two equal
    // words is the one that is refused.
    std::set<std::string> seen;
    for (const Value& word : words) {
        if (!seen.insert(as_text(word)).second) {
            return Result::refusal("Two Glyvane walls read \"" + as_text(word) + "\".");
        }
    }
    return {};
}

Result verify_odd_eggs(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.odd_eggs < 0) {
        return {}; // the first two editions have none
    }
    const Value read = read_odd_eggs(rom, layout);
    const List& eggs = as_list(read);
    if (eggs.empty()) {
        return Result::refusal("The Odd Egg table is outside the ROM.");
    }
    // The same nickname is expected of all eggs, so it is fetched once before the loop.
    const ExpectedText expected = layout.text("odd_eggs.nickname");
    // The stored probabilities are running totals, so they must rise strictly and the first must
    // be at least 1.
    int previous = 0;
    for (int egg = 0; egg < static_cast<int>(eggs.size()); ++egg) {
        const int probability = small_int_of(as_record(value_at(eggs, egg)), "probability");
        if (probability <= previous) {
            return Result::refusal(
                format_text("Odd Egg %d's probability %d does not rise.", egg, probability));
        }
        previous = probability;

        // Reads the creature from the cartridge and not from the row's "bytes". The view lies in
        // bounds because the reader returns rows only if the whole table does.
        const ByteView mon = rom.view(
            layout.odd_eggs + ODD_EGG_MONS_OFFSET + egg * NICKNAMED_MON_BYTES, NICKNAMED_MON_BYTES);
        if (mon[MON_SPECIES] < 1 || mon[MON_SPECIES] > SPECIES_COUNT) {
            return Result::refusal(format_text("Odd Egg %d names no species.", egg));
        }
        if (mon[MON_LEVEL] != ODD_EGG_LEVEL) {
            return Result::refusal(
                format_text("Odd Egg %d is level %d, not %d.", egg, mon[MON_LEVEL], ODD_EGG_LEVEL));
        }
        // The nickname fills the rest of the creature's bytes, so the limit is what remains behind
        // MON_NICKNAME and decoding cannot run into the next egg.
        const std::string nickname = Gen2Text::decode(
            mon, MON_NICKNAME, NICKNAMED_MON_BYTES - static_cast<int>(MON_NICKNAME), rom.words());
        if (nickname != expected) {
            return Result::refusal(format_text("Odd Egg %d is nicknamed \"%s\", not \"%s\".", egg,
                                               nickname.c_str(), expected.c_str()));
        }
    }
    // The last running total has to reach the full range, or some draws would belong to no egg.
    if (previous != ODD_EGG_PROBABILITY_TOTAL) {
        return Result::refusal(
            format_text("The Odd Egg probabilities close on %d, not $ffff.", previous));
    }
    return {};
}

} // namespace tavrel::Gen2Import

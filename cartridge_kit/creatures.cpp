/*
 * Reads creatures.txt into a list sorted by number, and offers one plain creature with fixed
 * values. read_creatures() checks the first line of each creature and hands the lines below it to
 * read_line() one by one, which passes texts, lessons and changes on to helpers. These return
 * false for what they cannot read, and read_creatures() turns that into a complaint about the
 * line. A bad first line drops the whole creature, while a bad line below leaves it in the list.
 */
#include "cartridge_kit/creatures.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t NAME_CELLS = 10, KIND_CELLS = 10, PAGE_CELLS = 18, PAGE_LINES = 3;

using Words = std::vector<std::string_view>;

/// "HEDGEROW at 16", "DREAMRAM happy by night", "PUNCHEON strong at 20", "DREAMRAM with
/// MOON_PEBBLE".
bool read_change(const Words& words, Creature& creature) {
    if (words.size() < 3) {
        return false;
    }
    // Word 0 is "becomes", word 1 the new name and word 2 the way; the last two words add the
    // detail. "becomes PUNCHEON strong at 20" stays "strong" and gets level 20, while in "becomes
    // HEDGEROW at 16" the "at" is also word 2, so the way is "level".
    const std::string_view before_last = words[words.size() - 2];
    Creature::Change change{std::string(words[1]),
                            std::string(words[2] == "at" ? "level" : words[2])};
    if (before_last == "with") {
        change.how = "item";
        change.item = words.back();
    } else if (before_last == "at") {
        change.level = number_word(words.back());
    } else if (before_last == "by") {
        change.time = words.back();
    }
    creature.changes.push_back(std::move(change));
    return true;
}

// An empty line begins the next page, and the lines of one page are joined by line breaks. A page
// takes at most 3 lines of 18 characters, and both pages need some text.
bool read_pages(const Statement& statement, Creature& creature) {
    std::size_t page = 0, lines = 0;
    for (const SourceLine& line : statement.below) {
        if (line.text.empty()) {
            ++page;
            lines = 0;
            continue;
        }
        if (page == creature.pages.size() || ++lines > PAGE_LINES ||
            character_count(line.text) > PAGE_CELLS) {
            return false;
        }
        creature.pages[page] += (lines > 1 ? "\n" : "") + line.text;
    }
    return !creature.pages[0].empty() && !creature.pages[1].empty();
}

// A lesson is a number from 1 on and one word. Other text fails as -1, and the lessons above a bad
// line are kept.
bool read_lessons(const Statement& statement, Creature& creature) {
    for (const SourceLine& line : statement.below) {
        const Words words = words_of(line.text);
        if (words.size() != 2 || number_word(words[0]) < 1) {
            return false;
        }
        creature.lessons.push_back({number_word(words[0]), std::string(words[1])});
    }
    return true;
}

/// A line below a creature, with exactly one digit behind the point of its weight.
bool read_line(const Statement& statement, Creature& creature) {
    const Words words = words_of(statement);
    const std::string_view what = words[0];
    const std::size_t values = words.size() - 1;
    if (what == "text") {
        return read_pages(statement, creature);
    }
    if (what == "learns") {
        return read_lessons(statement, creature);
    }
    if (what == "kind" && values > 0) {
        // Takes the rest of the line instead of one word, so a kind may contain spaces.
        creature.kind = trimmed(statement.text.substr(what.size()));
        return creature.kind.size() <= KIND_CELLS;
    } else if (what == "cry" && values == 1) {
        creature.cry = words[1];
    } else if (what == "size" && values == 3) {
        creature.feet = number_word(words[1]);
        creature.inches = number_word(words[2]);
        std::string pounds(words[3]);
        // Without its point, "15.0" reads as 150 tenths.
        std::erase(pounds, '.');
        creature.tenths = number_word(pounds);
    } else if (what == "stats" && values == creature.stats.size()) {
        std::transform(words.begin() + 1, words.end(), creature.stats.begin(), number_word);
    } else if (what == "caught" && values == 1) {
        creature.catch_rate = number_word(words[1]);
    } else if (what == "picture" && values == 1) {
        creature.picture_tiles = number_word(words[1]);
    } else if (what == "colours" && values == creature.colours.size()) {
        std::transform(words.begin() + 1, words.end(), creature.colours.begin(), colour_word);
    } else if (what == "becomes" && values > 0) {
        return read_change(words, creature);
    } else {
        return false;
    }
    return true;
}

} // namespace

std::vector<Creature> read_creatures(KitCartridge& kit) {
    const auto complain = [&kit](const Statement& statement, const char* what) {
        kit.complain("creatures.txt", statement.line, what);
    };
    std::vector<Creature> creatures;
    const std::vector<SourceLine> lines = kit.country("creatures.txt");
    for (const Statement& statement : statements_of(lines)) {
        const Words words = words_of(statement);
        Creature creature;
        // With a single type, the last word is words[3] itself, so both entries become the same:
        // "normal" alone gives 0 and 0.
        if (words[0] != "creature" || words.size() < 4 || words.size() > 5 ||
            words[1].size() > NAME_CELLS || number_word(words[2]) < 1 || !type_word(words[3]) ||
            !type_word(words.back())) {
            complain(statement, "A creature has a name, a number and one or two types.");
            continue;
        }
        creature.name = words[1];
        creature.number = number_word(words[2]);
        creature.types = {*type_word(words[3]), *type_word(words.back())};
        for (const Statement& line : statements_of(statement.below)) {
            if (!read_line(line, creature)) {
                complain(line, "This says nothing about a creature.");
            }
        }
        creatures.push_back(std::move(creature));
    }
    // The file may tell its creatures in any order. Two with the same number both stay, in no
    // promised order, as this sort is not stable.
    std::ranges::sort(creatures, {}, &Creature::number);
    return creatures;
}

// Built at the first call and shared by all later ones, so callers may keep the reference while
// the program runs.
const Creature& plain_creature() {
    static const Creature PLAIN = [] {
        Creature mote;
        mote.name = "MOTE";
        mote.kind = "DUST";
        mote.tenths = 1;
        mote.inches = 1;
        mote.stats.fill(40);
        mote.colours = {Color{0.8F, 0.8F, 0.8F}, Color{0.4F, 0.4F, 0.4F}, Color{0.8F, 0.8F, 0.6F},
                        Color{0.4F, 0.4F, 0.3F}};
        mote.pages = {"A speck, dancing\nin the sunlight.", "Nobody has caught\none yet."};
        return mote;
    }();
    return PLAIN;
}

} // namespace tavrel

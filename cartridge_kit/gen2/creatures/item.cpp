/*
 * Reads items.txt into an ItemBook and writes from it the names, attributes, cures, healing
 * amounts and descriptions of items. The book has a complete entry for each number: a default
 * oddment, what the file says, or a machine that the constructor adds last. Reading also registers
 * the names with the kit, so write_items must build the book before it looks any up. The tables
 * then come from one pass in the order of the numbers.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/creatures/descriptions.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// Items are numbered from 1 to ITEMS, while the array starts at 0.
constexpr int ITEMS = 255;
constexpr std::size_t NAME_LETTERS = 12;

/// What can be done with a kind of item, as items.txt calls it.
struct Kind {
    std::string_view word;
    int pocket;
    int forbidden; ///< 64: to register it, 128: to throw it away
    // Both are packed into one byte, four bits each, so neither may exceed 15.
    int field, battle;
};
constexpr int ITEM_POCKET = 1, KEY_POCKET = 2, BALL_POCKET = 3, MACHINE_POCKET = 4;
constexpr int AT_ONCE = 4, ON_ONE = 5, OUTSIDE = 6;
constexpr Kind KINDS[] = {
    {"thing", ITEM_POCKET, 64, 0, 0},
    {"medicine", ITEM_POCKET, 64, ON_ONE, ON_ONE},
    {"treat", ITEM_POCKET, 64, ON_ONE, 0},
    {"booster", ITEM_POCKET, 64, 0, AT_ONCE},
    {"handy", ITEM_POCKET, 64, AT_ONCE, 0},
    {"outing", ITEM_POCKET, 64, OUTSIDE, 0},
    {"ball", BALL_POCKET, 64, 0, OUTSIDE},
    {"mail", ITEM_POCKET, 64, 0, 0},
    {"key", KEY_POCKET, 128 + 64, 0, 0},
    {"tool", KEY_POCKET, 128, OUTSIDE, 0},
    {"case", KEY_POCKET, 128 + 64, AT_ONCE, 0},
    {"TM", MACHINE_POCKET, 64, ON_ONE, 0},
    {"HM", MACHINE_POCKET, 128 + 64, ON_ONE, 0},
};
// Items that no line describes point here, so "thing" has to stay first among the kinds.
const Kind& THING = KINDS[0];

struct Word {
    std::string_view word;
    int number;
};

/// What an item does for whoever holds it.
constexpr Word HELD[] = {
    {"berry", 1},
    {"leftovers", 3},
    {"restores_uses", 6},
    {"no_guests", 8},
    {"cures_poison", 10},
    {"cures_freeze", 11},
    {"cures_burn", 12},
    {"cures_sleep", 13},
    {"cures_all", 15},
    {"cures_paralysis", 14},
    {"cures_confusion", 16},
    {"normal", 50},
    {"fighting", 51},
    {"flying", 52},
    {"poison", 53},
    {"ground", 54},
    {"rock", 55},
    {"bug", 56},
    {"ghost", 57},
    {"fire", 58},
    {"water", 59},
    {"grass", 60},
    {"electric", 61},
    {"psychic", 62},
    {"ice", 63},
    {"dragon", 64},
    {"dark", 65},
    {"steel", 66},
    {"critical", 73},
    {"first_move", 74},
    {"flinch", 75},
    {"prize", 76},
    {"hard_to_see", 77},
    {"last_stand", 79},
};

// Each condition is a bit of its own, except for sleep, which covers the lowest three, and "all",
// which covers all eight.
constexpr Word CONDITIONS[] = {{"sleep", 7},   {"poison", 8},     {"burn", 16},
                               {"freeze", 32}, {"paralysis", 64}, {"all", 255}};

// ALL_HP does not fit into a byte, so healing amounts are written as words.
constexpr int NO_PARAMETER = 255, ALL_HP = 999;

struct Item {
    std::string name = "ODDMENT", description = "Nobody knows what\nit is for.";
    const Kind* kind = &THING;
    int price = 0, held = 0, parameter = NO_PARAMETER;
    // 0 keeps the item out of the table of cures or of healing amounts.
    int cures = 0, heals = 0;
};

class ItemBook {
public:
    explicit ItemBook(Gen2Kit& kit) : kit_(kit) {
        const std::vector<SourceLine> lines = kit.country("items.txt");
        for (const Statement& statement : statements_of(lines)) {
            // A fault ends only its own statement; the others are still read.
            if (const char* fault = read(statement)) {
                kit.complain("items.txt", statement.line, fault);
            }
        }
        // Two numbers among the TMs are no machines.
        for (int number = 191, machine = 1; machine <= 50; ++number) {
            // The machine counts on only when a number is used: 194 is TM04, 195 is passed over
            // and 196 is TM05. Fifty machines and two gaps end at 242, right before the HMs.
            if (number != 195 && number != 220) {
                add_machine(number, "TM", machine++);
            }
        }
        for (int machine = 1; machine <= 7; ++machine) {
            add_machine(242 + machine, "HM", machine);
        }
    }

    std::array<Item, ITEMS> items;

private:
    // Nothing is checked here, so read tests the range first. 0 would wrap round to a huge index.
    Item& at(int number) { return items[static_cast<std::size_t>(number) - 1]; }

    void add_machine(int number, const char* kind, int machine) {
        const std::string name = format_text("%s%02d", kind, machine);
        // This replaces the whole entry, even one that the file gave this number. The kind is
        // compared as a string_view because two plain pointers would compare addresses.
        at(number) = {name, "Teaches a move.", std::ranges::find(KINDS, kind, &Kind::word),
                      kind == std::string_view("TM") ? 3000 : 0};
        kit_.names.add("item", name, number);
    }

    // Returns what is wrong, or null if nothing is. The constructor adds the line.
    const char* read(const Statement& statement) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "item" || words.size() < 5) {
            return "An item has a name, a number, a price and a kind.";
        }
        const int number = number_word(words[2]);
        const auto* kind = std::ranges::find(KINDS, words[4], &Kind::word);
        if (words[1].size() > NAME_LETTERS || number < 1 || number > ITEMS ||
            kind == std::end(KINDS)) {
            return "This name, number or kind cannot be.";
        }
        Item& item = at(number);
        // The fields not named here fall back to their defaults, so nothing of an earlier item
        // with this number remains.
        item = {name_word(words[1]), read_description(kit_, "items.txt", statement), kind,
                number_word(words[3])};
        // The word is registered as the file spells it, which is how write_items asks for
        // "TWO_SPOONS".
        kit_.names.add("item", std::string(words[1]), number);
        for (std::size_t i = 5; i + 1 < words.size(); i += 2) {
            const std::string_view what = words[i], value = words[i + 1];
            // Both lists are searched whatever the first word is; the branches below use only the
            // result that belongs to it.
            const auto* held = std::ranges::find(HELD, value, &Word::word);
            const auto* condition = std::ranges::find(CONDITIONS, value, &Word::word);
            if (what == "heals") {
                item.heals = value == "all" ? ALL_HP : number_word(value);
            } else if (what == "cures" && condition != std::end(CONDITIONS)) {
                item.cures = condition->number;
            } else if (what == "held" && held != std::end(HELD)) {
                item.held = held->number;
                // Whoever is held for something has 0 as parameter instead of NO_PARAMETER, unless
                // a number follows.
                item.parameter = 0;
                // The number is optional, so the word after the pair is tried. "held fire 10" sets
                // 58 and 10 and takes three words; in "held fire heals 20" the third word is no
                // number and starts the next pair.
                if (i + 2 < words.size() && number_word(words[i + 2]) >= 0) {
                    item.parameter = number_word(words[i + 2]);
                    ++i;
                }
            } else {
                return "No item can do that.";
            }
        }
        return nullptr;
    }

    Gen2Kit& kit_;
};

} // namespace

void write_items(Gen2Kit& kit) {
    const ItemBook book(kit);
    kit.expect_text("first_item", book.items[0].name);
    kit.expect_text("fourth_item", book.items[3].name);

    // An item the country lacks leaves 0 here.
    kit.layout.named_items.exp_share = kit.names.find("item", "TWO_SPOONS").value_or(0);
    kit.layout.named_items.no_evolution = kit.names.find("item", "STILL_STONE").value_or(0);

    KitBlock names, attributes, cures, amounts;
    std::vector<std::string> descriptions;
    // The number runs along with the array, one ahead of the index.
    for (int number = 1; const Item& item : book.items) {
        const Kind& kind = *item.kind;
        names.add(kit.string(item.name));
        attributes.add_word(item.price);
        // With the price this makes seven bytes. The last one has the use outside in its upper
        // half: medicine gives 5 << 4 | 5 = 0x55, a ball 0x06, a tool 0x60.
        attributes.add({item.held, item.parameter, kind.forbidden, kind.pocket,
                        kind.field << 4 | kind.battle});
        if (item.cures > 0) {
            // Only some items have an entry in these two lists, so each entry starts with the
            // item's number.
            cures.add({number, 0, item.cures});
        }
        if (item.heals > 0) {
            amounts.add(number);
            amounts.add_word(item.heals);
        }
        descriptions.push_back(item.description);
        ++number;
    }
    // The lists vary in length and therefore need an end mark.
    cures.add(255);
    amounts.add(255);
    kit.place("@item_names", std::move(names));
    kit.place("@item_attributes", std::move(attributes));
    kit.place("@item_status_actions", std::move(cures));
    kit.place("@item_healing_hp", std::move(amounts));
    kit.place("@item_descriptions", description_table(kit, "items", descriptions));
}

} // namespace tavrel

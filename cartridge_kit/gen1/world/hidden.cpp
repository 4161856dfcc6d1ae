/*
 * Writes the tables that tell what happens at cells with hidden things: for each map that has
 * some, a list of cells with the routine to call, and besides that the coordinates of items and
 * coins. Signs are sorted by their item or script, while computers come from the look of the map.
 * The routine for computers and the table of cans are blocks of their own, placed first. The other
 * blocks grow side by side while the maps are gone through, and are closed and placed at the end.
 */
#include <algorithm>

#include "cartridge_kit/gen1/world/first_world.h"
#include "game/core/text.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/script/opcodes.h"

namespace tavrel {

namespace {

constexpr int END = Gen1Layout::HIDDEN_EVENT_END;
constexpr std::string_view COMPUTER = "hidden.computer";
constexpr std::string_view SLOT_MACHINE = "machine", BIN = "bin", STATUE = "statue",
                           COINS = "coins"; ///< what signs on them say
constexpr int TWENTY_COINS = 79;

/// Signs called like these show a menu that explains something.
constexpr std::pair<std::string_view, std::string_view> MENUS[] = {
    {"leaflet", "hidden.@link_cable_help"},
    {"blackboard", "hidden.@school_blackboard"},
    {"friends", "hidden.@tobrixs_mirelk_list"}};

/// Whoever looks at a computer uses it.
void write_computer(Gen1Kit& kit) {
    // Ends with a jump, not a call, so print_text returns straight to whoever called the routine.
    // The label marks what lies behind the jump, which is data: a text of a single command.
    KitBlock routine;
    routine.add(Gen1Layout::SCRIPT_LD_HL);
    routine.add_near("hidden.computer.text");
    routine.add(Gen1Layout::SCRIPT_JP);
    routine.add_word(kit.layout.print_text);
    routine.mark("hidden.computer.text");
    routine.add(Gen1Layout::TEXT_SCRIPT_VELLCENTER_PC);
    kit.place(std::string(COMPUTER), std::move(routine));
}

/// Cans and their neighbours, of which one holds the second switch. No can has more than four. The
/// third edition draws two of them at once; the others now and then look 255 bytes too far, where
/// one more neighbour stands.
void write_cans(Gen1Kit& kit) {
    using namespace Gen1Layout;
    // Cans are numbered row by row, five to a row: can 7 stands in column 2 of row 1, with can 2
    // above it, 6 to its left and 8 to its right. Neighbours beyond an edge are dropped by add().
    constexpr int ACROSS = 5, DOWN = TRASH_CANS / ACROSS;
    constexpr std::size_t TOO_FAR = 256;
    const int row_size = kit.third() ? TRASH_ROW_SIZE_OSTRIN : TRASH_ROW_SIZE;
    const int tail = kit.third() ? TRASH_TABLE_TAIL_OSTRIN : TRASH_TABLE_TAIL;
    Bytes cans(static_cast<std::size_t>(TRASH_CANS * row_size + tail));
    for (int can = 0; can < TRASH_CANS; ++can) {
        const int x = can % ACROSS, y = can / ACROSS;
        Bytes neighbours;
        const auto add = [&](int column, int row) {
            if (column >= 0 && column < ACROSS && row >= 0 && row < DOWN) {
                neighbours.push_back(static_cast<std::uint8_t>(row * ACROSS + column));
            }
        };
        add(x, y - 1);
        add(x - 1, y);
        add(x + 1, y);
        add(x, y + 1);
        std::size_t at = static_cast<std::size_t>(can * row_size);
        if (!kit.third()) {
            // The first neighbour stands one byte behind the count, and 255 bytes further makes
            // 256 from the start of the row. This has to be written while the index still points
            // to that start.
            cans[at + TOO_FAR] = neighbours.back();
        }
        cans[at++] = static_cast<std::uint8_t>(neighbours.size());
        for (std::size_t i = 0; i < neighbours.size(); ++i) {
            cans[at++] = neighbours[i];
            if (kit.third()) {
                // The partner is the next neighbour in the list, and the last one gets the first:
                // 2, 6 and 8 become 2 6, 6 8 and 8 2.
                cans[at++] = neighbours[(i + 1) % neighbours.size()];
            }
        }
    }
    KitBlock table;
    table.add(cans);
    kit.place("@gym_trash_cans", std::move(table));
}

} // namespace

void write_hidden_things(Gen1Kit& kit, const FirstCountry& country, const FirstLooks& looks) {
    write_computer(kit);
    write_cans(kit);
    KitBlock maps, pointers, lists, items, coins;
    for (const FirstMap& first : country.maps()) {
        const KitMap& map = first.map;
        KitBlock things;
        int bins = 0;
        for (const KitMap::Sign& sign : map.signs) {
            // An entry is y, x, a value for the routine, and the routine. The item is asked first,
            // so a sign that has one is not judged by its script. A sign that fits no case adds
            // nothing.
            if (!sign.item.empty()) {
                const auto item = kit.names.find("item", sign.item);
                if (!item) {
                    kit.complain("places/" + map.file + ".txt", map.line,
                                 "There is no item " + sign.item + ".");
                }
                // After the complaint an unknown item still gets an entry, with 0 as its number.
                things.add({sign.y, sign.x, item.value_or(0)});
                things.add_far("@hidden_items");
                items.add({map.number, sign.y, sign.x});
            } else if (sign.script.ends_with(SLOT_MACHINE)) {
                things.add({sign.y, sign.x, 0});
                things.add_far("@start_slot_machine");
            } else if (sign.script == BIN) {
                // Bins count from 0 on each map in the order of its signs, so changing that order
                // changes their numbers.
                things.add({sign.y, sign.x, bins++});
                things.add_far("@gym_trash");
            } else if (sign.script == STATUE) {
                things.add({sign.y, sign.x, 0});
                things.add_far("@gym_statues");
            } else if (sign.script == COINS) {
                things.add({sign.y, sign.x, TWENTY_COINS});
                things.add_far("@hidden_coins");
                coins.add({map.number, sign.y, sign.x});
            } else if (const auto* menu =
                           std::ranges::find(MENUS, sign.script,
                                             &std::pair<std::string_view, std::string_view>::first);
                       menu != std::end(MENUS)) {
                things.add({sign.y, sign.x, 0});
                things.add_far(std::string(menu->second));
            }
        }
        // A map without a look counts as one without computers.
        const auto look = looks.find(map.name);
        for (const auto& [x, y] :
             look == looks.end() ? std::vector<Point>() : look->second.computers) {
            things.add({y, x, 0});
            things.add_far(std::string(COMPUTER));
        }
        // Such a map gets neither number nor pointer, which keeps the two in step.
        if (things.size() == 0) {
            continue;
        }
        const std::string label = "hidden." + map.name;
        // On the third edition the pointer follows its number directly. Otherwise numbers and
        // pointers are separate tables that must grow together, so that the third number belongs
        // to the third pointer.
        maps.add(map.number);
        (kit.third() ? maps : pointers).add_near(label);
        lists.mark(label);
        lists.add(things);
        lists.add(END);
    }
    // Closes the numbers before pointers or lists follow in the same block.
    maps.add(END);
    items.add(END);
    coins.add(END);
    if (!kit.third()) {
        maps.mark("@hidden_event_pointers");
        maps.add(pointers);
    }
    maps.add(lists);
    kit.place("@hidden_event_maps", std::move(maps));
    kit.place("@hidden_item_coords", std::move(items));
    kit.place("@hidden_coin_coords", std::move(coins));
}

} // namespace tavrel

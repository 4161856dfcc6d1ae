/*
 * Turns the item numbers from 1 to LAST_ITEM into records and keeps them under RomCache::ITEMS.
 * import_items builds one ItemReader, which reads the names and both lists of usable items once,
 * then asks it for each number in turn. Prices and key item flags are looked up in the dump item
 * by item, while menus in battle, heal amounts and status masks come from fixed tables and rules.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen1/importer/creatures/creature_reader.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/layout/shared_content.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;
using SharedContent::ITEM_ATTRIBUTE_CANT_SELECT, SharedContent::ITEM_ATTRIBUTE_CANT_TOSS,
    SharedContent::ITEMMENU_CLOSE, SharedContent::ITEMMENU_CURRENT, SharedContent::ITEMMENU_NOUSE,
    SharedContent::ITEMMENU_PARTY;

// std::unique drops only equal neighbours, so the sort has to come first: 5, 3, 5 becomes 3, 5.
std::vector<int> read_usable_items(const RomFile& rom, int offset) {
    const Bytes listed = closed_list(rom, offset, USABLE_ITEMS_END, USABLE_ITEMS_MAX - 1);
    std::vector<int> items(listed.begin(), listed.end());
    std::ranges::sort(items);
    items.erase(std::unique(items.begin(), items.end()), items.end());
    return items;
}

namespace {

constexpr int LAST_ITEM = TM_FIRST_ITEM + TM_COUNT - 1;

/// Computes what the cartridge does not keep in one table.
class ItemReader {
public:
    // The reader holds references to the dump and the layout, so both must outlive it.
    ItemReader(const RomFile& rom, const LayoutProfile& layout)
        : rom_(rom),
          layout_(layout),
          names_(read_item_names(rom, layout)),
          for_party_(read_usable_items(rom, layout.usable_items_party)),
          closing_(read_usable_items(rom, layout.usable_items_close)) {}

    Record read(int item) const {
        Record row{{"number", item},
                   {"name", name(item)},
                   {"price", price(item)},
                   {"pocket", BAG_POCKET},
                   {"permissions", ITEM_ATTRIBUTE_CANT_SELECT +
                                       (is_key_item(item) ? ITEM_ATTRIBUTE_CANT_TOSS : 0)},
                   {"field_menu", field_menu(item)},
                   {"battle_menu", item_battle_menu(item)}};
        // An item outside the table gets no such field at all, so a missing heal_amount is not the
        // same as one of 0.
        if (has_key(ITEM_HEAL_AMOUNTS, item)) {
            row["heal_amount"] = value_for(ITEM_HEAL_AMOUNTS, item, 0);
        }
        if (has_key(ITEM_STATUS_MASKS, item)) {
            row["status_mask"] = value_for(ITEM_STATUS_MASKS, item, 0);
        }
        return row;
    }

private:
    // Machines are named by their number before the list is asked. Item 1 is entry 0 of the list,
    // and a place past its end gives an empty name.
    std::string name(int item) const {
        const auto place = static_cast<std::size_t>(item) - 1;
        return is_hm_item(item)        ? format_text("HM%02d", item - HM_FIRST_ITEM + 1)
               : is_tm_item(item)      ? format_text("TM%02d", machine_number(item))
               : place < names_.size() ? names_[place]
                                       : std::string();
    }

    int price(int item) const {
        // Two TMs share a byte, the first of them in its high half: if the table opens on $32,
        // TM01 costs 3 units and TM02 costs 2.
        if (is_tm_item(item)) {
            const int machine = item - TM_FIRST_ITEM;
            const int pair = rom_.u8(layout_.tm_prices + machine / 2);
            return (machine % 2 == 0 ? pair >> 4 : pair & 15) * MACHINE_PRICE_UNIT;
        }
        return item <= ITEM_COUNT
                   ? read_decimal(rom_, item_price_offset(layout_, item), ITEM_PRICE_SIZE)
                   : 0;
    }

    bool is_key_item(int item) const {
        // Flags hold one bit an item, lowest bit first: item 10 is bit 9, which is bit 1 of byte
        // 1. Numbers above ITEM_COUNT have no flag, so they are ruled out before the read.
        const int bit = item - 1;
        return is_hm_item(item) || (item <= ITEM_COUNT &&
                                    (rom_.u8(layout_.key_item_flags + bit / 8) >> bit % 8 & 1) > 0);
    }

    int field_menu(int item) const {
        // The first match wins: an item for battle only stays without a field menu even if a list
        // names it.
        if (lists(ITEM_BATTLE_ONLY, item)) {
            return ITEMMENU_NOUSE;
        }
        if (item == ITEM_BICYCLE || lists(closing_, item)) {
            return ITEMMENU_CLOSE;
        }
        return machine_number(item) > 0 || lists(for_party_, item) ? ITEMMENU_PARTY
                                                                   : ITEMMENU_CURRENT;
    }

    const RomFile& rom_;
    const LayoutProfile& layout_;
    std::vector<std::string> names_;
    std::vector<int> for_party_, closing_;
};

} // namespace

void import_items(Gen1Job& job) {
    const ItemReader reader(job.rom, job.layout);
    constexpr int NOBODY_PAYS = 100'000;
    List items;
    int dear = 0;
    for (int item = 1; item <= LAST_ITEM; ++item) {
        items.push_back(reader.read(item));
        dear += int_of(as_record(items.back()), "price") >= NOBODY_PAYS ? 1 : 0;
    }
    // Dear items are only reported; the list is kept either way.
    if (dear > 0) {
        job.wonder(format_text("%d items cost %d and more", dear, NOBODY_PAYS));
    }
    job.keep(RomCache::ITEMS, std::move(items));
}

} // namespace tavrel::Gen1Import

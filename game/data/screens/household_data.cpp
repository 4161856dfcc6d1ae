/*
 * Looks up short household tables in the manifest by fixed keys and hands out either the stored
 * list or record or one entry turned into text or a number. Nothing is kept between calls: each
 * method walks from the manifest down again. Where a flag chooses between two sibling keys, only
 * the chosen one is read, with no turn to the other.
 */
#include "game/data/screens/household_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

// The numbers run crosswise to the keys: set 0 reads "items_2" and any other value, not just 1,
// reads "items_1". Count and item both come through here, so they agree on the list.
const List& mom_items(const GameTables& tables, int set) {
    return list_of(record_of(tables.manifest(), "mom_phone"), set == 0 ? "items_2" : "items_1");
}

// The key picks one of three lists, "attributes", "ids" or "names", and each is indexed on its
// own. decoration_count() measures "attributes" alone, so it says nothing of how long the other
// two are.
const List& decorations(const GameTables& tables, std::string_view key) {
    return list_of(record_of(tables.manifest(), "decorations"), key);
}

} // namespace

std::string HouseholdData::hollick_pc_text(std::string_view name) const {
    return text_of(record_of(tables().manifest(), "hollick_ratings"), name);
}

const List& HouseholdData::hollick_ratings() const {
    return list_of(record_of(tables().manifest(), "hollick_ratings"), "ratings");
}

std::string HouseholdData::vellcenter_pc_row(std::string_view name, bool players) const {
    const Record& pc = record_of(tables().manifest(), "vellcenter_pc");
    return text_of(record_of(pc, players ? "players_rows" : "rows"), name);
}

// One inner list per stored entry in stored order, so a position in the result is the position in
// the manifest. The result is a fresh copy.
std::vector<std::vector<int>> HouseholdData::vellcenter_pc_lists(bool players) const {
    const Record& pc = record_of(tables().manifest(), "vellcenter_pc");
    std::vector<std::vector<int>> lists;
    for (const Value& entry : list_of(pc, players ? "players_lists" : "lists")) {
        lists.push_back(numbers_of(entry));
    }
    return lists;
}

std::string HouseholdData::vellcenter_pc_text(std::string_view name) const {
    return text_of(record_of(record_of(tables().manifest(), "vellcenter_pc"), "texts"), name);
}

int HouseholdData::decoration_count() const {
    return static_cast<int>(decorations(tables(), "attributes").size());
}

const Record& HouseholdData::decoration(int decoration) const {
    return record_at(decorations(tables(), "attributes"), decoration);
}

// The index is a place in "ids", and the number found there is the answer. It is not a decoration
// number as decoration() takes.
int HouseholdData::decoration_id_for_flag(int index) const {
    return as_small_int(value_at(decorations(tables(), "ids"), index));
}

std::string HouseholdData::decoration_name_part(int index) const {
    return as_text(value_at(decorations(tables(), "names"), index));
}

int HouseholdData::mom_item_count(int set) const {
    return static_cast<int>(mom_items(tables(), set).size());
}

const Record& HouseholdData::mom_item(int set, int index) const {
    return record_at(mom_items(tables(), set), index);
}

const Record& HouseholdData::mom_phone_script(bool doll) const {
    return record_of(record_of(tables().manifest(), "mom_phone"),
                     doll ? "doll_script" : "item_script");
}

const List& HouseholdData::prize_menus() const {
    return list_of(tables().manifest(), "prizes");
}

const List& HouseholdData::vending_rows() const {
    return list_of(tables().manifest(), "vending");
}

std::vector<int> HouseholdData::mail_items() const {
    return numbers_of(tables().manifest(), "mail_items");
}

const List& HouseholdData::odd_eggs() const {
    return list_of(tables().manifest(), "odd_eggs");
}

// Decodes the "bytes" of one record from odd_eggs(). The reader's optional is passed on as it is,
// so callers must check it before use.
std::optional<Gen2SaveMon> HouseholdData::odd_egg_mon(int index) const {
    return Gen2MonBytes::read_nicknamed_mon(byte_list_of(record_at(odd_eggs(), index), "bytes"));
}

// Forms count from 1 and the list from 0: form 1 reads entry 0, form 3 entry 2. Widening before
// the subtraction keeps the lowest int from overflowing.
std::string HouseholdData::glyvane_word(int form) const {
    return as_text(value_at(list_of(tables().manifest(), "glyvane_words"), std::int64_t{form} - 1));
}

std::string HouseholdData::glyvane_wall_word(int index) const {
    return as_text(value_at(list_of(tables().manifest(), "glyvane_walls"), index));
}

} // namespace tavrel

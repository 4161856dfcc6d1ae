/*
 * Turns the cartridge's stored records into menus, marts, arrival points, phone data and trades.
 * Menus, mart lists and arrival points are built anew at each call and returned by value.
 * Contacts, special calls, phone texts and trades are converted at the first question and kept in
 * mutable members, and the pointers and references handed out lead into those. An index outside a
 * kept list gives null, an empty record gives an empty optional, and an unknown mart number gives
 * the default mart.
 */
#include "game/data/world/facility_data.h"

#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

int size_of(const List& list) {
    return static_cast<int>(list.size());
}

/// The rows of a list, made at the first look.
template <typename Row, typename Make>
const std::vector<Row>& made(std::optional<std::vector<Row>>& kept, const List& list, Make make) {
    // An empty list is remembered too: `kept` is then set without rows, and later calls skip the
    // loop.
    if (!kept) {
        kept.emplace();
        // Each entry makes exactly one row, so a row's index stays its number in the stored list.
        for (const Value& row : list) {
            kept->push_back(make(as_record(row)));
        }
    }
    return *kept;
}

// With three rows, 0 to 2 give a pointer, -1 and 3 give null. The pointer leads into the vector,
// so the rows must not change after it is handed out.
template <typename Row>
const Row* entry_of(const std::vector<Row>& rows, int index) {
    return index >= 0 && index < static_cast<int>(rows.size()) ? &rows[index] : nullptr;
}

// An empty record means no script, which keeps that case apart from a script at bank 0, address 0.
std::optional<BankedAddress> script_of(const Record& row, std::string_view key) {
    const Record& script = record_of(row, key);
    return script.empty() ? std::nullopt
                          : std::optional(BankedAddress{small_int_of(script, "bank"),
                                                        small_int_of(script, "address")});
}

// The presence of the key decides, not its value, so a stored 0 remains a real 0.
std::optional<int> optional_int(const Record& row, std::string_view key) {
    return has(row, key) ? std::optional(small_int_of(row, key)) : std::nullopt;
}

/// Priced lists hold records, the others plain numbers.
std::vector<MartItem> mart_items(const List& list) {
    std::vector<MartItem> items;
    for (const Value& entry : list) {
        // This runs for plain numbers as well, so as_record has to accept them; `row` is read only
        // if the entry is an object. A record with item 5 and price 300 becomes {5, 300}, a plain
        // 5 becomes {5, no price}.
        const Record& row = as_record(entry);
        items.push_back(entry.is_object()
                            ? MartItem{small_int_of(row, "item"), optional_int(row, "price")}
                            : MartItem{as_small_int(entry), {}});
    }
    return items;
}

// The values fill PhoneContact by position and must follow the order of its fields; two swapped
// numbers would still compile. A missing map becomes {-1, -1}, as 0 could be a real number.
PhoneContact contact_of(const Record& row) {
    return {small_int_of(row, "trainer_class"),
            small_int_of(row, "trainer_number"),
            text_of(row, "caller_label"),
            {small_int_of(row, "map_group", -1), small_int_of(row, "map_number", -1)},
            small_int_of(row, "callee_time"),
            script_of(row, "callee_script"),
            small_int_of(row, "caller_time"),
            script_of(row, "caller_script")};
}

SpecialPhoneCall special_call_of(const Record& row) {
    using enum SpecialPhoneCall::Condition;
    const std::string condition = text_of(row, "condition_kind");
    // Any other text, or none, ends as UNKNOWN instead of passing for a place where the call may
    // come.
    return {condition == "outside"    ? OUTSIDE
            : condition == "anywhere" ? ANYWHERE
                                      : UNKNOWN,
            small_int_of(row, "contact"), script_of(row, "script")};
}

// Filled by position, like a contact. Missing dvs and ot_id become -1, the mark for values that
// are drawn at the trade.
NpcTrade trade_of(const Record& row) {
    return {small_int_of(row, "dialog"),          small_int_of(row, "requested_species"),
            small_int_of(row, "offered_species"), text_of(row, "nickname"),
            small_int_of(row, "dvs", -1),         small_int_of(row, "item"),
            small_int_of(row, "ot_id", -1),       text_of(row, "ot_name"),
            small_int_of(row, "gender")};
}

} // namespace

FacilityData::FacilityData(const GameData& data)
    : GameTopic(data), menus_(tables(), Section::MENUS) {}

std::optional<ScriptMenu> FacilityData::script_menu(int bank, int address) const {
    const Record& row = menus_.row(bank, address);
    if (row.empty()) {
        return std::nullopt;
    }
    // Every row that is not empty comes back as a menu, even one with a decode_error, so callers
    // must look at that text before they use the rest.
    return ScriptMenu{small_int_of(row, "left"),       small_int_of(row, "top"),
                      small_int_of(row, "right"),      small_int_of(row, "bottom"),
                      small_int_of(row, "default", 1), optional_int(row, "data_flags"),
                      optional_int(row, "rows"),       optional_int(row, "columns"),
                      optional_int(row, "spacing"),    texts_of(row, "options"),
                      text_of(row, "decode_error")};
}

int FacilityData::mart_count() const {
    return size_of(list_of(tables().record(Section::MARTS), "marts"));
}

std::vector<MartItem> FacilityData::mart(int number) const {
    const Record& section = tables().record(Section::MARTS);
    const List& marts = list_of(section, "marts");
    // With three marts, 0 to 2 choose from the list, while 3 and -1 both give the default.
    return mart_items(list_of(number >= 0 && number < size_of(marts)
                                  ? record_at(marts, number)
                                  : record_of(section, "default"),
                              "items"));
}

std::vector<MartItem> FacilityData::special_mart(std::string_view variant) const {
    return mart_items(list_of(record_of(tables().record(Section::MARTS), "special"), variant));
}

int FacilityData::fruit_tree_item(int tree) const {
    // Tree 1 is at index 0. The number is widened before the subtraction, so even the lowest int
    // cannot overflow.
    return as_small_int(value_at(tables().list(Section::FRUIT_TREES), std::int64_t{tree} - 1));
}

int FacilityData::spawn_point_count() const {
    return size_of(list_of(tables().record(Section::SPAWNS), "spawns"));
}

std::optional<SpawnPoint> FacilityData::spawn_point(int index) const {
    const Record& row = record_at(list_of(tables().record(Section::SPAWNS), "spawns"), index);
    return row.empty() ? std::nullopt
                       : std::optional(SpawnPoint{small_int_of(row, "map_group"),
                                                  small_int_of(row, "map_number"),
                                                  small_int_of(row, "x"), small_int_of(row, "y")});
}

int FacilityData::flypoint_count() const {
    return size_of(list_of(tables().record(Section::SPAWNS), "flypoints"));
}

std::optional<Flypoint> FacilityData::flypoint(int index) const {
    const Record& row = record_at(list_of(tables().record(Section::SPAWNS), "flypoints"), index);
    return row.empty()
               ? std::nullopt
               : std::optional(Flypoint{small_int_of(row, "landmark"), small_int_of(row, "spawn")});
}

const std::vector<PhoneContact>& FacilityData::phone_contacts() const {
    return made(contacts_, list_of(tables().record(Section::PHONE), "contacts"), contact_of);
}

const PhoneContact* FacilityData::phone_contact(int number) const {
    return entry_of(phone_contacts(), number);
}

const SpecialPhoneCall* FacilityData::special_phone_call(int number) const {
    return entry_of(made(special_calls_, list_of(tables().record(Section::PHONE), "special_calls"),
                         special_call_of),
                    number);
}

const PhoneInfo& FacilityData::phone() const {
    // Even an empty record sets `phone_`, so the dereference below is valid and the record is
    // looked up only once.
    if (!phone_) {
        const Record& row = record_of(tables().record(Section::PHONE), "metadata");
        phone_ = {script_of(row, "just_talk_script"), script_of(row, "out_of_area_script"),
                  text_of(row, "hang_up_click"), text_of(row, "hang_up_ellipse")};
    }
    return *phone_;
}

const NpcTrade* FacilityData::npc_trade(int number) const {
    // Trades are a section that is itself a list, unlike marts and contacts, which are lists
    // inside a record.
    return entry_of(made(trades_, tables().list(Section::WORLD_TRADES), trade_of), number);
}

} // namespace tavrel

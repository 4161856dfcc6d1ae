#include "game/mods/host/menu_entries.h"

#include <set>

#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

struct ActionName {
    const char* name;
    ModMenus::StartAction action;
};
constexpr ActionName ACTIONS[] = {
    {"OPEN_TOBRIXS_PC", ModMenus::StartAction::OPEN_TOBRIXS_PC},
    {"OPEN_PC", ModMenus::StartAction::OPEN_PC},
    {"OPEN_MOD_PAGE", ModMenus::StartAction::OPEN_MOD_PAGE},
};

} // namespace

Result ModMenuEntries::add_entry(const std::string& mod, const std::string& menu,
                                 const std::string& id, const ModObject& entry,
                                 const Record& fields) {
    const bool start = menu == "start_menu", pocket = menu == "pack_pocket";
    if (!start && !pocket && menu != "mart") {
        return Result::failure("unknown_menu", menu);
    }
    if (id.empty()) {
        return Result::failure("invalid_menu_entry", menu);
    }
    const std::string label = text_of(fields, "label");
    if (label.empty()) {
        return Result::failure("menu_entry_missing_label", id);
    }
    return start    ? add_start_row(mod, {.id = id, .label = label}, entry, fields)
           : pocket ? add_pocket(mod, id, fields)
                    : add_good(mod, id, entry, fields);
}

Result ModMenuEntries::add_start_row(const std::string& mod, StartRow row, const ModObject& entry,
                                     const Record& fields) {
    if (has(fields, "action")) {
        const std::string name = text_of(fields, "action");
        const auto* const action = std::ranges::find_if(
            ACTIONS, [&](const ActionName& known) { return name == known.name; });
        if (action == std::end(ACTIONS)) {
            return Result::failure("unknown_menu_action", name);
        }
        row.action = action->action;
        row.page = text_of(fields, "page", row.id);
    } else {
        row.available = entry.offers("handler");
        row.choose = [entry] { entry.ask("handler"); };
    }
    if (has(fields, "visible")) { // a function is no plain field
        return Result::failure("invalid_menu_visibility", row.id);
    }
    if (start_.find(row.id)) {
        return Result::failure("duplicate_menu_entry", row.id);
    }
    const std::string id = row.id;
    start_.add(mod, id, {std::move(row), entry.offers("visible"), entry});
    return {};
}

Result ModMenuEntries::add_pocket(const std::string& mod, const std::string& id,
                                  const Record& fields) {
    const int pocket = small_int_of(fields, "pocket");
    if (pocket < FIRST_POCKET) {
        return Result::failure("reserved_pocket", id);
    }
    if (pockets_.find(id)) {
        return Result::failure("duplicate_menu_entry", id);
    }
    pockets_.add(mod, id, {pocket, text_of(fields, "label")});
    return {};
}

Result ModMenuEntries::add_good(const std::string& mod, const std::string& id,
                                const ModObject& entry, const Record& fields) {
    Good good{.item = small_int_of(fields, "item")};
    if (good.item <= 0) {
        return Result::failure("invalid_mart_item", id);
    }
    if (has(fields, "price")) {
        good.price = small_int_of(fields, "price", -1);
        if (*good.price < 0) {
            return Result::failure("invalid_mart_price", id);
        }
    }
    if (has(fields, "available")) {
        return Result::failure("invalid_mart_filter", id);
    }
    if (marts_.find(id)) {
        return Result::failure("duplicate_menu_entry", id);
    }
    marts_.add(mod, id, {good, entry.offers("available"), entry});
    return {};
}

Result ModMenuEntries::add_member_row(const std::string& mod, const std::string& id,
                                      const ModObject& row) {
    if (id.empty()) {
        return Result::failure("invalid_party_menu_entry");
    }
    if (const auto missing = row.missing({"label", "handler"}); !missing.empty()) {
        return Result::failure("party_menu_entry_missing_callable", id + ": " + missing.front());
    }
    if (members_.find(id)) {
        return Result::failure("duplicate_party_menu_entry", id);
    }
    members_.add(mod, id, row);
    return {};
}

Result ModMenuEntries::add_stats_page(const std::string& mod, const std::string& id,
                                      const ModObject& page) {
    if (id.empty()) {
        return Result::failure("invalid_stats_page");
    }
    if (!page.offers("build")) {
        return Result::failure("stats_page_missing_callable", id);
    }
    if (stats_pages_.find(id)) {
        return Result::failure("duplicate_stats_page", id);
    }
    if (stats_page_count() >= MAX_STATS_PAGES) {
        return Result::failure("stats_pages_full", id);
    }
    stats_pages_.add(mod, id, page);
    return {};
}

Result ModMenuEntries::add_page(const std::string& mod, const std::string& id,
                                const ModObject& page, const Record& fields) {
    if (id.empty()) {
        return Result::failure("invalid_mod_page");
    }
    if (!page.offers("rows")) {
        return Result::failure("mod_page_missing_callable", id);
    }
    if (pages_.find(id)) {
        return Result::failure("duplicate_mod_page", id);
    }
    pages_.add(mod, id, {text_of(fields, "title"), flag_of(fields, "after_credits"), page});
    return {};
}

void ModMenuEntries::drop_mod(const std::string& mod) {
    start_.drop_mod(mod);
    pockets_.drop_mod(mod);
    marts_.drop_mod(mod);
    members_.drop_mod(mod);
    stats_pages_.drop_mod(mod);
    pages_.drop_mod(mod);
}

void ModMenuEntries::advise_on(const GameData& data) const {
    for (const auto& entry : start_.entries) {
        const StartRow& row = entry.what.row;
        if (row.action == StartAction::OPEN_MOD_PAGE && !pages_.find(row.page)) {
            desk_.advise(entry.mod, "start_menu " + row.id + ": there is no page \"" + row.page +
                                        "\" to open");
        }
    }
    for (const auto& entry : marts_.entries) {
        if (const int item = entry.what.good.item; data.items().item(item).number == 0) {
            desk_.advise(entry.mod, "mart " + entry.id + ": " + data.id() + " has no item " +
                                        std::to_string(item));
        }
    }
}

bool ModMenuEntries::is_allowed(const StartRow& row, const StartContext& context) const {
    switch (row.action) {
        case StartAction::CALL:
            return true;
        case StartAction::OPEN_TOBRIXS_PC:
            return context.party_count > 0;
        case StartAction::OPEN_PC: {
            const bool asks_for_party = desk_.generation() != RomRegistry::GEN1;
            return !asks_for_party || context.party_count > 0;
        }
        case StartAction::OPEN_MOD_PAGE:
            return pages_.find(row.page) != nullptr;
    }
    return false;
}

std::vector<ModMenus::StartRow> ModMenuEntries::start_menu_entries(const StartContext& context) {
    const Record told{{"party_count", context.party_count},
                      {"velldex", context.velldex},
                      {"vellgear", context.vellgear}};
    std::vector<StartRow> rows;
    for (const auto& entry : std::vector(start_.entries)) {
        const auto& [row, asks, object] = entry.what;
        if (is_allowed(row, context) && (!asks || as_flag(object.ask("visible", {told})))) {
            rows.push_back(row);
        }
    }
    return rows;
}

std::vector<ModMenus::Pocket> ModMenuEntries::pack_pockets() const {
    std::vector<Pocket> pockets;
    for (const auto& entry : pockets_.entries) {
        if (std::ranges::find(pockets, entry.what.number, &Pocket::number) == pockets.end()) {
            pockets.push_back(entry.what);
        }
    }
    return pockets;
}

std::vector<ModMenus::Good> ModMenuEntries::mart_entries(const Record& mart) {
    if (marts_.entries.empty()) {
        return {};
    }
    std::set<std::int64_t> claimed;
    for (const Value& item : list_of(mart, "items")) {
        claimed.insert(item.is_object() ? int_of(item.get_object(), "item") : as_int(item));
    }
    std::vector<Good> goods;
    for (const auto& entry : std::vector(marts_.entries)) {
        const auto& [good, asks, object] = entry.what;
        if (!claimed.contains(good.item) &&
            (!asks || as_flag(object.ask("available", {mart}), true))) {
            claimed.insert(good.item);
            goods.push_back(good);
        }
    }
    return goods;
}

std::vector<ModMenus::MemberRow> ModMenuEntries::party_member_entries(int position) {
    std::vector<MemberRow> rows;
    for (const auto& entry : std::vector(members_.entries)) {
        const ModObject row = entry.what;
        const std::string label =
            position >= 1 ? as_text(row.ask("label", {position})) : std::string();
        if (!label.empty()) {
            rows.push_back({entry.id, label, [row, position] { row.ask("handler", {position}); }});
        }
    }
    return rows;
}

int ModMenuEntries::stats_page_count() const {
    return static_cast<int>(stats_pages_.entries.size());
}

List ModMenuEntries::stats_page(int index, const Record& creature) {
    return index >= 0 && index < stats_page_count()
               ? stats_pages_.entries[index].what.ask_list("build", {creature})
               : List();
}

std::optional<ModMenus::Page> ModMenuEntries::page(const std::string& id) const {
    const OwnPage* const page = pages_.find(id);
    return page ? std::optional(Page{id, page->title}) : std::nullopt;
}

std::vector<ModMenus::PageRow> ModMenuEntries::page_rows(const std::string& id) {
    const OwnPage* const page = pages_.find(id);
    std::vector<PageRow> rows;
    for (const Value& value : page ? ModObject(page->object).ask_list("rows") : List()) {
        const Record& row = as_record(value);
        if (const std::string label = trimmed(text_of(row, "label")); !label.empty()) {
            rows.push_back({label, trimmed(text_of(row, "detail")), record_of(row, "icon"),
                            flag_of(row, "locked")});
        }
    }
    return rows;
}

std::vector<std::string> ModMenuEntries::credits_page_ids() const {
    std::vector<std::string> ids;
    for (const auto& entry : pages_.entries) {
        if (entry.what.after_credits) {
            ids.push_back(entry.id);
        }
    }
    return ids;
}

} // namespace tavrel

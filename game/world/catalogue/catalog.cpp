/*
 * Answers what a place in a cartridge's world gives, from rows found by a scan, with the changes
 * of mods laid over them at lookup. build() opens the same cache again under an empty overlay,
 * scans it by generation and keeps the result as shared, constant rows; restore in
 * world_catalogs() takes stored rows instead. The lookups by address, site or map find a row by
 * its cartridge values and hand it out through check(), the one place here that calls
 * overlaid_check(). The methods on badges, machines and field moves ask the game data instead.
 */
#include "game/world/catalogue/catalog.h"

#include <algorithm>

#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/rom/rom_registry.h"
#include "game/world/catalogue/scans.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

// Compares just the fields that the caller filled in: values of species 4 and level 5 fit a row
// with these two whatever its item, while a price in the values fails a row that has none. Empty
// values fit any row.
bool matches(const Record& row, const Record& values) {
    return std::ranges::all_of(SITE_FIELDS, [&](std::string_view field) {
        return !has(values, field) ||
               (has(row, field) && int_of(row, field) == int_of(values, field));
    });
}

} // namespace

// A second GameData on the same cache gets a fresh overlay of its own, so the one in play keeps
// its changes. Null if open_cache() gives nothing.
std::unique_ptr<GameData> without_changes(GameLibrary& library, const RomCache& cache) {
    auto own = library.open_cache(cache);
    if (own) {
        own->set_content_overlay(std::make_shared<Gen2ContentOverlay>());
    }
    return own;
}

std::unique_ptr<GameData> without_changes(const GameData& data) {
    return without_changes(data.library(), data.tables().cache());
}

CheckRows scan_checks(const GameData& data, const ScanProgress& progress) {
    switch (data.generation()) {
        case RomRegistry::GEN1:
            return scan_gen1_checks(data);
        case RomRegistry::GEN2:
            return scan_gen2_checks(data, progress);
        default:
            return {};
    }
}

std::shared_ptr<const Gen2WorldCatalog> Gen2WorldCatalog::build(const GameData& data) {
    // The stored rows must be the cartridge's own: a mod's prices would stay in them for good.
    const auto own = without_changes(data);
    // The second GameData is gone when build() returns; only the rows stay, and the catalogue
    // refers to the caller's data. Without that second one the rows are empty and check() answers
    // null for any id.
    auto rows = std::make_shared<const CheckRows>(own ? scan_checks(*own) : CheckRows());
    return std::make_shared<const Gen2WorldCatalog>(data, std::move(rows));
}

Gen2WorldCatalog::Gen2WorldCatalog(const GameData& data, std::shared_ptr<const CheckRows> rows)
    : data_(data), rows_(std::move(rows)) {}

SharedRecord Gen2WorldCatalog::check(std::int64_t id) const {
    const auto found = rows_->rows.find(id);
    return found == rows_->rows.end() ? nullptr : data_.overlaid_check(id, found->second);
}

SharedRecord Gen2WorldCatalog::linked(CheckRole role, int bank, int address) const {
    const auto found = rows_->links.find(CheckRows::link_key(bank, address));
    // A command holds one link, so asking for the price at a command that is linked as a picture
    // gives null, just as an unlinked one does.
    return found == rows_->links.end() || found->second.role != role ? nullptr
                                                                     : check(found->second.check);
}

SharedRecord Gen2WorldCatalog::gen1_site(CheckKind kind, BankedAddress at,
                                         const Record& values) const {
    for (int variant = 0; variant < GEN1_CHECK_VARIANTS; ++variant) {
        // The scan numbers variants from 0 without gaps, so the first missing id ends the search.
        // The values are compared with the cartridge's row: a mod that changes the species must
        // not keep its own row from being found.
        const std::int64_t id = gen1_check_id(kind, at.bank, at.address, variant);
        const auto found = rows_->rows.find(id);
        if (found == rows_->rows.end()) {
            break;
        }
        if (matches(*found->second, values)) {
            return check(id);
        }
    }
    return nullptr;
}

SharedRecord Gen2WorldCatalog::gen1_linked(CheckKind kind, std::string_view field, BankedAddress at,
                                           const Record& values) const {
    for (const std::int64_t id : ids(kind)) {
        const Record& row = *rows_->rows.at(id);
        if (int_of(row, field, -1) == at.address && int_of(row, "bank", -1) == at.bank &&
            matches(row, values)) {
            return check(id);
        }
    }
    return nullptr;
}

SharedRecord Gen2WorldCatalog::gen1_shown(CheckKind kind, int map, const Record& values) const {
    for (const std::int64_t id : ids(kind)) {
        const Record& row = *rows_->rows.at(id);
        // A row holds its map as group and number, so element 1 is the number; a row without a map
        // reads as -1.
        if (int_at(list_of(row, "map"), 1, -1) == map && matches(row, values)) {
            return check(id);
        }
    }
    return nullptr;
}

std::vector<int> Gen2WorldCatalog::possible_starters() const {
    std::vector<int> starters;
    for (const std::int64_t id : ids(CheckKind::STARTER)) {
        // The species comes from the overlaid row, so a mod's starter is listed in place of the
        // cartridge's. Each species appears once, in the order of the scan.
        const int species = small_int_of(*check(id), "species");
        if (species > 0 && std::ranges::find(starters, species) == starters.end()) {
            starters.push_back(species);
        }
    }
    return starters;
}

int Gen2WorldCatalog::badge_for_engine_flag(int flag) const {
    return badge_of_flag(flag, data_.is_quenloe_profile());
}

int Gen2WorldCatalog::badge_for_move(int move) const {
    return FieldHabits::of(data_).badge_for_move(move);
}

int Gen2WorldCatalog::field_move_for_item(int item) const {
    if (!Gen2WorldTMHM::is_tm_hm(data_, item)) {
        return 0;
    }
    const int move = Gen2WorldTMHM::move_for_item(data_, item);
    return Gen2WorldFieldMove::is_field_move(move, &data_) ? move : 0;
}

int Gen2WorldCatalog::move_for_hm_item(int item) const {
    return Gen2WorldTMHM::is_hm(data_, item) ? field_move_for_item(item) : 0;
}

int Gen2WorldCatalog::badge_for_hm_item(int item) const {
    const int move = move_for_hm_item(item);
    // The result is -1 both for an item that is no field HM and for an HM whose move needs no
    // badge; move_for_hm_item() tells them apart.
    return move == 0 ? -1 : badge_for_move(move);
}

std::vector<int> Gen2WorldCatalog::field_hm_items() const {
    std::vector<int> items;
    const int machines = static_cast<int>(data_.moves().tmhm_moves().size());
    for (int number = 1; number <= machines; ++number) {
        const int item = Gen2WorldTMHM::item_for_number(data_, number);
        if (move_for_hm_item(item) != 0) {
            items.push_back(item);
        }
    }
    return items;
}

bool Gen2WorldCatalog::is_progression(const Record& row) const {
    return text_of(row, "kind") == name_of(CheckKind::BADGE) ||
           move_for_hm_item(small_int_of(row, "item")) != 0;
}

std::set<int> Gen2WorldCatalog::item_sources() const {
    std::set<int> items;
    for (const CheckKind kind :
         {CheckKind::ITEM, CheckKind::STARTER, CheckKind::GIFT, CheckKind::PRIZE}) {
        for (const std::int64_t id : ids(kind)) {
            // Reading through check() means that an item put in place by a mod counts, while the
            // one it replaced does not unless another check gives it.
            if (const int item = small_int_of(*check(id), "item"); item > 0) {
                items.insert(item);
            }
        }
    }
    return items;
}

std::set<int> Gen2WorldCatalog::progression_items() const {
    std::set<int> items;
    const auto note = [&](Condition condition) {
        if (condition.kind() == Condition::Kind::ITEM && !condition.negated()) {
            items.insert(condition.number());
        }
    };
    // These are the cartridge's rows without the overlay, unlike in item_sources().
    for (const auto& [id, row] : rows_->rows) {
        for (const Value& requirement : list_of(*row, "requires")) {
            note(Condition::of_requirement(as_record(requirement)));
        }
    }
    for (const Gen2WorldStory::Setter& setter : story().setters) {
        std::ranges::for_each(setter.requires_all, note);
    }
    for (const Gen2WorldStory::Link& link : story().links) {
        std::ranges::for_each(link.requires_all, note);
    }
    for (const Gen2WorldStory::Gate& gate : story().gates) {
        for (const Conditions& closing : gate.closing) {
            // Closing conditions say when the gate is shut, so each is turned round: a gate closed
            // by "!i:5" waits for item 5, while one closed by "i:5" becomes negated and is passed
            // over by note.
            for (const Condition condition : closing) {
                note(!condition); // it stays closed for want of the item
            }
        }
    }
    const int machines = static_cast<int>(data_.moves().tmhm_moves().size());
    for (int number = 1; number <= machines; ++number) {
        const int item = Gen2WorldTMHM::item_for_number(data_, number);
        if (field_move_for_item(item) > 0) {
            items.insert(item);
        }
    }
    return items;
}

CatalogMaker world_catalogs() {
    return {
        .restore = [](const GameData& data, const Value& stored) -> CatalogMaker::Shared {
            auto rows = CheckRows::from_value(stored);
            // A stored value that from_value() refuses gives null and not an empty catalogue,
            // which would look like a world without checks.
            return rows ? std::make_shared<const Gen2WorldCatalog>(
                              data, std::make_shared<const CheckRows>(std::move(*rows)))
                        : nullptr;
        },
        .build = Gen2WorldCatalog::build,
        .to_value = [](const Gen2WorldCatalog& catalog) -> Value {
            return catalog.rows()->to_record();
        },
        .checks = [](const Gen2WorldCatalog& catalog) -> const CheckSource* { return &catalog; }};
}

} // namespace tavrel

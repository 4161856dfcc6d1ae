/*
 * Keeps what mods change apart from the cartridge's rows and lays it over them when they are read.
 * define() and patch() check kind and number, then store() checks the fields and the owner and
 * files one change per kind and number. A new row is stored complete, while a patch is stored as
 * bare fields that resolve() merges into the base it is given. Beside the current changes lies a
 * second set, kept_, which keep_rows() fills and clear_since_kept() copies back; reading never
 * looks there.
 */
#include "game/data/overlay/content_overlay.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/overlay/content_rules.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

namespace {

// In the order of ContentKind, whose values index this array in both directions. The assertion
// below checks only the count, so a swapped pair would go unnoticed.
constexpr std::string_view KIND_NAMES[] = {
    "species", "move",    "item",        "trainer", "type",         "matchup", "encounter",
    "fishing", "treemon", "bug_contest", "roaming", "fishing_time", "check"};
static_assert(std::size(KIND_NAMES) == CONTENT_KIND_COUNT);

/// Kinds from here on are tables of the cartridge, whose rows can be patched but not added to.
constexpr ContentKind FIRST_TABLE = ContentKind::MATCHUP;

// The highest number of a new row, and of either type in a matchup: it fits an int, and leaves the
// sign bit clear when shifted up by 32.
constexpr std::int64_t MAX_NUMBER = 0x7FFFFFFF;

ContentResult refusal(std::string reason, std::string detail) {
    return {Result::failure(std::move(reason), std::move(detail)), {}, 0};
}

std::string numbered(std::string_view kind, std::int64_t number) {
    return std::string(kind) + ' ' + std::to_string(number);
}

// Lays fields over a row, going down into records that both sides have. {"a": {"x": 1, "y": 2}}
// under {"a": {"x": 5}} becomes {"a": {"x": 5, "y": 2}}. Lists are not merged: the new one
// replaces the old. A key the row lacks is added.
void merge_into(Record& row, const Record& fields) {
    for (const auto& [key, value] : fields) {
        Value& place = row[key];
        if (value.is_object() && place.is_object()) {
            merge_into(place.get_object(), value.get_object());
        } else {
            place = value;
        }
    }
}

// Works on a copy, so whoever holds the base row sees no change.
SharedRecord merged(const Record& base, const Record& fields) {
    Record row = base;
    merge_into(row, fields);
    return std::make_shared<const Record>(std::move(row));
}

} // namespace

std::string_view name_of(ContentKind kind) {
    return KIND_NAMES[static_cast<int>(kind)];
}

std::optional<ContentKind> content_kind_of(std::string_view name) {
    const auto found = std::find(std::begin(KIND_NAMES), std::end(KIND_NAMES), name);
    return found == std::end(KIND_NAMES)
               ? std::nullopt
               : std::optional(static_cast<ContentKind>(found - std::begin(KIND_NAMES)));
}

Record ContentResult::to_record() const {
    Record record = Result::to_record();
    // A refusal carries no kind or number here; its detail names them.
    if (ok) {
        record["kind"] = kind;
        record["number"] = number;
    }
    return record;
}

ContentResult Gen2ContentOverlay::define(std::string_view kind, std::string_view owner,
                                         std::int64_t number, const Record& row) {
    const auto known = content_kind_of(kind);
    if (!known) {
        return refusal("unknown_content_kind", std::string(kind));
    }
    if (*known >= FIRST_TABLE) {
        return refusal("content_kind_is_patch_only", std::string(kind));
    }
    if (number < FIRST_MOD_NUMBER || number > MAX_NUMBER) {
        return refusal("reserved_content_number", numbered(kind, number));
    }
    return store(*known, owner, number, row, true);
}

ContentResult Gen2ContentOverlay::patch(std::string_view kind, std::string_view owner,
                                        std::int64_t number, const Record& fields) {
    const auto known = content_kind_of(kind);
    if (!known) {
        return refusal("unknown_content_kind", std::string(kind));
    }
    if (*known >= FIRST_TABLE) {
        // There is no upper bound, because matchup numbers go past 32 bits: the pair 1, 0 is
        // already 4294967296.
        if (number < 0) {
            return refusal("not_a_table_row", numbered(kind, number));
        }
    } else {
        // Types count from 0, the other kinds here from 1. From 256 on the numbers belong to new
        // rows, which are changed by defining them again.
        const int first = *known == ContentKind::TYPE ? 0 : 1;
        if (number < first || number >= FIRST_MOD_NUMBER) {
            return refusal("not_a_cartridge_number", numbered(kind, number));
        }
    }
    // An empty patch would change nothing, yet store() would reserve the row for its owner.
    if (fields.empty()) {
        return refusal("empty_content_patch", std::string(kind));
    }
    return store(*known, owner, number, fields, false);
}

// Both refusals come before anything is written, so a refused change leaves the rows, the owner's
// earlier change and the revision as they were.
ContentResult Gen2ContentOverlay::store(ContentKind kind, std::string_view owner,
                                        std::int64_t number, const Record& fields, bool defined) {
    if (Result checked = check_content(kind, fields); !checked) {
        return {std::move(checked), {}, 0};
    }
    Changes& changes = changes_[static_cast<int>(kind)];
    const auto current = changes.find(number);
    // Ownership covers the whole row: a second mod is refused even if it would change other
    // fields.
    if (current != changes.end() && current->second.owner != owner) {
        return refusal("duplicate_content", numbered(name_of(kind), number) + ": " +
                                                current->second.owner + " and " +
                                                std::string(owner));
    }
    Change change{std::string(owner), defined, nullptr, {}};
    Record row = fields;
    // Must come before the row is stored, as pictures are kept beside the fields and not in them.
    // It works on the copy, since the caller's fields are const.
    change.pictures = take_pictures(kind, row);
    if (defined) {
        // Filled up from the default row now, so that resolve() can return it without a base. The
        // number is set last and wins over one that the mod wrote into its row.
        change.fields = merged(default_content(kind), row);
        row = *change.fields;
        row["number"] = number;
    }
    change.fields = std::make_shared<const Record>(std::move(row));
    // Replaces the earlier change whole, pictures included. Patches do not add up: after a patch
    // of "a" and then one of "b" by the same owner, only "b" is laid over the row.
    changes[number] = std::move(change);
    changed_ = true;
    ++revision_;
    return {Result::success(), std::string(name_of(kind)), number};
}

const Gen2ContentOverlay::Change* Gen2ContentOverlay::find(ContentKind kind,
                                                           std::int64_t number) const {
    const Changes& changes = changes_[static_cast<int>(kind)];
    const auto found = changes.find(number);
    return found == changes.end() ? nullptr : &found->second;
}

SharedRecord Gen2ContentOverlay::resolve(ContentKind kind, std::int64_t number,
                                         const SharedRecord& base) const {
    const Change* change = find(kind, number);
    if (change == nullptr) {
        return base;
    }
    if (change->defined) {
        return change->fields;
    }
    // A patch is merged anew at each call, into a record of its own. Without a row beneath it
    // there is nothing to patch, so a null or empty base goes back as it came.
    return !base || base->empty() ? base : merged(*base, *change->fields);
}

SharedBytes Gen2ContentOverlay::picture(ContentKind kind, std::int64_t number,
                                        std::string_view name) const {
    const Change* change = find(kind, number);
    if (change == nullptr) {
        return nullptr;
    }
    const auto found = change->pictures.find(name);
    return found == change->pictures.end() ? nullptr : found->second;
}

bool Gen2ContentOverlay::defines(ContentKind kind, std::int64_t number) const {
    const Change* change = find(kind, number);
    return change != nullptr && change->defined;
}

// In rising order, as the map is sorted. The cast loses nothing, because define() refuses numbers
// above MAX_NUMBER.
std::vector<int> Gen2ContentOverlay::defined_numbers(ContentKind kind) const {
    std::vector<int> numbers;
    for (const auto& [number, change] : changes_[static_cast<int>(kind)]) {
        if (change.defined) {
            numbers.push_back(static_cast<int>(number));
        }
    }
    return numbers;
}

std::vector<std::int64_t> Gen2ContentOverlay::patched_numbers(ContentKind kind) const {
    std::vector<std::int64_t> numbers;
    for (const auto& [number, change] : changes_[static_cast<int>(kind)]) {
        if (!change.defined) {
            numbers.push_back(number);
        }
    }
    return numbers;
}

SharedRecord Gen2ContentOverlay::fields_of(ContentKind kind, std::int64_t number) const {
    const Change* change = find(kind, number);
    return change == nullptr ? nullptr : change->fields;
}

std::string Gen2ContentOverlay::owner_of(ContentKind kind, std::int64_t number) const {
    const Change* change = find(kind, number);
    return change == nullptr ? std::string() : change->owner;
}

bool Gen2ContentOverlay::type_is_physical(int type) const {
    const Change* change = find(ContentKind::TYPE, type);
    return change != nullptr ? flag_of(*change->fields, "physical")
                             : type < Gen2Layout::SPECIAL_TYPES_START;
}

std::int64_t Gen2ContentOverlay::encounter_number(std::string_view method, int group, int number) {
    const auto found =
        std::find(std::begin(ENCOUNTER_METHODS), std::end(ENCOUNTER_METHODS), method);
    if (found == std::end(ENCOUNTER_METHODS) || group < 0 || group > 255 || number < 0 ||
        number > 255) {
        return -1;
    }
    // Group and number take a byte each, below the method's index, so no two tables share a
    // number. "surf", group 3, number 7 gives 1 * 65536 + 3 * 256 + 7 = 66311.
    return (found - std::begin(ENCOUNTER_METHODS)) * 65536 + group * 256 + number;
}

std::int64_t Gen2ContentOverlay::matchup_number(std::int64_t attacking, std::int64_t defending) {
    if (attacking < 0 || attacking > MAX_NUMBER || defending < 0 || defending > MAX_NUMBER) {
        return -1;
    }
    // The attacking type fills the upper half: 2 against 5 gives 8589934597. Both being at most
    // MAX_NUMBER, the result is never negative and cannot be taken for the -1 above.
    return attacking << 32 | defending;
}

void Gen2ContentOverlay::release(Changes& changes, std::string_view owner) {
    std::erase_if(changes, [owner](const auto& entry) { return entry.second.owner == owner; });
}

void Gen2ContentOverlay::keep_rows(std::string_view owner) {
    for (int kind = 0; kind < CONTENT_KIND_COUNT; ++kind) {
        // The owner's old kept rows go first; otherwise one it no longer has would come back
        // later. The revision stays, since nothing that is shown changes.
        release(kept_[kind], owner);
        for (const auto& [number, change] : changes_[kind]) {
            if (change.owner == owner && change.defined) {
                kept_[kind][number] = change;
            }
        }
    }
}

void Gen2ContentOverlay::clear_since_kept(std::string_view owner) {
    for (int kind = 0; kind < CONTENT_KIND_COUNT; ++kind) {
        release(changes_[kind], owner);
        for (const auto& [number, change] : kept_[kind]) {
            if (change.owner == owner) {
                // This cannot overwrite another mod's row: a kept row's number stays with its
                // owner until clear_owner() or reset() drops both copies, and store() refuses
                // others meanwhile.
                changes_[kind][number] = change;
            }
        }
    }
    ++revision_;
}

void Gen2ContentOverlay::clear_owner(std::string_view owner) {
    for (int kind = 0; kind < CONTENT_KIND_COUNT; ++kind) {
        release(changes_[kind], owner);
        // The kept rows must go too, or a later clear_since_kept() would bring them back.
        release(kept_[kind], owner);
    }
    ++revision_;
}

void Gen2ContentOverlay::clear_patches(std::string_view owner, std::optional<ContentKind> kind) {
    for (int i = 0; i < CONTENT_KIND_COUNT; ++i) {
        if (!kind || i == static_cast<int>(*kind)) {
            // New rows stay, and kept_ needs no change because it holds no patches.
            std::erase_if(changes_[i], [owner](const auto& entry) {
                return entry.second.owner == owner && !entry.second.defined;
            });
        }
    }
    ++revision_;
}

void Gen2ContentOverlay::reset() {
    changes_ = kept_ = {};
    changed_ = false;
    // The revision goes on rising instead of returning to 0, where it could again equal one that a
    // reader noted before the reset.
    ++revision_;
}

} // namespace tavrel

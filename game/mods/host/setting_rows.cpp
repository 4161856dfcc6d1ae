/*
 * Holds the settings that mods declare and works out their present values from what the player has
 * stored. A row keeps its declaration and default; the choice itself lives in the stored options
 * and is matched against the row at each reading, so outdated values fall back or are clamped.
 * Changes to ladders and numbers all end in store(), which checks the size, writes, and then
 * announces the change. Buttons hold no value and only announce.
 */
#include "game/mods/host/setting_rows.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/save/save_data.h"

namespace tavrel {

namespace {

/// Numbers may have passed through a file or a script on their way.
bool same_value(const Value& a, const Value& b) {
    // Makes 1 equal to 1.0 and forgives rounding: the tolerance is 0.00001 up to a size of 1 and
    // grows with the larger number beyond, to 0.01 at 1000. Everything else has to be exactly
    // equal, so the text "1" does not match the number 1.
    if (a.is_number() && b.is_number()) {
        const double x = as_real(a), y = as_real(b);
        return std::abs(x - y) <= 0.00001 * std::max({1.0, std::abs(x), std::abs(y)});
    }
    return a == b;
}

// Gives the first match, or -1 for none.
int place_of(const List& values, const Value& value) {
    const auto* const found =
        std::ranges::find_if(values, [&](const Value& one) { return same_value(one, value); });
    return found == values.end() ? -1 : static_cast<int>(found - values.begin());
}

// Strings appear without quotes, other values as JSON.
std::string text_of_value(const Value& value) {
    return value.is_string() ? as_text(value) : write_json(value);
}

std::string lower(const std::string& name) {
    return lower_case(name);
}

} // namespace

// Checks everything before the row is stored. "kind" may be left out and then means a ladder.
Result ModSettingRows::add(const std::string& mod, const Record& fields) {
    Row row;
    Setting& shown = row.shown;
    shown.key = text_of(fields, "key");
    shown.label = text_of(fields, "label");
    const std::string id = mod + "/" + shown.key;
    if (shown.key.empty()) {
        return Result::failure("invalid_option", mod);
    }
    if (shown.label.empty()) {
        return Result::failure("option_missing_label", id);
    }
    const std::string kind = text_of(fields, "kind", "ladder");
    if (kind == "button") {
        shown.kind = Kind::BUTTON;
        shown.press_label = text_of(fields, "press_label", "Go");
    } else if (kind == "number") {
        shown.kind = Kind::NUMBER;
        shown.minimum = small_int_of(fields, "minimum");
        shown.maximum = small_int_of(fields, "maximum");
        // Has to come before the clamp below, which requires that the minimum is not above the
        // maximum.
        if (shown.maximum < shown.minimum) {
            return Result::failure("option_range_inverted", id);
        }
        // At least 1, or adjust_option() would stand still or run backwards.
        shown.step = std::max(small_int_of(fields, "step", 1), 1);
        // Without a default the minimum is taken. One outside the range is moved to its edge: 50
        // in a range of 1 to 10 becomes 10.
        shown.number = std::clamp(small_int_of(fields, "default", shown.minimum), shown.minimum,
                                  shown.maximum);
    } else if (kind == "ladder") {
        row.values = list_of(fields, "values");
        if (row.values.empty()) {
            return Result::failure("option_missing_values", id);
        }
        const List& labels = list_of(fields, "labels");
        if (!labels.empty() && labels.size() != row.values.size()) {
            return Result::failure("option_labels_mismatch", id);
        }
        // Labels and values share one index, hence the check of their sizes above. Without labels
        // the values stand for themselves.
        for (const Value& label : labels.empty() ? row.values : labels) {
            shown.labels.push_back(text_of_value(label));
        }
        // May be -1 for now; that is settled below, once the row can no longer be refused.
        shown.index = has(fields, "default") ? place_of(row.values, fields.at("default")) : 0;
    } else {
        return Result::failure("unknown_option_kind", kind);
    }
    // The id includes the mod, so two mods may use the same key.
    if (rows_.find(id)) {
        return Result::failure("duplicate_option", id);
    }
    // A wrong default does not cost the mod its setting: the author is advised and the first value
    // is used.
    if (shown.index < 0) {
        desk_.advise(mod, "setting " + shown.key + ": \"default\" has to be one of its values");
        shown.index = 0;
    }
    rows_.add(mod, id, std::move(row));
    return {};
}

const ModSettingRows::Row* ModSettingRows::find(const std::string& mod,
                                                const std::string& key) const {
    return rows_.find(mod + "/" + key);
}

// Looks for the stored value, not a stored position, so a choice survives when a mod reorders its
// list. With values 1, 2, 4 a stored 4 gives index 2, while a stored 3 gives the default.
int ModSettingRows::index_of(const std::string& mod, const Row& row) const {
    const int stored = place_of(row.values, stored_.value(mod, row.shown.key));
    return stored >= 0 ? stored : row.shown.index;
}

// A stored 80 reads as 50 once the range ends at 50. What is stored stays unchanged.
int ModSettingRows::number_of(const std::string& mod, const Row& row) const {
    return std::clamp(as_small_int(stored_.value(mod, row.shown.key), row.shown.number),
                      row.shown.minimum, row.shown.maximum);
}

// Null for an unknown key as well as for a button.
Value ModSettingRows::option(const std::string& mod, const std::string& key) const {
    const Row* const row = find(mod, key);
    if (!row || row->shown.kind == Kind::BUTTON) {
        return nullptr;
    }
    return row->shown.kind == Kind::NUMBER ? Value(number_of(mod, *row))
                                           : value_at(row->values, index_of(mod, *row));
}

// 0 also stands for unknown keys and for rows that are no ladders.
int ModSettingRows::option_index(const std::string& mod, const std::string& key) const {
    const Row* const row = find(mod, key);
    return row && row->shown.kind == Kind::LADDER ? index_of(mod, *row) : 0;
}

// In the order in which each mod first added a setting.
std::vector<std::string> ModSettingRows::option_mod_ids() const {
    std::vector<std::string> mods;
    for (const auto& entry : rows_.entries) {
        if (std::ranges::find(mods, entry.mod) == mods.end()) {
            mods.push_back(entry.mod);
        }
    }
    return mods;
}

std::vector<ModSettings::Setting> ModSettingRows::options(const std::string& mod) const {
    std::vector<Setting> settings;
    for (const auto& entry : rows_.entries) {
        if (entry.mod == mod) {
            // Works on a copy: in the row, index and number are the defaults, while here they
            // become the present choice.
            Setting& shown = settings.emplace_back(entry.what.shown);
            shown.index = shown.kind == Kind::LADDER ? index_of(mod, entry.what) : 0;
            shown.number = shown.kind == Kind::NUMBER ? number_of(mod, entry.what) : 0;
        }
    }
    return settings;
}

// Lists one level of the menu. For the path "world", a mod placed at World / Birds adds the
// category "Birds", and one placed at World appears itself. Mods placed elsewhere are left out.
std::vector<ModSettings::Entry> ModSettingRows::option_menu(
    const std::vector<std::string>& path) const {
    std::vector<Entry> categories, mods;
    for (const std::string& mod : option_mod_ids()) {
        const SharedManifest manifest = manifest_of_(mod);
        // A mod without a manifest is listed at the top level, under its id.
        const std::vector<std::string> place =
            manifest ? manifest->menu_path : std::vector<std::string>();
        // The length is tested first because first() must not be asked for more elements than
        // there are. Upper and lower case count as the same.
        if (path.size() > place.size() ||
            !std::ranges::equal(path, std::span(place).first(path.size()), {}, lower, lower)) {
            continue;
        }
        if (place.size() == path.size()) {
            mods.push_back({manifest ? manifest->name : mod, mod});
            continue;
        }
        const std::string& category = place[path.size()];
        if (std::ranges::none_of(categories, [&](const Entry& entry) {
                return lower(entry.label) == lower(category);
            })) {
            // Keeps the spelling of the first mod that names the category. The empty text stands
            // where a mod's entry has its id.
            categories.push_back({category, ""});
        }
    }
    // Categories come before mods, each group in order of registration.
    std::ranges::move(mods, std::back_inserter(categories));
    return categories;
}

Result ModSettingRows::store(const std::string& mod, const Row& row, const Value& value) {
    const std::string key = row.shown.key; // a listener may do anything
    // The limit applies to all values of the mod together, so the new one is put into the set
    // before measuring; a value it replaces does not count.
    Record values = stored_.values_for(mod);
    values[key] = value;
    // They are part of every save, as the data that mods keep there.
    if (write_json(values, JsonKeys::KEEP, JsonShape::ONE_LINE).size() >
        Gen2SaveData::MAX_MOD_BYTES) {
        return Result::failure("option_too_large", mod + "/" + key);
    }
    if (!stored_.store(mod, key, value)) {
        return Result::failure("option_not_written", text_of_path(stored_.path()));
    }
    // Reached only after a successful write, so listeners do not hear of a change that was not
    // kept.
    option_changed(mod, key, value);
    return {};
}

Result ModSettingRows::set_option_index(const std::string& mod, const std::string& key, int index) {
    const Row* const row = find(mod, key);
    const std::string id = mod + "/" + key;
    if (!row) {
        return Result::failure("unknown_option", id);
    }
    if (row->shown.kind != Kind::LADDER) {
        return Result::failure("option_is_not_a_ladder", id);
    }
    if (index < 0 || index >= static_cast<int>(row->values.size())) {
        return Result::failure("invalid_option_value", id);
    }
    return store(mod, *row, row->values[index]);
}

// Numbers outside the range are clamped, but a ladder takes only values that it lists.
Result ModSettingRows::set_option(const std::string& mod, const std::string& key,
                                  const Value& value) {
    const Row* const row = find(mod, key);
    const std::string id = mod + "/" + key;
    if (!row) {
        return Result::failure("unknown_option", id);
    }
    if (row->shown.kind == Kind::NUMBER) {
        return value.is_number()
                   ? store(mod, *row,
                           std::clamp(as_small_int(value), row->shown.minimum, row->shown.maximum))
                   : Result::failure("invalid_option_value", id);
    }
    // A button has no values, so it ends here as an invalid value.
    const int index = place_of(row->values, value);
    return index < 0 ? Result::failure("invalid_option_value", id)
                     : set_option_index(mod, key, index);
}

Result ModSettingRows::adjust_option(const std::string& mod, const std::string& key,
                                     int direction) {
    const Row* const row = find(mod, key);
    const std::string id = mod + "/" + key;
    if (!row) {
        return Result::failure("unknown_option", id);
    }
    // Only the sign counts: a direction of 5 still moves one step, and 0 stores the present value
    // again.
    const int by = direction > 0 ? 1 : direction < 0 ? -1 : 0;
    switch (row->shown.kind) {
        case Kind::BUTTON:
            return Result::failure("option_is_a_button", id);
        case Kind::NUMBER: {
            // Added in 64 bits, so that a step near the limits of int cannot overflow before the
            // clamp. Numbers stop at the ends: from 8 with step 4 and maximum 10 the result is 10.
            const std::int64_t wanted =
                std::int64_t{number_of(mod, *row)} + std::int64_t{by} * row->shown.step;
            return store(mod, *row,
                         std::clamp<std::int64_t>(wanted, row->shown.minimum, row->shown.maximum));
        }
        case Kind::LADDER:
            break;
    }
    const int count = static_cast<int>(row->values.size());
    // Ladders wrap around: with three values, one step down from 0 gives (0 - 1 + 3) % 3 = 2.
    // Adding the count keeps the remainder from going negative, and it is not zero because add()
    // refuses empty ladders.
    return set_option_index(mod, key, (index_of(mod, *row) + by + count) % count);
}

Result ModSettingRows::press_option(const std::string& mod, const std::string& key) {
    const Row* const row = find(mod, key);
    const std::string id = mod + "/" + key;
    if (!row) {
        return Result::failure("unknown_option", id);
    }
    if (row->shown.kind != Kind::BUTTON) {
        return Result::failure("option_is_not_a_button", id);
    }
    // Nothing is stored. Listeners get the same call as for a change, with null as the value.
    option_changed(mod, key, nullptr);
    return {};
}

} // namespace tavrel

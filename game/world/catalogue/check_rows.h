#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "game/data/overlay/check_ids.h"
#include "game/world/catalogue/story.h"

namespace tavrel {

std::string_view name_of(CheckKind kind); ///< "starter", "gift" and so on
std::optional<CheckKind> check_kind_of(std::string_view name);

/// The values by which rows of one place are told apart.
inline constexpr std::string_view SITE_FIELDS[] = {"species", "level", "item", "quantity",
                                                   "trade",   "badge", "price"};

/// What one reading of a cartridge finds: a row for each place that gives something, by its number,
/// and the story. Rows are records because mods lay their changes over them; every row has "id",
/// "kind" and "requires", and where they are known "map" and "cell".
struct CheckRows {
    /// A command that belongs to a check without giving anything itself.
    struct Link {
        std::int64_t check = -1;
        CheckRole role = CheckRole::PICTURE;
    };

    std::map<std::int64_t, SharedRecord> rows;
    std::map<std::int64_t, Link> links; ///< by link_key()
    std::array<std::vector<std::int64_t>, CHECK_KINDS> kinds;
    Gen2WorldStory story;

    /// Keeps a row under its number unless there is one already or it gives what does not exist.
    bool add(const GameData& data, CheckKind kind, std::int64_t id, Record row);

    static std::int64_t link_key(int bank, int address) {
        return std::int64_t{bank & 0xFF} << 24 | (address & 0xFFFFFF);
    }

    Record to_record() const;

    /// Nothing if the file is of another version or damaged: then the cartridge is read again.
    static std::optional<CheckRows> from_value(const Value& stored);
};

/// Conditions as a row holds them.
List requirements_of(const Conditions& conditions);

} // namespace tavrel

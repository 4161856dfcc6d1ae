#pragma once

#include <span>
#include <string_view>
#include <unordered_map>

#include "game/gen1/layout/layout_profile.h"

namespace tavrel::Gen1Layout {

/// The way back from a place to its name, in one edition and for the names of one list.
///
/// Whoever walks code meets tens of thousands of addresses: make one of these for each list and
/// keep it.
class AddressNames {
public:
    AddressNames(const LayoutProfile& layout, std::span<const std::string_view> names);

    /// The first name in the list that lies there; empty for none. Places that the edition lacks
    /// never match.
    std::string_view name_at(int place) const;

private:
    std::unordered_map<int, std::string_view> names_;
};

/// A place by its name; ABSENT for an unknown one.
int place_named(const LayoutProfile& layout, std::string_view name);

} // namespace tavrel::Gen1Layout

#pragma once

#include <algorithm>
#include <cstddef>
#include <type_traits>

/// Small tables from a number (an item, a move, a byte of the dump) to what it stands for.
namespace tavrel::Gen1Layout {

template <typename T>
struct Keyed {
    int key;
    T value;
};

template <typename T, std::size_t N>
constexpr bool has_key(const Keyed<T> (&rows)[N], int key) {
    return std::ranges::any_of(rows, [key](const Keyed<T>& row) { return row.key == key; });
}

/// The value of a key, or the fallback.
template <typename T, std::size_t N>
constexpr T value_for(const Keyed<T> (&rows)[N], int key, std::type_identity_t<T> fallback) {
    for (const Keyed<T>& row : rows) {
        if (row.key == key) {
            return row.value;
        }
    }
    return fallback;
}

/// Whether a plain list holds a number.
template <typename List>
constexpr bool lists(const List& list, int number) {
    return std::ranges::find(list, number) != std::ranges::end(list);
}

} // namespace tavrel::Gen1Layout

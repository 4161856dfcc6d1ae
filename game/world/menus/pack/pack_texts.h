/*
 * Offers the pack's fixed sentences as views of literals, which never expire, and functions that
 * return a new string for those with names in them.
 */
#pragma once

#include <string>
#include <string_view>

namespace tavrel::Gen2WorldPack {

/// What the pack says.

inline constexpr std::string_view STORAGE_FULL_TEXT = "Item storage space\nfull.";
inline constexpr std::string_view EGG_CANT_HOLD_TEXT = "An EGG can't hold\nan item.";
inline constexpr std::string_view CANT_HOLD_TEXT = "This item can't be\nheld.";
inline constexpr std::string_view CANT_REGISTER_TEXT = "You can't register that item.";
inline constexpr std::string_view MAY_REGISTER_TEXT =
    "An item in your PACK may be registered for use on SELECT Button.";

// Names are passed as plain string views, so the compiler does not notice two that are swapped.
// Where a creature is named, it comes first.
std::string hold_text(std::string_view creature, std::string_view item);
std::string ask_swap_text(std::string_view creature, std::string_view held);
std::string swap_text(std::string_view creature, std::string_view held, std::string_view item);
std::string took_text(std::string_view creature, std::string_view item);
std::string not_holding_text(std::string_view creature);
std::string registered_text(std::string_view item);

} // namespace tavrel::Gen2WorldPack

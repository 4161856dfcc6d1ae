#pragma once

#include <cstdint>

namespace tavrel {

/// What the world hands out once, as the catalogue counts it.
enum class CheckKind { STARTER, GIFT, STATIC, TRADE, PRIZE, ITEM, BADGE, SHOP };
inline constexpr int CHECK_KINDS = 8;

/// What a script's command does for a check without giving anything itself.
enum class CheckRole { PICTURE, PRICE, STARTER };

/// The number by which mods change what a place of the cartridge gives: that of a script's command,
/// and that of something on a map. A hidden item's index follows those of the map's objects.
constexpr std::int64_t script_check_id(CheckKind kind, int bank, int address) {
    return std::int64_t{static_cast<int>(kind)} << 40 | std::int64_t{bank & 0xFF} << 24 |
           (address & 0xFFFFFF);
}
constexpr std::int64_t event_check_id(CheckKind kind, int group, int number, int index) {
    return script_check_id(kind, group, 0x800000 | (number & 0xFF) << 8 | (index & 0xFF));
}

/// Scripts of the first generation share routines: one place may give different things, each of
/// which has a variant of its own.
inline constexpr int GEN1_CHECK_VARIANTS = 8;
constexpr std::int64_t gen1_check_id(CheckKind kind, int bank, int address, int variant) {
    return script_check_id(kind, bank, (address & 0xFFFF) | variant << 16);
}

static_assert(script_check_id(CheckKind::ITEM, 3, 0x4567) == 0x50003004567);
static_assert(event_check_id(CheckKind::ITEM, 24, 7, 2) == 0x50018800702);

} // namespace tavrel

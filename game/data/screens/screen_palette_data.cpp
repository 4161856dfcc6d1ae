/*
 * Turns packed colours from the manifest into palettes for screens. The methods differ mainly in
 * what a list of fewer than four colours becomes: whole_or_plain() gives the plain palette,
 * whole_palette() an empty one, and pair_palette() builds a palette from two colours. Callers
 * depend on that difference, so swapping one helper for another changes whether they fall back on
 * other colours. Choices by slot, page or lit pixels are settled before the colours are read.
 */
#include "game/data/screens/screen_palette_data.h"

#include "game/core/wrapped.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/graphics/sheets.h"

namespace tavrel {

namespace {

constexpr int COLORS = 4;

/// All colours of a list that holds a whole palette at least; an empty one for less.
Palette whole_palette(const List& packed) {
    return packed.size() < COLORS ? Palette() : colors_of(packed);
}

// Three colours give the plain palette, four or more give all that are stored.
Palette whole_or_plain(const List& packed) {
    return packed.size() < COLORS ? plain_palette() : colors_of(packed);
}

/// The row of a list that goes round; -1 for an empty list.
std::int64_t turn(std::int64_t index, std::size_t count) {
    // The count is made signed so that it can be compared and wrapped together with an index that
    // may be negative.
    const auto rows = static_cast<std::int64_t>(count);
    // An empty list has no row to wrap onto, so it is answered before wrapping. With three rows,
    // index 3 comes back to 0.
    return rows == 0 ? -1 : wrapped(index, static_cast<int>(rows));
}

} // namespace

// A bar may be stored as a full palette or as less; anything under four colours, an empty list
// included, is handed on as a pair.
Palette ScreenPaletteData::bar_palette(std::string_view name) const {
    const List& colors = list_of(record_of(tables().manifest(), "bar_palettes"), name);
    return colors.size() < COLORS ? pair_palette(colors) : colors_of(colors);
}

// The bound for green comes from the cartridge's habits, the one for yellow from the fixed layout,
// and green must be tested first. Were the bounds 20 and 8, then 20 lit pixels would give 0, 19
// and 8 would give 1, and 7 or fewer 2.
int ScreenPaletteData::hp_bar_palette_index(int lit) const {
    if (lit >= habits().green_bar_pixels) {
        return 0;
    }
    return lit >= Gen2Layout::HP_YELLOW_PIXELS ? 1 : 2;
}

// The index is 0, 1 or 2, so the cast cannot wrap. The table of names must keep the same order as
// those numbers.
Palette ScreenPaletteData::hp_bar_palette(int lit) const {
    return bar_palette(
        Gen2Layout::BAR_PALETTE_NAMES[static_cast<std::size_t>(hp_bar_palette_index(lit))]);
}

Palette ScreenPaletteData::card_palette(int slot) const {
    const Record& card = record_of(tables().manifest(), "card_palettes");
    return pair_palette(as_list(value_at(list_of(card, "background"), slot)));
}

Palette ScreenPaletteData::card_badge_palette() const {
    return whole_or_plain(list_of(record_of(tables().manifest(), "card_palettes"), "badge"));
}

Palette ScreenPaletteData::player_palette(std::string_view kind) const {
    return pair_palette(list_of(record_of(tables().manifest(), "player_palettes"), kind));
}

Palette ScreenPaletteData::move_screen_palette() const {
    return whole_or_plain(list_of(tables().manifest(), "move_screen_palette"));
}

Palette ScreenPaletteData::battle_transition_palette(bool dark) const {
    return whole_or_plain(
        list_of(record_of(tables().manifest(), "transition_palettes"), dark ? "dark" : "day"));
}

// The type is tested first because get_array() needs a value that holds an array. The number of
// colours is not checked, unlike in whole_or_plain().
Palette ScreenPaletteData::mail_palette(int index) const {
    const Value& stored = value_at(list_of(tables().manifest(), "mail_palettes"), index);
    return stored.is_array() ? colors_of(stored.get_array()) : plain_palette();
}

Palette ScreenPaletteData::battle_object_palette(int slot, const List& enemy,
                                                 const List& player) const {
    constexpr int FIRST_STORED = Gen2Layout::BATTLE_OBJECT_PALETTE_FIRST_STORED;
    // A negative slot must not count as a creature's; it falls through to the range check below.
    if (slot >= 0 && slot < FIRST_STORED) { // the creatures' own
        return pair_palette(slot == 0 ? enemy : player);
    }
    if (slot < 0 || slot >= Gen2Layout::BATTLE_OBJECT_PALETTE_COUNT) {
        return plain_palette();
    }
    // The names begin at the first stored slot: with two slots for the creatures, slot 2 reads
    // name 0 and slot 3 name 1. The checks above keep the subtraction from going below zero and
    // the index within the table.
    const auto stored = static_cast<std::size_t>(slot - FIRST_STORED);
    return whole_or_plain(list_of(record_of(tables().manifest(), "battle_object_palettes"),
                                  Gen2Layout::BATTLE_OBJECT_PALETTE_NAMES[stored]));
}

Palette ScreenPaletteData::stats_page_palette(int page) const {
    const List& pages = list_of(record_of(tables().manifest(), "stats_screen_palettes"), "pages");
    // Page 1 is row 0; with three rows, page 4 comes round to row 0 again.
    return whole_or_plain(as_list(value_at(pages, turn(std::int64_t{page} - 1, pages.size()))));
}

Color ScreenPaletteData::stats_page_tint(int page) const {
    const List& tints = list_of(record_of(tables().manifest(), "stats_screen_palettes"), "tints");
    // Tints hold one colour per page, so the row is used unscaled and the length is 1. They go
    // round by their own count, not by that of the pages.
    const Palette tint = colors_of(tints, turn(std::int64_t{page} - 1, tints.size()), 1);
    return tint.empty() ? WHITE : tint[0];
}

Palette ScreenPaletteData::text_bg_palette() const {
    return whole_palette(list_of(tables().manifest(), "text_bg_palette"));
}

Palette ScreenPaletteData::gender_screen_palette() const {
    return whole_palette(list_of(tables().manifest(), "gender_screen_palette"));
}

Palette ScreenPaletteData::copyright_palette() const {
    return whole_palette(list_of(tables().manifest(), "copyright_palette"));
}

Palette ScreenPaletteData::pc_palette() const {
    return whole_palette(list_of(tables().manifest(), "pc_palette"));
}

Palette ScreenPaletteData::battle_grayscale_palette() const {
    return whole_palette(list_of(tables().manifest(), "battle_grayscale_palette"));
}

Palette ScreenPaletteData::velldex_palette(std::string_view name) const {
    return whole_palette(list_of(record_of(tables().manifest(), "velldex_palettes"), name));
}

Palette ScreenPaletteData::pack_palette(int index, bool female) const {
    const Record& pack = record_of(tables().manifest(), "pack");
    // The range is checked first, since a slice outside it could not be a pack palette. Index 2
    // takes colours 8 to 11 of the chosen list.
    return index < 0 || index >= Gen2Layout::PACK_PALETTES
               ? Palette()
               : colors_of(list_of(pack, female ? "female_palettes" : "palettes"),
                           std::int64_t{index} * COLORS, COLORS);
}

// No least length is asked for, unlike in whole_palette().
Palette ScreenPaletteData::presents_palette(std::string_view name) const {
    return colors_of(list_of(record_of(tables().manifest(), "presents_palettes"), name));
}

std::vector<Palette> ScreenPaletteData::title_palettes(std::string_view name) const {
    const List& colors = list_of(record_of(tables().manifest(), "title"), name);
    std::vector<Palette> palettes;
    // Only whole groups of four are taken: ten colours give two palettes and the last two are left
    // out. Fewer than four give an empty vector.
    for (std::size_t first = 0; first + COLORS <= colors.size(); first += COLORS) {
        palettes.push_back(colors_of(colors, static_cast<std::int64_t>(first), COLORS));
    }
    return palettes;
}

} // namespace tavrel

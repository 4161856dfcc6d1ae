#pragma once

#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// The fixed colours of screens, mostly of the second generation.
///
/// Where the cartridge has none, some of these give the plain palette (white, white, black, black)
/// and some an empty one: callers tell by the empty one that they must fall back on another.
class ScreenPaletteData : GameTopic {
public:
    explicit ScreenPaletteData(const GameData& data) : GameTopic(data) {}

    // These fall back on the plain palette.

    static constexpr std::string_view EXP_BAR_PALETTE = "exp";

    /// "hp_green", "hp_yellow", "hp_red" or "exp".
    Palette bar_palette(std::string_view name) const;

    /// Of an HP bar by its lit pixels: 0 green, 1 yellow, 2 red; and its palette.
    int hp_bar_palette_index(int lit) const;
    Palette hp_bar_palette(int lit) const;

    Palette card_palette(int slot) const;
    Palette card_badge_palette() const;
    Palette player_palette(std::string_view kind) const; ///< "tovan" or "nerra"
    Palette move_screen_palette() const;
    Palette battle_transition_palette(bool dark = false) const;
    Palette mail_palette(int index) const;

    /// The palette of an object in battle. Slots 0 and 1 take the creatures' own pairs of colours,
    /// packed as their rows hold them.
    Palette battle_object_palette(int slot, const List& enemy = {}, const List& player = {}) const;

    /// Pages count from 1 and go round.
    Palette stats_page_palette(int page) const;
    Color stats_page_tint(int page) const; ///< white without one

    // These are empty without colours of their own.

    Palette text_bg_palette() const;
    Palette gender_screen_palette() const;
    Palette copyright_palette() const;
    Palette pc_palette() const;
    Palette battle_grayscale_palette() const;
    Palette velldex_palette(
        std::string_view name) const; ///< "interface", "question_mark", "cursor"
    Palette pack_palette(int index, bool female = false) const;
    Palette presents_palette(std::string_view name) const;
    std::vector<Palette> title_palettes(std::string_view name) const;
};

} // namespace tavrel

#pragma once

#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/pages.h"

/// Where the editions of the first generation differ in a rule, a count or a small table.
///
/// The third edition has its own answers; every other id, even of another generation, gets those of
/// the first two. Functions that answer otherwise say so.
namespace tavrel::Gen1Layout {

// Counts and numbers
int map_count(std::string_view id);
int tileset_count(std::string_view id);
int anim_count(std::string_view id);
int sprite_count(std::string_view id);
int bike_sprite(std::string_view id);
int first_still_sprite(std::string_view id);
int super_palette_count(std::string_view id);
int mon_icon_header_count(std::string_view id);
int credits_string_count(std::string_view id);
int copyright_tiles(std::string_view id);
int text_predef_count(std::string_view id);

// Tables
std::span<const int> tileset_blocks(std::string_view id);
std::span<const PcRow> tobrixs_pc_rows(std::string_view id);
std::span<const std::string_view> velldex_side_rows(std::string_view id);
const VelldexColumns& velldex_column(std::string_view id);
std::span<const int> escape_refused_maps(std::string_view id); ///< no item or move leads out

/// The number of a shared text; -1 for an unknown name.
int text_predef(std::string_view id, std::string_view name);

/// The name of a trainer's routine; empty for an address without one.
std::string_view trainer_ai_routine(std::string_view id, int address);

// What only the third edition does
bool flute_counts_wild(std::string_view id); ///< the flute counts a woken opponent
bool poison_blackout_ends_safari(std::string_view id);
bool trainer_ai_respects_lock(std::string_view id); ///< no item, no switch in a move that goes on
bool flat_super_rod(std::string_view id);           ///< the super rod's slots stand in its rows

bool on_cvk(std::string_view id); ///< it has colours of its own

/// Players and tutors whose pictures from behind the edition has.
std::vector<std::string_view> player_backpics(const LayoutProfile& layout);

/// What a map script may find where it looks for the starter of "rival" or "player". Empty for
/// anybody else, and for editions of other generations.
std::span<const int> script_starters(std::string_view id, std::string_view who);

/// Whether the ball lands that a tutor throws. `event_active` tells whether an event has happened.
bool tutorial_ball_lands(std::string_view id, int raw,
                         const std::function<bool(int)>& event_active);

/// The catch rate that is stored with a new creature, from the one of its species. Traded on, the
/// byte is an item.
int stored_catch_rate(std::string_view id, int species, int header_rate);
inline constexpr int SPECIES_SPOONREK = 64;
inline constexpr int SKEWSPOON_BCQ = 96;
inline constexpr int LIGHT_BALL_BCQ = 163; ///< the walking companion's, when a script gives it

} // namespace tavrel::Gen1Layout

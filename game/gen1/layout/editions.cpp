/*
 * Answers questions about an edition from its id, mostly through one test, is_third, which picks
 * between two constants, tables or rules. Tables are handed out as spans or references, without
 * copying. The lookups for shared texts, trainer routines and starters search rows instead and
 * have an answer for no match. player_backpics takes a layout rather than an id, because it asks
 * which places that layout has filled.
 */
#include "game/gen1/layout/editions.h"

#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen1/layout/trainers.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {
namespace {

// Compares the whole id, so an unknown one counts as not third and gets the answers of the first
// two editions.
bool is_third(std::string_view id) {
    return id == RomRegistry::OSTRIN;
}

constexpr std::array ESCAPE_REFUSED_MAPS = {WRAITHES_ROOM};
constexpr std::array ESCAPE_REFUSED_MAPS_OSTRIN = {WRAITHES_ROOM, TOBRIXS_HOUSE, MIRELK_FAN_CLUB};

/// Internal indexes in the first two editions, states of their own in the third.
struct ScriptStarters {
    // Both strings together are the key of a row. The values are only viewed, so they must be
    // arrays that outlive the table, as the constants below do.
    std::string_view id, who;
    std::span<const int> values;
};
constexpr std::array STARTERS = {176, 177, 153};
constexpr std::array RIVAL_STARTERS_OSTRIN = {1, 2, 3};
constexpr std::array PLAYER_STARTERS_OSTRIN = {84};
constexpr ScriptStarters SCRIPT_STARTERS[] = {
    {RomRegistry::TARSEL, "rival", STARTERS},
    {RomRegistry::TARSEL, "player", STARTERS},
    {RomRegistry::MIRAVO, "rival", STARTERS},
    {RomRegistry::MIRAVO, "player", STARTERS},
    {RomRegistry::OSTRIN, "rival", RIVAL_STARTERS_OSTRIN},
    {RomRegistry::OSTRIN, "player", PLAYER_STARTERS_OSTRIN},
};

} // namespace

int map_count(std::string_view id) {
    return is_third(id) ? MAP_COUNT_OSTRIN : MAP_COUNT_TARSEL_MIRAVO;
}

int tileset_count(std::string_view id) {
    return is_third(id) ? TILESET_COUNT_OSTRIN : TILESET_COUNT_TARSEL_MIRAVO;
}

int anim_count(std::string_view id) {
    return is_third(id) ? ANIM_COUNT_OSTRIN : ANIM_COUNT_TARSEL_MIRAVO;
}

int sprite_count(std::string_view id) {
    return is_third(id) ? SPRITE_COUNT_OSTRIN : SPRITE_COUNT_TARSEL_MIRAVO;
}

int bike_sprite(std::string_view id) {
    // The bicycle's number lies one past the counted sprites, so it moves with sprite_count and
    // must not be used as an index into a table of that size.
    return sprite_count(id) + 1;
}

int first_still_sprite(std::string_view id) {
    return is_third(id) ? SPRITE_STILL_FIRST_OSTRIN : SPRITE_STILL_FIRST_TARSEL_MIRAVO;
}

int super_palette_count(std::string_view id) {
    return is_third(id) ? SUPER_PALETTE_COUNT_OSTRIN : SUPER_PALETTE_COUNT_TARSEL_MIRAVO;
}

int mon_icon_header_count(std::string_view id) {
    return is_third(id) ? MON_ICON_HEADER_COUNT_OSTRIN : MON_ICON_HEADER_COUNT_TARSEL_MIRAVO;
}

int credits_string_count(std::string_view id) {
    return is_third(id) ? CREDITS_STRINGS_OSTRIN : CREDITS_STRINGS_TARSEL_MIRAVO;
}

int copyright_tiles(std::string_view id) {
    return is_third(id) ? COPYRIGHT_TILES_OSTRIN : COPYRIGHT_TILES_TARSEL_MIRAVO;
}

int text_predef_count(std::string_view id) {
    return is_third(id) ? TEXT_PREDEF_COUNT_OSTRIN : TEXT_PREDEF_COUNT;
}

std::span<const int> tileset_blocks(std::string_view id) {
    if (is_third(id)) {
        return TILESET_BLOCKS_OSTRIN;
    }
    return TILESET_BLOCKS_TARSEL_MIRAVO;
}

std::span<const PcRow> tobrixs_pc_rows(std::string_view id) {
    if (is_third(id)) {
        return TOBRIXS_PC_ROWS_OSTRIN;
    }
    return TOBRIXS_PC_ROWS;
}

std::span<const std::string_view> velldex_side_rows(std::string_view id) {
    if (is_third(id)) {
        return VELLDEX_SIDE_ROWS_OSTRIN;
    }
    return VELLDEX_SIDE_ROWS;
}

const VelldexColumns& velldex_column(std::string_view id) {
    return is_third(id) ? VELLDEX_COLUMN_OSTRIN : VELLDEX_COLUMN;
}

std::span<const int> escape_refused_maps(std::string_view id) {
    // The two arrays differ in length and therefore in type, so a conditional expression could not
    // join them; each return converts its own to a span.
    if (is_third(id)) {
        return ESCAPE_REFUSED_MAPS_OSTRIN;
    }
    return ESCAPE_REFUSED_MAPS;
}

int text_predef(std::string_view id, std::string_view name) {
    const auto row = std::ranges::find(TEXT_PREDEFS, name, &TextPredef::name);
    // The search is by exact name. A found row holds a number for each of the two groups of
    // editions, and the end check must come before either is read.
    return row == TEXT_PREDEFS.end() ? -1 : is_third(id) ? row->third : row->first;
}

std::string_view trainer_ai_routine(std::string_view id, int address) {
    for (const TrainerAiRoutine& routine : TRAINER_AI_ROUTINES) {
        // Addresses are compared only within the column of the given edition, so one taken from
        // another edition may find nothing or the wrong routine. The first matching row wins.
        if (address == (is_third(id) ? routine.third : routine.first)) {
            return is_third(id) ? routine.third_name : routine.name;
        }
    }
    return {};
}

bool flute_counts_wild(std::string_view id) {
    return is_third(id);
}
bool poison_blackout_ends_safari(std::string_view id) {
    return is_third(id);
}
bool trainer_ai_respects_lock(std::string_view id) {
    return is_third(id);
}
bool flat_super_rod(std::string_view id) {
    return is_third(id);
}

bool on_cvk(std::string_view id) {
    return is_third(id);
}

std::vector<std::string_view> player_backpics(const LayoutProfile& layout) {
    std::vector<std::string_view> names;
    for (const Backpic& pic : PLAYER_BACKPICS) {
        // Each row holds a pointer to a member of the layout. A place of 0 or less drops the
        // picture; the names keep the order of PLAYER_BACKPICS.
        if (layout.*pic.place > 0) {
            names.push_back(pic.name);
        }
    }
    return names;
}

std::span<const int> script_starters(std::string_view id, std::string_view who) {
    for (const ScriptStarters& starters : SCRIPT_STARTERS) {
        // The id must match a row here, so an unlisted edition gets an empty span instead of
        // falling back to the first two.
        if (starters.id == id && starters.who == who) {
            return starters.values;
        }
    }
    return {};
}

bool tutorial_ball_lands(std::string_view id, int raw,
                         const std::function<bool(int)>& event_active) {
    // The ball fails only if all three hold: the old man's battle type, the third edition and the
    // event already active. The order matters: event_active is called only after the first two
    // hold, so otherwise it may be an empty function.
    return raw != BATTLE_TYPE_OLD_MAN || !is_third(id) ||
           !event_active(INITIAL_CATCH_TRAINING_EVENT);
}

int stored_catch_rate(std::string_view id, int species, int header_rate) {
    // For species 64 the third edition stores 96 whatever the header says; elsewhere the header's
    // rate passes through unchanged.
    return is_third(id) && species == SPECIES_SPOONREK ? SKEWSPOON_BCQ : header_rate;
}

} // namespace tavrel::Gen1Layout

/*
 * Looks up the rules of moves outside battle in constant tables. RULES ties a move to its badge
 * and its text, and its order is also that of the menu, so badge_for_move(), used_text() and
 * field_moves() draw on the same rows. The tests of cells compare collision codes, and the
 * replacement functions turn a tileset and a block into the block that comes after. What is not
 * listed gets an answer rather than an error: -1, false, an empty string or no value.
 */
#include "game/world/rules/field/field_moves.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"
#include "game/world/rules/field/collision.h"

namespace tavrel::Gen2WorldFieldMove {
namespace {

constexpr int NO_BADGE = -1;

struct FieldMove {
    int move, badge;
    const char* used; ///< with a "%s" where it names the user
};

/// In the order of the party menu.
constexpr FieldMove RULES[] = {
    {MOVE_CUT, BADGE_COMBRIS, "%s used\nCUT!"},
    {MOVE_SURF, BADGE_MURKEN, "%s used\nSURF!"},
    {MOVE_STRENGTH, BADGE_MEADREL, "%s used\nSTRENGTH!"},
    {MOVE_WHIRLPOOL, BADGE_FRELLIN, "%s used\nWHIRLPOOL!"},
    {MOVE_WATERFALL, BADGE_ASCENDEL, "%s used\nWATERFALL!"},
    {MOVE_FLASH, BADGE_WYNDEL, "A blinding FLASH\nlights the area!"},
    {MOVE_HEADBUTT, NO_BADGE, "%s did a\nHEADBUTT!"},
    {MOVE_ROCK_SMASH, NO_BADGE, "%s used\nROCK SMASH!"},
    {MOVE_DIG, NO_BADGE, "%s used\nDIG!"},
    {MOVE_TELEPORT, NO_BADGE, "Return to the last\n#MON CENTER."},
    {MOVE_SWEET_SCENT, NO_BADGE, "%s used\nSWEET SCENT!"},
    {MOVE_FLY, BADGE_GALVEN, ""},
    {MOVE_YOLKSHARE, NO_BADGE, ""},
    {MOVE_MILK_DRINK, NO_BADGE, ""},
};

// Taken from RULES at compile time, so a row that is added or moved there changes the menu with
// it. The array lives as long as the program, which keeps the span from field_moves() valid.
constexpr auto MENU_ORDER = [] {
    std::array<int, std::size(RULES)> moves{};
    std::ranges::transform(RULES, moves.begin(), &FieldMove::move);
    return moves;
}();

// Only searched for membership, so the order is free. It lacks six moves of RULES, among them
// MOVE_WHIRLPOOL and MOVE_HEADBUTT.
constexpr int GEN1_FIELD_MOVES[] = {MOVE_CUT,   MOVE_FLY, MOVE_SURF,     MOVE_STRENGTH,
                                    MOVE_FLASH, MOVE_DIG, MOVE_TELEPORT, MOVE_YOLKSHARE};

// Callers see this order through hm_field_moves(), unlike that of the list above.
constexpr int HM_FIELD_MOVES[] = {MOVE_CUT,   MOVE_FLY,       MOVE_SURF,     MOVE_STRENGTH,
                                  MOVE_FLASH, MOVE_WHIRLPOOL, MOVE_WATERFALL};

/// What a block of a named tileset turns into.
struct CutBlock {
    // The key is the name because cut_replacement() derives it from the tileset's number and the
    // edition together. It has to match in full, so QUESSALY_MODERN needs a row of its own.
    std::string_view tileset;
    int block, replacement;
    CutAnimation animation;
};
constexpr CutAnimation TREE = CutAnimation::TREE, GRASS = CutAnimation::GRASS;
// A replacement may be cut again: in PARK block 19 turns into 3, and 3 turns into 4.
constexpr CutBlock CUT_BLOCKS[] = {
    {"QUESSALY", 3, 2, GRASS},   {"QUESSALY", 91, 60, TREE},  {"QUESSALY", 95, 61, TREE},
    {"QUESSALY", 99, 63, TREE},  {"QUESSALY", 103, 62, TREE}, {"QUESSALY_MODERN", 3, 2, GRASS},
    {"DURNHOLT", 11, 10, GRASS}, {"DURNHOLT", 50, 109, TREE}, {"DURNHOLT", 51, 108, TREE},
    {"DURNHOLT", 52, 111, TREE}, {"DURNHOLT", 53, 76, TREE},  {"DURNHOLT", 96, 110, TREE},
    {"PARK", 19, 3, GRASS},      {"PARK", 3, 4, GRASS},       {"FOREST", 15, 23, TREE},
};

constexpr int TILESET_QUESSALY = 1, WHIRLPOOL_BLOCK = 7, CALM_BLOCK = 54;

const FieldMove* rule_of(int move) {
    // The result points into RULES and is null for a move without a row, which callers must check.
    const auto* rule = std::ranges::find(RULES, move, &FieldMove::move);
    return rule == std::end(RULES) ? nullptr : rule;
}

template <std::size_t N>
bool holds(const int (&list)[N], int number) {
    return std::ranges::find(list, number) != std::end(list);
}

} // namespace

int badge_for_move(int move) {
    const FieldMove* rule = rule_of(move);
    // A move without a rule gives the same -1 as one that needs no badge; is_field_move() tells
    // them apart.
    return rule != nullptr ? rule->badge : NO_BADGE;
}

bool is_field_move(int move, const GameData* data) {
    // Without data the second generation's rules decide, so a caller who may be in the first
    // generation has to pass its data.
    return data != nullptr && data->generation() == RomRegistry::GEN1
               ? holds(GEN1_FIELD_MOVES, move)
               : rule_of(move) != nullptr;
}

std::span<const int> field_moves() {
    return MENU_ORDER;
}
std::span<const int> hm_field_moves() {
    return HM_FIELD_MOVES;
}

bool is_hm_field_move(int move) {
    return holds(HM_FIELD_MOVES, move);
}

std::string used_text(int move, std::string_view user) {
    const FieldMove* rule = rule_of(move);
    return rule != nullptr ? filled(rule->used, {user}) : std::string();
}

std::string move_boulders_text(std::string_view user) {
    return filled("%s can\nmove boulders.", {user});
}

bool cuttable(int code) {
    // These are the codes 0x10 to 0x1F that grass_kind() takes for grass. It also accepts 0x20 and
    // 0x28, which cannot be cut.
    constexpr int GRASSES[] = {0x10, 0x18, 0x14, 0x1C};
    return cut_tree_tile(code) || holds(GRASSES, code);
}

bool cut_tree_tile(int code) {
    return code == 0x12 || code == 0x1A;
}

bool whirlpool_tile(int code) {
    return code == Gen2WorldCollision::COLL_WHIRLPOOL ||
           code == Gen2WorldCollision::COLL_WHIRLPOOL_2C;
}

bool waterfall_tile(int code) {
    return code == Gen2WorldCollision::COLL_WATERFALL ||
           code == Gen2WorldCollision::COLL_CURRENT_DOWN;
}

bool headbutt_tile(int code) {
    return code == Gen2WorldCollision::COLL_HEADBUTT_TREE ||
           code == Gen2WorldCollision::COLL_HEADBUTT_TREE_1D;
}

std::optional<BlockReplacement> cut_replacement(int tileset, int block, bool quenloe) {
    const std::string_view name = Gen2Layout::tileset_name(quenloe, tileset);
    for (const CutBlock& row : CUT_BLOCKS) {
        // Both parts must match: block 3 of QUESSALY gives block 2 with the grass animation, while
        // a block that has no row gives no value.
        if (row.tileset == name && row.block == block) {
            return BlockReplacement{row.replacement, row.animation};
        }
    }
    return std::nullopt;
}

std::optional<BlockReplacement> whirlpool_replacement(int tileset, int block) {
    if (tileset != TILESET_QUESSALY || block != WHIRLPOOL_BLOCK) {
        return std::nullopt;
    }
    // Only the block is set; the animation keeps its default, TREE, and tells nothing about the
    // whirlpool.
    return BlockReplacement{CALM_BLOCK};
}

} // namespace tavrel::Gen2WorldFieldMove

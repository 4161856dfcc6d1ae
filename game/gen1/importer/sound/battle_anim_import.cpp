/*
 * Decodes the battle animations and stores them as one stretch of their bank, with the addresses
 * of the tables inside it. The walks follow each table's pointers, test the numbers found there
 * against the tables they refer to, and note the lowest and highest address reached. From these
 * import_battle_anims works out which bytes to keep. The special effects are read first, because
 * the walk over the animations accepts only effects in that list. The sheets of tiles are written
 * to the cache on their own.
 */
#include <algorithm>
#include <optional>

#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/moves.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// The bank of all animations, by the addresses that the handheld sees.
class AnimBank {
public:
    // Keeps a reference, so the cartridge must outlive it.
    explicit AnimBank(const RomFile& rom) : rom_(rom) {}

    static constexpr bool holds(int address) { return RomFile::is_banked(address); }

    // An address outside the bank reads as 0, which can also be proper data. The walks therefore
    // ask holds about the addresses they rely on.
    int u8(int address) const { return holds(address) ? rom_.u8(offset(address)) : 0; }
    // Low byte first, with both addresses tested on their own.
    int u16(int address) const { return u8(address) | u8(address + 1) << 8; }

    static constexpr int offset(int address) { return RomFile::linear(ANIM_BANK, address); }

private:
    const RomFile& rom_;
};

/// What a table and all that it leads to takes, and how many sprites or rows that are.
struct Extent {
    // The stretch runs from lowest up to, but not including, highest.
    int lowest, highest, rows = 0;

    // Begins with the table itself, at two bytes a pointer: ten pointers at $4000 reach up to
    // $4014.
    Extent(int table, int pointers) : lowest(table), highest(table + pointers * 2) {}
    void take(int from, int to) {
        lowest = std::min(lowest, from);
        highest = std::max(highest, to);
    }
};

/// The effects that animations may ask for; none if the table is malformed.
std::vector<int> read_special_effects(const AnimBank& bank, int table) {
    constexpr std::size_t FEWEST = 32, MOST = 64;
    std::vector<int> effects;
    // Goes on at exactly 64 effects, so that the end marker behind them can still be read. A
    // further effect ends the loop, and the table counts as malformed.
    for (int at = table; effects.size() <= MOST; at += SPECIAL_EFFECT_ROW_SIZE) {
        const int effect = bank.u8(at);
        if (effect == ANIM_END) {
            // Too short a list points to a wrong place that happens to hold the end marker early.
            return effects.size() < FEWEST ? std::vector<int>() : effects;
        }
        // Ids below the first effect and repeated ones do not belong in this table.
        if (effect < ANIM_FIRST_SE_ID || lists(effects, effect)) {
            break;
        }
        effects.push_back(effect);
    }
    return {};
}

// A block is a count followed by its sprites. A block that several pointers share adds its sprites
// once for each of them.
std::optional<Extent> walk_frame_blocks(const AnimBank& bank, int table) {
    Extent extent(table, FRAME_BLOCK_COUNT);
    for (int block = 0; block < FRAME_BLOCK_COUNT; ++block) {
        const int at = bank.u16(table + block * 2), sprites = bank.u8(at);
        const int end = at + 1 + sprites * FRAME_BLOCK_SPRITE_SIZE;
        // Tests the last byte and not end, which may lie just behind the bank. Without sprites,
        // end - 1 is the count itself.
        if (!bank.holds(at) || !bank.holds(end - 1)) {
            return std::nullopt;
        }
        extent.take(at, end);
        extent.rows += sprites;
    }
    return extent;
}

std::optional<Extent> walk_subanims(const AnimBank& bank, int table) {
    Extent extent(table, SUBANIM_COUNT);
    for (int subanim = 0; subanim < SUBANIM_COUNT; ++subanim) {
        const int at = bank.u16(table + subanim * 2), header = bank.u8(at);
        // One byte holds the number of rows in its low bits and the type above them.
        const int rows = header & SUBANIM_COUNT_MASK;
        const int end = at + 1 + rows * SUBANIM_ROW_SIZE;
        // A subanimation without rows is refused, unlike a frame block without sprites.
        if (!bank.holds(at) || !bank.holds(end - 1) || rows == 0 ||
            header >> SUBANIM_TYPE_SHIFT >= SUBANIMTYPE_COUNT) {
            return std::nullopt;
        }
        for (int row = at + 1; row < end; row += SUBANIM_ROW_SIZE) {
            // The three bytes of a row are a frame block, a base coordinate and a mode. The first
            // two index tables, so a number past their end would lead to foreign data.
            if (bank.u8(row) >= FRAME_BLOCK_COUNT || bank.u8(row + 1) >= BASE_COORD_COUNT ||
                bank.u8(row + 2) >= FRAMEBLOCKMODE_COUNT) {
                return std::nullopt;
            }
        }
        extent.take(at, end);
        extent.rows += rows;
    }
    return extent;
}

// Goes through the rows of the animations, whose size depends on their first byte. Rows are not
// counted, so the extent's rows stay at 0.
std::optional<Extent> walk_anims(const AnimBank& bank, int table, int count,
                                 const std::vector<int>& effects) {
    constexpr int MOST_ROWS = 64; // with the one that ends them
    Extent extent(table, count);
    for (int anim = 0; anim < count; ++anim) {
        const int start = bank.u16(table + anim * 2);
        int at = start;
        // An address outside the bank enters the loop whatever it reads as, and is refused there.
        for (int row = 1; bank.u8(at) != ANIM_END || !bank.holds(at); ++row) {
            const int first = bank.u8(at);
            const bool is_effect = first >= ANIM_FIRST_SE_ID;
            // Row 64 may only be the end marker, which leaves room for 63 commands. An effect must
            // be in the list; for other rows the third byte names the subanimation.
            if (row == MOST_ROWS || !bank.holds(at) ||
                !(is_effect ? lists(effects, first) : bank.u8(at + 2) < SUBANIM_COUNT)) {
                return std::nullopt;
            }
            at += is_effect ? ANIM_SE_SIZE : ANIM_SUBANIM_SIZE;
        }
        // The end marker belongs to the stretch, hence the one added.
        extent.take(start, at + 1);
    }
    return extent;
}

/// Writes the three sheets that animations are drawn with; no rows if one of them is malformed.
List write_tilesets(Gen1Job& job, const AnimBank& bank, int table) {
    List rows;
    for (int sheet = 0; sheet < ANIM_TILESET_COUNT; ++sheet) {
        const int row = table + sheet * ANIM_TILESET_ROW_SIZE;
        const int tiles = bank.u8(row + ANIM_TILESET_TILES);
        const int address = bank.u16(row + ANIM_TILESET_POINTER);
        const int at = AnimBank::offset(address);
        if (tiles == 0 || !bank.holds(address) ||
            !job.rom.in_bounds(at, std::int64_t{tiles} * VellTiles::TILE_BYTES)) {
            // Sheets before this one may already be in the cache; the caller fails the job on the
            // empty list.
            return {};
        }
        job.write_indices(RomCache::battle_anim_gfx(sheet),
                          VellTiles::decode_2bpp_strip(job.rom.bytes(), at, tiles).pixels,
                          "the battle animations");
        rows.push_back(
            Record{{"tiles", tiles}, {"bank", ANIM_BANK}, {"address", address}, {"sheet", true}});
    }
    return rows;
}

} // namespace

void import_battle_anims(Gen1Job& job) {
    const LayoutProfile& layout = job.layout;
    const AnimBank bank(job.rom);
    // Turns the layout's offsets into addresses in the bank, the form in which the pointers of the
    // tables are stored.
    const int anim_table = address_of(layout.attack_anims), coords = address_of(layout.base_coords),
              sounds = address_of(layout.move_sounds), deltas = address_of(layout.falling_deltas),
              frame_blocks = address_of(layout.frame_blocks),
              subanims = address_of(layout.subanims);

    const std::vector<int> effects = read_special_effects(bank, address_of(layout.special_effects));
    const auto blocks = walk_frame_blocks(bank, frame_blocks);
    const auto moves = walk_subanims(bank, subanims);
    const auto anims = walk_anims(bank, anim_table, anim_count(layout.id), effects);
    const List sheets = write_tilesets(job, bank, address_of(layout.anim_tilesets));
    // One message covers all the walks, so nothing that they returned may be used before this
    // test. The optional extents are dereferenced right below.
    if (!job.rom.in_bounds(AnimBank::offset(RomFile::BANK_SIZE), RomFile::BANK_SIZE) ||
        !bank.holds(deltas + FALLING_DELTA_BYTES - 1) || effects.empty() || !blocks || !moves ||
        !anims || sheets.empty()) {
        return job.fail("Could not decode the battle animations.");
    }

    // Takes in the tables, what they lead to, the sounds and the coordinates. The sounds only bear
    // on the start and the coordinates only on the end.
    const int start = std::min({sounds, blocks->lowest, moves->lowest, anims->lowest});
    const int end = std::max({coords + BASE_COORD_COUNT * BASE_COORD_SIZE, blocks->highest,
                              moves->highest, anims->highest});
    Record all{{"bank", ANIM_BANK}, {"address", start}, {"count", anim_count(layout.id)}};
    SectionBytes bytes;
    bytes.put(all, job.rom.view(AnimBank::offset(start), end - start));
    // The tables keep their addresses in the bank. Since the stored bytes begin at start, address
    // X is found at byte X - start.
    job.write_section(RomCache::BATTLE_ANIMS,
                      Record{{"anims", std::move(all)},
                             {"tables", Record{{"attack_anims", anim_table},
                                               {"subanims", subanims},
                                               {"frame_blocks", frame_blocks},
                                               {"base_coords", coords},
                                               {"move_sounds", sounds}}},
                             {"special_effects", List(effects.begin(), effects.end())},
                             {"falling_deltas",
                              numbers_at(job.rom, AnimBank::offset(deltas), FALLING_DELTA_BYTES)},
                             {"object_gfx", sheets}},
                      std::move(bytes), "the battle animations");
    job.count("battle_anim_count", anim_count(layout.id));
    // The number comes from moves, which holds the walk over the subanimations.
    job.count("subanim_frames", moves->rows);
    job.count("frame_block_sprites", blocks->rows);
}

} // namespace tavrel::Gen1Import

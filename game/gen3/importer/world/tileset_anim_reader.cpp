/*
 * Turns the routine that sets up a tileset's animation into a row that tells which frames are
 * copied where and when. The routine's offset is looked up in the layout to get a name, and that
 * name selects a clock and the specs of the edition's group. For each spec, add_rows reads the
 * table of frames through read_table, keeps the bytes of the frames and adds one row, or one per
 * place where the spec has a table of places. An unknown routine or a single bad pointer in these
 * tables refuses the whole animation.
 */
#include <algorithm>
#include <span>

#include "game/core/text.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/importer/world/tileset_reader.h"
#include "game/gen3/layout/pointers.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr std::uint32_t VIDEO_BASE = 0x06000000;

/// An animation with a counter of its own, or one that begins in step with the primary tileset's.
/// All others run along with the primary tileset.
struct Clock {
    std::string_view animation;
    // Stays -1 for an animation without a counter of its own, such as Kettrin, which only sets
    // sync.
    int length = -1;
    bool sync = false;
};
// Every group but Hawe uses this list. A length that is set is a multiple of every * count for the
// animation's rows: those of QuoralisGym take 8 * 3 = 24 steps a round, and 240 holds ten rounds,
// so starting over does not cut one short.
constexpr Clock TOLQUAY_CLOCKS[] = {
    {"General", 256},  {"Building", 256},     {"Underwater", 128},    {"QuoralisGym", 240},
    {"LastFour", 128}, {"Kettrin", -1, true}, {"Raftessa", -1, true},
};
// Rows of one animation can differ in their rounds: those of General take 8 * 8 = 64, 16 * 8 = 128
// and 16 * 5 = 80 steps, and 640 is the least number that all three divide.
constexpr Clock HAWE_CLOCKS[] = {
    {"General", 640},   {"JadrethCity", 120}, {"OrvexCo", 160},
    {"MtCindrel", 256}, {"RusportGym", 240},  {"JadrethGym", 256},
};

/// A table of frames and, where each of the `every` remainders copies to a place of its own, the
/// table of those places.
struct Tables {
    std::string_view frames, places;
};

/// What an animation copies, and when. Thessol has the rows of Falvik and Pellisk, but other names
/// for their tables; a row without a table is one that the editions lack.
struct Spec {
    std::string_view animation;
    // A copy is due when the counter leaves the remainder `at` on division by `every`; `count` is
    // the number of frames in the table. Tolquay's General has rows at 0 to 4 of 16, so its copies
    // fall on different steps.
    int every, at, count;
    // The tile is -1 where the target comes from a table of places or is a palette, as for
    // TrialRing. The bytes are those of one frame, not of the whole table.
    int tile, bytes;
    Tables tables, thessol;
    // `add` shifts the choice of frame: Fumarek's second steam row shares the four frames of the
    // first but is two ahead. `from` and `below` bound a row: Kettrin's tables of twelve frames
    // serve below 12, and from 12 on tables of four take over the same places.
    int add = 0, from = 0, below = 65536;
    int palette = -1;
};

// clang-format off
constexpr Spec TOLQUAY_SPECS[] = {
    {"General",      16, 0,  4,  508,  128, {"General0"},        {"General_Flower"}},
    {"General",      16, 1,  8,  432,  960, {"General1"},        {"General_Water"}},
    {"General",      16, 2,  8,  464,  320, {"General2"},        {"General_SandWaterEdge"}},
    {"General",      16, 3,  4,  496,  192, {"General3"},        {"General_Waterfall"}},
    {"General",      16, 4,  4,  480,  320, {"General4"},        {"General_LandWaterEdge"}},
    {"Building",      8, 0,  2,  496,  128, {"InsideBuilding0"}, {"Building_TvTurnedOn"}},
    {"Ferrowan",      8, 0,  8,   -1,  128, {"Ferrowan0", "FerrowanVDests0"},
                                            {"Ferrowan_WindyWater", "Ferrowan_WindyWater_VDests"}},
    {"Ferrowan",      8, 0,  2,  960,  128, {"Ferrowan1"},       {"Ferrowan_Fountain"}},
    {"Skellan",       8, 0,  4,  682,  192, {},                  {"Skellan_Flag"}},
    {"Dunmarra",     16, 0,  4,  736,  128, {},                  {"Dunmarra_Balloons"}},
    {"Kettrin",       8, 0, 12,   -1,  128, {"Kettrin0", "KettrinVDests0"},
                                            {"Kettrin_Flower1", "Kettrin_Flower1_VDests"},
                                            0, 0, 12},
    {"Kettrin",       8, 0, 12,   -1,  128, {"Kettrin1", "KettrinVDests1"},
                                            {"Kettrin_Flower2", "Kettrin_Flower2_VDests"},
                                            0, 0, 12},
    {"Kettrin",       8, 0,  4,   -1,  128, {"Kettrin2", "KettrinVDests0"},
                                            {"Kettrin_Flower1_B", "Kettrin_Flower1_VDests"},
                                            0, 12},
    {"Kettrin",       8, 0,  4,   -1,  128, {"Kettrin3", "KettrinVDests1"},
                                            {"Kettrin_Flower2_B", "Kettrin_Flower2_VDests"},
                                            0, 12},
    {"Fumarek",      16, 0,  4,  800,  128, {"Fumarek0"},        {"Fumarek_Steam"}},
    {"Fumarek",      16, 0,  4,  804,  128, {"Fumarek0"},        {"Fumarek_Steam"}, 2},
    {"Fumarek",      16, 1,  4,  672,  128, {"Fumarek1_Cave0"},  {"Fumarek_Cave_Lava"}},
    {"Pinnadel",      8, 0,  8,   -1,  128, {"Pinnadel0", "PinnadelVDests0"},
                                            {"Pinnadel_Flowers", "Pinnadel_VDests"}},
    {"Raftessa",     16, 0,  4,  976,  960, {"Raftessa0"},       {"Raftessa_LogBridges"}},
    {"Raftessa",     16, 1,  8, 1008,  256, {"Raftessa1"},       {"Raftessa_WaterCurrents"}},
    {"Quoralis",     16, 0,  8,  752, 3072, {},                  {"Quoralis_StormyWater"}},
    {"TrialGroundsOutsideWest", 8, 0, 4, 730, 192, {},           {"TrialGroundsOutsideWest_Flag"}},
    {"TrialGroundsOutsideEast", 8, 0, 4, 730, 192, {},           {"TrialGroundsOutsideEast_Flag"}},
    {"Underwater",   16, 0,  4, 1008,  128, {"Underwater0"},     {"Underwater_Seaweed"}},
    {"QuoralisGym",   8, 0,  3, 1008,  384, {"QuoralisGym0"},    {"QuoralisGym_SideWaterfall"}},
    {"QuoralisGym",   8, 0,  3,  976,  640, {"QuoralisGym1"},    {"QuoralisGym_FrontWaterfall"}},
    {"Cave",         16, 1,  4,  928,  128, {"Fumarek1_Cave0"},  {"Fumarek_Cave_Lava"}},
    {"LastFour",     64, 0,  2,  992,  128, {"LastFour0"},       {}},
    {"LastFour",     64, 1,  2,  992,  128, {},                  {"LastFour_FloorLight"}},
    {"LastFour",      8, 1,  4, 1016,   32, {"LastFour1"},       {"LastFour_WallLights"}},
    {"KettrinGym",    2, 0,  2,  656,  512, {"KettrinGym0"},     {"KettrinGym_ElectricGates"}},
    {"BikeShop",      4, 0,  2, 1008,  288, {"BikeShop0"},       {"BikeShop_BlinkingLights"}},
    {"TrialPyre",     8, 0,  3,  663,  256, {},                  {"TrialPyre_Torch"}},
    {"TrialPyre",     8, 0,  3,  647,  256, {},                  {"TrialPyre_StatueShadow"}},
    {"TrialRing",     4, 0,  4,   -1,   32, {},                  {"TrialRingFloorLightPals"},
                                            0, 0, 65536, 8},
};
// No spec here has a table of places, so each gives a single row. The second pair of names stays
// empty because it is chosen for Thessol alone.
constexpr Spec HAWE_SPECS[] = {
    {"General",      8, 0, 8, 464,  576, {"General_SandWatersEdge"}, {}},
    {"General",     16, 1, 8, 416, 1536, {"General_Water_Current_LandWatersEdge"}, {}},
    {"General",     16, 2, 5, 508,  128, {"General_Flower"}, {}},
    {"JadrethCity", 12, 0, 5, 744,  256, {"JadrethCity_Fountain"}, {}},
    {"OrvexCo",     10, 0, 4, 976,  256, {"OrvexCo_Fountain"}, {}},
    {"MtCindrel",   16, 0, 4, 896,  256, {"MtCindrel_Steam"}, {}},
    {"RusportGym",   2, 0, 2, 880,  224, {"RusportGym_MotorizedDoor"}, {}},
    {"JadrethGym",  16, 0, 4, 739,  128, {"JadrethGym_Flowers"}, {}},
};
// clang-format on

/// The offsets that so many pointers of a table name, counted from where their kind of memory
/// begins; empty if any of them leads astray.
std::vector<int> read_table(const RomFile& rom, const LayoutProfile& layout, std::string_view name,
                            int count, std::uint32_t base) {
    const int table = place_of(layout.tileset_anims.tables, name);
    std::vector<int> offsets;
    for (int i = 0; i < count; ++i) {
        const int at = table + i * POINTER_SIZE;
        // The subtraction is unsigned, so an address below the base wraps to a huge offset and
        // fails the same test as one above the window: 0x05FFFFFE less VIDEO_BASE gives
        // 0xFFFFFFFE.
        const std::uint32_t offset = rom.u32le(at) - base;
        if (table < 0 || !rom.in_bounds(at, POINTER_SIZE) || offset >= ROM_WINDOW ||
            offset % 2 != 0) {
            // One bad pointer empties the result. As each spec asks for at least one, callers can
            // take empty to mean broken.
            return {};
        }
        offsets.push_back(static_cast<int>(offset));
    }
    return offsets;
}

/// The frame is behind the counter by `sub`.
Record row_of(const Spec& spec, const std::vector<int>& frames, int at, int sub, int tile) {
    Record row{{"every", spec.every}, {"div", spec.every},
               {"add", spec.add},     {"below", spec.below},
               {"from", spec.from},   {"table", List(frames.begin(), frames.end())},
               {"bytes", spec.bytes}, {"at", at},
               {"sub", sub},          {"tile", tile}};
    if (spec.palette >= 0) {
        row["palette"] = spec.palette;
    }
    return row;
}

/// Adds the rows that a spec stands for; false if its tables or frames are not there.
bool add_rows(const RomFile& rom, const LayoutProfile& layout, const Spec& spec,
              const Tables& tables, List& rows, ByteRuns& frames) {
    // A broken table comes back empty, skips the loop and is caught only by the returns below. A
    // row may have been added by then, but the caller drops the whole animation in that case.
    const std::vector<int> table = read_table(rom, layout, tables.frames, spec.count, ROM_BASE);
    for (const int frame : table) {
        if (!rom.in_bounds(frame, spec.bytes)) {
            return false;
        }
        frames.keep(frame, rom.view(frame, spec.bytes));
    }
    if (tables.places.empty()) {
        rows.push_back(row_of(spec, table, spec.at, 0, spec.tile));
        return !table.empty();
    }
    // There is one place per remainder. Ferrowan's spec with places has 8 of them and gives eight
    // rows whose `at` and `sub` run from 0 to 7, all with the same frames; the spec's own `at` and
    // `tile` are not used.
    const std::vector<int> places = read_table(rom, layout, tables.places, spec.every, VIDEO_BASE);
    int remainder = 0;
    for (const int place : places) {
        // A place counts bytes from the start of video memory, so dividing by the size of a tile
        // gives the tile's number.
        rows.push_back(row_of(spec, table, remainder, remainder, place / VkaTiles::TILE_BYTES));
        ++remainder;
    }
    return !table.empty() && !places.empty();
}

} // namespace

TilesetAnimRead read_tileset_anim(const RomFile& rom, const LayoutProfile& layout, int routine) {
    const auto& routines = layout.tileset_anims.routines;
    const auto found = [&] {
        LayoutReads any; // of them may be wrong, not only those that are looked at last
        const LayoutReads::Listening aside(any);
        return std::ranges::find(routines, routine, &NamedPlace::place);
    }();
    // A negative offset is refused even if an entry of the layout holds the same number.
    if (found == routines.end() || routine < 0) {
        return {
            Result::refusal(format_text("A tileset moves by the routine at %d, which is none of "
                                        "layout.tileset_anims.routines.",
                                        routine))};
    }
    const bool is_hawe = layout.group == Gen3Group::HAWE;
    const auto clocks =
        is_hawe ? std::span<const Clock>(HAWE_CLOCKS) : std::span<const Clock>(TOLQUAY_CLOCKS);
    const auto specs =
        is_hawe ? std::span<const Spec>(HAWE_SPECS) : std::span<const Spec>(TOLQUAY_SPECS);
    const auto own_clock = std::ranges::find(clocks, found->name, &Clock::animation);
    // An animation that is not listed gets length -1 and no sync, which means that it runs along
    // with the primary tileset.
    const Clock clock = own_clock == clocks.end() ? Clock{found->name} : *own_clock;

    TilesetAnimRead read;
    List rows;
    for (const Spec& spec : specs) {
        const Tables& tables = layout.group == Gen3Group::THESSOL ? spec.thessol : spec.tables;
        // A spec without a table for this group is passed over, not refused: of LastFour's two
        // specs with 64 steps, Thessol uses the one at 1 and the others the one at 0. If no spec
        // is left, the rows stay empty.
        if (spec.animation != found->name || tables.frames.empty()) {
            continue;
        }
        if (!add_rows(rom, layout, spec, tables, rows, read.frames)) {
            return {Result::refusal(format_text("The frames of the moving tileset %s are broken.",
                                                std::string(found->name).c_str()))};
        }
    }
    read.row = {{"name", found->name},
                {"length", clock.length},
                {"sync", clock.sync},
                {"rows", std::move(rows)}};
    return read;
}

} // namespace tavrel::Gen3Import

/*
 * Ties each number of a layout profile to a path, a pointer into the profile and the value known
 * for its edition. Compiled-in tables hold one column per edition, and the id of the profile picks
 * the column. A blank profile gets its lists first and then its numbers, written through the field
 * pointers; the queries build the same fields again over a copy. ABSENT marks what an edition does
 * not have, NOT_SUPPLIED what is still to be filled in. Because fields point into the profile and
 * its vectors, they are valid only while that profile lives and its lists keep their size.
 */
#include "game/gen3/layout/layout_fields.h"

#include "game/gen3/layout/maps.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen3Layout {
namespace {

/// A number in each edition: Falvik, Pellisk, Hadrune, Wenthal, Thessol.
using Places = std::array<int, 5>;

// The position of the id in the registry's list is used directly as the column, so that list has
// to keep the order of `Places`. An id that is not found yields the list's size, which the modulo
// turns into 0: with five ids, 5 % 5 picks the first column, Falvik. Callers therefore get no sign
// that an id was unknown.
std::size_t column_of(std::string_view id) {
    const auto ids = RomRegistry::ids_of_generation(RomRegistry::GEN3);
    return static_cast<std::size_t>(std::ranges::find(ids, id) - ids.begin()) % ids.size();
}

// The numbers are separate members so that a table row can be written flat, without inner braces.
// `places()` gathers them into an array that a column can index; its order has to match `Places`.
struct Row {
    const char* path;
    LayoutNumber* place;
    int falvik, pellisk, hadrune, wenthal, thessol;
    Places places() const { return {falvik, pellisk, hadrune, wenthal, thessol}; }
};

// The kind follows from the path alone: `item_count` and `dex_entry_size` are counts, while
// `items` and `trainer_battle_scripts.0` are offsets. A new row that holds a size or a number of
// things needs a path ending in `_count`, or a place in this condition, or it will be taken for an
// offset.
FactKind kind_of(std::string_view path) {
    const bool counts = path.ends_with("_count") || path == "dex_entry_size" || path == "dex_pages";
    return counts ? FactKind::COUNT : FactKind::OFFSET;
}

// Makes the path and the pointer from one member name: `AT(items)` becomes `"items", &p.items`.
// Renaming a member therefore also renames its path. It works only where the profile is called
// `p`.
#define AT(member) #member, &p.member

// clang-format off
std::vector<Row> rows_of(LayoutProfile& p) {
    // The rows of this array spell out path and pointer by hand, because `AT` would produce a path
    // with brackets, `trainer_battle_scripts[0]`, instead of the dotted
    // `trainer_battle_scripts.0`.
    auto& battle = p.trainer_battle_scripts;
    return {
        // what                              Falvik    Pellisk   Hadrune   Wenthal   Thessol
        {AT(species_names),                  0x1F7184, 0x1F7114, 0x245F50, 0x245F2C, 0x3185C8},
        {AT(species_info),                   0x1FEC30, 0x1FEBC0, 0x2547F4, 0x2547D0, 0x3203CC},
        {AT(species_to_national),            0x1FC52E, 0x1FC4BE, 0x25205E, 0x25203A, 0x31DC82},
        {AT(species_to_tolquay),             0x1FC1F8, 0x1FC188, 0x251D28, 0x251D04, 0x31D94C},
        {AT(learnsets),                      0x207BE0, 0x207B70, 0x25D824, 0x25D804, 0x32937C},
        {AT(evolutions),                     0x203B80, 0x203B10, 0x2597C4, 0x2597A4, 0x32531C},
        {AT(moves),                          0x1FB144, 0x1FB0D4, 0x250C74, 0x250C50, 0x31C898},
        {AT(move_names),                     0x1F8338, 0x1F82C8, 0x247104, 0x2470E0, 0x31977C},
        {AT(type_names),                     0x1F9888, 0x1F9818, 0x24F210, 0x24F1EC, 0x31AE38},
        {AT(type_effectiveness),             0x1F9738, 0x1F96C8, 0x24F0C0, 0x24F09C, 0x31ACE8},
        {AT(ability_names),                  0x1FA260, 0x1FA1F0, 0x24FCB0, 0x24FC8C, 0x31B6DB},
        {AT(ability_descriptions),           0x1FA128, 0x1FA0B8, 0x24FB78, 0x24FB54, 0x31BAD4},
        {AT(items),                          0x3C5580, 0x3C55DC, 0x3DB098, 0x3DAED4, 0x5839A0},
        {AT(item_count),                     349,      349,      375,      375,      377},
        {AT(dex_entries),                    0x3B1874, 0x3B18D0, 0x44E8B0, 0x44E2E0, 0x56B5B0},
        {AT(dex_entry_size),                 36,       36,       36,       36,       32},
        {AT(dex_pages),                      2,        2,        1,        1,        1},

        {AT(front_pics),                     0x1E836C, 0x1E82FC, 0x23511C, 0x2350F8, 0x30A18C},
        {AT(back_pics),                      0x1E980C, 0x1E979C, 0x2365BC, 0x236598, 0x3028B8},
        {AT(normal_palettes),                0x1EA5CC, 0x1EA55C, 0x23737C, 0x237358, 0x303678},
        {AT(shiny_palettes),                 0x1EB38C, 0x1EB31C, 0x23813C, 0x238118, 0x304438},
        {AT(front_coords),                   0x1E7C8C, 0x1E7C1C, 0x234A3C, 0x234A18, 0x300D38},
        {AT(back_coords),                    0x1E912C, 0x1E90BC, 0x235EDC, 0x235EB8, 0x3021D8},

        {AT(trainers),                       0x1F0514, 0x1F04A4, 0x23EB38, 0x23EB14, 0x310030},
        {AT(trainer_count),                  694,      694,      743,      743,      855},
        {AT(trainer_class_names),            0x1F0220, 0x1F01B0, 0x23E5C8, 0x23E5A4, 0x30FCD4},
        {AT(trainer_class_count),            58,       58,       107,      107,      66},
        {AT(trainer_pics),                   0x1EC554, 0x1EC4E4, 0x2395EC, 0x2395C8, 0x305654},
        {AT(trainer_palettes),               0x1EC7EC, 0x1EC77C, 0x239A8C, 0x239A68, 0x30593C},
        {AT(trainer_coords),                 0x1EC408, 0x1EC398, 0x23939C, 0x239378, 0x3054E0},
        {AT(trainer_pic_count),              83,       83,       148,      148,      93},
        {AT(trainer_money),                  0x1F9908, 0x1F9898, 0x24F290, 0x24F26C, 0x31AEB8},

        {AT(map_groups),                     0x3085A0, 0x308530, 0x352718, 0x3526F8, 0x486578},
        {AT(wild_headers),                   0x39D46C, 0x39D2B4, 0x3C9D28, 0x3C9B64, 0x552D48},
        {AT(wild_header_count),              97,       97,       132,      132,      124},
        {AT(movement_types),                 0x36DBD4, 0x36DB64, 0x39FD7C, 0x39FD5C, 0x50557C},
        {AT(movement_type_count),            77,       77,       81,       81,       81},
        {AT(object_graphics),                0x36DC70, 0x36DC00, 0x39FE20, 0x39FE00, 0x505620},
        {AT(object_graphics_count),          218,      218,      152,      152,      239},
        {AT(kettrin_graphics),               ABSENT,   ABSENT,   ABSENT,   ABSENT,   0x5059DC},
        {AT(kettrin_graphics_count),         ABSENT,   ABSENT,   ABSENT,   ABSENT,   7},
        {AT(step_anims),                     ABSENT,   ABSENT,   0x3A3708, 0x3A36E8, 0x5094AC},
        {AT(object_palettes),                0x373794, 0x373724, 0x3A51C8, 0x3A51A8, 0x50BBC8},
        {AT(object_palette_tags),            0x3739B4, 0x373944, 0x3A53A0, 0x3A5380, 0x50BE38},
        {AT(player_reflection_palettes),     0x37388C, 0x37381C, 0x3A5278, 0x3A5258, 0x50BD00},
        {AT(special_reflection_palettes),    0x3738FC, 0x37388C, 0x3A52E8, 0x3A52C8, 0x50BD78},
        {AT(surfable_behaviors),             0x308E44, 0x308DD4, 0x352FE8, 0x352FC8, 0x486EFC},
        {AT(shadow_templates),               0x36DFD8, 0x36DF68, 0x3A0080, 0x3A0060, 0x5059F8},
        {AT(icon_template),                  0x39B528, 0x39B370, 0x3C73F8, 0x3C7234, 0x5507B4},
        {AT(general_palette),                0x3694A0, 0x369430, 0x399018, 0x398FF8, 0x4F77B8},
        {AT(grass_palette),                  0x3694C0, 0x369450, 0x399038, 0x399018, 0x4F77D8},
        {AT(ash_palette),                    0x36CA60, 0x36C9F0, 0x39C5F8, 0x39C5D8, 0x4FACB8},
        {AT(cut_grass_template),             0x3C161C, 0x3C1678, 0x3D41BC, 0x3D3FF8, 0x57C66C},
        {AT(secret_power_templates),         0x3D2630, 0x3D268C, ABSENT,   ABSENT,   0x58E600},
        {AT(field_move_streaks),             0x39E92C, 0x39E774, 0x3CB660, 0x3CB49C, 0x55AE50},
        {AT(field_move_streaks_indoors),     0x39EDCC, 0x39EC14, 0x3CBB00, 0x3CB93C, 0x55B2F0},
        {AT(wobrelle_spots),                 0x1FCB9C, 0x1FCB2C, 0x2526CC, 0x2526A8, 0x31E2F0},
        {AT(weather_palette),                0x397100, 0x396F48, 0x3C2D50, 0x3C2B8C, 0x54C270},
        {AT(weather_sheets),                 0x397120, 0x396F68, 0x3C2D70, 0x3C2BAC, 0x54C290},
        {AT(drought_palette_pointers),       0x396FC0, 0x396E08, ABSENT,   ABSENT,   ABSENT},
        {AT(drought_colors),                 ABSENT,   ABSENT,   ABSENT,   ABSENT,   0x54014C},
        {AT(berries),                        0x3CD2E8, 0x3CD344, 0x3DF858, 0x3DF694, 0x58A670},
        {AT(berry_graphics),                 0x374484, 0x374414, ABSENT,   ABSENT,   0x50C908},
        {AT(berry_palettes),                 0x3743D8, 0x374368, ABSENT,   ABSENT,   0x50C85C},
        {AT(berry_pics),                     0x37432C, 0x3742BC, ABSENT,   ABSENT,   0x50C7B0},

        {AT(standard_scripts),               0x14B70C, 0x14B70C, 0x1604C8, 0x1604A4, 0x1DC2A0},
        {AT(standard_script_count),          8,        8,        10,       10,       11},
        {"trainer_battle_scripts.0", &battle[0], 0x19F838, 0x19F7C8, 0x1A4F39, 0x1A4F15, 0x271362},
        {"trainer_battle_scripts.1", &battle[1], 0x19F860, 0x19F7F0, 0x1A4F61, 0x1A4F3D, 0x27138A},
        {"trainer_battle_scripts.2", &battle[2], 0x19F898, 0x19F828, 0x1A4F99, 0x1A4F75, 0x2713C2},
        {"trainer_battle_scripts.3", &battle[3], 0x19F8A7, 0x19F837, 0x1A4FB6, 0x1A4F92, 0x2713D1},
        {"trainer_battle_scripts.4", &battle[4], 0x19F8CE, 0x19F85E, 0x1A4FEB, 0x1A4FC7, 0x2713F8},
    };
}

// Unlike `Row` this holds no pointer, since its target is an element of a list that is filled for
// each profile. The name links the two.
struct NamedRow {
    std::string_view name;
    Places places;
};

// ABSENT keeps a script out of the edition's list altogether, so it gets no field either. By these
// columns Thessol has all four scripts, Falvik and Pellisk have the first three, and Hadrune and
// Wenthal have none.
constexpr NamedRow NATIVE_SCRIPTS[] = {
    {"cave_use_secret_power",     {0x1A2D06, 0x1A2C96, ABSENT, ABSENT, 0x275A86}},
    {"tree_use_secret_power",     {0x1A2D5E, 0x1A2CEE, ABSENT, ABSENT, 0x275ADF}},
    {"shrub_use_secret_power",    {0x1A2DB6, 0x1A2D46, ABSENT, ABSENT, 0x275B38}},
    {"hide_quibb_when_grass_cut", {ABSENT,   ABSENT,   ABSENT, ABSENT, 0x267EDB}},
};

// How tilesets move. The published places are those of the first routine and, in the first two
// editions, of the first table.

constexpr Places GENERAL_ROUTINE = {471012, 471016, 459112, 459112, 658208};
// NOT_SUPPLIED is not the same as ABSENT here: the table exists in the last three editions, but
// its place is still open. It then starts out just like the later tables of the list, which have
// no known place in any edition.
constexpr Places GENERAL_TABLE = {3632956, 3632844, NOT_SUPPLIED, NOT_SUPPLIED, NOT_SUPPLIED};
// clang-format on

constexpr std::string_view FP_ROUTINES[] = {
    "General",    "Building",    "Ferrowan", "Kettrin",  "Fumarek",    "Pinnadel", "Raftessa",
    "Underwater", "QuoralisGym", "Cave",     "LastFour", "KettrinGym", "BikeShop", "Tiverly",
    "Skellan",    "Dunmarra",    "Ashlowe",  "Ulvenna",  "Chandrel",   "Brakkel",  "Quoralis"};
// The order matters at the front: the first name of a routine or table list is the one that
// receives `GENERAL_ROUTINE` or `GENERAL_TABLE`. Putting another name before `General0` would give
// it the place of that table.
constexpr std::string_view FP_TABLES[] = {
    "General0",        "General1",       "General2",     "General3",        "General4",
    "InsideBuilding0", "Ferrowan0",      "Ferrowan1",    "FerrowanVDests0", "Kettrin0",
    "Kettrin1",        "Kettrin2",       "Kettrin3",     "KettrinVDests0",  "KettrinVDests1",
    "Fumarek0",        "Fumarek1_Cave0", "Pinnadel0",    "PinnadelVDests0", "Raftessa0",
    "Raftessa1",       "Underwater0",    "QuoralisGym0", "QuoralisGym1",    "LastFour0",
    "LastFour1",       "KettrinGym0",    "BikeShop0"};
// The check catches a name lost or added, but not two names swapped. In the Falvik column one
// place of each list is known, which leaves 20 routines and 27 tables open, 47 places in all.
static_assert(std::size(FP_ROUTINES) == 21 && std::size(FP_TABLES) == 28);

constexpr std::string_view HAWE_ROUTINES[] = {"General",   "JadrethCity", "OrvexCo",
                                              "MtCindrel", "RusportGym",  "JadrethGym"};
constexpr std::string_view HAWE_TABLES[] = {
    "General_SandWatersEdge",   "General_Water_Current_LandWatersEdge",
    "General_Flower",           "JadrethCity_Fountain",
    "OrvexCo_Fountain",         "MtCindrel_Steam",
    "RusportGym_MotorizedDoor", "JadrethGym_Flowers"};
// Here too the first entries, `General` and `General_SandWatersEdge`, are the ones paired with the
// general places.
static_assert(std::size(HAWE_ROUTINES) == 6 && std::size(HAWE_TABLES) == 8);

constexpr std::string_view THESSOL_ROUTINES[] = {"General",
                                                 "Building",
                                                 "Ferrowan",
                                                 "Skellan",
                                                 "Dunmarra",
                                                 "Kettrin",
                                                 "Fumarek",
                                                 "Pinnadel",
                                                 "Raftessa",
                                                 "Quoralis",
                                                 "TrialGroundsOutsideWest",
                                                 "TrialGroundsOutsideEast",
                                                 "Underwater",
                                                 "QuoralisGym",
                                                 "Cave",
                                                 "LastFour",
                                                 "KettrinGym",
                                                 "BikeShop",
                                                 "TrialPyre",
                                                 "TrialRing",
                                                 "Tiverly",
                                                 "Ashlowe",
                                                 "Ulvenna",
                                                 "Chandrel",
                                                 "Brakkel"};
constexpr std::string_view THESSOL_TABLES[] = {"General_Flower",
                                               "General_Water",
                                               "General_SandWaterEdge",
                                               "General_Waterfall",
                                               "General_LandWaterEdge",
                                               "Building_TvTurnedOn",
                                               "Ferrowan_WindyWater",
                                               "Ferrowan_Fountain",
                                               "Ferrowan_WindyWater_VDests",
                                               "Skellan_Flag",
                                               "Dunmarra_Balloons",
                                               "Kettrin_Flower1",
                                               "Kettrin_Flower2",
                                               "Kettrin_Flower1_B",
                                               "Kettrin_Flower2_B",
                                               "Kettrin_Flower1_VDests",
                                               "Kettrin_Flower2_VDests",
                                               "Fumarek_Steam",
                                               "Fumarek_Cave_Lava",
                                               "Pinnadel_Flowers",
                                               "Pinnadel_VDests",
                                               "Raftessa_LogBridges",
                                               "Raftessa_WaterCurrents",
                                               "Quoralis_StormyWater",
                                               "TrialGroundsOutsideWest_Flag",
                                               "TrialGroundsOutsideEast_Flag",
                                               "Underwater_Seaweed",
                                               "QuoralisGym_SideWaterfall",
                                               "QuoralisGym_FrontWaterfall",
                                               "LastFour_FloorLight",
                                               "LastFour_WallLights",
                                               "KettrinGym_ElectricGates",
                                               "BikeShop_BlinkingLights",
                                               "TrialPyre_Torch",
                                               "TrialPyre_StatueShadow",
                                               "TrialRingFloorLightPals"};
// With the Thessol column only the first routine is known, so 24 routines and all 36 tables start
// out open.
static_assert(std::size(THESSOL_ROUTINES) == 25 && std::size(THESSOL_TABLES) == 36);

// Sets only the names. The places get their values later, when `blank_profile` writes through the
// fields.
std::vector<NamedPlace> named(std::span<const std::string_view> names) {
    std::vector<NamedPlace> places;
    for (const std::string_view name : names) {
        places.push_back({name});
    }
    return places;
}

/// The lists and their names, all of them compiled in.
void fill_lists(LayoutProfile& layout) {
    // Scripts are appended, not replaced, so this has to run just once on a fresh profile. `id`
    // and `group` must be set before: the id selects the column that decides which scripts are
    // listed, and the group selects the map group sizes and animation names below.
    for (const NamedRow& script : NATIVE_SCRIPTS) {
        if (script.places[column_of(layout.id)] != ABSENT) {
            layout.native_scripts.push_back({script.name});
        }
    }
    switch (layout.group) {
        case Gen3Group::FP:
            layout.map_group_sizes = FP_MAP_GROUP_SIZES;
            layout.tileset_anims = {named(FP_ROUTINES), named(FP_TABLES)};
            break;
        case Gen3Group::HAWE:
            layout.map_group_sizes = HAWE_MAP_GROUP_SIZES;
            layout.tileset_anims = {named(HAWE_ROUTINES), named(HAWE_TABLES)};
            break;
        case Gen3Group::THESSOL:
            layout.map_group_sizes = THESSOL_MAP_GROUP_SIZES;
            layout.tileset_anims = {named(THESSOL_ROUTINES), named(THESSOL_TABLES)};
            break;
    }
}

// Adds one movable field per animation, with a path such as `tileset_anims.routines.General`. The
// vector must not grow afterwards, since each field keeps the address of an element's `place`.
void add_anims(std::vector<LayoutField>& fields, const char* kind, std::vector<NamedPlace>& places,
               int first_known) {
    for (NamedPlace& anim : places) {
        // Comparing addresses finds the first element whatever its name is; the others start as
        // NOT_SUPPLIED. `front()` is reached only inside the loop, so an empty list is fine.
        const int known = &anim == &places.front() ? first_known : NOT_SUPPLIED;
        fields.push_back({std::string("tileset_anims.") + kind + "." + std::string(anim.name),
                          &anim.place, true, known});
    }
}

} // namespace

// Builds the fields in a fixed order: table rows, native scripts, animation routines, animation
// tables. `known` comes from the compiled-in tables and not from the profile, whose current value
// is reached through `place`. The lists have to be filled already, because scripts and animations
// get a field only for the entries found there.
std::vector<LayoutField> fields_of(LayoutProfile& layout) {
    const std::size_t column = column_of(layout.id);
    std::vector<LayoutField> fields;
    for (const Row& row : rows_of(layout)) {
        // A number the edition lacks still gets a field, but one that is not movable.
        // `kettrin_graphics` is ABSENT in the Falvik column, so its flag is false there, while in
        // the Thessol column it is movable and known as 0x5059DC.
        const int known = row.places()[column];
        fields.push_back({row.path, row.place, known != ABSENT, known, kind_of(row.path)});
    }
    for (NamedPlace& script : layout.native_scripts) {
        // The row found is read straight away, so every name in `native_scripts` has to come from
        // `NATIVE_SCRIPTS`, as `fill_lists` sees to. Its place in this column is not ABSENT, or
        // the script would not be in the list; hence the plain `true`.
        const auto* row = std::ranges::find(NATIVE_SCRIPTS, script.name, &NamedRow::name);
        fields.push_back({"native_scripts." + std::string(script.name), &script.place, true,
                          row->places[column]});
    }
    // `"routines"` and `"tables"` become part of the paths, so changing them changes the keys of
    // the fields.
    add_anims(fields, "routines", layout.tileset_anims.routines, GENERAL_ROUTINE[column]);
    add_anims(fields, "tables", layout.tileset_anims.tables, GENERAL_TABLE[column]);
    return fields;
}

// The order of the steps counts: `fill_lists` reads `id` and `group`, and `fields_of` needs the
// finished lists to point into. The loop then writes each known value, ABSENT and NOT_SUPPLIED
// included, so no number covered by a field is left unset. The field pointers are gone before the
// profile is returned.
LayoutProfile blank_profile(std::string_view id) {
    LayoutProfile layout;
    layout.id = id;
    layout.group = gen3_group(id);
    fill_lists(layout);
    for (const LayoutField& field : fields_of(layout)) {
        *field.place = field.known;
    }
    return layout;
}

// `fields_of` hands out writable pointers and so needs a profile that is not const. The copy
// provides one with the same values and outlives the call that reads through the pointers; the
// caller's profile is not touched.
std::vector<std::string> missing_fields(const LayoutProfile& layout) {
    LayoutProfile copy = layout;
    return open_places(fields_of(copy));
}

// Works on a copy for the same reason as `missing_fields`. The values come from the profile as it
// stands, so places filled in after `blank_profile` are seen.
Record layout_facts(const LayoutProfile& layout) {
    LayoutProfile copy = layout;
    return facts_of(fields_of(copy));
}

} // namespace tavrel::Gen3Layout

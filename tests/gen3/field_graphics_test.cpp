/*
 * Reads the field graphics of composed generation 3 cartridges: first as they are, for three
 * editions, then with a few bytes of one edition overwritten. Both tests take dump and layout from
 * cartridge(), which composes an edition once and keeps it for the whole run. Each damaged copy
 * must be answered with a message that names the broken entry.
 */
#include <gtest/gtest.h>

#include <map>

#include "cartridge_kit/imported_cartridge.h"
#include "game/gen3/importer/world/field_graphics_reader.h"
#include "game/gen3/layout/layouts.h"
#include "game/gen3/layout/pointers.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen3Import {
namespace {

using namespace Gen3Layout;

/// Our country's cartridge, and where everything lies on it.
struct Cartridge {
    Bytes dump;
    LayoutProfile layout;

    // The facts have to be filed under the id before for_id runs, since it finds the layout by
    // both. The id must be one that yields a profile.
    explicit Cartridge(std::string_view id) {
        ComposedCartridge composed = compose_cartridge(id);
        EditionFacts facts;
        facts.add(id, composed.facts);
        dump = std::move(composed.dump);
        layout = *for_id(id, facts).profile;
    }
};

/// Composed when it is first asked for.
const Cartridge& cartridge(const std::string& id) {
    // try_emplace composes only when the id is new; later calls just look it up. A map never moves
    // its entries, so references handed out earlier stay valid when another edition is added.
    static std::map<std::string, Cartridge> made;
    return made.try_emplace(id, id).first->second;
}

TEST(FieldGraphics, BelongToTheirEditions) {
    const struct {
        const char* id;
        std::size_t objects, map_effects, berries, drought, icons;
    } cases[] = {{"falvik", 218, 12, 44, 6, 3},
                 {"hadrune", 152, 11, 43, 0, 5},
                 {"thessol", 239, 12, 44, 6, 3}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        const RomFile rom = RomFile::from_bytes(cartridge(c.id).dump, c.id);
        const FieldGraphicsRead read = read_field_graphics(rom, cartridge(c.id).layout);
        ASSERT_TRUE(read.ok) << read.message;
        EXPECT_EQ(list_of(read.members, "object_graphics").size(), c.objects);
        EXPECT_EQ(record_of(read.members, "map_effect_templates").size(), c.map_effects);
        EXPECT_EQ(list_of(read.members, "berries").size(), c.berries);
        EXPECT_EQ(list_of(record_of(read.members, "weather"), "drought").size(), c.drought);
        EXPECT_EQ(record_of(read.members, "icon_templates").size(), c.icons);
        // In these three editions the secret power templates come and go with the drought's
        // tables, so that column serves for both.
        EXPECT_EQ(has(read.members, "secret_power_templates"), c.drought > 0);
    }
}

TEST(FieldGraphics, NameWhatIsBroken) {
    const LayoutProfile& layout = cartridge("falvik").layout;
    // Pointer tables have rows of four bytes, so 4 * 7 is row 7 and 8 is colour table 2, both
    // counted from 0. Berries are counted from 1: a row is 28 bytes, so 28 + 20 is byte 20 of
    // berry 2, and pointer 43 belongs to berry 44.
    const struct {
        int at;
        std::initializer_list<std::uint8_t> bytes;
        const char* message;
    } cases[] = {
        {layout.movement_types + layout.movement_type_count + 5, {5}, "Movement type 5 is broken."},
        {layout.object_graphics + 4 * 7, {0, 0, 0, 0}, "Row 7 of object_graphics is broken."},
        {layout.berries + 28 + 20, {0}, "Berry 2 is broken."},
        {layout.berry_graphics + 4 * 43, {0, 0, 0, 0}, "Berry 44 is broken."},
        {layout.special_reflection_palettes + 4, {1}, "The palettes of objects are broken."},
        {layout.shadow_templates, {0, 0, 0, 0}, "The template of field effect 3 is broken."},
        {layout.shadow_templates + 4 * 9,
         {0, 0, 0, 0},
         "The template of field effect 10 is broken."},
        {layout.icon_template, {0}, "The template of field effect 0 is broken."},
        {layout.cut_grass_template - 4, {1}, "The template of field effect 58 is broken."},
        {layout.secret_power_templates + 84, {1}, "The template of field effect 56 is broken."},
        {layout.field_move_streaks_indoors, {1}, "The band of field moves is broken."},
        {layout.field_move_streaks_indoors + 160, {4, 0}, "The band of field moves is broken."},
        {layout.wobrelle_spots + 36, {42}, "Wobrelle's spot 1 is broken."},
        {layout.drought_palette_pointers + 8,
         {0, 0, 0, 0},
         "Colour table 2 of the drought is broken."},
    };
    for (const auto& c : cases) {
        // Each case damages its own copy, because the kept cartridge is shared. The layout still
        // fits, since contents change but places do not.
        Bytes dump = cartridge("falvik").dump;
        std::ranges::copy(c.bytes, dump.begin() + c.at);
        // The whole message is compared, so a case's bytes must break the intended entry and
        // nothing that is reported before it.
        EXPECT_EQ(
            read_field_graphics(RomFile::from_bytes(std::move(dump), "falvik"), layout).message,
            c.message);
    }
}

} // namespace
} // namespace tavrel::Gen3Import

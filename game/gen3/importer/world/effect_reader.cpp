/*
 * Reads the templates of field effects, such as shadows, icons, grass and the bird, into rows for
 * the cache. Each group of effects states what it expects of a template and hands that to one
 * EffectReader, which follows the pointers, compares, builds the row and files it by effect
 * number. Palettes go into the shared object palettes, and a row names only their offset. A fault
 * does not stop the reading: the reader remembers the first one and read_effects asks for it at
 * the end, so the rows count only if that result is a success.
 */
#include "game/gen3/importer/world/effect_reader.h"

#include <optional>
#include <string>

#include "game/core/text.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/world/effects.h"
#include "game/import/layout/layout_number.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int TEMPLATE_BYTES = 24, OAM_BYTES = 8, IMAGE_ENTRY_BYTES = 8, PALETTE_RECORD_BYTES = 8;
constexpr int PALETTE_TAG_AT = 2, OAM_AT = 4, ANIMS_AT = 8, IMAGES_AT = 12;

// ANY_TAG cannot be met by chance, since a tag is read as an unsigned word of 16 bits and is never
// negative.
constexpr int GENERAL_TAG = 4100, GRASS_TAG = 4101, ASH_TAG = 4109, CUT_GRASS_TAG = 4096,
              CAVE_TAG = 4099, TREE_TAG = 4104, ANY_TAG = -1;

/// What the template of an effect must be like.
struct Expected {
    int effect;
    int animations, frames;
    Size size;
    int palette_tag = Gen3SpriteFormat::NO_TEMPLATE_TAG;
};

/// Reads templates into the rows that the cache keeps, and remembers the first that is not as
/// expected.
class EffectReader {
public:
    EffectReader(const RomFile& rom, const LayoutProfile& layout, SpriteTables& tables,
                 FieldGraphicsRead& read)
        : layout(layout), rom_(rom), tables_(tables), read_(read) {}

    const LayoutProfile& layout;

    Result result() const {
        return broken_effect_ < 0
                   ? Result()
                   : Result::refusal(
                         format_text("The template of field effect %d is broken.", broken_effect_));
    }

    /// The place of an entry of the table of templates.
    int entry(int number) const {
        // The table holds pointers and not the templates themselves, so the place is found by
        // reading the pointer, which must have a whole template behind it.
        return read_pointer(rom_, layout.shadow_templates + number * POINTER_SIZE, TEMPLATE_BYTES);
    }

    Record row(int at, const Expected& expected) {
        // look fills "anims" and "palette_tag" as a shadow has them; both are overwritten below
        // with what this template says.
        Record row = look(at, expected);
        const int anims = read_pointer(rom_, at + ANIMS_AT, expected.animations * POINTER_SIZE);
        const int tag = rom_.u16le(at + PALETTE_TAG_AT);
        const auto sequences = tables_.read_anims(anims, expected.animations);
        // The first word must be the tag for none, whichever effect this is, while the tag of the
        // palette depends on the effect.
        check(anims >= 0 && rom_.u16le(at) == Gen3SpriteFormat::NO_TEMPLATE_TAG &&
                  (tag == expected.palette_tag || expected.palette_tag == ANY_TAG) &&
                  static_cast<int>(sequences.size()) == expected.animations,
              expected);
        row["anims"] = to_list(sequences);
        row["palette_tag"] = tag;
        return row;
    }

    /// The same for a shadow, which has no animation and no tags.
    Record shadow(int size) {
        constexpr std::uint32_t NO_TAGS = 0xFFFFFFFF;
        const int at = entry(size);
        const Expected expected{Gen3Effect::SHADOW, 0, 1, Gen3SpriteFormat::SHADOW_SIZES[size]};
        // The two tags are words of 16 bits at 0 and 2, so a single read of 32 bits compares both.
        check(rom_.u32le(at) == NO_TAGS, expected);
        return look(at, expected);
    }

    /// Keeps the colours at a place and names them in a row.
    void set_palette(Record& row, int colors, const Expected& expected) {
        const ByteView run = rom_.view(colors, PALETTE_BYTES);
        check(!run.empty(), expected);
        // Effects with the same colours give the same offset, so that palette is kept once for all
        // of them.
        read_.object_palettes.keep(colors, run);
        row["palette_offset"] = colors;
    }

    /// The same for a template that brings its colours along: a pointer and their tag.
    void set_own_palette(Record& row, int at, const Expected& expected) {
        // The tag stands right behind the pointer. It must be the one that row has already asked
        // of the template, so template and palette have to fit each other.
        check(rom_.u16le(at + POINTER_SIZE) == expected.palette_tag, expected);
        set_palette(row, read_pointer(rom_, at, PALETTE_BYTES, 2), expected);
    }

    /// Puts a row under its effect into a member.
    void keep(std::string_view member, int effect, Record row) {
        // "map_effect_templates" is filled from two functions, so a member that is already an
        // object is added to and not replaced. A second row for the same effect would take the
        // place of the first.
        Value& rows = read_.members[member];
        if (!rows.is_object()) {
            rows = Record();
        }
        rows.as_object()[std::to_string(effect)] = std::move(row);
    }

private:
    /// Image and size.
    Record look(int at, const Expected& expected) {
        const int oam = read_pointer(rom_, at + OAM_AT, OAM_BYTES);
        const int images = read_pointer(rom_, at + IMAGES_AT, expected.frames * IMAGE_ENTRY_BYTES);
        // The top two bits of the first two words, each 0 to 3, choose the size: 0x8000 in the
        // first word gives 2 as the outer index.
        const Size size = Gen3SpriteFormat::SIZES[rom_.u16le(oam) >> 14][rom_.u16le(oam + 2) >> 14];
        // images is asked by the number of the last frame: for five frames that is 4, and five
        // images must come back.
        check(rom_.in_bounds(at, TEMPLATE_BYTES) && oam >= 0 && images >= 0 &&
                  size == expected.size &&
                  static_cast<int>(tables_.images(images, expected.frames - 1).size()) ==
                      expected.frames,
              expected);
        return {{"images", images},
                {"anims", List()},
                {"width", size.width},
                {"height", size.height},
                {"palette_tag", Gen3SpriteFormat::NO_TEMPLATE_TAG}};
    }

    void check(bool is_sound, const Expected& expected) {
        // Later faults are passed over. The Listening opened here stands until the reader is gone,
        // so that reads after the fault are held apart from those that led to it.
        if (!is_sound && broken_effect_ < 0) {
            broken_effect_ = expected.effect;
            aside_.emplace(later_reads_);
        }
    }

    const RomFile& rom_;
    SpriteTables& tables_;
    FieldGraphicsRead& read_;
    // Negative as long as every template was as expected.
    int broken_effect_ = -1;
    LayoutReads later_reads_; ///< which have no part in the fault
    // Declared after later_reads_ and so destroyed before it, while what it was made from is still
    // there.
    std::optional<LayoutReads::Listening> aside_;
};

List surfable_behaviors(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int BEHAVIORS = 256;
    // Each behaviour has one byte, of which one bit is asked: the lowest for HAWE, the next one
    // otherwise. A byte of 2 thus counts only outside HAWE.
    const int bit = layout.group == Gen3Group::HAWE ? 1 : 2;
    List surfable;
    for (int behavior = 0; behavior < BEHAVIORS; ++behavior) {
        if ((rom.u8(layout.surfable_behaviors + behavior) & bit) != 0) {
            surfable.push_back(behavior);
        }
    }
    return surfable;
}

List read_shadows(EffectReader& reader) {
    List shadows;
    for (int size = 0; size < static_cast<int>(std::size(Gen3SpriteFormat::SHADOW_SIZES)); ++size) {
        // The place in the list is the size, which is also the index into SHADOW_SIZES and into
        // the table of templates.
        shadows.push_back(reader.shadow(size));
    }
    return shadows;
}

void read_icons(EffectReader& reader) {
    const LayoutProfile& layout = reader.layout;
    const bool is_hawe = layout.group == Gen3Group::HAWE;
    // Icons share a template and differ in their animation, which is looked up by the icon's place
    // in the list. There may thus be no more icons than entries: five for HAWE, three otherwise.
    constexpr int HAWE_ANIMS[] = {0, 4, 2, 1, 3}, TOLQUAY_ANIMS[] = {0, 1, 0};
    constexpr int THIRD = 2; ///< has a template of its own in Tolquay
    int place = 0;
    for (const int icon : Gen3Effect::icons(layout.group)) {
        // Outside HAWE the icon at place 2 reads the template 24 bytes further on, with one frame
        // instead of two and animation 0. It is also the only icon that names a palette by its
        // offset.
        const bool is_third = !is_hawe && place == THIRD;
        const Expected expected{icon,
                                is_hawe ? 5 : 2,
                                is_hawe    ? 15
                                : is_third ? 1
                                           : 2,
                                {16, 16},
                                ANY_TAG};
        Record row = reader.row(layout.icon_template + (is_third ? TEMPLATE_BYTES : 0), expected);
        row["anim"] = (is_hawe ? HAWE_ANIMS : TOLQUAY_ANIMS)[place];
        row["palette"] = is_third && layout.group == Gen3Group::THESSOL ? 2 : 0;
        if (is_third) {
            reader.set_palette(row, layout.general_palette, expected);
        }
        reader.keep("icon_templates", icon, std::move(row));
        ++place;
    }
}

void read_ground_effects(EffectReader& reader) {
    const LayoutProfile& layout = reader.layout;
    const struct {
        const char* member;
        std::span<const Gen3Effect::Template> templates;
    } kinds[] = {{"grass_templates", Gen3Effect::GRASS_TEMPLATES},
                 {"map_effect_templates", Gen3Effect::MAP_TEMPLATES}};
    for (const auto& kind : kinds) {
        for (const Gen3Effect::Template& entry : kind.templates) {
            // One flag chooses both the tag expected here and the palette set below, so the two go
            // together.
            const Expected expected{entry.effect,
                                    entry.animations,
                                    entry.frames,
                                    {16, entry.height},
                                    entry.grass_colors ? GRASS_TAG : GENERAL_TAG};
            // entry.entry is the place in the table of templates, entry.effect the key under which
            // the row is kept.
            Record row = reader.row(reader.entry(entry.entry), expected);
            reader.set_palette(
                row, entry.grass_colors ? layout.grass_palette : layout.general_palette, expected);
            reader.keep(kind.member, entry.effect, std::move(row));
        }
    }
}

void read_single_effects(EffectReader& reader) {
    constexpr int SURF_BLOB_ENTRY = 7, SPARKLE_ENTRY = 22, ASH_ENTRY = 32, SPARKLE_PALETTE = 5;
    const LayoutProfile& layout = reader.layout;
    const bool is_hawe = layout.group == Gen3Group::HAWE;

    const Expected ash{Gen3Effect::ASH_PUFF, 1, 5, {16, 16}, ASH_TAG};
    Record row = reader.row(reader.entry(ASH_ENTRY), ash);
    reader.set_palette(row, layout.ash_palette, ash);
    // The row is moved away here, and is assigned anew before it is next used.
    reader.keep("ash_template", ash.effect, std::move(row));

    const Expected blob{Gen3Effect::SURF_BLOB, 4, is_hawe ? 6 : 3, {32, 32}};
    reader.keep("surf_blob_template", blob.effect, reader.row(reader.entry(SURF_BLOB_ENTRY), blob));

    // Joins the map effects of read_ground_effects, but names its palette by a number and not by
    // an offset.
    if (!is_hawe) {
        const Expected sparkle{Gen3Effect::BERRY_SPARKLE, 1, 6, {16, 16}};
        row = reader.row(reader.entry(SPARKLE_ENTRY), sparkle);
        row["palette"] = SPARKLE_PALETTE;
        reader.keep("map_effect_templates", sparkle.effect, std::move(row));
    }

    const Expected cut{Gen3Effect::CUT_GRASS, 1, 1, {8, 8}, CUT_GRASS_TAG};
    row = reader.row(layout.cut_grass_template, cut);
    // The palette's record takes up the 8 bytes right before the template.
    reader.set_own_palette(row, layout.cut_grass_template - PALETTE_RECORD_BYTES, cut);
    reader.keep("cut_grass_template", cut.effect, std::move(row));

    const Expected bird = is_hawe ? Expected{Gen3Effect::BIRD_TEMPLATE, 5, 5, {64, 64}}
                                  : Expected{Gen3Effect::BIRD_TEMPLATE, 1, 1, {32, 32}};
    // For the bird the number of the effect is also its place in the table of templates.
    reader.keep("fly_bird_template", bird.effect, reader.row(reader.entry(bird.effect), bird));
}

/// The entrances of secret bases: three templates, then their two palettes.
void read_entrances(EffectReader& reader) {
    int at = reader.layout.secret_power_templates;
    // Without these templates the member is not made at all, and that is no fault.
    if (at == ABSENT) {
        return;
    }
    const Expected entrances[] = {
        {Gen3Effect::CAVE_ENTRANCE, 1, 5, {16, 16}, CAVE_TAG},
        {Gen3Effect::TREE_ENTRANCE, 4, 5, {16, 16}, TREE_TAG},
        {Gen3Effect::SHRUB_ENTRANCE, 1, 5, {16, 16}, TREE_TAG},
    };
    // Three templates of 24 bytes lie in a row, so the palettes begin 72 bytes on: first the
    // cave's, then at 80 the one that tree and shrub share.
    const int cave_palette = at + static_cast<int>(std::size(entrances)) * TEMPLATE_BYTES;
    for (const Expected& entrance : entrances) {
        Record row = reader.row(at, entrance);
        const bool is_cave = entrance.palette_tag == CAVE_TAG;
        reader.set_own_palette(row, cave_palette + (is_cave ? 0 : PALETTE_RECORD_BYTES), entrance);
        reader.keep("secret_power_templates", entrance.effect, std::move(row));
        at += TEMPLATE_BYTES;
    }
}

} // namespace

Result read_effects(const RomFile& rom, const LayoutProfile& layout, SpriteTables& tables,
                    FieldGraphicsRead& read) {
    EffectReader reader(rom, layout, tables, read);
    read.members["surfable_behaviors"] = surfable_behaviors(rom, layout);
    read.members["shadow_templates"] = read_shadows(reader);
    read_icons(reader);
    read_ground_effects(reader);
    read_single_effects(reader);
    read_entrances(reader);
    return reader.result();
}

} // namespace tavrel::Gen3Import

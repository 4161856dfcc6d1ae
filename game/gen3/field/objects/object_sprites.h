#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "game/gen3/field/objects/object_stage.h"
#include "game/gen3/field/video/sprite_part.h"
#include "game/gen3/field/video/weather_view.h"

namespace tavrel {

/// The sprites of the field's objects and effects: hands out slots and palettes, places them, keeps
/// reflections in water and ice, and makes the sorted list that is drawn.
///
/// There are 64 slots. The first 16 belong to the objects, the last two to nobody.
class Gen3ObjectSprites {
public:
    static constexpr int SLOTS = 64, FIRST_FREE_SLOT = 16, LAST_FREE_SLOT = 61;

    // How high ground is drawn, by elevation.
    static constexpr int ELEVATION_PRIORITY[] = {2, 2, 2, 2, 1, 2, 1, 2, 1, 2, 1, 2, 1, 0, 0, 2};
    static constexpr int ELEVATION_SUBPRIORITY[] = {115, 115, 83, 115, 83, 115, 83, 115,
                                                    83,  115, 83, 115, 83, 0,   0,  115};
    static constexpr int ELEVATION_SUBSPRITE_TABLE[] = {1, 1, 1, 1, 2, 1, 2, 1,
                                                        2, 1, 2, 1, 2, 0, 0, 1};

    /// For who stands in long grass, on the ground and on high ground.
    static constexpr int LONG_GRASS_TABLE = 4, LONG_GRASS_TABLE_HIGH = 5;

    /// How far above the bottom of an object its shadow lies, by the shadow's size.
    static constexpr int SHADOW_Y_OFFSETS[] = {4, 4, 4, 16};

    /// Loads the object palettes of the first set.
    explicit Gen3ObjectSprites(Gen3ObjectStage& stage);

    /// Shared with the weather; null for none.
    std::shared_ptr<Gen3WeatherView> weather;

    /// What field effects show; each takes its own away again.
    std::vector<std::shared_ptr<Gen3PictureSprite>> pics;

    // Places.

    static Point corner(const Gen3Object& object, const Gen3ObjectGraphics& graphics,
                        Point screen_origin);

    /// Who stands further down the screen is drawn in front.
    static int subpriority(const Gen3Object& object, int elevation, Point screen_origin,
                           int addend);
    static int subpriority_at(int bottom, int elevation, int addend);

    // Slots.

    /// A free slot, searched from the top or from the bottom; -1 if there is none.
    int effect_slot(bool from_top = true) const;
    std::vector<int> taken_slots() const; ///< without those of the weather

    // Palettes.

    void init_palettes(int set);

    /// Colours of the player's slot or of the special one; others are always there.
    void load_palette(const Gen3ObjectGraphics& graphics, bool spawning);

    int load_effect_palette(const Gen3EffectGraphics& graphics);

    /// After a sprite has gone: its palette is free unless somebody else uses it.
    void free_effect_palette(int palette);

    // Reflections.

    void start_reflection(const Gen3Object& object, bool still);
    void step_reflections();

    // Effects on the map.

    bool field_effect_off_screen(const Gen3EffectSprite& effect) const;
    void update_field_effect(Gen3EffectSprite& effect);

    /// Once a frame, also while nobody looks: who was in front stays there where nothing else
    /// decides.
    void settle() { sort(entries()); }

    /// The sprites of this frame, the foremost first.
    std::vector<Gen3SpritePart> oam();

private:
    struct Reflection {
        int object = -1, local_id = 0; ///< the object's slot, and who has to stand there
        int sprite_slot = -1;
        bool still = false; ///< on ice
        int offset = 0;     ///< under a bridge it lies deeper
    };

    using Entry = Gen3SpriteEntry;
    using Entries = std::array<std::optional<Entry>, SLOTS>;

    Entries entries() const;
    void add_objects(Entries& entries) const;
    void add_effects(Entries& entries) const;
    void add_reflection(Entries& entries, const Reflection& reflection) const;
    static void add_picture(Entries& entries, const Gen3PictureSprite& picture);
    std::optional<Entry> effect_on_map(const Gen3EffectSprite& effect) const;
    std::optional<Entry> icon(const Gen3EffectSprite& effect) const;
    std::optional<Entry> shadow(const Gen3EffectSprite& effect) const;
    static std::optional<Entry> shown(const Gen3EffectSprite& effect);
    void sort(const Entries& entries);
    void add_parts(std::vector<Gen3SpritePart>& parts, const Gen3Object& object,
                   const Gen3SpritePart& whole) const;

    static int reflection_slot(const Gen3Object& object);
    void patch(int tag, int slot);
    void patch_reflection(const Gen3ObjectGraphics& graphics, int slot);
    int palette_tag(int slot) const;
    void follow(Gen3EffectSprite& effect, const Gen3Object& object) const;
    void hide_behind_objects(Gen3EffectSprite& grass, Size size) const;

    Gen3ObjectStage& stage_;
    std::vector<Reflection> reflections_;
    std::array<int, SLOTS> order_; ///< of the last frame, which settles ties
    Gen3AffineAnim wobble_;        ///< of all reflections in water
    int palette_set_ = 0;
    int special_tag_ = Gen3SpriteFormat::NO_PALETTE_TAG;
};

} // namespace tavrel

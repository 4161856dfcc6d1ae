#pragma once

#include "game/battle/animation/anim_object.h"
#include "game/battle/animation/gen1_anim_tables.h"

namespace tavrel {

/// Something that a first-generation animation does at once, and how long it shows.
///
/// Its fields are applied in their order, those that are set.
struct Gen1AnimStep {
    int frames = 0;   ///< to wait afterwards
    bool foe = false; ///< whose picture is meant: the user's foe's, or its own

    std::optional<int> tileset{}; ///< to load, which takes its time
    std::optional<int> bgp{}, obp0{}, scx{}, scy{};

    std::optional<bool> visible{};   ///< a shown picture stands in its place again
    std::optional<TileCell> shift{}; ///< in pixels from its place
    std::optional<bool> squish{};    ///< rightward
    std::optional<double> scale{};   ///< of its full size
    bool substitute = false, minimize = false;

    std::optional<int> wavy{}; ///< phase of a wave through all lines; -1 ends it
    std::optional<int> rows{}; ///< how far the upper lines are moved

    std::optional<std::vector<AnimSprite>> sprites{};
    int copied_sprites = 0;    ///< from the list's beginning, behind themselves
    bool ends_subanim = false; ///< skips its other frame blocks
    int rewound_blocks = 0;    ///< plays them again
    int sfx = 0;
    bool hides_picture = false, clears_screen = false;
};
using Gen1AnimSteps = std::vector<Gen1AnimStep>;

/// What steps are made from, as it is when their effect begins.
struct Gen1AnimMoment {
    const Gen1BattleAnimTables& tables;
    const AnimScene& scene;
    const std::vector<AnimSprite>& sprites;

    Side side(bool foe) const { return foe ? opponent_of(scene.user()) : scene.user(); }
};

namespace Gen1AnimEffects {

/// A special effect; no steps for a number that has none.
Gen1AnimSteps special_effect(const Gen1AnimMoment& moment, int effect);

/// How the screen or a picture answers a hit: 1 to 6.
Gen1AnimSteps applying(int type);

Gen1AnimSteps shake_screen(int width, bool vertical = false);
Gen1AnimSteps dark_flash(const Gen1AnimMoment& moment);

/// Effects with sprites of their own: balls, petals, leaves, droplets.
Gen1AnimSteps sprite_effect(const Gen1AnimMoment& moment, int effect);

/// What an animation does after each of its frame blocks. The counter says how many there are from
/// this one to the last. A ball that has been thrown shakes `shakes` times more.
Gen1AnimSteps after_block(const Gen1AnimMoment& moment, int counter, int& shakes);

/// The third edition's colours, by where a sprite stands: of the creature on that side, or of the
/// quarter of the screen.
int side_palette(const Gen1AnimMoment& moment, int x);
int quarter_palette(const Gen1AnimMoment& moment, int x, int y);

} // namespace Gen1AnimEffects

} // namespace tavrel

#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "game/render/world/effects/effect_sprite.h"
#include "game/render/world/effects/field_effects.h"
#include "game/render/world/effects/flight_effects.h"
#include "game/render/world/effects/gen1_effects.h"
#include "game/render/world/effects/warp_steps.h"

namespace tavrel {

class GameData;

/// Every short effect of the overworld that is no object of a map: what field moves show, shadows,
/// rustling grass, the healing machine, who flies, a screen that shakes.
///
/// The world screen starts effects and steps them, drawing reads them. Some keep time with the
/// walkers and advance with every pass of the overworld, the others with every frame.
class Gen2WorldEffects {
public:
    explicit Gen2WorldEffects(Wave wave = {}) : wave_(wave) {}

    bool advance_frame(); ///< true if anything has to be drawn anew, like the next
    bool advance_pass();

    bool sprites_active() const; ///< something runs, shakes aside
    bool holds_map() const;      ///< nobody moves and no button counts meanwhile

    // Field moves and steps. Facings and cells are those of the overworld.

    void start_headbutt_tree(Cell tree);
    void start_cut(Cell cell, bool grass, int facing, Cell player);
    void start_jump_shadow(int object, int facing, int step_passes);
    void start_grass_rustle(int object, int passes);
    void start_boulder_dust(int boulder, int facing, int step_passes);
    void start_heal_machine(const GameData& data, int type, int balls);
    void start_fly(int icon, bool arriving);
    void start_thyrwen_shrine();

    // First generation

    /// `place` is that of the cartridge for this facing.
    void start_gen1_boulder_dust(Point place, int facing);
    void start_gen1_cut(int facing, bool grass);
    void start_gen1_ss_caledra() { ship_ = effects::ShipDeparture{}; }

    /// The band of the screen that moves with the ship; nothing while it lies still.
    std::optional<int> ss_caledra_band_offset() const;

    /// How the player is drawn on a journey; nothing for as usual.
    const std::optional<Gen1PlayerPose>& player_pose() const { return pose_; }
    bool apply_warp_step(const Gen1WarpStep& step); ///< whether he looks different now
    void clear_player_pose() { pose_.reset(); }

    // The screen shakes up and down. A shake replaces the one before it.

    /// Passes in the low six bits, strength in the two above.
    void start_screen_shake(int packed);
    void start_gen1_elevator_shake();
    bool shaking() const { return shake_.passes_left > 0; }
    Point offset() const; ///< of the map, not of those who stand on it

    // What is seen

    std::vector<EffectSprite> sprites() const;

    /// While a tree shakes, the map shows ground in its place.
    static constexpr int HEADBUTT_TREE_HIDDEN_TILE = 5;
    std::vector<Cell> hidden_tree_cells() const;

private:
    using Effect =
        std::variant<effects::HeadbuttTree, effects::CutTree, effects::CutLeaf, effects::JumpShadow,
                     effects::GrassRustle, effects::BoulderDust, effects::HealMachine, effects::Fly,
                     effects::Thyrwen, effects::Gen1Dust, effects::Gen1Cut>;

    /// `sprite` says all that does not change from frame to frame.
    struct Entry {
        EffectSprite sprite;
        Effect effect;
        int duration = 0, frame = 0;
    };
    struct Shake {
        int passes_left = 0, strength = 0;
    };

    void add(EffectKind kind, Effect effect, int duration, int palette, int object);
    void add_on_screen(EffectKind kind, Effect effect, int duration, int palette);
    bool advance(bool pass);

    Wave wave_;
    std::vector<Entry> entries_; ///< in the order of their starts
    std::optional<effects::ShipDeparture> ship_;
    std::optional<Gen1PlayerPose> pose_;
    Shake shake_;
};

} // namespace tavrel

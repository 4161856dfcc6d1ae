/*
 * Keeps the running effects of the overworld as entries with a frame count and a duration, and
 * turns them into sprites on request. The start methods append entries, two separate clocks age
 * them by kind and drop those that are over, and `sprites` asks each effect for its tiles at its
 * present frame. The ship, the screen shake and the warp pose are kept beside the entries, each
 * with its own state.
 */
#include "game/render/world/effects/effects.h"

#include <algorithm>

#include "game/gen1/layout/field_effects.h"

namespace tavrel {
namespace {

constexpr int PLAYER = EffectSprite::PLAYER, NOBODY = EffectSprite::NOBODY;

/// These walk in step with the map's people.
constexpr bool is_pass_paced(EffectKind kind) {
    // Decides which clock ages an entry: these kinds count passes, the others count frames.
    // Durations must be given in the same unit.
    return kind == EffectKind::SHADOW || kind == EffectKind::GRASS_RUSTLE ||
           kind == EffectKind::BOULDER_DUST;
}

constexpr bool holds_the_map(EffectKind kind) {
    return kind == EffectKind::FLY_MON || kind == EffectKind::CUT_TREE ||
           kind == EffectKind::CUT_GRASS || kind == EffectKind::HEADBUTT_TREE;
}

int rotation_of(const auto& effect, int frame) {
    if constexpr (requires { effect.rotation(frame); }) {
        return effect.rotation(frame);
    } else {
        return 0;
    }
}

} // namespace

bool Gen2WorldEffects::advance_frame() {
    // Noted before the reset below, so that the call which ends the ship still reports a change.
    const bool sails = ship_.has_value();
    // Compares the count from before the increment: a ship that stands at `frames()` is removed,
    // one that is a frame short still gets there.
    if (sails && ship_->frame++ >= effects::ShipDeparture::frames()) {
        ship_.reset();
    }
    // `advance` stands on the left because a sailing ship would otherwise short-circuit it and
    // freeze the entries.
    return advance(false) || sails;
}

bool Gen2WorldEffects::advance_pass() {
    const bool shook = shaking();
    shake_.passes_left -= shook ? 1 : 0;
    return advance(true) || shook;
}

// Ages the entries of one clock only. The result is also true when the last of them ends in this
// very call.
bool Gen2WorldEffects::advance(bool pass) {
    bool advanced = false;
    for (Entry& entry : entries_) {
        if (is_pass_paced(entry.sprite.kind) == pass) {
            advanced = true;
            ++entry.frame;
            if (auto* thyrwen = std::get_if<effects::Thyrwen>(&entry.effect)) {
                // This effect has state of its own, which must move on with the count; `sprites`
                // is const and only reads.
                thyrwen->advance(entry.frame);
            }
        }
    }
    // With a duration of 3, an entry is still there at frame 2 and goes when its count reaches 3.
    std::erase_if(entries_, [](const Entry& entry) { return entry.frame >= entry.duration; });
    return advanced;
}

bool Gen2WorldEffects::sprites_active() const {
    return !entries_.empty() || ship_;
}

bool Gen2WorldEffects::holds_map() const {
    return std::ranges::any_of(entries_,
                               [](const Entry& entry) { return holds_the_map(entry.sprite.kind); });
}

// The tiles stay empty here, since `sprites` fills them in anew each time. Callers that set
// further fields reach the new entry through `entries_.back()`, so they must do so before anything
// else is added.
void Gen2WorldEffects::add(EffectKind kind, Effect effect, int duration, int palette, int object) {
    EffectSprite sprite;
    sprite.kind = kind;
    sprite.object_index = object;
    sprite.palette = palette;
    entries_.push_back({std::move(sprite), std::move(effect), duration});
}

void Gen2WorldEffects::add_on_screen(EffectKind kind, Effect effect, int duration, int palette) {
    add(kind, std::move(effect), duration, palette, PLAYER);
    entries_.back().sprite.screen = true;
}

void Gen2WorldEffects::start_headbutt_tree(Cell tree) {
    add(EffectKind::HEADBUTT_TREE, effects::HeadbuttTree{}, effects::HeadbuttTree::FRAMES,
        PAL_OW_TREE, NOBODY);
    entries_.back().sprite.cell = tree;
}

void Gen2WorldEffects::start_cut(Cell cell, bool grass, int facing, Cell player) {
    if (!grass) {
        add(EffectKind::CUT_TREE, effects::CutTree{}, effects::CutTree::FRAMES, PAL_OW_TREE,
            NOBODY);
        entries_.back().sprite.cell = cell;
        return;
    }
    const Point origin = effects::CutLeaf::origin_for(facing, player);
    // Each leaf is an entry of its own; all start together with the same duration and differ only
    // in their angle.
    for (const int angle : effects::CutLeaf::START_ANGLES) {
        add(EffectKind::CUT_GRASS, effects::CutLeaf{origin, angle, wave_}, effects::CutLeaf::FRAMES,
            PAL_OW_TREE, PLAYER);
    }
}

void Gen2WorldEffects::start_jump_shadow(int object, int facing, int step_passes) {
    add(EffectKind::SHADOW, effects::JumpShadow{facing}, effects::JumpShadow::passes(step_passes),
        PAL_OW_EMOTE, object);
}

void Gen2WorldEffects::start_grass_rustle(int object, int passes) {
    if (passes > 0) {
        add(EffectKind::GRASS_RUSTLE, effects::GrassRustle{}, passes, PAL_OW_TREE, object);
    }
}

void Gen2WorldEffects::start_boulder_dust(int boulder, int facing, int step_passes) {
    add(EffectKind::BOULDER_DUST, effects::BoulderDust{facing},
        effects::BoulderDust::passes(step_passes), PAL_OW_EMOTE, boulder);
}

void Gen2WorldEffects::start_heal_machine(const GameData& data, int type, int balls) {
    if (balls > 0) {
        using Machine = effects::HealMachine;
        const Machine machine{std::clamp<int>(type, Machine::CENTRE, Machine::HALL_OF_FAME), balls,
                              Machine::parts_of(data)};
        add_on_screen(EffectKind::HEAL_MACHINE, machine, machine.frames(),
                      EffectSprite::HEAL_MACHINE_PALETTE);
    }
}

void Gen2WorldEffects::start_fly(int icon, bool arriving) {
    const effects::Fly fly{std::max(icon, 0), arriving, wave_};
    add_on_screen(EffectKind::FLY_MON, fly, fly.frames(), PAL_OW_RED);
    // Takes the icon from the effect, where a negative one has already become 0.
    entries_.back().sprite.icon = fly.icon;
}

void Gen2WorldEffects::start_thyrwen_shrine() {
    add_on_screen(EffectKind::THYRWEN, effects::Thyrwen{wave_}, effects::Thyrwen::FRAMES,
                  PAL_OW_GREEN);
    entries_.back().sprite.under_objects = true;
}

void Gen2WorldEffects::start_gen1_boulder_dust(Point place, int facing) {
    if (facing >= FACING_DOWN && facing <= FACING_RIGHT) {
        add_on_screen(EffectKind::SMOKE, effects::Gen1Dust{place, facing},
                      effects::Gen1Dust::frames(), EffectSprite::OBP_PALETTE);
    }
}

void Gen2WorldEffects::start_gen1_cut(int facing, bool grass) {
    if (facing >= FACING_DOWN && facing <= FACING_RIGHT) {
        effects::Gen1Cut cut(facing, grass);
        // Read before the call, because arguments are evaluated in no fixed order and `cut` might
        // already have been moved from.
        const int frames = cut.frames();
        add_on_screen(grass ? EffectKind::GEN1_CUT_GRASS : EffectKind::GEN1_CUT_TREE,
                      std::move(cut), frames, EffectSprite::OBP_PALETTE);
    }
}

std::optional<int> Gen2WorldEffects::ss_caledra_band_offset() const {
    const int offset = ship_ ? ship_->band_offset() : 0;
    return offset > 0 ? std::optional(offset) : std::nullopt;
}

// The first step creates the pose and reports a change whatever `apply` returns; later steps pass
// on its own answer.
bool Gen2WorldEffects::apply_warp_step(const Gen1WarpStep& step) {
    if (!pose_) {
        pose_.emplace();
        step.apply(*pose_);
        return true;
    }
    return step.apply(*pose_);
}

// The low six bits are the passes, the top two the strength as a power of two: 158 gives 30 passes
// of strength 4.
void Gen2WorldEffects::start_screen_shake(int packed) {
    const int value = std::clamp(packed, 0, 255);
    shake_ = {value & 0x3F, 1 << (value >> 6)};
}

void Gen2WorldEffects::start_gen1_elevator_shake() {
    shake_ = {Gen1Layout::ELEVATOR_SHAKE_PASSES, 1};
}

Point Gen2WorldEffects::offset() const {
    // The last pass is spent at rest. With 4 passes left and strength 2 the offsets run -2, 2, -2
    // and then 0.
    const int remaining = shake_.passes_left - 1;
    if (remaining <= 0) {
        return {};
    }
    return {0, remaining % 2 == 0 ? shake_.strength : -shake_.strength};
}

std::vector<EffectSprite> Gen2WorldEffects::sprites() const {
    std::vector<EffectSprite> sprites;
    if (ship_) {
        for (std::vector<EffectTile>& puff : ship_->puffs()) {
            sprites.push_back({.kind = EffectKind::SMOKE,
                               .object_index = PLAYER,
                               .screen = true,
                               .palette = EffectSprite::OBP_PALETTE,
                               .tiles = std::move(puff)});
        }
    }
    for (const Entry& entry : entries_) {
        // Works on a copy, so the entry keeps its empty tiles and asking twice within a frame
        // gives the same result.
        EffectSprite sprite = entry.sprite;
        std::visit(
            [&](const auto& effect) {
                sprite.tiles = effect.tiles(entry.frame);
                sprite.rotation = rotation_of(effect, entry.frame);
            },
            entry.effect);
        sprites.push_back(std::move(sprite));
        // One flight yields several sprites: the flyer, then one for each leaf. The leaves are not
        // entries, so they have no count of their own and vanish with the flight.
        if (const auto* fly = std::get_if<effects::Fly>(&entry.effect)) {
            for (const EffectTile& leaf : fly->leaves(entry.frame)) {
                sprites.push_back({.kind = EffectKind::CUT_GRASS,
                                   .object_index = PLAYER,
                                   .screen = true,
                                   .palette = PAL_OW_TREE,
                                   .tiles = {leaf}});
            }
        }
    }
    return sprites;
}

std::vector<Cell> Gen2WorldEffects::hidden_tree_cells() const {
    std::vector<Cell> cells;
    for (const Entry& entry : entries_) {
        // Only shaken trees are listed, by the cell that `start_headbutt_tree` stored; a cell
        // drops out once its entry has ended.
        if (entry.sprite.kind == EffectKind::HEADBUTT_TREE) {
            cells.push_back(entry.sprite.cell);
        }
    }
    return cells;
}

} // namespace tavrel

#pragma once

#include <optional>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/world/overworld/people/gen1_companion.h"

namespace tavrel {

struct Overworld;

/// What the rest of the game tells the companion of the third first-generation edition, and sees of
/// it. Without one nothing here does anything.

/// How it sees the player now. `font_loaded` says that no object of the map may move.
CompanionView companion_view(const Overworld& world, bool font_loaded = false);

/// Once in every pass; whether it looks different now.
bool advance_companion_pass(Overworld& world, Random* random, bool font_loaded);

/// Kinds of happiness, as the cartridge numbers them.
enum CompanionJoy {
    JOY_LEVEL_UP = 1,
    JOY_ITEM = 2,
    JOY_X_ITEM = 3,
    JOY_GYM_LEADER = 4,
    JOY_MACHINE = 5,
    JOY_DEPOSITED = 7,
    JOY_FAINTED = 8,
    JOY_POISONED = 9, ///< fainted of it
    JOY_CARELESS_TRAINER = 10,
    JOY_TRADED = 11,
};

/// Something that happened to the member in a slot; -1 always means the companion itself.
void please_companion(Overworld& world, int kind, int slot = -1);

/// Some moves bring the companion into a mood when it learns them.
void companion_learned(Gen1Companion& companion, int move);

/// What a battle brought to the party, by slots.
struct CompanionBattleLog {
    struct Faint {
        int slot = 0, level = 0, foe_level = 0;
    };
    struct Learned {
        int slot = 0, move = 0;
    };
    std::vector<int> grew;
    std::vector<Faint> faints;
    std::vector<int> x_items;
    std::vector<Learned> learned;
};
void tell_companion(Overworld& world, const CompanionBattleLog& log);
void companion_battle_opened(Overworld& world, bool trainer);
void companion_battle_ended(Overworld& world, bool starter_alive);

/// A counted step. Some scripts and the cable club skip it, with all that steps bring about.
void companion_step(Overworld& world, Random& random);
bool gen1_step_effects_skipped(const Overworld& world);

int companion_slot(const Overworld& world); ///< of the party, -1 for none

/// The same while it does not follow, as when it sleeps in the party.
int sleeping_companion_slot(const Overworld& world);

/// It walks about for all to see.
bool companion_out(const Overworld& world);

/// The cells that it covers, so that nobody else appears there.
std::vector<Cell> companion_cells(const Overworld& world);

/// How to draw it; nothing while it is out of sight.
struct CompanionSprite {
    Gen2WorldSprite sprite;
    bool hidden = false; ///< only its emote shows
    PointF position;     ///< in cells
    int facing = 0, frame = 0;
    std::optional<Cell> grass; ///< that hides its feet
    int emote = -1;
    double height = 0; ///< pixels above the ground
    bool shadow = false;
};
std::optional<CompanionSprite> companion_sprite(const Overworld& world);

} // namespace tavrel

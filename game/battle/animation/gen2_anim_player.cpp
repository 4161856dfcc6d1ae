/*
 * Turns an animation script into the state of one frame: each advance_frame call runs the commands
 * now due, then steps the background effects, then the objects, and last lets the background push
 * its lines and palettes. A command either changes the scene, tiles, objects or effect slots
 * directly or becomes a cue for the caller. Cues last for one frame, so they have to be read
 * before the next call. Script and motion meet in the stage number of an object or effect: the
 * script changes it and the routine acts on it.
 */
#include "game/battle/animation/gen2_anim_player.h"

#include <algorithm>

namespace tavrel {

namespace {

using Script = Gen2BattleAnimScript;

constexpr int CLEARED_OBP0 = 0xE0;

} // namespace

std::unique_ptr<Gen2BattleAnimPlayer> Gen2BattleAnimPlayer::create(const BattleAnimTables& tables,
                                                                   Call call) {
    // Each row is a script address of two bytes, low byte first: 0x34, 0x12 gives 0x1234.
    const ByteView pointer = tables.scripts.row(call.animation, 2);
    if (pointer.empty()) {
        return nullptr;
    }
    // The constructor is private, so std::make_unique could not reach it.
    return std::unique_ptr<Gen2BattleAnimPlayer>(
        new Gen2BattleAnimPlayer(tables, std::move(call), pointer[0] | pointer[1] << 8));
}

Gen2BattleAnimPlayer::Gen2BattleAnimPlayer(const BattleAnimTables& tables, Call call, int address)
    : tables_(tables),
      script_(tables.scripts.data, tables.scripts.address, address, call.param,
              std::move(call.wobbles)) {
    scene.animation = call.animation;
    scene.enemy_turn = call.enemy_turn;
}

bool Gen2BattleAnimPlayer::advance_frame() {
    cues_.clear();
    if (finished()) {
        end();
        return false;
    }
    for (const Script::Command& command : script_.advance_frame()) {
        run(command);
    }
    // The commands have run by now, so an effect or object started in this frame also takes its
    // first step in it.
    AnimStage stage{tables_, scene, tiles_, objects_};
    for (AnimBgEffect& effect : effects_) {
        if (effect.active() && !advance_bg_effect(effect, stage)) {
            unknown_.bg_effects.insert(effect.id);
        }
    }
    objects_.advance(tables_, scene, sprites_, unknown_.functions);
    // Comes after the objects because some of their routines write to the background: surf sets
    // the line range and sky_attack sets obp0.
    scene.background.push_lines();
    scene.background.request_palettes();
    // The frame on which the script ends still answers true, so its cues reach the caller; the
    // next call answers false.
    if (finished()) {
        end();
    }
    return true;
}

void Gen2BattleAnimPlayer::end() {
    if (!keeps_sprites_) {
        sprites_.clear();
    }
    for (AnimSprite& sprite : sprites_) {
        // Kept sprites lose only these two attributes, and running end() a second time changes
        // nothing more.
        sprite.attributes &= ~(AnimSprite::PALETTE | AnimSprite::SECOND_BANK);
    }
}

void Gen2BattleAnimPlayer::run(const Script::Command& command) {
    const auto& operands = command.operands;
    Gen2BattleAnimBackground& screen = scene.background;
    switch (command.name) {
        case Script::OBJ:
            objects_.start(tables_, tiles_, operands[0], operands[1], operands[2], operands[3]);
            break;
        case Script::GFX_1:
        case Script::GFX_2:
        case Script::GFX_3:
        case Script::GFX_4:
        case Script::GFX_5:
            // The distance from GFX_1 gives the number of operands, three for GFX_3, so the five
            // names must stay consecutive.
            tiles_.load(tables_, ByteView(operands).first(
                                     static_cast<std::size_t>(command.name - Script::GFX_1 + 1)));
            break;
        case Script::BATTLER_GFX_1ROW:
        case Script::BATTLER_GFX_2ROW:
            tiles_.copy_battler_rows(command.name == Script::BATTLER_GFX_1ROW ? 1 : 2);
            break;
        case Script::INC_OBJ:
        case Script::SET_OBJ:
            // An object that is not found is passed over. SET_OBJ stores the stage it is given,
            // INC_OBJ adds one.
            if (AnimObject* object = objects_.find(operands[0])) {
                object->stage = command.name == Script::SET_OBJ ? operands[1] : object->stage + 1;
            }
            break;
        case Script::CLEAR_OBJS:
            objects_.clear();
            break;
        case Script::KEEP_SPRITES:
            keeps_sprites_ = true;
            break;
        case Script::BG_EFFECT:
            start_effect(operands);
            break;
        case Script::INC_BG_EFFECT:
            if (const auto effect = std::ranges::find(effects_, operands[0], &AnimBgEffect::id);
                effect != effects_.end()) {
                ++effect->stage;
            }
            break;
        case Script::BGP:
            screen.bgp = operands[0];
            break;
        case Script::OBP0:
            screen.obp0 = operands[0];
            break;
        case Script::OBP1:
            screen.obp1 = operands[0];
            break;
        case Script::RESET_OBP0:
            screen.obp0 = CLEARED_OBP0;
            break;
        default:
            cue(command);
            break;
    }
}

void Gen2BattleAnimPlayer::start_effect(ByteView operands) {
    const auto slot = std::ranges::find_if_not(effects_, &AnimBgEffect::active);
    // With all slots busy the new effect is dropped; no running one is replaced.
    if (slot != effects_.end()) {
        *slot = {operands[0], operands[1], operands[2], operands[3]};
    }
}

void Gen2BattleAnimPlayer::cue(const Script::Command& command) {
    using Type = AnimCue::Type;
    switch (command.name) {
        case Script::SOUND:
            // The first operand holds the panning, which depends on whose turn it is, and the
            // second the sound.
            cues_.push_back({Type::SOUND, command.operands[1],
                             Script::sound_panning(command.operands[0], scene.enemy_turn)});
            break;
        case Script::CRY:
            cues_.push_back({Type::CRY, command.operands[0]});
            break;
        case Script::RAISE_SUB:
            cues_.push_back({Type::RAISE_SUB});
            break;
        case Script::DROP_SUB:
            cues_.push_back({Type::DROP_SUB});
            break;
        case Script::MINIMIZE:
            cues_.push_back({Type::MINIMIZE});
            break;
        case Script::UPDATE_ACTOR_PIC:
            cues_.push_back({Type::UPDATE_ACTOR_PIC});
            break;
        case Script::MINIMIZE_OPP:
            cues_.push_back({Type::MINIMIZE_NOW});
            break;
        default:
            break;
    }
}

} // namespace tavrel

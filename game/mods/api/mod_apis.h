#pragma once

#include <span>
#include <string>

#include "game/core/result.h"
#include "game/mods/lua/mod_call.h"

namespace tavrel {

/// All that a script can reach, by the things that it is handed. Nothing else of the game is within
/// its reach, so whoever adds a row here gives it to every mod.
extern const ModApi MOD_HOST_API;   ///< Gen2ModHost: what register() gets
extern const ModApi MOD_WORLD_API;  ///< WorldStage: the running game
extern const ModApi MOD_DATA_API;   ///< GameData: the cartridge
extern const ModApi MOD_SAVE_API;   ///< Gen2SaveData
extern const ModApi MOD_TURN_API;   ///< Gen2Turn: a move that is carried out
extern const ModApi MOD_BATTLE_API; ///< Battle: one that a mod plays
extern const ModApi MOD_CANVAS_API; ///< ModCanvas: what renderers draw on

// What renderers of the overworld are told of, beside the world.
extern const ModApi MOD_EFFECTS_API;    ///< Gen2WorldEffects
extern const ModApi MOD_ACTORS_API;     ///< ModActors
extern const ModApi MOD_ENCOUNTERS_API; ///< ModEncounters

std::span<const ModApi* const> mod_apis();

/// The page for people who write mods.
std::string mod_manual();

/// What a registration or a request gives back: "ok", and of a refusal "reason" and "detail".
void answer_result(ModCall& call, const Result& result, const std::string& id = {});

/// The same with several fields.
void answer_fields(ModCall& call, const Result& result, const Record& done);

} // namespace tavrel

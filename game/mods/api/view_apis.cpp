/*
 * Describes three things that a script's renderer is handed beside the world: the short effects,
 * the actors and the wild creatures on the map. Their methods fetch the object from the call and
 * answer with lists. Each object has one topic without a title, which the manual prints without a
 * heading.
 */
#include "game/mods/api/mod_apis.h"
#include "game/mods/world/mod_actors.h"
#include "game/mods/world/mod_encounters.h"
#include "game/render/world/draw_rows.h"
#include "game/render/world/effects/effects.h"

namespace tavrel {

namespace {

// Const, so the methods below can read the effects but not change them. The call has to be one for
// this type, so the function belongs to EFFECTS_METHODS alone.
const Gen2WorldEffects& effects(const ModCall& call) {
    return call.self<Gen2WorldEffects>();
}

constexpr ModMethod EFFECTS_METHODS[] = {
    {"sprites", "() -> list",
     "What is seen now: kind, tiles, palette, and cell, or object_index of who carries it (-1 is "
     "the player), or screen if the tiles count from the corner of the handheld's screen.",
     [](ModCall& call) {
         List rows;
         for (const EffectSprite& effect : effects(call).sprites()) {
             // Scripts get plain data, so each effect is turned into a record instead of being
             // handed over as an object.
             rows.push_back(to_record(effect));
         }
         call.answer(rows);
     }},
    {"offset", "() -> {x, y}", "By how many pixels the map is shaken.",
     [](ModCall& call) {
         const Point offset = effects(call).offset();
         call.answer(List{offset.x, offset.y});
     }},
};
constexpr ModTopic EFFECTS_TOPICS[] = {{"", EFFECTS_METHODS}};

constexpr ModMethod ACTORS_METHODS[] = {
    {"sprites", "() -> list",
     "Who is seen: id, sprite or icon, position_cells, facing, frame, span, height_offset_pixels, "
     "emote, solid and colors.",
     [](ModCall& call) { call.answer(call.self<ModActors>().rows()); }},
};
constexpr ModTopic ACTORS_TOPICS[] = {{"", ACTORS_METHODS}};

// "The same of each" in the help means the fields listed for the actors, so the actors have to
// stay right before this in mod_apis().
constexpr ModMethod ENCOUNTERS_METHODS[] = {
    {"entries", "() -> list", "The same of each, with cell, species, level, dvs and shiny.",
     [](ModCall& call) { call.answer(call.self<ModEncounters>().rows()); }},
};
constexpr ModTopic ENCOUNTERS_TOPICS[] = {{"", ENCOUNTERS_METHODS}};

} // namespace

// The header's extern declaration has to be included here: without it a const object at namespace
// scope would be visible in this file alone, and mod_apis() could not be linked.
constinit const ModApi MOD_EFFECTS_API{
    "effects", "What a renderer's set_effects(effects) gets: the short effects of the map.",
    EFFECTS_TOPICS};
constinit const ModApi MOD_ACTORS_API{
    "actors", "What a renderer's set_actors(actors) gets: those whom mods put on the map.",
    ACTORS_TOPICS};
constinit const ModApi MOD_ENCOUNTERS_API{
    "encounters",
    "What a renderer's set_encounters(encounters) gets: wild creatures that stand on the map.",
    ENCOUNTERS_TOPICS};

} // namespace tavrel

#pragma once

#include "game/gen3/field/objects/object_sprites.h"

namespace tavrel {

/// Starts, moves and ends the field effects that belong to objects.
class Gen3EffectSteps {
public:
    using Effect = std::shared_ptr<Gen3EffectSprite>;

    Gen3EffectSteps(Gen3ObjectStage& stage, Gen3ObjectSprites& sprites)
        : stage_(stage), sprites_(sprites) {}

    // Each answers null, and asks for nothing, where there is no sprite slot or no template.

    /// Anything but grass.
    Effect start(const Gen3Object& object, int effect, int limit, bool follow,
                 Gen3Requests& requests);

    /// Settled grass has stopped rustling.
    Effect start_grass(const Gen3Object& object, int effect, bool settled, Gen3Requests& requests);
    Effect start_surf_blob(const Gen3Object& player, Cell cell);
    Effect start_underwater_bob(const Gen3Object& player);

    void destroy(const Effect& effect);

    /// Whether one with this number is listed.
    bool is_listed(int effect) const;

    /// One frame of all of them.
    void step(Gen3Requests& requests);

    /// What grass rustles on such ground; -1 for none.
    int grass_effect(int behavior) const;

private:
    Effect start_on_map(const Gen3Object& object, int effect, Gen3Requests& requests);
    Effect made(const Gen3Object& object, int effect) const;
    bool load_template(Gen3EffectSprite& sprite, int effect);
    void announce(const Effect& sprite, Gen3Requests& requests);
    Point ground_position(const Gen3Object& object) const;

    /// Without its object only what does not follow it goes on.
    bool has_ended(Gen3EffectSprite& sprite, Gen3Object* object);
    static bool track_has_ended(Gen3EffectSprite& track);
    bool grass_has_ended(Gen3EffectSprite& grass, const Gen3Object* object);
    bool short_grass_has_ended(Gen3EffectSprite& grass, const Gen3Object& object);
    bool is_shadow_allowed(const Gen3Object& object) const;

    void update(Gen3EffectSprite& sprite, const Gen3Object* object, Gen3Requests& requests);
    void update_surf_blob(Gen3EffectSprite& blob, Gen3Object& object);
    static void update_underwater_bob(Gen3EffectSprite& bob, Gen3Object& object);
    bool is_near_shore(Cell cell) const;

    static constexpr int UNDERWATER_BOB = -1; ///< in place of an effect's number

    Gen3ObjectStage& stage_;
    Gen3ObjectSprites& sprites_;
};

} // namespace tavrel

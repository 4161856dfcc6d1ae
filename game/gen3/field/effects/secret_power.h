#pragma once

#include <memory>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/runner.h"

namespace tavrel {

/// Opens the entrance of a secret base in a wall of rock, in a tree or in a shrub. Hadrune and
/// Wenthal have none.
///
/// set_up() gives the script that begins it; when that script has come to the point, start() shows
/// the entrance opening for 40 frames and hands back to the script.
class Gen3SecretPower : public Gen3FieldRunner {
public:
    /// The objects have to live on.
    explicit Gen3SecretPower(Gen3ObjectEvents& objects) : objects_(objects) {}

    /// -1 where the player faces no such place, or has a base already. Scripts are told by
    /// variables which base it is.
    int set_up(const Gen3Object& player);

    /// For what that script waits: Gen3Effect::OPEN_CAVE, OPEN_TREE or OPEN_SHRUB.
    int awaited() const { return awaited_; }

    bool start(const Start& start, Gen3Requests& requests) override;
    bool active() const override { return sprite_ != nullptr; }
    int effect() const override { return effect_; }
    void animate(Gen3Requests& requests) override;

private:
    void note_base(Cell entrance);
    Cell entrance() const;
    void toggle_entrance();
    void end(Gen3Requests& requests);

    Gen3ObjectEvents& objects_;
    int effect_ = -1;
    int awaited_ = -1;
    int player_ = -1; ///< his slot
    std::shared_ptr<Gen3PictureSprite> sprite_;
    Gen3SpriteAnim anim_;
    bool started_ = false, over_ = false;
    int timer_ = 0;
};

} // namespace tavrel

#pragma once

#include <cstdint>
#include <memory>

#include "game/gen3/field/request.h"

namespace tavrel {

/// A creature that does something for its trainer on the field.
struct Gen3Helper {
    int species = 0;
    std::uint32_t personality = 0, trainer_id = 0;
};

/// A show of its own on the field.
class Gen3FieldRunner {
public:
    struct Start {
        int effect = -1; ///< which Gen3Effect asks for it
        int player = -1; ///< the slot of the player's object
        Gen3Helper helper;
        bool outdoors = false, no_ducking = false, on_bike = false;
    };

    virtual ~Gen3FieldRunner() = default;

    /// False, with nothing begun, if it cannot be shown.
    virtual bool start(const Start& start, Gen3Requests& requests) = 0;

    virtual bool active() const = 0;
    virtual int effect() const = 0; ///< under which it counts as running while it is active

    /// Once a frame, among the player's movement tasks.
    virtual void run_task(Gen3Requests&) {}

    /// Once a frame, after all objects have moved.
    virtual void animate(Gen3Requests& requests) = 0;
};

/// The shows of a field. The object events own them, step them and count them among the running
/// effects. A place may be empty: then there is nothing to see, and nobody waits for it.
struct Gen3FieldRunners {
    std::unique_ptr<Gen3FieldRunner> banner; ///< a creature that uses its field move
    std::unique_ptr<Gen3FieldRunner> cut_grass;
    std::unique_ptr<Gen3FieldRunner> secret_power; ///< the entrance of a secret base
    std::unique_ptr<Gen3FieldRunner> bird;         ///< that carries the player

    static bool start(const std::unique_ptr<Gen3FieldRunner>& runner,
                      const Gen3FieldRunner::Start& start, Gen3Requests& requests) {
        return runner && runner->start(start, requests);
    }
    static bool active(const std::unique_ptr<Gen3FieldRunner>& runner) {
        return runner && runner->active();
    }
    bool any_active() const {
        return active(banner) || active(cut_grass) || active(secret_power) || active(bird);
    }
};

} // namespace tavrel

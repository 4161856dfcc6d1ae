#pragma once

#include <vector>

#include "game/core/bytes.h"
#include "game/gen3/field/objects/object_events.h"

namespace tavrel {

/// Moves objects as a script says, one movement after another. Whoever has done all of them stands
/// still until the script lets go. Who goes away takes the orders along.
class Gen3ScriptMovements {
public:
    /// The movements up to their end mark. Whoever still carries out others goes on with those.
    void start(Gen3ObjectEvents& objects, Gen3Object& object, ByteView movements);

    /// One frame.
    void step(Gen3ObjectEvents& objects);

    /// Also for one that was never told to move.
    bool finished(Gen3ObjectEvents& objects, const Gen3Object& object) const;

    /// Lets all of them go, in mid-step after that step.
    void release(Gen3ObjectEvents& objects);

    /// Who was let go but is still in that step stands still behind it.
    void halt();

private:
    struct Moved {
        int slot = -1;
        ByteView movements;
        std::size_t next = 0;
        bool finished = false;
        bool released = false; ///< only its last step is still to end
    };
    void forget_gone(Gen3ObjectEvents& objects);
    void forget_released(Gen3ObjectEvents& objects);

    std::vector<Moved> moved_; ///< in the order in which they first were told to move
};

} // namespace tavrel

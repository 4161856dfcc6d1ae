#pragma once

#include <vector>

#include "game/core/bytes.h"
#include "game/gen3/field/objects/object_events.h"

namespace tavrel {

/// Moves objects as a script says, one movement after another. Whoever has done all of them stands
/// still until the script lets go.
class Gen3ScriptMovements {
public:
    /// The movements up to their end mark. Whoever still carries out others goes on with those.
    void start(Gen3ObjectEvents& objects, const Gen3Object& object, ByteView movements);

    /// One frame.
    void step(Gen3ObjectEvents& objects);

    bool finished(int slot) const; ///< also of one that was never told to move

    /// Lets all of them go.
    void release(Gen3ObjectEvents& objects);

private:
    struct Moved {
        int slot = -1;
        ByteView movements;
        std::size_t next = 0;
        bool finished = false;
    };
    std::vector<Moved> moved_; ///< in the order in which they first were told to move
};

} // namespace tavrel

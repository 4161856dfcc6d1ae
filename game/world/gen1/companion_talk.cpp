#include "game/world/gen1/companion_talk.h"

namespace tavrel {

Steps companion_talk(Gen1World& /*gen1*/, int /*emotion*/) {
    return {};
}

} // namespace tavrel

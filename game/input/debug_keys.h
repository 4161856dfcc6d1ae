#pragma once

namespace tavrel::VellDebugKeys {

/// Whether screens take developer keys and show developer captions: in debug builds only.
constexpr bool enabled() {
#ifdef TAVREL_DEBUG_BUILD
    return true;
#else
    return false;
#endif
}

} // namespace tavrel::VellDebugKeys

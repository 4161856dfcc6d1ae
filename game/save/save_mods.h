#pragma once

#include <memory>

namespace tavrel {

class Gen2SaveData;

/// What mods hear of saves. This class itself stands in where there are none.
class SaveMods {
public:
    virtual ~SaveMods() = default;

    /// A new game's save, before it is first written.
    virtual void created_save(Gen2SaveData&) {}

    /// The save that is played from now on; null for none. Mods keep it until the next call.
    virtual void activate_save(const std::shared_ptr<Gen2SaveData>&) {}
};

} // namespace tavrel

/*
 * Turns the outcome of a sound request into a record, writing optional keys only where they apply,
 * so a reader takes a missing flag for false.
 */
#include "game/core/sound/sound_port.h"

#include "game/core/fields.h"

namespace tavrel {

Record SoundResult::to_record() const {
    Record record{{"ok", ok}, {"played", played}};
    if (!reason.empty()) {
        record["reason"] = reason;
    }
    const std::pair<const char*, bool> flags[] = {
        {"stopped", stopped}, {"continued", continued}, {"refused", refused}, {"ready", ready}};
    for (const auto& [name, set] : flags) {
        if (set) {
            record[name] = true;
        }
    }
    // Without a started sound these fields hold just their defaults, such as -1.
    if (ready) {
        record["request_kind"] = name_of(kind);
        record["index"] = index;
        record["bank"] = bank;
        record["address"] = address;
    }
    if (frames > 0) {
        record["frames"] = frames;
    }
    return record;
}

} // namespace tavrel

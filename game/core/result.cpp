/*
 * Turns a Result into a record; text_of() later reads a text left out here as its fallback.
 */
#include "game/core/result.h"

namespace tavrel {

Record Result::to_record() const {
    Record row;
    row["ok"] = ok;
    if (!reason.empty()) {
        row["reason"] = reason;
    }
    if (!detail.empty()) {
        row["detail"] = detail;
    }
    if (!message.empty()) {
        row["message"] = message;
    }
    return row;
}

} // namespace tavrel

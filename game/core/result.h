#pragma once

#include <string>
#include <utility>

#include "game/core/record.h"

namespace tavrel {

/// How an operation ended. Results that carry more are structs that start with one.
struct Result {
    bool ok = true;
    /// A short identifier that one wording table turns into a sentence. Where a caller asks for a
    /// certain one, its constant stands beside who gives it: in his class, or among `refusals`.
    std::string reason;
    std::string detail;  ///< what the reason is about: a file, an id, a number
    std::string message; ///< a finished sentence, where the operation words its own

    explicit operator bool() const { return ok; }

    static Result success(std::string message = {}) { return {true, {}, {}, std::move(message)}; }
    static Result failure(std::string reason, std::string detail = {}) {
        return {false, std::move(reason), std::move(detail), {}};
    }
    static Result refusal(std::string message) { return {false, {}, {}, std::move(message)}; }

    /// "ok" and those of the texts that are not empty.
    Record to_record() const;
};

} // namespace tavrel

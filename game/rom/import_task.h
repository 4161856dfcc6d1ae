#pragma once

#include <functional>
#include <string>

#include "game/core/record.h"

namespace tavrel {

/// An import under way. The main loop calls step() for as long as it answers true, and draws in
/// between; no step takes longer than a few frames.
class ImportTask {
public:
    /// Called with the stage's name, the rows done and the rows in all.
    using Progress = std::function<void(const std::string& stage, int done, int total)>;

    virtual ~ImportTask() = default;

    /// Does the next piece of work; false once the import has ended, well or badly.
    virtual bool step() = 0;

    /// "ok", "message" and, after a success, "directory" and the counts. Empty before the end.
    virtual const Record& result() const = 0;

    /// Runs what is left in one go: for the workbench and tests.
    const Record& finish() {
        while (step()) {
        }
        return result();
    }
};

} // namespace tavrel

#pragma once

#include <string>

#include "game/core/result.h"

namespace tavrel {

/// What the user reads when a mod operation was refused. Reasons that nobody has worded show as
/// they are, with their detail.
class VellModRefusal {
public:
    static std::string text(const Result& refusal);
    static std::string text(const Record& refusal); ///< reads "reason" and "detail"
};

} // namespace tavrel

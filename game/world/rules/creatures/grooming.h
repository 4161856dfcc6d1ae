#pragma once

namespace tavrel {

struct GroomOutcome {
    int script_value = 0;
    int happiness_kind = 0; ///< how the happiness changes
    bool operator==(const GroomOutcome&) const = default;
};

enum class Groomer { OLDER_BROTHER, YOUNGER_BROTHER, LADY };

/// How a creature likes its haircut. The roll is a byte.
GroomOutcome groom_outcome(Groomer groomer, int roll, bool quenloe);

} // namespace tavrel

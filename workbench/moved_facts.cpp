/*
 * Moves the facts of an edition one after another and counts what became of them. Each fact gives
 * a printed line as soon as its trial is over, and the totals follow as the command's answer. "ok"
 * stays true whatever the outcomes are; the command refuses if the edition's facts could not be
 * composed.
 */
#include "cartridge_kit/moved_facts.h"

#include "game/core/text.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

// Indexed by the number of a trial's outcome, as is the array of counts, so the order must match
// that of the outcomes.
constexpr std::string_view OUTCOMES[] = {"refused", "remarked", "the same", "silent"};

/// Prints a line for each fact, then how many had which outcome.
Record move_facts(const Call& call) {
    const std::string& id = call.arguments[0];
    check_edition(id);
    const MovedFacts facts(id);
    if (!facts.composed()) {
        return facts.composed().to_record();
    }
    const int parts = std::max(1, call.number("--parts", 1)), part = call.number("--part", 0);
    const std::string only = call.launch.value_of("--only");
    std::array<int, std::size(OUTCOMES)> counts{};
    for (std::size_t i = 0; i < facts.paths().size(); ++i) {
        const std::string& path = facts.paths()[i];
        // Splits the work between several runs: with "--parts 4", part 1 does the facts 1, 5, 9
        // and so on. The parts are at least 1, so the remainder is always defined.
        if (static_cast<int>(i) % parts != part || path.find(only) == std::string::npos) {
            continue;
        }
        const MovedFacts::Trial trial = facts.move(path);
        const auto outcome = static_cast<std::size_t>(trial.outcome);
        ++counts[outcome];
        print({{"fact", path},
               {"outcome", OUTCOMES[outcome]},
               {"says", trial.says},
               {"changed", join_texts(trial.changed, " ")}});
    }
    Record answer{{"ok", true}};
    for (std::size_t i = 0; i < counts.size(); ++i) {
        answer[OUTCOMES[i]] = counts[i];
    }
    return answer;
}

const Registered MOVED_FACTS{
    {"moved-facts",
     "EDITION",
     "Imports our cartridge again and again, each time with one fact moved by a byte, and tells "
     "which the import notices.",
     {{"--parts 4", "does only one fact in so many,"},
      {"--part 0", "beginning with that one"},
      {"--only names", "only facts with this in their names"}},
     move_facts}};

} // namespace
} // namespace tavrel::workbench

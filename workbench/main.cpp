#include <algorithm>
#include <cstdio>
#include <optional>

#include "game/core/files/files.h"
#include "game/core/json.h"
#include "game/core/result.h"
#include "game/core/text.h"
#include "workbench/command.h"

namespace tavrel::workbench {

namespace {

std::vector<Command>& table() {
    static std::vector<Command> commands;
    return commands;
}

void explain() {
    std::fprintf(stderr,
                 "workbench COMMAND ARGUMENTS... [--home FOLDER]\n"
                 "Prints one JSON object for each result and ends with 1 if something failed.\n"
                 "FOLDER keeps settings, imported cartridges and saves; without it a command gets\n"
                 "an empty one that is gone afterwards.\n\n");
    for (const Command& command : commands()) {
        const std::string call = std::string(command.name) + " " + std::string(command.arguments);
        std::fprintf(stderr, "  %-34s %s\n", call.c_str(), std::string(command.what).c_str());
    }
}

/// What is neither an option nor an option's value. Options are "--name=value" or "--name value".
std::vector<std::string> plain_arguments(const Launch& launch) {
    std::vector<std::string> plain;
    for (std::size_t i = 0; i < launch.arguments.size(); ++i) {
        const std::string& argument = launch.arguments[i];
        if (!argument.starts_with("--")) {
            plain.push_back(argument);
        } else if (argument.find('=') == std::string::npos) {
            ++i;
        }
    }
    return plain;
}

bool fits(const Command& command, std::size_t count) {
    const std::vector<std::string> words = split_text(command.arguments, ' ');
    const auto named = [](const std::string& word) { return !word.empty(); };
    const auto needed = [](const std::string& word) { return !word.empty() && word[0] != '['; };
    return count >= static_cast<std::size_t>(std::count_if(words.begin(), words.end(), needed)) &&
           count <= static_cast<std::size_t>(std::count_if(words.begin(), words.end(), named));
}

Record refusal(const std::string& why) {
    return Result::refusal(why).to_record();
}

/// What the command answers; empty if it has said all itself.
Record run(const Launch& launch, std::vector<std::string> arguments) {
    const std::vector<Command> all = commands();
    const auto command = std::find_if(all.begin(), all.end(), [&](const Command& candidate) {
        return candidate.name == arguments.front();
    });
    if (command == all.end()) {
        return refusal("There is no command \"" + arguments.front() + "\".");
    }
    arguments.erase(arguments.begin());
    if (!fits(*command, arguments.size())) {
        return refusal("It is called so: " + std::string(command->name) + " " +
                       std::string(command->arguments));
    }
    const std::string home = launch.value_of("--home");
    if (const std::string problem = launch.home_problem(); !problem.empty()) {
        return refusal(problem);
    }
    if (home.empty() && command->keeps_data) {
        return refusal("Say where to keep it: --home FOLDER");
    }
    if (!home.empty() && !make_folder(path_of(home))) {
        return refusal("The folder \"" + home + "\" cannot be made.");
    }
    std::optional<TemporaryFolder> passing;
    if (home.empty()) {
        passing.emplace();
    }
    try {
        Record answer =
            command->run({arguments, Folders(passing ? passing->path() : path_of(home)), launch});
        return command->own_text && flag_of(answer, "ok") ? Record() : answer;
    } catch (const Refusal& why) {
        return refusal(why.what());
    }
}

} // namespace

Registered::Registered(const Command& command) {
    table().push_back(command);
}

std::vector<Command> commands() {
    std::vector<Command> sorted = table();
    std::sort(sorted.begin(), sorted.end(),
              [](const Command& a, const Command& b) { return a.name < b.name; });
    return sorted;
}

void print(const Record& record) {
    std::printf("%s\n", write_json(record, JsonKeys::KEEP, JsonShape::ONE_LINE).c_str());
    std::fflush(stdout);
}

} // namespace tavrel::workbench

int main(int argc, char** argv) {
    using namespace tavrel;
    const Launch launch = Launch::from(argc, argv, true);
    const std::vector<std::string> arguments = workbench::plain_arguments(launch);
    if (arguments.empty() || arguments.front() == "help") {
        workbench::explain();
        return arguments.empty() ? 2 : 0;
    }
    const Record result = workbench::run(launch, arguments);
    if (result.empty()) {
        return 0;
    }
    workbench::print(result);
    return flag_of(result, "ok") ? 0 : 1;
}

/*
 * Runs the command line of the workbench. Static Registered objects put their commands into one
 * table before main begins; main then parts plain words from options, and run looks up the
 * command, checks options, argument count and folder in that order, and calls it. A command hands
 * back a Record: an empty one means that nothing is left to print and counts as success, while
 * another is printed as JSON and its "ok" decides between exit codes 0 and 1. Called without a
 * command or a plea for help, the program lists all commands and ends with 2.
 */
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

// The table is a static inside a function so that it exists as soon as the first Registered object
// asks for it. The order in which static objects of different source files are constructed is not
// fixed, so a plain global might come too late.
std::vector<Command>& table() {
    static std::vector<Command> commands;
    return commands;
}

/// A form and what it does, which stands in a column of its own behind it.
void print_row(const std::string& form, std::size_t column, std::string_view what) {
    constexpr std::size_t WIDTH = 96;
    std::string line = form;
    // The form needs two spaces before the column, or it gets a line of its own. With column 30, a
    // form of 28 characters stays beside its text, while one of 29 is printed alone and the text
    // starts below it.
    if (line.size() + 2 > column && column > 0) {
        std::printf("%s\n", line.c_str());
        line.clear();
    }
    line.resize(what.empty() ? line.size() : column, ' ');
    for (const std::string& word : split_text(what, ' ')) {
        // A line no longer than the column holds no word yet, so the next word follows without a
        // space and is never wrapped, however long it is. Later words wrap at WIDTH: behind 90
        // characters a word of 5 still fits, as 90 + 1 + 5 is 96, but one of 6 goes to the next
        // line.
        const bool first = line.size() <= column;
        if (!first && line.size() + 1 + word.size() > WIDTH) {
            std::printf("%s\n", line.c_str());
            line.assign(column, ' ');
        } else if (!first) {
            line += ' ';
        }
        line += word;
    }
    std::printf("%s\n", line.c_str());
}

std::string form_of(const Command& command) {
    return std::string(command.name) + (command.arguments.empty() ? "" : " ") +
           std::string(command.arguments);
}

void explain_all() {
    std::printf(
        "workbench COMMAND ARGUMENTS... [OPTIONS] [--home FOLDER]\n"
        "Prints one JSON object for each result and ends with 1 if something failed.\n"
        "FOLDER keeps settings, imported cartridges and saves; without it a command gets\n"
        "an empty one that is gone afterwards. GAME is an edition, as quenloe or tarsel: one\n"
        "that is not imported shows our own country.\n\n"
        "\"workbench help COMMAND\" tells the options of one of these:\n\n");
    for (const Command& command : commands()) {
        print_row("  " + form_of(command), 30, command.what);
    }
}

void explain(const Command& command) {
    std::printf("workbench %s\n", form_of(command).c_str());
    print_row("", 0, command.what);
    for (const Option& option : command.options) {
        print_row("  " + std::string(option.form), 34, option.what);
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
            // Skips the value that stands behind the name. Of "map --time night 24/4" this leaves
            // "map" and "24/4", as it does of "map --time=night 24/4".
            ++i;
        }
    }
    return plain;
}

// Reads the allowed number of arguments from the words of the command's form; a word that begins
// with "[" may be left out. "EDITION MENU OUT.png" takes exactly three, and "GAME [OUT.png]" would
// take one or two. Empty words do not count, so a command without a form takes none.
bool takes(const Command& command, std::size_t count) {
    const std::vector<std::string> words = split_text(command.arguments, ' ');
    const auto named = [](const std::string& word) { return !word.empty(); };
    const auto needed = [](const std::string& word) { return !word.empty() && word[0] != '['; };
    return count >= static_cast<std::size_t>(std::count_if(words.begin(), words.end(), needed)) &&
           count <= static_cast<std::size_t>(std::count_if(words.begin(), words.end(), named));
}

/// Why the command would not heed the first such option, or "".
std::string option_problem(const Command& command, const Launch& launch) {
    // Cuts at the first "=" or space, so that "--time=night" as typed and "--time night" as
    // described both become "--time".
    const auto name_of = [](std::string_view form) {
        return form.substr(0, form.find_first_of("= "));
    };
    for (const std::string& argument : launch.arguments) {
        const std::string_view name = name_of(argument);
        // "--home" belongs to the workbench itself and is allowed with each command. "--help" does
        // not come this far, because run answers it before the options are checked.
        if (!name.starts_with("--") || name == "--home") {
            continue;
        }
        const auto option = std::ranges::find(
            command.options, name, [&](const Option& known) { return name_of(known.form); });
        if (option == command.options.end()) {
            return "There is no option \"" + std::string(name) + "\" here.";
        }
        // An option described with "=" must be typed with it, as plain_arguments would otherwise
        // take the next argument for its value. One described with a space may be written either
        // way.
        if (option->form.find('=') != option->form.npos && argument == name) {
            return "\"" + std::string(name) + "\" is written like " + std::string(option->form) +
                   ".";
        }
    }
    return {};
}

Record refusal(const std::string& why) {
    return Result::refusal(why).to_record();
}

/// What the command answers; empty if it has said all itself.
Record run(const Launch& launch, std::vector<std::string> arguments) {
    const bool asks =
        arguments.front() == "help" || std::ranges::count(launch.arguments, "--help") > 0;
    // There is a word left behind "help", since main answers a lone "help" itself and does not
    // call run without arguments.
    if (arguments.front() == "help") {
        arguments.erase(arguments.begin());
    }
    // This copy has to live until run returns, because the found command is an iterator into it.
    const std::vector<Command> all = commands();
    const auto command = std::ranges::find(all, arguments.front(), &Command::name);
    if (command == all.end()) {
        return refusal("There is no command \"" + arguments.front() +
                       "\". Alone, the workbench lists them all.");
    }
    // Comes before the checks, so that help is given even if the options or the number of
    // arguments would be refused.
    if (asks) {
        explain(*command);
        return {};
    }
    arguments.erase(arguments.begin());
    const std::string more = "\"workbench help " + std::string(command->name) + "\" tells more.";
    if (const std::string problem = option_problem(*command, launch); !problem.empty()) {
        return refusal(problem + " " + more);
    }
    if (!takes(*command, arguments.size())) {
        return refusal("Call it like this: workbench " + form_of(*command) + ". " + more);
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
    // Stands outside the try block so that the folder lasts for the whole command and goes when
    // run returns. It is made only if no home was named, and a command that keeps data has been
    // refused by then.
    std::optional<TemporaryFolder> passing;
    if (home.empty()) {
        passing.emplace();
    }
    try {
        Record answer =
            command->run({arguments, Folders(passing ? passing->path() : path_of(home)), launch});
        // A command that prints text of its own gives no JSON after a success, but its failures
        // are still handed on, so that main prints them and ends with 1.
        return command->own_text && flag_of(answer, "ok") ? Record() : answer;
    } catch (const Refusal& why) {
        return refusal(why.what());
    }
}

} // namespace

Registered::Registered(const Command& command) {
    table().push_back(command);
}

// Sorts a copy, so that the list reads the same in whatever order the commands registered
// themselves.
std::vector<Command> commands() {
    std::vector<Command> sorted = table();
    std::sort(sorted.begin(), sorted.end(),
              [](const Command& a, const Command& b) { return a.name < b.name; });
    return sorted;
}

void print(const Record& record) {
    std::printf("%s\n", write_json(record, JsonKeys::KEEP, JsonShape::ONE_LINE).c_str());
    // Commands may print many results while they work; flushing shows each at once, even if the
    // output goes to a file or a pipe.
    std::fflush(stdout);
}

} // namespace tavrel::workbench

int main(int argc, char** argv) {
    using namespace tavrel;
    const Launch launch = Launch::from(argc, argv, true);
    const std::vector<std::string> arguments = workbench::plain_arguments(launch);
    if (arguments.empty() || arguments == std::vector<std::string>{"help"}) {
        workbench::explain_all();
        const bool asked = !arguments.empty() || std::ranges::count(launch.arguments, "--help") > 0;
        return asked ? 0 : 2;
    }
    const Record result = workbench::run(launch, arguments);
    if (result.empty()) {
        return 0;
    }
    workbench::print(result);
    return flag_of(result, "ok") ? 0 : 1;
}

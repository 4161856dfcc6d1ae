/*
 * Checks the command line, the display and the data folder, and only then builds the program and
 * runs it. Unknown words are refused first; --help and --version come next, so they answer without
 * a display or a folder. After that the folder is chosen, made and tested for access. Each refusal
 * prints its reason to stderr and ends with status 1.
 */
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "game/core/files/files.h"
#include "game/main/program.h"
#include "services/app_version.h"

namespace {

using namespace tavrel;

/// One that ends with a blank takes the next word, one that ends with "=" the rest of its own.
struct Option {
    std::string_view form, value;
    const char* what; ///< null: --help leaves it out
};

// unknown_word() accepts just what has a row here, so a new option needs one even if --help is not
// to show it.
constexpr Option OPTIONS[] = {
    {"--home ", "FOLDER", "keeps settings, imported cartridges and saves there"},
    {"--home=", "FOLDER", nullptr},
    {"--clock=", "HH:MM", "stops the game's clock at that time; HH:MM:D names the day, too"},
    {"--help", "", "tells this"},
    {"--version", "", "tells the version"},
    {"--script", "", "for tools: leaves the player's settings, marks and mods alone"},
    {"-s", "", nullptr},
    {"--mods", "", "with --script: loads all mods"},
    {"--mods=", "A,B", "with --script: loads these"},
    {"-session ", "ID", nullptr}, // of a desktop that brings its programs back
};

int explain() {
    std::printf("tavrel [OPTIONS] [-- WORDS FOR MODS]\n");
    for (const Option& option : OPTIONS) {
        if (option.what) {
            const std::string call = std::string(option.form) + std::string(option.value);
            std::printf("  %-16s %s\n", call.c_str(), option.what);
        }
    }
    return 0;
}

/// The first word that nobody would heed, or "".
std::string unknown_word(const std::vector<std::string>& words) {
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        const auto* const option = std::ranges::find_if(OPTIONS, [&](const Option& known) {
            // A form with "=" needs only to begin the word, as in "--clock=12:30". Others must
            // match whole, without their closing blank: "--home " is compared as "--home".
            return known.form.ends_with('=') ? word.starts_with(known.form)
                                             : word == known.form.substr(0, known.form.find(' '));
        });
        if (option == std::end(OPTIONS)) {
            return word;
        }
        // The comparison adds 1 for a form that takes the next word. In "--home FOLDER --mods" the
        // loop thus passes over FOLDER and goes on at --mods.
        i += option->form.ends_with(' ');
    }
    return {};
}

/// Where the user's data lies: "--home FOLDER", else the place that the desktop keeps for programs.
std::filesystem::path user_folder(const Launch& launch) {
    if (const std::string home = launch.value_of("--home"); !home.empty()) {
        return path_of(home);
    }
    // Only an absolute path counts, as the XDG rules ask; a relative one would depend on where the
    // program was started. HOME is held to the same below, and if neither serves, the empty path
    // makes main() refuse.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') {
        return path_of(data) / "tavrel";
    }
    const char* home = std::getenv("HOME");
    return home && *home == '/' ? path_of(home) / ".local/share/tavrel" : std::filesystem::path();
}

bool drawn_offscreen() {
    const char* const platform = std::getenv("QT_QPA_PLATFORM");
    const std::string_view name = platform ? platform : "";
    // Only the beginning is compared, since Qt allows parameters after the platform's name, as in
    // "offscreen:...". An unset variable reads as "" and gives false.
    return name.starts_with("offscreen") || name.starts_with("minimal");
}

int refuse(const std::string& why) {
    std::fprintf(stderr, "tavrel: %s\n", why.c_str());
    return 1;
}

} // namespace

int main(int argc, char** argv) {
    const Launch launch = Launch::from(argc, argv, drawn_offscreen());
    if (const std::string word = unknown_word(launch.arguments); !word.empty()) {
        return refuse("There is no option \"" + word + "\". --help lists them.");
    }
    if (std::ranges::count(launch.arguments, "--help") > 0) {
        return explain();
    }
    if (std::ranges::count(launch.arguments, "--version") > 0) {
        std::printf("tavrel %s\n", VellAppVersion::VERSION);
        return 0;
    }
    if (const std::string problem = launch.home_problem(); !problem.empty()) {
        return refuse(problem);
    }
    // Settled before the display is tested, because the refusal below names this folder in its
    // example.
    const std::filesystem::path user = user_folder(launch);
    if (const std::string problem = Platform::display_problem(); !problem.empty()) {
        return refuse(problem + " This takes a picture of the window instead:\n" +
                      "build/workbench window OUT.png --home " +
                      (user.empty() ? "FOLDER" : '"' + text_of_path(user) + '"'));
    }
    // A run without a display must name its folder, so that an automated one does not write into
    // the player's data by default.
    if (launch.headless && launch.value_of("--home").empty()) {
        return refuse("Without a display the user's own folder stays alone: say --home FOLDER.");
    }
    // Has to come before the access tests, which pass over a folder that does not exist.
    if (user.empty() || !make_folder(user)) {
        return refuse("The folder for your data cannot be made: \"" + text_of_path(user) +
                      "\". Choose one with --home FOLDER.");
    }
    // What cannot be read would look like nothing at all, and be written anew.
    for (const char* const part : {"", "rom_cache", "save_slots"}) {
        // The empty part stands for the user folder itself. A subfolder that is not there yet
        // passes; one that is there needs both rights, reading to list it and executing to reach
        // what is inside.
        const std::filesystem::path folder = user / part;
        if (access(folder.c_str(), F_OK) == 0 && access(folder.c_str(), R_OK | X_OK) != 0) {
            return refuse("The folder with your data cannot be read: \"" + text_of_path(folder) +
                          "\". Make it yours, or choose another with --home FOLDER.");
        }
    }
    std::error_code error;
    // On Linux this link leads to the running program, whose folder is handed on. With the error
    // code a failure gives an empty path instead of an exception.
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
    return Program(launch, Folders(user, program.parent_path())).run();
}

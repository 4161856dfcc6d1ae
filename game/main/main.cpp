#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "game/core/files/files.h"
#include "game/main/program.h"

namespace {

using namespace tavrel;

/// Where the user's data lies: "--home FOLDER", else the place that the desktop keeps for programs.
std::filesystem::path user_folder(const Launch& launch) {
    if (const std::string home = launch.value_of("--home"); !home.empty()) {
        return path_of(home);
    }
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') {
        return path_of(data) / "tavrel";
    }
    const char* home = std::getenv("HOME");
    return home && *home == '/' ? path_of(home) / ".local/share/tavrel" : std::filesystem::path();
}

bool drawn_offscreen() {
    const char* const platform = std::getenv("QT_QPA_PLATFORM");
    const std::string_view name = platform ? platform : "";
    return name.starts_with("offscreen") || name.starts_with("minimal");
}

int refuse(const std::string& why) {
    std::fprintf(stderr, "tavrel: %s\n", why.c_str());
    return 1;
}

} // namespace

int main(int argc, char** argv) {
    const Launch launch = Launch::from(argc, argv, drawn_offscreen());
    if (const std::string problem = Platform::display_problem(); !problem.empty()) {
        const std::string home = launch.value_of("--home");
        return refuse(problem + " This takes a picture of the window instead:\n" +
                      "build/workbench window OUT.png" + (home.empty() ? "" : " --home " + home));
    }
    // A script whose variable is empty must not end up in the user's own folder.
    if (launch.value_of("--home").empty() &&
        std::ranges::any_of(launch.arguments, [](std::string_view argument) {
            return argument == "--home" || argument == "--home=";
        })) {
        return refuse("Say which folder: --home FOLDER.");
    }
    if (launch.headless && launch.value_of("--home").empty()) {
        return refuse("Without a display the user's own folder stays alone: say --home FOLDER.");
    }
    const std::filesystem::path user = user_folder(launch);
    if (user.empty() || !make_folder(user)) {
        return refuse("The folder for your data cannot be made: \"" + text_of_path(user) +
                      "\". Choose one with --home FOLDER.");
    }
    // What cannot be read would look like nothing at all, and be written anew.
    for (const char* const part : {"", "rom_cache", "save_slots"}) {
        const std::filesystem::path folder = user / part;
        if (access(folder.c_str(), F_OK) == 0 && access(folder.c_str(), R_OK | X_OK) != 0) {
            return refuse("The folder with your data cannot be read: \"" + text_of_path(folder) +
                          "\". Make it yours, or choose another with --home FOLDER.");
        }
    }
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
    return Program(launch, Folders(user, program.parent_path())).run();
}

#pragma once

#include <filesystem>

namespace tavrel {

/// Where the program's files lie. There is no default: whoever starts the program, a test or the
/// workbench says where the user's data is, so that nothing touches a real folder by accident.
struct Folders {
    explicit Folders(std::filesystem::path user_folder, std::filesystem::path program_folder = {})
        : user(std::move(user_folder)), program(std::move(program_folder)) {}

    std::filesystem::path user;    ///< settings, imported cartridges, saves, mods, logs
    std::filesystem::path program; ///< what came with the program
};

/// A folder of its own below the system's temporary one, gone with the object.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& path() const { return path_; }
    Folders folders() const { return Folders(path_); }

private:
    std::filesystem::path path_;
};

} // namespace tavrel

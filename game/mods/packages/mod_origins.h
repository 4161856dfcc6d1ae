#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "game/core/files/folders.h"
#include "game/core/record.h"

namespace tavrel {

/// Where a downloaded mod came from.
struct ModOrigin {
    std::string feed;    ///< the address of the source; empty: a file, or nobody knows
    std::string offered; ///< the version that the source named
    std::string held;    ///< and the one that its archive had
    bool agreed = false; ///< the user lets its code run
};

/// The origins of downloaded mods, by their ids: `mod_origins.json` in the user's folder.
class ModOrigins {
public:
    using All = std::map<std::string, ModOrigin>;

    explicit ModOrigins(const Folders& folders) : path_(folders.user / "mod_origins.json") {}

    All all() const;
    ModOrigin of(const std::string& mod) const;

    /// False if it could not be written. One without a source is forgotten.
    bool store(const std::string& mod, const ModOrigin& origin) const;
    bool forget(const std::string& mod) const { return store(mod, {}); }

private:
    const std::filesystem::path path_;
};

} // namespace tavrel

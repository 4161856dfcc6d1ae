#pragma once

#include <string>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"

namespace tavrel {

/// A mods folder of its own for a test.
struct ModFolder {
    TemporaryFolder home;
    std::filesystem::path mods = home.path() / "mods";

    void write(const std::string& path, std::string_view text) const {
        make_folder((mods / path).parent_path());
        write_file(mods / path, text);
    }

    /// A mod that can be loaded. `manifest` adds fields: R"("games": ["belvan"])".
    void add(const std::string& id, std::string_view script, std::string_view manifest = {}) const {
        write(id + "/mod.json",
              R"({"id": ")" + id +
                  R"(", "version": "1.0.0", "api_version": 60, "entry": "main.lua")" +
                  (manifest.empty() ? "" : ", ") + std::string(manifest) + "}");
        write(id + "/main.lua", script);
    }
};

} // namespace tavrel

#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/core/files/files.h"
#include "game/mods/packages/mod_index.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_origins.h"
#include "game/mods/packages/mod_state.h"

namespace tavrel {

/// All mods that are installed or offered, as the launcher lists them.
namespace Gen2ModCatalogue {

inline constexpr const char* FILE_LABEL = "Installed from a file";

struct Row {
    std::string id, name, version;
    std::optional<ModListing> listing; ///< none: no source offers it
    std::string feed, source_label;    ///< of the source
    ModOrigin origin;                  ///< of the installed one
    SharedManifest manifest;           ///< null: it is not installed, or cannot be read
    bool present = false;              ///< there is a folder of its own
    bool enabled = false;
    ModUpdate update = ModUpdate::NOT_INSTALLED;

    bool installed() const { return manifest != nullptr; }
    /// Whether the source would replace what has come from elsewhere, as far as anybody knows.
    bool takes_over() const { return present && origin.feed != feed; }

    /// Whether it could not be had again from the source with which it stands.
    bool removal_is_permanent() const { return !listing || takes_over(); }

    /// The name of its folder.
    std::string folder() const {
        return manifest ? text_of_path(manifest->directory.filename()) : id;
    }

    /// Whether the user has yet to agree that the downloaded code runs.
    bool awaits_consent() const { return !origin.feed.empty() && !origin.agreed; }
};

struct Group {
    VellModIndex::Source source; ///< without an address: those from files
    std::vector<Row> rows;       ///< by name
};

/// A mod stands with the first source that offers it.
std::vector<Group> groups(const std::vector<SharedManifest>& installed,
                          const std::vector<VellModIndex::Source>& sources,
                          const std::map<std::string, std::vector<ModListing>>& listings,
                          const std::set<std::string>& present, const Gen2ModState& state,
                          const ModOrigins::All& origins = {});

/// What the download button of a row does; REMOVE: it has none.
enum class Action { DOWNLOAD, REPLACE, UPDATE, REMOVE };
Action action_for(const Row& row);

} // namespace Gen2ModCatalogue

} // namespace tavrel

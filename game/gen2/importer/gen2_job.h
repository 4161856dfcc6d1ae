#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/import/job/import_job.h"

namespace tavrel::Gen2Import {

/// A script that maps call by its number.
struct StandardScriptPlace {
    BankedAddress at;
    ByteView bytes; ///< in the dump
};

/// What the maps reach, by pointer_key(). The importer of the world fills it, that of the services
/// adds to it, both with a ReferenceCollector.
struct WorldPayloads {
    PayloadMap scripts; ///< and the data that map events point to
    PayloadMap text, movements;
    std::vector<StandardScriptPlace> standard_scripts;

    std::unordered_set<std::string> unsearched; ///< data in which nobody has looked for references
};

struct WorldRead;

/// The import of a second-generation dump. import_steps.h says how a topic joins in.
class Gen2Job : public ImportJob {
public:
    Gen2Job(RomFile dump, std::shared_ptr<const Gen2Layout::LayoutProfile> profile, RomCache target,
            ImportTask::Progress progress = {});

private:
    std::shared_ptr<const Gen2Layout::LayoutProfile> profile_;

public:
    const Gen2Layout::LayoutProfile& layout;
    WorldPayloads world;
    std::shared_ptr<WorldRead> maps; ///< read by the world's check, and written by its step
};

} // namespace tavrel::Gen2Import

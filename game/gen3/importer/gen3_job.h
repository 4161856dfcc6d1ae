#pragma once

#include <memory>

#include "game/gen3/importer/world/world_reader.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/import/job/import_job.h"

namespace tavrel::Gen3Import {

/// The import of a third-generation dump. import_steps.h says how a topic joins in.
class Gen3Job : public ImportJob {
public:
    Gen3Job(RomFile dump, std::shared_ptr<const Gen3Layout::LayoutProfile> profile, RomCache target,
            ImportTask::Progress progress = {});

private:
    std::shared_ptr<const Gen3Layout::LayoutProfile> profile_;

public:
    const Gen3Layout::LayoutProfile& layout;

    // Read by the last two checks, and written by the steps.
    List trainers;
    std::unique_ptr<WorldRead> world;
};

} // namespace tavrel::Gen3Import

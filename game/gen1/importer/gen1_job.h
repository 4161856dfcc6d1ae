#pragma once

#include <memory>

#include "game/gen1/layout/layout_profile.h"
#include "game/import/job/import_job.h"

namespace tavrel::Gen1Import {

struct WorldRead;

/// The import of a first-generation dump. import_steps.h says how a topic joins in.
class Gen1Job : public ImportJob {
public:
    Gen1Job(RomFile dump, std::shared_ptr<const Gen1Layout::LayoutProfile> profile, RomCache target,
            ImportTask::Progress progress = {});

private:
    std::shared_ptr<const Gen1Layout::LayoutProfile> profile_;

public:
    const Gen1Layout::LayoutProfile& layout;

    std::shared_ptr<WorldRead> world; ///< read by its check, and written by its step
};

} // namespace tavrel::Gen1Import

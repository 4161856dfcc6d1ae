#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/rom/import_task.h"
#include "game/rom/rom_file.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {

/// What a generation brings to the import of its dumps.
struct RomImporter {
    int generation = 0;

    /// Whether all tables lie where they should; the message is that of the first failed check.
    std::function<Result(const RomFile&)> verify_layout;

    /// A new import, which verifies the layout itself before it touches anything.
    std::function<std::unique_ptr<ImportTask>(const RomFile&, ImportTask::Progress)> import_rom;

    /// Report lines on the header; without it the 8-bit handheld's header is described.
    std::function<std::string(const RomFile&)> describe_header = {};
};

/// The one way in for dumps of any generation. main(), the workbench or a test hands the importers
/// in; nobody else needs to know them.
class RomImport {
public:
    explicit RomImport(std::vector<RomImporter> importers) : importers_(std::move(importers)) {}

    Result verify_layout(const RomFile& rom) const;

    /// Never null: what cannot be imported gives a task that has already failed.
    std::unique_ptr<ImportTask> import_rom(const RomFile& rom,
                                           ImportTask::Progress progress = {}) const;

    /// Two report lines.
    std::string describe_header(const RomFile& rom) const;

    /// The same of a file that identify() does not know, one by one; none for any other. Title,
    /// version and a wrong checksum tell an altered dump from a foreign one.
    std::vector<std::string> describe_unknown(const std::filesystem::path& file,
                                              const RomVerifier::Identification& found) const;

    /// What the user reads after a successful import.
    static std::string ready_message(const Record& result);

private:
    const RomImporter* importer_for(const RomFile& rom) const;

    std::vector<RomImporter> importers_;
};

} // namespace tavrel

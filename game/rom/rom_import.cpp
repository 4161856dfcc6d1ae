/*
 * Sends each dump to the importer of its generation, which is found through the edition's id.
 * Where there is none, checks and imports answer with a refusal, and header reports fall back on
 * the 8-bit layout.
 */
#include "game/rom/rom_import.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/rom/rom_header.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

/// An import that was refused before it began.
class RefusedImport : public ImportTask {
public:
    // The refusal is stored at once, so result() is filled before any step(), and finish() returns
    // it without doing work.
    explicit RefusedImport(const Result& why) : result_(why.to_record()) {}
    bool step() override { return false; }
    const Record& result() const override { return result_; }

private:
    Record result_;
};

Result no_importer(const RomFile& rom) {
    return Result::refusal("No importer for " + rom.id() + ".");
}

} // namespace

const RomImporter* RomImport::importer_for(const RomFile& rom) const {
    const int generation = RomRegistry::generation_for(rom.id());
    const auto importer = std::ranges::find(importers_, generation, &RomImporter::generation);
    // An unknown id has generation 0, which is also the default of an RomImporter; the test keeps
    // the two from matching. The pointer leads into importers_ and lives no longer than this
    // object.
    return generation == 0 || importer == importers_.end() ? nullptr : &*importer;
}

Result RomImport::verify_layout(const RomFile& rom) const {
    const RomImporter* importer = importer_for(rom);
    // The function is called without a test for emptiness, so each importer must set it, and
    // import_rom likewise. Only describe_header may be left out.
    return importer ? importer->verify_layout(rom) : no_importer(rom);
}

std::unique_ptr<ImportTask> RomImport::import_rom(const RomFile& rom,
                                                  ImportTask::Progress progress) const {
    if (const RomImporter* importer = importer_for(rom)) {
        return importer->import_rom(rom, std::move(progress));
    }
    return std::make_unique<RefusedImport>(no_importer(rom));
}

std::string RomImport::describe_header(const RomFile& rom) const {
    const RomImporter* importer = importer_for(rom);
    if (importer && importer->describe_header) {
        return importer->describe_header(rom);
    }
    const RomHeader header = RomHeader::parse(rom);
    const bool sound = header.header_checksum == RomHeader::compute_header_checksum(rom);
    return header.describe() + "\nheader checksum " + (sound ? "ok" : "MISMATCH");
}

std::vector<std::string> RomImport::describe_unknown(
    const std::filesystem::path& file, const RomVerifier::Identification& found) const {
    // Only an unknown file with at least one candidate edition is described. The first candidate's
    // id merely selects the importer. If the file cannot be read, an empty dump is described in
    // its place.
    if (found.status != RomVerifier::Status::UNKNOWN_ROM || found.editions.empty()) {
        return {};
    }
    // Its size tells whose header it has.
    const RomFile rom = RomFile::from_bytes(read_file(file).value_or(Bytes()), found.editions[0]);
    return split_text(describe_header(rom), '\n');
}

// With 151 species, 47 trainers and generation 1 this reads "151 species and 47 trainer classes
// are ready." Without trainers, that part is left out.
std::string RomImport::ready_message(const Record& result) {
    const std::string species = std::to_string(int_of(result, "species"));
    const std::int64_t trainers = int_of(result, "trainers");
    // The third generation's are counted one by one.
    const char* counted =
        int_of(result, "generation") == RomRegistry::GEN3 ? "trainers" : "trainer classes";
    const std::size_t odd = list_of(result, "odd").size();
    return species + " species" +
           (trainers == 0 ? "" : " and " + std::to_string(trainers) + " " + counted) +
           " are ready." +
           (odd == 0 ? "" : " What looks odd is named in the log: " + std::to_string(odd) + ".");
}

} // namespace tavrel

/*
 * Binds the general import by plan to this generation: its job, its layouts, its plan and its way
 * to describe a header.
 */
#include "game/gen3/importer/gen3_importer.h"

#include "game/gen3/codecs/vka_header.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Compares the complement that the header states with one computed from the dump. A mismatch is
// only told here and refuses nothing.
std::string describe_header(const RomFile& rom) {
    const VkaHeader header = VkaHeader::parse(rom);
    const bool sound = header.complement == VkaHeader::compute_complement(rom);
    return header.describe() + "\nheader complement " + (sound ? "ok" : "MISMATCH");
}

} // namespace

std::unique_ptr<ImportTask> Gen3Import::import_task(std::unique_ptr<Gen3Job> job, ImportPlan plan) {
    return import_by_plan(std::move(job), std::move(plan));
}

RomImporter gen3_importer(const Folders& folders, const EditionFacts& facts) {
    RomImporter importer = importer_by_plan<Gen3Import::Gen3Job>(
        RomRegistry::GEN3, folders, facts, Gen3Layout::for_id, Gen3Import::ImportPlan());
    importer.describe_header = describe_header;
    return importer;
}

} // namespace tavrel

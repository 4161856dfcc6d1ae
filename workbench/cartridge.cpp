#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/files.h"
#include "game/import/importer/gen2_importer.h"
#include "game/rom/rom_verifier.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

/// Takes a dump the whole way: identified, verified, imported.
Record import_dump(const Call& call) {
    const EditionFacts facts(call.folders);
    const std::filesystem::path path = path_of(call.arguments[0]);
    const auto rom = RomFile::open_verified(path, facts);
    if (!rom) {
        return Result::refusal(RomVerifier::identify(path, facts).message).to_record();
    }
    return RomImport({gen2_importer(call.folders, facts)}).import_rom(*rom)->finish();
}

Record compose(const Call& call) {
    const std::string& id = call.arguments[0];
    if (!RomRegistry::is_generation(id, RomRegistry::GEN2)) {
        return Result::refusal("The kit composes belvan, corrith and quenloe.").to_record();
    }
    const ComposedCartridge cartridge = compose_gen2(id);
    return cartridge.write(path_of(call.arguments[1])).to_record();
}

const Registered COMMANDS[] = {
    Registered({"import", "FILE", "Imports a dump and prints what came of it.", import_dump, true}),
    Registered({"kit", "EDITION FOLDER", "Writes a cartridge of our own country with its facts.",
                compose}),
};

} // namespace
} // namespace tavrel::workbench

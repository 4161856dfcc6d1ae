/*
 * Makes dumps from a path or from bytes in memory. open_verified() tests the size before it reads,
 * then finds the edition by digest, and gives nothing at the first failure; from_bytes() checks
 * nothing and leaves path and digest empty.
 */
#include "game/rom/rom_file.h"

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

std::optional<RomFile> RomFile::open_verified(const std::filesystem::path& path,
                                              const EditionFacts& facts) {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    // The error is tested first, because the size means nothing after a failure. A file of
    // 1,048,577 bytes is refused here without being read.
    if (error || !RomRegistry::is_known_size(static_cast<std::int64_t>(size))) {
        return std::nullopt;
    }
    auto bytes = read_file(path, size);
    if (!bytes) {
        return std::nullopt;
    }
    // The digest is that of the bytes that are kept: the file may have changed since it was
    // identified.
    std::string sha1 = sha1_of(*bytes);
    const Edition* edition = facts.lookup(sha1);
    if (!edition) {
        return std::nullopt;
    }
    RomFile rom = from_bytes(std::move(*bytes), std::string(edition->id));
    rom.path_ = path;
    rom.sha1_ = std::move(sha1);
    return rom;
}

RomFile RomFile::from_bytes(Bytes bytes, std::string id) {
    RomFile rom;
    rom.bytes_ = share(std::move(bytes));
    rom.id_ = std::move(id);
    return rom;
}

RomFile RomFile::speaking(const CartridgeWords& words) const {
    // The copy shares the bytes, and the original keeps its own words.
    RomFile rom = *this;
    rom.words_ = std::make_shared<const CartridgeWords>(words);
    return rom;
}

} // namespace tavrel

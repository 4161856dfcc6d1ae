#include "cartridge_kit/sample_mods.h"

#include "game/core/files/archive.h"
#include "game/core/files/files.h"

namespace tavrel {

namespace {

/// What lies in a mod's folder `files` becomes its pack.
Result pack(const std::filesystem::path& files, const std::filesystem::path& zip) {
    ArchiveWriter writer(zip);
    for (const std::filesystem::path& file : entries_of(files)) {
        const auto bytes = read_file(file);
        if (!bytes || !writer.add(text_of_path(file.filename()), *bytes)) {
            return Result::failure("could_not_write_mod_file", text_of_path(file));
        }
    }
    return writer.finish();
}

} // namespace

Result write_sample_mods(const std::filesystem::path& folder) {
    for (const std::filesystem::path& mod : entries_of(path_of(TAVREL_SAMPLE_MODS))) {
        const std::filesystem::path target = folder / mod.filename();
        if (!make_folder(target)) {
            return Result::failure("could_not_create_mod_directory", text_of_path(target));
        }
        for (const std::filesystem::path& file : entries_of(mod)) {
            Result written;
            if (std::filesystem::is_directory(file)) {
                written = pack(file, target / "files.zip");
            } else if (const auto bytes = read_file(file)) {
                written = write_file(target / file.filename(), *bytes);
            } else {
                written = Result::failure("could_not_write_mod_file", text_of_path(file));
            }
            if (!written) {
                return written;
            }
        }
    }
    return {};
}

} // namespace tavrel

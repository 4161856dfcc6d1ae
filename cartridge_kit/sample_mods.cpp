#include "cartridge_kit/sample_mods.h"

#include <algorithm>
#include <chrono>

#include "game/core/files/archive.h"
#include "game/core/files/digest.h"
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

Result write(const std::filesystem::path& source, const std::filesystem::path& place) {
    if (std::filesystem::is_directory(source)) {
        return pack(source, place);
    }
    const auto bytes = read_file(source);
    return bytes ? write_file(place, *bytes)
                 : Result::failure("could_not_write_mod_file", text_of_path(source));
}

/// Whether a file of a mod already is what would be written there.
bool is_there(const std::filesystem::path& source, const std::filesystem::path& place) {
    if (!std::filesystem::is_directory(source)) {
        const auto bytes = read_file(place);
        return bytes && bytes == read_file(source);
    }
    const auto zip = ArchiveReader::open(place);
    const auto files = entries_of(source);
    return zip && zip->entries().size() == files.size() &&
           std::ranges::all_of(files, [&](const std::filesystem::path& file) {
               const auto bytes = zip->read(text_of_path(file.filename()));
               return bytes && bytes == read_file(file);
           });
}

/// Lies beside the mods and holds the digest of each file as it was written.
constexpr std::string_view WRITTEN = ".samples.json";

std::string digest_of(const std::filesystem::path& file) {
    const auto bytes = read_file(file);
    return bytes ? sha1_of(*bytes) : "";
}

/// Whether somebody has changed the file since it was written with that digest. Where no digest is
/// known, all files of the mod were written together, and a younger one is his.
bool is_changed(const std::filesystem::path& file, const std::string& written) {
    std::error_code missing;
    if (!std::filesystem::exists(file, missing)) {
        return false;
    }
    if (!written.empty()) {
        return digest_of(file) != written;
    }
    auto first = std::filesystem::file_time_type::max();
    for (const std::filesystem::path& other : entries_of(file.parent_path())) {
        first = std::min(first, std::filesystem::last_write_time(other, missing));
    }
    return std::filesystem::last_write_time(file, missing) > first + std::chrono::minutes(1);
}

} // namespace

Result write_sample_mods(const std::filesystem::path& folder) {
    const auto before = read_json_file(folder / WRITTEN);
    Record digests = before ? as_record(*before) : Record();
    for (const std::filesystem::path& mod : entries_of(path_of(TAVREL_SAMPLE_MODS))) {
        const std::filesystem::path target = folder / mod.filename();
        if (!make_folder(target)) {
            return Result::failure("could_not_create_mod_directory", text_of_path(target));
        }
        for (const std::filesystem::path& file : entries_of(mod)) {
            const std::filesystem::path place =
                target / (std::filesystem::is_directory(file) ? "files.zip" : file.filename());
            const std::string name = text_of_path(mod.filename() / place.filename());
            if (!is_there(file, place)) {
                if (is_changed(place, text_of(digests, name))) {
                    continue;
                }
                if (const Result written = write(file, place); !written) {
                    return written;
                }
            }
            digests[name] = digest_of(place);
            // At once: if this is stopped now, the file would count as changed by somebody.
            if (const Result noted = write_json_file(folder / WRITTEN, digests); !noted) {
                return noted;
            }
        }
    }
    return {};
}

} // namespace tavrel

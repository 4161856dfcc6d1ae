#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "game/rom/edition_facts.h"

namespace tavrel::RomVerifier {

enum class Status { OK, NOT_FOUND, WRONG_SIZE, UNKNOWN_ROM, WRONG_FACTS };

struct Identification {
    Status status = Status::NOT_FOUND;
    std::string sha1;                ///< empty until the file has been hashed
    std::string id, title, revision; ///< empty unless OK
    std::string message;             ///< one line for the user

    /// For an unknown dump: the editions of its size.
    std::vector<std::string> editions;
};

/// The message, and for an unknown dump what to do about it: which dumps the files of facts for its
/// size name, what is wrong with such a file, and which one is missing. A line for each edition.
std::string advice(const Identification& found, const EditionFacts& facts, const Folders& folders);

/// The digest of a file, or nothing if it cannot be read.
std::string sha1_of_file(const std::filesystem::path& path);

/// Tells by size and digest which edition a file is. Of a file of a wrong size only the beginning
/// is read, which may say what is wrong with it.
Identification identify(const std::filesystem::path& path, const EditionFacts& facts);
bool is_valid(const std::filesystem::path& path, const EditionFacts& facts);

/// Whether a file is as long as a cartridge. Those of dumps have all kinds of endings.
bool has_known_size(const std::filesystem::path& path);

/// The files of a folder that look like dumps by their extension, sorted.
std::vector<std::filesystem::path> candidates_in(const std::filesystem::path& folder);

} // namespace tavrel::RomVerifier

#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/json.h"
#include "game/core/result.h"

namespace tavrel {

/// The whole file, or nothing if it cannot be read or is larger than the limit.
std::optional<Bytes> read_file(const std::filesystem::path& path,
                               std::uintmax_t limit = std::uintmax_t{1} << 32);
std::optional<std::string> read_text_file(const std::filesystem::path& path);
std::optional<Value> read_json_file(const std::filesystem::path& path);

/// When a file must be safe from a power cut. LATER is for many new files that mean nothing before
/// the last one is there, and is much faster: they are written in place. flush_folder() them
/// together, then write the last one NOW.
enum class Flush { NOW, LATER };

/// Writes beside the file, flushes, checks, then renames over it: whatever happens, the old file or
/// the new one is there whole. The folder must exist. The message of a failure is the system's
/// reason in words for the user. A device or a pipe is no such file: it is written to, and stays.
Result write_file(const std::filesystem::path& path, ByteView bytes, Flush flush = Flush::NOW);
Result write_file(const std::filesystem::path& path, std::string_view text,
                  Flush flush = Flush::NOW);
Result write_json_file(const std::filesystem::path& path, const Value& value,
                       JsonKeys keys = JsonKeys::KEEP, Flush flush = Flush::NOW);

/// Puts all files of a folder, and of those in it, safely on the disk.
Result flush_folder(const std::filesystem::path& folder);

/// Makes a folder with all above it; false if it is not there afterwards.
bool make_folder(const std::filesystem::path& path);

/// What a folder holds, sorted by name; empty if it cannot be read.
std::vector<std::filesystem::path> entries_of(const std::filesystem::path& folder);

/// A path from text in UTF-8 and back, on every system.
std::filesystem::path path_of(std::string_view text);
std::string text_of_path(const std::filesystem::path& path);

} // namespace tavrel

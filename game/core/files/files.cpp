#include "game/core/files/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "game/core/files/folders.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

/// Has the disk really write a file; says what went wrong, or nothing.
std::string flush(int file) {
    return ::fsync(file) != 0 && errno != EINVAL ? std::strerror(errno) : "";
}

/// Writes and closes; says what went wrong, or nothing.
std::string write_whole(const fs::path& path, ByteView bytes, Flush when) {
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) {
        return std::strerror(errno);
    }
    std::string problem;
    while (!bytes.empty() && problem.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written >= 0) {
            bytes = bytes.subspan(static_cast<std::size_t>(written));
        } else if (errno != EINTR) {
            problem = std::strerror(errno);
        }
    }
    if (problem.empty() && when == Flush::NOW) {
        problem = flush(file);
    }
    if (::close(file) != 0 && problem.empty()) {
        problem = std::strerror(errno);
    }
    return problem;
}

} // namespace

std::optional<Bytes> read_file(const fs::path& path, std::uintmax_t limit) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) {
        return std::nullopt;
    }
    std::ifstream file(path, std::ios::binary);
    const std::uintmax_t size = fs::file_size(path, error);
    if (!file || error || size > limit) {
        return std::nullopt;
    }
    Bytes bytes(size);
    file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size));
    if (static_cast<std::uintmax_t>(file.gcount()) != size) {
        return std::nullopt;
    }
    return bytes;
}

std::optional<std::string> read_text_file(const fs::path& path) {
    const auto bytes = read_file(path);
    return bytes ? std::optional<std::string>(text_of_bytes(*bytes)) : std::nullopt;
}

std::optional<Value> read_json_file(const fs::path& path) {
    const auto bytes = read_file(path);
    return bytes ? parse_json(text_of_bytes(*bytes)) : std::nullopt;
}

Result write_file(const fs::path& link, ByteView bytes, Flush flush) {
    std::error_code no_link;
    const fs::path real = fs::is_symlink(link, no_link) ? fs::canonical(link, no_link) : link;
    const fs::path& path = no_link ? link : real; // a link that leads nowhere is replaced
    fs::path beside = path;
    if (flush == Flush::NOW) {
        beside += ".part";
    }
    std::error_code error;
    const std::string problem = write_whole(beside, bytes, flush);
    if (problem.empty()) {
        if (flush == Flush::NOW) {
            fs::rename(beside, path, error);
        }
        if (!error) {
            return Result::success();
        }
    }
    std::error_code ignored;
    fs::remove(beside, ignored);
    return Result::failure(
        "write_failed", text_of_path(path) + ": " + (problem.empty() ? error.message() : problem));
}

Result write_file(const fs::path& path, std::string_view text, Flush flush) {
    return write_file(path, bytes_of(text), flush);
}

Result write_json_file(const fs::path& path, const Value& value, JsonKeys keys, Flush flush) {
    return write_file(path, write_json(value, keys), flush);
}

Result flush_folder(const fs::path& folder) {
    const int opened = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened < 0) {
        return Result::failure("write_failed", text_of_path(folder) + ": " + std::strerror(errno));
    }
    // The whole disk in one go takes as long as one or two single files.
#ifdef __linux__
    const int flushed = ::syncfs(opened);
#else
    ::sync();
    const int flushed = ::fsync(opened);
#endif
    const std::string problem = flushed != 0 ? std::strerror(errno) : "";
    ::close(opened);
    return problem.empty() ? Result::success()
                           : Result::failure("write_failed", text_of_path(folder) + ": " + problem);
}

bool make_folder(const fs::path& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

std::vector<fs::path> entries_of(const fs::path& folder) {
    std::vector<fs::path> entries;
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        entries.push_back(at->path());
    }
    std::sort(entries.begin(), entries.end());
    return entries;
}

fs::path path_of(std::string_view text) {
    return fs::path(std::u8string(reinterpret_cast<const char8_t*>(text.data()), text.size()));
}

std::string text_of_path(const fs::path& path) {
    const std::u8string text = path.u8string();
    return {reinterpret_cast<const char*>(text.data()), text.size()};
}

TemporaryFolder::TemporaryFolder() {
    std::string pattern = text_of_path(fs::temp_directory_path() / "tavrel-XXXXXX");
    if (::mkdtemp(pattern.data())) {
        path_ = path_of(pattern);
    }
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    if (!path_.empty()) {
        fs::remove_all(path_, ignored);
    }
}

} // namespace tavrel

#include "game/core/files/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "game/core/files/folders.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

// Both answer the system's number for what went wrong, or 0.

/// Has the disk really write a file.
int flush(int file) {
    return ::fsync(file) != 0 && errno != EINVAL ? errno : 0;
}

/// Writes to an opened file.
int write_whole(int file, ByteView bytes, Flush when) {
    if (file < 0) {
        return errno;
    }
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written >= 0) {
            bytes = bytes.subspan(static_cast<std::size_t>(written));
        } else if (errno != EINTR) {
            return errno;
        }
    }
    if (const int problem = when == Flush::NOW ? flush(file) : 0) {
        return problem;
    }
    // Some disks tell of a failure only when a file is closed; this one stays open, and locked.
    return ::close(::dup(file)) != 0 ? errno : 0;
}

/// What somebody reads who only wants to save.
std::string told_of(int problem) {
    switch (problem) {
        case ENOSPC:
        case EDQUOT:
            return "The disk is full.";
        case EACCES:
        case EPERM:
        case EROFS:
            return "Writing is not allowed there.";
        default:
            return std::string(std::strerror(problem)) + ".";
    }
}

constexpr std::string_view NEW_FILE = ".tavrel-", NEW_FILE_END = ".part";

/// Opens a new file in a folder for what is to replace another. Programs that write the same file
/// at the same time have one each, and hold it locked: what nobody holds was left by a killed one.
int open_beside(const fs::path& folder, fs::path& path) {
    static std::atomic<unsigned> count = 0;
    for (;;) {
        path = folder / (std::string(NEW_FILE) + std::to_string(::getpid()) + "-" +
                         std::to_string(count++) + std::string(NEW_FILE_END));
        const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
        if (file < 0 && errno == EEXIST) {
            continue;
        }
        std::error_code error;
        if (file < 0 || ::flock(file, LOCK_EX) != 0 || fs::exists(path, error) || error) {
            return file;
        }
        ::close(file); // somebody cleared it away before it was locked
    }
}

void clear_what_was_left(const fs::path& folder) {
    for (const fs::path& path : entries_of(folder)) {
        const std::string name = path.filename().native();
        if (!name.starts_with(NEW_FILE) || !name.ends_with(NEW_FILE_END)) {
            continue;
        }
        const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
        if (file < 0) {
            continue;
        }
        if (::flock(file, LOCK_EX | LOCK_NB) == 0) {
            ::unlink(path.c_str());
        }
        ::close(file);
    }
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
    std::error_code error;
    const bool there = fs::exists(link, error);
    const fs::path real = there && fs::is_symlink(link, error) ? fs::canonical(link, error) : link;
    // A device stays, and so does what has no name any more, as an output that was deleted.
    const bool stays = there && (error || !fs::is_regular_file(real, error));
    const fs::path& path = stays ? link : real; // a link that leads nowhere is replaced
    fs::path written = path;
    int file = -1;
    if (flush == Flush::NOW && !stays) {
        clear_what_was_left(path.parent_path());
        file = open_beside(path.parent_path(), written);
    } else {
        file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    }
    int problem = write_whole(file, bytes, flush);
    if (problem == 0 && written != path && ::rename(written.c_str(), path.c_str()) != 0) {
        problem = errno;
    }
    if (file >= 0) {
        if (problem != 0 && !stays) {
            ::unlink(written.c_str());
        }
        ::close(file);
    }
    return problem == 0
               ? Result::success()
               : Result{false, "write_failed", text_of_path(path) + ": " + std::strerror(problem),
                        told_of(problem)};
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
    std::error_code missing; // TMPDIR may name a folder that is not there
    const fs::path shared = fs::temp_directory_path(missing);
    std::string pattern = text_of_path((missing ? "/tmp" : shared) / "tavrel-XXXXXX");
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

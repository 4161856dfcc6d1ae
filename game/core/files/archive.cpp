/*
 * Reads and writes zip archives through libzip, whose handles stay inside a State struct for each
 * class. A reader lists the entries once, when it opens, and later unpacks single ones by name. A
 * writer only gathers contents in memory until finish() has the library write them to a ".part"
 * file and renames that to the real path. is_inner_path() judges a stored name by its text alone,
 * without asking the disk.
 */
#include "game/core/files/archive.h"

#include <zip.h>

#include <deque>

#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {

struct ArchiveReader::State {
    explicit State(zip_t* opened) : archive(opened) {
        const zip_int64_t count = zip_get_num_entries(archive, 0);
        for (zip_int64_t i = 0; i < count; ++i) {
            zip_stat_t about;
            // Only what the valid flags name has been filled in. An entry without a name is left
            // out, and an unknown size is listed as 0.
            if (zip_stat_index(archive, static_cast<zip_uint64_t>(i), 0, &about) == 0 &&
                (about.valid & ZIP_STAT_NAME) != 0) {
                entries.push_back({about.name, (about.valid & ZIP_STAT_SIZE) ? about.size : 0});
            }
        }
    }
    ~State() { zip_discard(archive); }
    zip_t* archive;
    std::vector<Entry> entries;
};

std::optional<ArchiveReader> ArchiveReader::open(const std::filesystem::path& path) {
    int error = 0;
    zip_t* archive = zip_open(text_of_path(path).c_str(), ZIP_RDONLY, &error);
    return archive ? std::optional(ArchiveReader(std::make_unique<State>(archive))) : std::nullopt;
}

std::optional<ArchiveReader> ArchiveReader::open(ByteView bytes) {
    // The 0 leaves the buffer with the caller: the library reads from it later and does not free
    // it.
    zip_source_t* const source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
    zip_t* const archive = source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr;
    if (!archive) {
        // Only a successful open takes over the source, so a failed one frees it here. Null is
        // allowed.
        zip_source_free(source);
        return std::nullopt;
    }
    return ArchiveReader(std::make_unique<State>(archive));
}

ArchiveReader::ArchiveReader(std::unique_ptr<State> state) : state_(std::move(state)) {}
// These stand here because the unique_ptr can destroy a State only where that type is complete.
ArchiveReader::ArchiveReader(ArchiveReader&&) noexcept = default;
ArchiveReader& ArchiveReader::operator=(ArchiveReader&&) noexcept = default;
ArchiveReader::~ArchiveReader() = default;

const std::vector<ArchiveReader::Entry>& ArchiveReader::entries() const {
    return state_->entries;
}

std::optional<Bytes> ArchiveReader::read(const std::string& name, std::uint64_t limit) const {
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
        zip_fopen(state_->archive, name.c_str(), 0), zip_fclose);
    if (!file) {
        return std::nullopt;
    }
    // The stored size may lie, so the limit is tested on what really comes out.
    Bytes bytes;
    std::uint8_t block[1 << 16];
    for (;;) {
        const zip_int64_t count = zip_fread(file.get(), block, sizeof block);
        // The negative count is tested first, since the cast would make it huge. With a limit of
        // 100000, a first block of 65536 passes; 40000 more would make 105536, so nothing is
        // returned.
        if (count < 0 || bytes.size() + static_cast<std::uint64_t>(count) > limit) {
            return std::nullopt;
        }
        if (count == 0) {
            return bytes;
        }
        bytes.insert(bytes.end(), block, block + count);
    }
}

struct ArchiveWriter::State {
    std::filesystem::path path, beside;
    zip_t* archive = nullptr;
    std::deque<Bytes> contents; ///< the library reads them when the archive is closed
};

ArchiveWriter::ArchiveWriter(std::filesystem::path path) : state_(std::make_unique<State>()) {
    state_->path = std::move(path);
    state_->beside = state_->path;
    state_->beside += ".part";
    int error = 0;
    state_->archive =
        zip_open(text_of_path(state_->beside).c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
}

ArchiveWriter::~ArchiveWriter() {
    // Null after finish() or a failed open. The contents still exist here, as state_ goes only
    // after this body.
    if (state_->archive) {
        zip_discard(state_->archive);
    }
}

bool ArchiveWriter::add(const std::string& name, Bytes bytes) {
    if (!state_->archive) {
        return false;
    }
    // The library gets a pointer into this kept copy, not into the parameter, which ends with the
    // call.
    const Bytes& kept = state_->contents.emplace_back(std::move(bytes));
    zip_source_t* source = zip_source_buffer(state_->archive, kept.data(), kept.size(), 0);
    if (!source) {
        return false;
    }
    // A name added twice keeps the later content. On success the archive owns the source, so it is
    // freed only on failure.
    if (zip_file_add(state_->archive, name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE) <
        0) {
        zip_source_free(source);
        return false;
    }
    return true;
}

Result ArchiveWriter::finish() {
    const std::string name = text_of_path(state_->path);
    if (!state_->archive) {
        return Result::failure("write_failed", name);
    }
    // Emptied first, so the destructor finds nothing to discard and a second finish() fails.
    zip_t* archive = std::exchange(state_->archive, nullptr);
    if (zip_close(archive) != 0) {
        // A failed close leaves the archive open: its message is read before the discard frees it.
        const std::string problem = zip_strerror(archive);
        zip_discard(archive);
        return Result::failure("write_failed", name + ": " + problem);
    }
    std::error_code error;
    std::filesystem::rename(state_->beside, state_->path, error);
    if (error) {
        std::error_code ignored;
        std::filesystem::remove(state_->beside, ignored);
        return Result::failure("write_failed", name + ": " + error.message());
    }
    return Result::success();
}

bool is_inner_path(std::string_view name) {
    if (name.empty() || name.front() == '/' ||
        name.find_first_of("\\:") != std::string_view::npos ||
        name.find('\0') != std::string_view::npos) {
        return false;
    }
    // Whole parts are compared: "a/../b" is refused, "a..b" passes.
    for (const std::string& part : split_text(name, '/')) {
        if (part == "..") {
            return false;
        }
    }
    return true;
}

} // namespace tavrel

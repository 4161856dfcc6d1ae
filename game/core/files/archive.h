#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/result.h"

namespace tavrel {

/// Reads a zip archive. Names come as they are stored: test them with is_inner_path() before they
/// are joined to a folder.
class ArchiveReader {
public:
    struct Entry {
        std::string name; ///< folders end in "/"
        std::uint64_t size = 0;
    };

    static std::optional<ArchiveReader> open(const std::filesystem::path& path);
    static std::optional<ArchiveReader> open(ByteView archive); ///< which must live as long
    ArchiveReader(ArchiveReader&&) noexcept;
    ArchiveReader& operator=(ArchiveReader&&) noexcept;
    ~ArchiveReader();

    const std::vector<Entry>& entries() const;

    /// Nothing for an unknown name, a broken entry or one larger than the limit.
    std::optional<Bytes> read(const std::string& name,
                              std::uint64_t limit = std::uint64_t{1} << 28) const;

private:
    struct State;
    explicit ArchiveReader(std::unique_ptr<State> state);
    std::unique_ptr<State> state_;
};

/// Writes a zip archive beside its place and moves it there in finish(). Without a finish() that
/// succeeds nothing stays on the disk.
class ArchiveWriter {
public:
    explicit ArchiveWriter(std::filesystem::path path);
    ~ArchiveWriter();
    ArchiveWriter(const ArchiveWriter&) = delete;
    ArchiveWriter& operator=(const ArchiveWriter&) = delete;

    bool add(const std::string& name, Bytes bytes);
    Result finish();

private:
    struct State;
    std::unique_ptr<State> state_;
};

/// Whether a stored name stays below the folder it is joined to: relative, without "..", drive or
/// backslash.
bool is_inner_path(std::string_view name);

} // namespace tavrel

#pragma once

#include <chrono>
#include <filesystem>

namespace tavrel {

/// Tells programs that share a folder apart: one at a time holds it. The system lets go when that
/// program ends, however it ends. Nothing is written, and nobody is kept from the files.
class FolderLock {
public:
    /// Waits so long for another program to let go.
    explicit FolderLock(const std::filesystem::path& folder,
                        std::chrono::milliseconds patience = {});
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// False only if someone else holds the folder: where there are no locks, all are alone.
    bool held() const { return held_; }

private:
    int opened_ = -1;
    bool held_ = true;
};

} // namespace tavrel

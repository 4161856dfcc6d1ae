/*
 * Holds a folder by an flock() on its opened descriptor, tried every millisecond until the
 * patience runs out.
 */
#include "game/core/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <thread>

namespace tavrel {

FolderLock::FolderLock(const std::filesystem::path& folder, std::chrono::milliseconds patience)
    : opened_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    const auto until = std::chrono::steady_clock::now() + patience;
    const auto taken = [this] {
        // Only EWOULDBLOCK means that another holds it. The first try comes before the clock is
        // asked, so zero patience still makes one.
        return opened_ < 0 || ::flock(opened_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    };
    while (!(held_ = taken()) && std::chrono::steady_clock::now() < until) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

FolderLock::~FolderLock() {
    if (opened_ >= 0) {
        ::close(opened_);
    }
}

} // namespace tavrel

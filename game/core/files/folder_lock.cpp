#include "game/core/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace tavrel {

FolderLock::FolderLock(const std::filesystem::path& folder)
    : opened_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    held_ = opened_ < 0 || ::flock(opened_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (opened_ >= 0) {
        ::close(opened_);
    }
}

} // namespace tavrel

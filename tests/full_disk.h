#pragma once

#include <signal.h>
#include <sys/resource.h>

namespace tavrel {

/// A disk on which no file can grow beyond a size, for as long as this lives.
class FullDisk {
public:
    explicit FullDisk(std::size_t size) {
        ::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit full{size, before_.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before_); }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit before_{};
};

} // namespace tavrel

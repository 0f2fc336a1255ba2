#pragma once

#include <csignal>

#include <sys/resource.h>

/// While an object of this class exists, no file of this process can grow beyond so many bytes, as if the disk were full.
class FullDisk {
public:
    explicit FullDisk(rlim_t most = 1)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual_);
        const rlimit full { most, usual_.rlim_max };
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual_); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit usual_ {};
};

#pragma once

#include <filesystem>
#include <optional>
#include <utility>

namespace store {

/// A lock on a file, by which processes coordinate. It is released when this object is destroyed or the process ends in any way. The file
/// itself isn't deleted.
class Lock {
public:
    /// Several processes can hold a shared lock at the same time, but only one an exclusive lock.
    enum class Kind : uint8_t { Shared, Exclusive };

    /// Waits until the lock is available.
    Lock(const std::filesystem::path& file, Kind kind);
    /// Returns null if another process has a conflicting lock.
    static std::optional<Lock> Try(const std::filesystem::path& file, Kind kind);

    Lock(Lock&& from) noexcept
        : handle_(std::exchange(from.handle_, -1))
    {
    }
    Lock& operator=(Lock&& from) noexcept
    {
        std::swap(handle_, from.handle_);
        return *this;
    }
    ~Lock();

    /// Keeps the lock when this process replaces its program (exec), until the new program ends.
    void OutlivesProgram();

private:
    explicit Lock(const std::filesystem::path& file);
    bool Take(Kind kind, bool waits);

    int handle_ = -1;
};

}

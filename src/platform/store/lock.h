#pragma once

#include <filesystem>
#include <optional>

namespace store {

/// A lock on a file, by which processes agree on who does what. It ends with this object, and with the process, however
/// that ends. The file stays.
class Lock {
public:
    /// Any number may share a lock, but nobody while another has an exclusive one.
    enum class Kind : uint8_t { Shared, Exclusive };

    /// Waits for the lock.
    Lock(const std::filesystem::path& file, Kind kind);
    /// Null when others are in the way.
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

    /// The program that takes the place of this one keeps the lock until it ends.
    void OutlivesProgram();

private:
    explicit Lock(const std::filesystem::path& file);
    bool Take(Kind kind, bool waits);

    int handle_ = -1;
};

}

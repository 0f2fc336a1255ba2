#include "platform/store/lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <system_error>

namespace store {

namespace {

[[noreturn]] void Throw(const std::string& what) { throw std::system_error(errno, std::generic_category(), what); }

}

Lock::Lock(const std::filesystem::path& file)
    : handle_(::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600))
{
    if (handle_ < 0)
        Throw("cannot lock " + file.string());
    ::fchmod(handle_, 0600); // only the owner may open it, because anybody who can read a file can also lock it
}

Lock::Lock(const std::filesystem::path& file, Kind kind)
    : Lock(file)
{
    Take(kind, /*waits=*/true);
}

std::optional<Lock> Lock::Try(const std::filesystem::path& file, Kind kind)
{
    Lock lock(file);
    return lock.Take(kind, /*waits=*/false) ? std::optional(std::move(lock)) : std::nullopt;
}

/// Takes the lock. Returns false if another process has a conflicting one and this call shall not wait for it.
bool Lock::Take(Kind kind, bool waits)
{
    while (::flock(handle_, (kind == Kind::Shared ? LOCK_SH : LOCK_EX) | (waits ? 0 : LOCK_NB)) != 0) {
        if (errno == EWOULDBLOCK)
            return false;
        if (errno != EINTR)
            Throw("cannot lock a file");
    }
    return true;
}

void Lock::OutlivesProgram() { ::fcntl(handle_, F_SETFD, 0); }

Lock::~Lock()
{
    if (handle_ >= 0)
        ::close(handle_);
}

}

#include "platform/store/folder.h"

#include "platform/store/fault.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include <fmt/format.h>

namespace store {

namespace {

/// Throws a Fault for the system's latest error.
[[noreturn]] void Throw(const std::filesystem::path& file, const char* what = "write")
{
    using Kind = Fault::Kind;
    const int cause = errno;
    const Kind kind = cause == ENOSPC || cause == EDQUOT || cause == EFBIG ? Kind::Full
        : cause == EIO || cause == EROFS                                   ? Kind::Failing
        : cause == EACCES || cause == EPERM                                ? Kind::Foreign
                                                                           : Kind::Other;
    throw Fault(kind, fmt::format("cannot {} {}: {}", what, file.string(), std::strerror(cause)));
}

/// Deletes a file that couldn't be written, and throws.
[[noreturn]] void DropAndThrow(const std::filesystem::path& file, int cause)
{
    ::unlink(file.c_str());
    errno = cause;
    Throw(file);
}

/// Writes everything to an open file. Returns false after an error.
bool WriteAll(int handle, std::string_view content)
{
    for (size_t done = 0; done < content.size();) {
        const ssize_t count = ::write(handle, content.data() + done, content.size() - done);
        if (count < 0 && errno != EINTR)
            return false;
        done += count > 0 ? size_t(count) : 0;
    }
    return true;
}

/// Waits until the content is on the disk. Returns false if the disk is full or defective. Some file systems don't support this, which
/// isn't treated as an error.
bool IsOnDisk(int handle) { return ::fdatasync(handle) == 0 || (errno != EIO && errno != ENOSPC && errno != EDQUOT); }

/// Creates a file with this content. If that fails, deletes the file and throws.
void WriteNew(const std::filesystem::path& file, std::string_view content, Readers readers, Survives survives)
{
    const int handle = ::open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, readers == Readers::OwnerOnly ? 0600 : 0644);
    if (handle < 0)
        Throw(file);
    // Without waiting for the disk, a power failure may leave the renamed file without its content.
    const bool isWritten = WriteAll(handle, content) && (survives == Survives::Kill || IsOnDisk(handle));
    const int cause = errno;
    const bool isClosed = ::close(handle) == 0; // some file systems report a full disk only when the file is closed
    if (!isWritten || !isClosed)
        DropAndThrow(file, isWritten ? errno : cause);
}

}

Folder::~Folder()
{
    std::error_code ignored;
    if (isOurs_)
        std::filesystem::remove_all(path_, ignored);
}

void Folder::Use(std::filesystem::path path, std::filesystem::path shared)
{
    if (isOurs_)
        throw std::logic_error("the folder is in use already");
    path_ = std::move(path);
    shared_ = std::move(shared);
}

const std::filesystem::path& Folder::Path()
{
    if (path_.empty()) {
        std::string pattern = std::filesystem::temp_directory_path() / "game-XXXXXX";
        if (!::mkdtemp(pattern.data()))
            Throw(pattern);
        path_ = pattern;
        isOurs_ = true;
    }
    std::filesystem::create_directories(path_);
    return path_;
}

void Replace(const std::filesystem::path& file, std::string_view content, Readers readers, Survives survives)
{
    const std::filesystem::path fresh = fmt::format("{}.{}.new", file.string(), ::getpid());
    WriteNew(fresh, content, readers, survives);
    const auto isPut = [&] { return ::rename(fresh.c_str(), file.c_str()) == 0; };
    if (!isPut() && (errno != EISDIR || (SetAside(file), !isPut()))) // if there is a folder of the same name, it is renamed first
        DropAndThrow(fresh, errno);
    if (survives == Survives::PowerCut)
        Flush(file.parent_path()); // the folder must be written, too, because it contains the file's new name
}

void Flush(const std::filesystem::path& path)
{
    const int handle = ::open(path.empty() ? "." : path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0)
        return;
    ::fsync(handle);
    ::close(handle);
}

std::string ReadAll(const std::filesystem::path& file)
{
    std::string content;
    const int handle = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0 && (errno == ENOENT || errno == ENOTDIR))
        return content;
    if (handle < 0)
        Throw(file, "read");
    if (struct stat known {}; ::fstat(handle, &known) == 0)
        content.reserve(size_t(known.st_size));
    char part[16384];
    ssize_t count = 0;
    while ((count = ::read(handle, part, sizeof(part))) > 0 || (count < 0 && errno == EINTR))
        content.append(part, size_t(std::max<ssize_t>(0, count)));
    const int cause = errno;
    ::close(handle);
    errno = cause;
    if (count < 0)
        Throw(file, "read");
    return content;
}

void SetAside(const std::filesystem::path& file)
{
    std::string aside = file.string() + ".damaged";
    for (int number = 2; std::filesystem::exists(aside); ++number)
        aside = fmt::format("{}.damaged{}", file.string(), number);
    std::filesystem::rename(file, aside);
}

}

#pragma once

#include <filesystem>
#include <string_view>

class World;

namespace store {

/// The folder for the program's persistent files. The client sets it when it starts. A world without one, such as a test's, gets
/// an empty temporary folder that is deleted with the world.
class Folder {
public:
    explicit Folder(World&) { }
    ~Folder();

    /// Chooses the folder. `shared` is that of all windows of the program on this device, if it is another one.
    void Use(std::filesystem::path path, std::filesystem::path shared = {});
    /// Returns the folder, and creates it if necessary.
    const std::filesystem::path& Path();
    /// Returns the folder for what all windows of the program share, which is that of the first window.
    const std::filesystem::path& Shared() { return shared_.empty() ? Path() : shared_; }

private:
    std::filesystem::path path_, shared_;
    bool isOurs_ = false;
};

enum class Readers : uint8_t { Everybody, OwnerOnly };
/// What a new file must survive. Kill: the end of the program, or a full disk. PowerCut: also a power failure, which takes some
/// milliseconds.
enum class Survives : uint8_t { Kill, PowerCut };

/// Replaces a file atomically, so that nobody ever reads a half-written file. If that fails, throws a Fault and keeps the old file.
void Replace(
    const std::filesystem::path& file, std::string_view content, Readers readers = Readers::Everybody, Survives survives = Survives::Kill);
/// Waits until the system has written a file, or a folder's list of files, to the disk. Errors are ignored.
void Flush(const std::filesystem::path& path);
/// Returns the content of a file, or an empty string if it doesn't exist. Throws if it can't be read.
std::string ReadAll(const std::filesystem::path& file);
/// Renames a damaged file to FILE.damaged, so that nothing overwrites it. An existing file of that name is kept.
void SetAside(const std::filesystem::path& file);

}

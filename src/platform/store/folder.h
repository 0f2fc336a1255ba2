#pragma once

#include <filesystem>
#include <string_view>

class World;

namespace store {

/// Where this program keeps what must outlive it. The client names a folder when it starts; a world that was told
/// none, such as a test's, has an empty one of its own that goes with it.
class Folder {
public:
    explicit Folder(World&) { }
    ~Folder();

    void Use(std::filesystem::path path);
    /// Made when it is missing.
    const std::filesystem::path& Path();

private:
    std::filesystem::path path_;
    bool isOurs_ = false;
};

enum class Readers : uint8_t { Everybody, OwnerOnly };
/// Kill: the new file is whole when the program is killed or the disk is full. PowerCut: also when the computer stops;
/// this takes some milliseconds.
enum class Survives : uint8_t { Kill, PowerCut };

/// Puts a whole new file in the place of the old one, or throws and leaves the old one: nobody ever finds half a file.
void Replace(
    const std::filesystem::path& file, std::string_view content, Readers readers = Readers::Everybody, Survives survives = Survives::Kill);
/// Empty when there is no such file. One that cannot be read throws.
std::string ReadAll(const std::filesystem::path& file);
/// Renames a file that cannot be used to FILE.damaged, so that nothing overwrites it. An older one of that name stays.
void SetAside(const std::filesystem::path& file);

}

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

    void Use(std::filesystem::path path);
    /// Returns the folder, and creates it if necessary.
    const std::filesystem::path& Path();

private:
    std::filesystem::path path_;
    bool isOurs_ = false;
};

enum class Readers : uint8_t { Everybody, OwnerOnly };

/// Replaces a file atomically. If that fails, it throws and keeps the old file: nobody ever finds half a file, not even after a
/// crash or on a full disk.
void Replace(const std::filesystem::path& file, std::string_view content, Readers readers = Readers::Everybody);
/// Returns the content of a file, or an empty string if it doesn't exist.
std::string ReadAll(const std::filesystem::path& file);

}

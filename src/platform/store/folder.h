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

/// Puts a whole new file in the place of the old one, or throws and leaves the old one: nobody ever finds half a
/// file, not even after a kill or on a full disk.
void Replace(const std::filesystem::path& file, std::string_view content, Readers readers = Readers::Everybody);
/// Empty when there is no such file.
std::string ReadAll(const std::filesystem::path& file);

}

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// The kind of an asset. Content is text that the game reads as soon as the pack is loaded, such as animations, behaviour trees and
/// conversations. Data is a settings record written as a template, Record one written as JSON.
enum class AssetKind : uint8_t { Text, Picture, Sound, Template, Scene, Data, Content, Record };

/// An asset as a pack stores it.
struct StoredAsset {
    std::string_view name;
    AssetKind kind = AssetKind::Text;
    std::string_view type; // for Data and Record: the name of the class
    std::string_view file; // the source file, for error messages
    std::string_view bytes;
};

/// An opened pack. It is a whole file, a part of a larger one, or a text in memory, and keeps its bytes available.
class PackFile {
public:
    /// Returns the bytes of a new pack. The assets are sorted, so that their order doesn't change the file.
    static std::string Write(std::vector<StoredAsset> assets, bool makesAny = false);

    /// Opens the pack that begins at `offset` in a file, and reads only its index. Throws if the file is missing, incomplete or no
    /// pack.
    static std::shared_ptr<const PackFile> Open(const std::string& path, uint64_t offset = 0);
    static std::shared_ptr<const PackFile> FromBytes(std::string bytes);

    /// Returns the checksum of the pack only, if it is a part of a larger file.
    uint32_t Crc() const;
    std::string_view Bytes() const { return bytes_; }

    /// All assets, sorted by name without regard to case.
    const std::vector<StoredAsset>& Assets() const { return assets_; }
    /// Returns the range of assets with that name: there may be several, of different kinds.
    std::pair<const StoredAsset*, const StoredAsset*> Named(std::string_view name) const;
    /// Returns whether the pack also provides pictures and sounds without a file, which the program generates from their names.
    bool MakesAny() const { return makesAny_; }

private:
    void ReadIndex();

    std::shared_ptr<const void> owner_; // keeps the file or text in memory to which the views below refer
    std::string_view bytes_;
    std::vector<StoredAsset> assets_;
    bool makesAny_ = false;
};

/// Compares names without regard to case, as a pack sorts them.
bool IsNameBefore(std::string_view a, std::string_view b);

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// What a pack holds. Content is text that the game reads as soon as the pack is there: clips, trees, talks. Data is
/// a settings record written as a template, Record one written as JSON.
enum class AssetKind : uint8_t { Text, Picture, Sound, Template, Scene, Data, Content, Record };

struct StoredAsset {
    std::string_view name;
    AssetKind kind = AssetKind::Text;
    std::string_view type; // of settings: their class
    std::string_view file; // where a person wrote it, for messages
    std::string_view bytes;
};

/// A pack file or a part of a larger one. Keeps its bytes: a mapped file, or a text of its own.
class PackFile {
public:
    /// The bytes of a pack. Assets are sorted, so the same ones give the same file.
    static std::string Write(std::vector<StoredAsset> assets, bool makesAny = false);

    /// Without reading more than the index. A file that is missing, cut off or no pack throws.
    static std::shared_ptr<const PackFile> Open(const std::string& path, uint64_t offset = 0);
    static std::shared_ptr<const PackFile> FromBytes(std::string bytes);

    /// Over all bytes of the pack, not of the file around it.
    uint32_t Crc() const;
    std::string_view Bytes() const { return bytes_; }

    /// By name, upper and lower case alike.
    const std::vector<StoredAsset>& Assets() const { return assets_; }
    /// Those of one name; there may be several kinds.
    std::pair<const StoredAsset*, const StoredAsset*> Named(std::string_view name) const;
    /// It has any picture and sound; the program makes those without a file.
    bool MakesAny() const { return makesAny_; }

private:
    void ReadIndex();

    std::shared_ptr<const void> owner_;
    std::string_view bytes_;
    std::vector<StoredAsset> assets_;
    bool makesAny_ = false;
};

/// The order of names in a pack: as in lower case.
bool IsNameBefore(std::string_view a, std::string_view b);

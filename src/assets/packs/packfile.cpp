#include "assets/packs/packfile.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

static_assert(std::endian::native == std::endian::little, "pack files are read as they stand");

namespace {

constexpr char magic[8] = { 'P', 'A', 'C', 'K', 'F', 'I', 'L', '1' };

/// The beginning of each pack.
struct Header {
    char magic[8];
    uint64_t size; // size of the whole pack in bytes
    uint32_t count;
    uint32_t words; // size in bytes of all names, types and file names together
    uint32_t makesAny;
    uint32_t unused;
};

/// An asset in the index of a pack. Its name, type and file name follow each other at the offset `words`; `name`, `type` and `file` are
/// their lengths.
struct Entry {
    uint64_t offset;
    uint64_t size;
    uint32_t words;
    uint16_t name, type, file;
    uint16_t kind;
    uint32_t unused;
};

[[noreturn]] void ThrowDamaged(std::string_view why) { throw std::runtime_error(fmt::format("not a valid asset pack: {}", why)); }

/// Returns a part of the pack. Throws if it isn't completely inside.
std::string_view Part(std::string_view bytes, uint64_t offset, uint64_t size)
{
    if (offset > bytes.size() || size > bytes.size() - offset)
        ThrowDamaged("an asset lies outside of it");
    return bytes.substr(offset, size);
}

/// Appends the bytes of a value as they are in memory.
template <class T>
void Append(std::string& to, const T& plain)
{
    to.append(reinterpret_cast<const char*>(&plain), sizeof(plain));
}

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

}

bool IsNameBefore(std::string_view a, std::string_view b) { return std::ranges::lexicographical_compare(a, b, {}, Lower, Lower); }

std::string PackFile::Write(std::vector<StoredAsset> assets, bool makesAny)
{
    std::ranges::stable_sort(assets, [](const StoredAsset& a, const StoredAsset& b) {
        return IsNameBefore(a.name, b.name) || (!IsNameBefore(b.name, a.name) && a.kind < b.kind);
    });
    std::string words;
    for (const StoredAsset& asset : assets)
        words.append(asset.name).append(asset.type).append(asset.file);
    Header header { {}, sizeof(Header) + assets.size() * sizeof(Entry) + words.size(), uint32_t(assets.size()), uint32_t(words.size()),
        makesAny, 0 };
    std::memcpy(header.magic, magic, sizeof(magic));
    std::string index, data;
    uint32_t word = 0;
    for (const StoredAsset& asset : assets) {
        Append(index,
            Entry { header.size + data.size(), asset.bytes.size(), word, uint16_t(asset.name.size()), uint16_t(asset.type.size()),
                uint16_t(asset.file.size()), uint16_t(asset.kind), 0 });
        word += asset.name.size() + asset.type.size() + asset.file.size();
        data.append(asset.bytes);
    }
    header.size += data.size();
    std::string all;
    all.reserve(header.size);
    Append(all, header);
    return all.append(index).append(words).append(data);
}

/// Reads the header and the index. Throws if the pack is incomplete or damaged.
void PackFile::ReadIndex()
{
    Header header;
    if (bytes_.size() < sizeof(header))
        ThrowDamaged("it is too short");
    std::memcpy(&header, bytes_.data(), sizeof(header));
    if (std::memcmp(header.magic, magic, sizeof(magic)) != 0)
        ThrowDamaged("it begins with something else");
    if (header.size > bytes_.size())
        ThrowDamaged("its end is missing");
    bytes_ = bytes_.substr(0, header.size);
    const std::string_view index = Part(bytes_, sizeof(header), uint64_t(header.count) * sizeof(Entry));
    const std::string_view words = Part(bytes_, sizeof(header) + index.size(), header.words);
    makesAny_ = header.makesAny;
    assets_.reserve(header.count);
    for (uint32_t i = 0; i < header.count; ++i) {
        Entry entry;
        std::memcpy(&entry, index.data() + i * sizeof(entry), sizeof(entry));
        assets_.push_back(
            { Part(words, entry.words, entry.name), AssetKind(entry.kind), Part(words, uint64_t(entry.words) + entry.name, entry.type),
                Part(words, uint64_t(entry.words) + entry.name + entry.type, entry.file), Part(bytes_, entry.offset, entry.size) });
    }
    if (!std::ranges::is_sorted(assets_, IsNameBefore, &StoredAsset::name))
        ThrowDamaged("its names are in disorder");
}

std::shared_ptr<const PackFile> PackFile::Open(const std::string& path, uint64_t offset)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        throw std::runtime_error(fmt::format("there is no file {}", path));
    struct stat facts {};
    fstat(file, &facts);
    const size_t size = facts.st_size;
    void* start = size > offset ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    if (start == MAP_FAILED)
        ThrowDamaged("it is empty");
    const auto pack = std::make_shared<PackFile>();
    pack->owner_ = std::shared_ptr<const void>(start, [size](const void* begin) { munmap(const_cast<void*>(begin), size); });
    pack->bytes_ = std::string_view(static_cast<const char*>(start), size).substr(offset);
    pack->ReadIndex();
    return pack;
}

std::shared_ptr<const PackFile> PackFile::FromBytes(std::string bytes)
{
    const auto pack = std::make_shared<PackFile>();
    const auto owner = std::make_shared<const std::string>(std::move(bytes));
    pack->owner_ = owner;
    pack->bytes_ = *owner;
    pack->ReadIndex();
    return pack;
}

uint32_t PackFile::Crc() const { return crc32_z(0, reinterpret_cast<const Bytef*>(bytes_.data()), bytes_.size()); }

std::pair<const StoredAsset*, const StoredAsset*> PackFile::Named(std::string_view name) const
{
    const auto found = std::ranges::equal_range(assets_, name, IsNameBefore, &StoredAsset::name);
    return { std::to_address(found.begin()), std::to_address(found.end()) };
}

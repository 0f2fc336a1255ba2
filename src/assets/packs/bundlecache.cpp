#include "assets/packs/bundlecache.h"

#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/http/client.h"
#include "platform/store/folder.h"
#include "assets/update/versions.h"

#include <fmt/format.h>

namespace {

/// Returns whether the name of this folder is that of a version.
bool IsVersion(const std::filesystem::path& path) { return IsVersionHash(path.filename().string()); }

/// Deletes a folder or file, and logs whether that was possible.
void Delete(const std::filesystem::path& version)
{
    std::error_code error;
    std::filesystem::remove_all(version, error);
    if (error)
        spdlog::warn("cannot delete {}: {}", version.string(), error.message());
    else
        spdlog::info("Delete Directory:::{}", version.string());
}

}

BundleCache::BundleCache(World& world)
    : folder_(world.Get<store::Folder>().Path() / "packs")
    , fresh_(world.Get<store::Folder>().Path() / "packs.unfinished")
    , first_(world.Get<store::Folder>().Shared() / "packs")
{
    for (const auto& folder : { folder_, fresh_ }) {
        if (std::filesystem::exists(folder) && !std::filesystem::is_directory(folder))
            std::filesystem::remove(folder);
        std::filesystem::create_directories(folder);
    }
}

std::filesystem::path BundleCache::PathOf(std::string_view name, std::string_view version) const
{
    return folder_ / name / version / "__data";
}

std::filesystem::path BundleCache::OfFirstWindow(std::string_view name, std::string_view version) const
{
    return first_ / name / version / "__data";
}

std::filesystem::path BundleCache::Unfinished(std::string_view name, std::string_view version) const
{
    std::string file = fmt::format("{}.{}", name, version);
    std::ranges::replace(file, '/', ',');
    return fresh_ / file;
}

bool BundleCache::Has(std::string_view name, std::string_view version) const
{
    std::error_code none;
    return !version.empty() && std::filesystem::is_regular_file(PathOf(name, version), none);
}

void BundleCache::MakeWay(std::string_view name, std::string_view version) const
{
    if (!IsSafeBundleName(name) || !IsVersionHash(version))
        return;
    std::error_code none;
    for (const auto& file : { PathOf(name, version), Unfinished(name, version) })
        if (std::filesystem::is_directory(file, none))
            std::filesystem::remove_all(file, none);
    for (auto above = folder_ / name / version; above.native().size() > folder_.native().size(); above = above.parent_path())
        if (std::filesystem::is_regular_file(above, none))
            std::filesystem::remove(above, none);
}

void BundleCache::Drop(std::string_view name, std::string_view version) const
{
    if (IsSafeBundleName(name) && IsVersionHash(version))
        Delete(folder_ / name / version);
}

void BundleCache::DropOtherVersions(std::string_view name, std::string_view version) const
{
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder_ / name, none))
        if (entry.is_directory() && !entry.is_symlink() && IsVersion(entry) && entry.path().filename() != version)
            Delete(entry);
}

void CleanBundles(const std::filesystem::path& folder, const std::map<std::string, std::string, std::less<>>& wantedVersions,
    const std::atomic<bool>& isCancelled)
{
    std::vector<std::filesystem::path> versions, folders;
    std::error_code none;
    for (auto entry = std::filesystem::recursive_directory_iterator(folder, none); entry != end(entry); entry.increment(none)) {
        if (isCancelled)
            return;
        if (!entry->is_directory(none) || entry->is_symlink(none))
            continue;
        (IsVersion(entry->path()) ? versions : folders).push_back(entry->path());
        if (IsVersion(entry->path()))
            entry.disable_recursion_pending();
    }
    for (const auto& version : versions) {
        const auto wanted = wantedVersions.find(version.parent_path().lexically_relative(folder).generic_string());
        if (isCancelled)
            return;
        if (wanted == wantedVersions.end() || wanted->second != version.filename())
            Delete(version);
    }
    for (auto empty = folders.rbegin(); empty != folders.rend() && !isCancelled; ++empty)
        std::filesystem::remove(*empty, none); // does nothing if the folder isn't empty
}

void CleanUnfinished(const std::filesystem::path& folder, const std::set<std::filesystem::path>& wanted)
{
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        if (entry.is_regular_file(none) && !wanted.contains(entry.path()))
            Delete(entry);
}

std::string NoRoom(int64_t bytes)
{
    std::error_code error;
    const auto disk = std::filesystem::space(TheWorld().Get<store::Folder>().Path(), error);
    const int64_t missing = bytes + http::keptFree - int64_t(disk.available);
    return error || missing <= 0 ? "" : LanguageCoverData::GetCover(184, { double(missing) / 1024 / 1024 }); // "This device is full. The…"
}

void LogSpace(const std::filesystem::path& folder)
{
    std::error_code none;
    uintmax_t used = 0;
    for (auto entry = std::filesystem::recursive_directory_iterator(folder, none); entry != end(entry); entry.increment(none))
        if (entry->is_regular_file(none))
            used += entry->file_size(none);
    const auto disk = std::filesystem::space(folder, none);
    spdlog::info("缓存空间:::{}M  剩余:::{}M  使用:::{}M", disk.capacity >> 20, disk.available >> 20, used >> 20);
}

#pragma once

#include "platform/fwd.h"

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>

/// The packs that were downloaded, each version in a file of its own: FOLDER/town/ui/ui/32 HEX DIGITS/__data.
/// A pack gets there whole and checked, or not at all.
class BundleCache {
public:
    explicit BundleCache(World& world);

    std::filesystem::path PathOf(std::string_view name, std::string_view version) const;
    bool Has(std::string_view name, std::string_view version) const;
    /// Where a download goes until it is whole; one that broke off goes on from there. All lie in one folder, so that
    /// none has to be made or removed while other downloads need it.
    std::filesystem::path Unfinished(std::string_view name, std::string_view version) const;
    /// Deletes what can't be a pack, but has come to lie where one belongs. Otherwise it could never be stored.
    void MakeWay(std::string_view name, std::string_view version) const;
    /// Deletes one version of a pack. A name or version that is not valid deletes nothing.
    void Drop(std::string_view name, std::string_view version) const;
    void DropOtherVersions(std::string_view name, std::string_view version) const;

    const std::filesystem::path& Folder() const { return folder_; }

private:
    std::filesystem::path folder_, fresh_;
};

/// Deletes versions that nobody wants any more, and empty folders. It touches nothing but folders named like versions,
/// follows no links, and stops when told. Runs on any thread.
void CleanBundles(const std::filesystem::path& folder, const std::map<std::string, std::string, std::less<>>& wantedVersions,
    const std::atomic<bool>& isCancelled);

/// The same for downloads that broke off: `wanted` has the files that may still go on.
void CleanUnfinished(const std::filesystem::path& folder, const std::set<std::filesystem::path>& wanted);

/// Returns what to tell a player whose device hasn't so many bytes left, or nothing if it has.
std::string NoRoom(int64_t bytes);

/// Logs how much room the packs take, and how much is left.
void LogSpace(const std::filesystem::path& folder);

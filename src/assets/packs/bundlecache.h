#pragma once

#include "platform/fwd.h"

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>

/// The downloaded packs. Each version is a file of its own: FOLDER/town/ui/ui/32 HEX DIGITS/__data. Only complete packs with the right
/// checksum are stored there.
class BundleCache {
public:
    explicit BundleCache(World& world);

    /// Returns the path at which this version of a pack is stored.
    std::filesystem::path PathOf(std::string_view name, std::string_view version) const;
    bool Has(std::string_view name, std::string_view version) const;
    /// Returns the path at which the first window of the program stores this version, as each window has a cache of its own.
    std::filesystem::path OfFirstWindow(std::string_view name, std::string_view version) const;
    /// Returns the path for an unfinished download, which continues there after an interruption. All unfinished files are in one folder, so
    /// that no folder has to be created or removed while other downloads are running.
    std::filesystem::path Unfinished(std::string_view name, std::string_view version) const;
    /// Deletes any file or folder that blocks the path of a pack but can't be one. Otherwise the pack could never be stored.
    void MakeWay(std::string_view name, std::string_view version) const;
    /// Deletes one version of a pack. Does nothing if the name or the version is invalid.
    void Drop(std::string_view name, std::string_view version) const;
    void DropOtherVersions(std::string_view name, std::string_view version) const;

    const std::filesystem::path& Folder() const { return folder_; }

private:
    std::filesystem::path folder_, fresh_; // for complete packs, and for unfinished downloads
    std::filesystem::path first_; // the first window's folder for complete packs
};

/// Deletes versions that are no longer needed, and empty folders. It deletes only in folders whose names are those of versions, and doesn't
/// follow links. Stops when `isCancelled` is set. Can run on any thread.
void CleanBundles(const std::filesystem::path& folder, const std::map<std::string, std::string, std::less<>>& wantedVersions,
    const std::atomic<bool>& isCancelled);

/// Deletes unfinished downloads, except the files in `wanted`, which may still continue.
void CleanUnfinished(const std::filesystem::path& folder, const std::set<std::filesystem::path>& wanted);

/// Returns a message for the player if the device has no room for so many bytes and the reserve that must stay free, or else an empty text.
std::string NoRoom(int64_t bytes);

/// Logs how much space the packs take, and how much is free.
void LogSpace(const std::filesystem::path& folder);

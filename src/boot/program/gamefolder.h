#pragma once

#include "platform/store/lock.h"

#include <vector>

/// The folders in which the game stores permanent data. Each subfolder, such as "device", contains a mark, so that the game never deletes
/// other files.
namespace gamefolder {

/// Returns the usual folder, ~/.local/share/lanterntide.
std::filesystem::path Usual();

/// Returns the folder for data of the servers with that name. It is separate, because other servers mustn't get their packs and passwords,
/// and because two servers can have accounts with the same name, such as a guest's.
std::filesystem::path Elsewhere(const std::string& servers);

/// Creates the subfolder with the mark if it is missing. A folder that already contains other files gets no mark.
std::filesystem::path Make(const std::filesystem::path& folder, const std::string& part);

/// The folder with the settings, accounts and downloads of one running game. It can't be shared, so a second game that runs at the same
/// time gets another one.
struct Device {
    /// If the folder is in use, waits up to so many seconds, because the last game may still be closing.
    explicit Device(const std::filesystem::path& folder, double patience = 3);

    std::filesystem::path path;
    std::optional<store::Lock> lock;
};

/// Returns the device folder of the first window, given that of any window. All windows share their accounts there.
std::filesystem::path OfFirstWindow(const std::filesystem::path& device);
/// Returns the folders of further windows that have been open at the same time as the first one. Versions before 2026-12-31 stored accounts
/// there.
std::vector<std::filesystem::path> OfOtherWindows(const std::filesystem::path& device);

/// Deletes a subfolder. Throws, and deletes nothing, if it wasn't made by the game or a running game uses it. Does nothing if it is
/// missing.
void Forget(const std::filesystem::path& folder, const std::string& part);

}

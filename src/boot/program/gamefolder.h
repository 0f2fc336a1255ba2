#pragma once

#include "platform/store/lock.h"

/// Where the game keeps what must outlive it: in subfolders such as "device", which carry a mark, so that nobody else's
/// files are ever deleted.
namespace gamefolder {

/// ~/.local/share/lanterntide
std::filesystem::path Usual();

/// Where the game keeps what belongs to servers of that name. Their packs, and the passwords of their accounts, are none of the others'
/// business; and accounts of one name on two servers, such as a guest's, would take each other's place.
std::filesystem::path Elsewhere(const std::string& servers);

/// Makes the subfolder if it is missing. A folder that holds other files gets no mark.
std::filesystem::path Make(const std::filesystem::path& folder, const std::string& part);

/// The settings, accounts and downloads of one running game. They can't be shared, so a second game beside it gets its own.
struct Device {
    /// Waits so many seconds for the last game, which may still be closing.
    explicit Device(const std::filesystem::path& folder, double patience = 3);

    std::filesystem::path path;
    std::optional<store::Lock> lock;
};

/// Deletes a subfolder that carries the mark. One without it, or that a running game uses, throws and stays as it is; a missing one is
/// fine.
void Forget(const std::filesystem::path& folder, const std::string& part);

}

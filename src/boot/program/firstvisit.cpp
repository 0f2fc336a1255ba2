#include "boot/program/firstvisit.h"

#include "assets/packs/builtin.h"
#include "boot/program/gamefolder.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "game/func.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"
#include "sdk/sdk.h"

#include <fmt/ranges.h>

#include <regex>

namespace {

using Path = std::filesystem::path;

/// Returns the folders in which the game stores the data of other servers: first the usual folder, if it exists, then the others with the
/// latest first.
std::vector<Path> OtherFolders(const Path& folder)
{
    std::vector<std::pair<std::filesystem::file_time_type, Path>> found;
    std::error_code none;
    const auto add = [&](const Path& other) {
        const Path settings = other / "device/preferences.json";
        if (other != folder && std::filesystem::exists(settings, none))
            found.emplace_back(std::filesystem::last_write_time(settings, none), other);
    };
    for (const auto& other : std::filesystem::directory_iterator(folder.parent_path(), none))
        add(other.path());
    std::ranges::sort(found);
    add(gamefolder::Usual());
    std::ranges::reverse(found);
    std::vector<Path> folders;
    for (const auto& [time, other] : found)
        folders.push_back(other);
    return folders;
}

/// Copies files between two folders. Missing and suspiciously large ones are left out.
void Copy(const Path& from, const Path& to, std::initializer_list<const char*> files)
{
    constexpr uintmax_t longest = 1 << 20; // a larger file can't be only settings, so other servers must have filled it
    std::error_code none; // missing files are ignored
    for (const char* file : files)
        if (std::filesystem::file_size(from / file, none) <= longest)
            std::filesystem::copy_file(from / file, to / file, std::filesystem::copy_options::overwrite_existing, none);
}

bool HasLogin(const Path& folder) { return store::ReadAll(folder / "device/preferences.json").find("\"OpenId\"") != std::string::npos; }

/// Returns whether the last login was on the servers that run on this device.
bool WasOwn()
{
    BuiltInPack(); // loads the settings that contain the name of the session key
    World earlier;
    Copy(gamefolder::Usual() / "device", earlier.Get<store::Folder>().Path(), { "credentials.key", "credentials" });
    const std::string key = earlier.Get<store::Credentials>().Get(Func::GetGamePrefsSessionKey());
    const auto has
        = [&key](const char* file) { return store::ReadAll(gamefolder::Usual() / "servers" / file).find(key) != std::string::npos; };
    // files with the accounts of this device's own servers; versions before 2026-12-29 wrote accounts.json
    constexpr std::array accounts { "players/players.db", "players/players.db-wal", "accounts.json" };
    return !key.empty() && std::ranges::any_of(accounts, has);
}

/// Returns whether the last login, which the settings contain, was on these servers. Other servers could name the same world server
/// together with an account service of their own, in order to get passwords. So all services must be on the same host, and there must be no
/// later login on other servers with that world server.
bool WereLast(const std::string& servers, const std::vector<Path>& others)
{
    const std::string host = Prefs().Get("WorldIP", ""), world = fmt::format("{}:{}", host, Prefs().Get("WorldPort", ""));
    const auto has = [&](const std::string& name) {
        const auto places = values::SplitAll(name);
        return std::ranges::find(places, world) != places.end();
    };
    const auto isThere = [&](const std::string& place) {
        return place.starts_with(host) && (place == host || place[host.size()] == ':')
            && place.find_first_not_of(":0123456789", host.size()) == place.npos;
    };
    return has(servers) && std::ranges::all_of(values::SplitAll(servers), isThere) && !WasOwn()
        && std::ranges::none_of(others, [&](const Path& other) { return has(other.filename()) && HasLogin(other); });
}

/// Removes the stored accounts, except for guests and the account of the last login.
void DropOtherLogins()
{
    const std::string facts = Secrets().Get(SDK::factsKey), last = SDK::currentAccount();
    for (const auto& [name, password] : SDK::getHistory())
        if (name != last && !SDK::IsGuest(name))
            SDK::removeHistory(name);
    Secrets().Set(SDK::factsKey, facts);
}

}

/// Prepares the folder for servers on which the game hasn't been played yet. Its settings are copied from another folder.
void BeginFirstVisit(const Path& folder, const std::string& servers)
{
    const std::vector<Path> others = OtherFolders(folder);
    if (std::filesystem::exists(folder / "device") || others.empty())
        return;
    const Path device = gamefolder::Make(folder, "device"), latest = others.front() / "device";
    Copy(latest, device, { "preferences.json.latest", "preferences.json" });
    std::optional<RunningWorld> running; // declared first, so that it is destroyed after the world
    World world;
    running.emplace(world);
    world.Get<store::Folder>().Use(device);
    if (others.front() == gamefolder::Usual() && WereLast(servers, others)) {
        Copy(latest, device, { "credentials.key", "credentials" });
        return DropOtherLogins();
    }
    for (const char* key : { "AccountHistory", "GameAccount", "GamePassword", "OpenId", "WorldIP", "WorldPort", "userNameLogin" })
        Prefs().Remove(key);
    std::vector<std::string> places;
    for (const Path& other : others)
        if (HasLogin(other))
            places.push_back(other);
    if (places.empty())
        return;
    fmt::print(stderr,
        "These servers are new to this device. If they have only moved, or you have played there with an earlier version of the game, your "
        "login is in one of these folders; name it with --folder:\n  {}\n",
        fmt::join(places, "\n  "));
}

/// Renames the folder of a world whose ports have changed. Only worlds that friends reach through a tunnel, at this device's own address,
/// are found like this, since other servers may share one key. The former name becomes a link to the folder, for windows that are still
/// open and for whoever starts with an old client.json.
void FollowServers(const Path& folder, const std::string& mark)
{
    constexpr const char* sign = "world"; // written at each start
    static const std::regex ownAddress(R"((127\.0\.0\.1(:[0-9]+)?,?)+)");
    const auto isTunnel = [](const Path& path) { return std::regex_match(path.filename().string(), ownAddress); };
    const auto isBefore = [&](const Path& other) { return isTunnel(other) && !is_symlink(other) && store::ReadAll(other / sign) == mark; };
    if (!isTunnel(folder))
        return;
    std::error_code none;
    std::vector<std::pair<std::filesystem::file_time_type, Path>> found;
    if (!std::filesystem::exists(folder, none)) {
        std::filesystem::remove(folder, none); // it can be a link to a folder that somebody has deleted
        for (const auto& other : std::filesystem::directory_iterator(folder.parent_path(), none))
            if (isBefore(other))
                found.emplace_back(std::filesystem::last_write_time(other.path() / sign), other);
    }
    if (!found.empty()) {
        const Path latest = std::ranges::max(found).second;
        std::filesystem::rename(latest, folder);
        std::filesystem::create_directory_symlink(folder.filename(), latest, none);
    }
    std::filesystem::create_directories(folder);
    store::Replace(folder / sign, mark, store::Readers::OwnerOnly);
}

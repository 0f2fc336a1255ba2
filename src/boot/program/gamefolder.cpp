#include "boot/program/gamefolder.h"

#include <fmt/format.h>

#include <cstdlib>
#include <fstream>
#include <regex>
#include <stdexcept>
#include <thread>

#include <unistd.h>

namespace gamefolder {

namespace {

constexpr auto mark = ".made-by-the-game";
constexpr auto sign = "running"; // a running game locks this file

}

std::filesystem::path Usual()
{
    const char* home = std::getenv("HOME");
    return std::filesystem::absolute(home && *home ? home : ".") / ".local/share/lanterntide";
}

std::filesystem::path Elsewhere(const std::string& servers) { return Usual() / "elsewhere" / servers; }

std::filesystem::path Make(const std::filesystem::path& folder, const std::string& part)
{
    const auto path = folder / part;
    std::error_code fault;
    std::filesystem::create_directories(path, fault);
    if (!fault && access(path.c_str(), W_OK | X_OK) != 0)
        fault.assign(errno, std::generic_category());
    if (fault)
        throw std::runtime_error(
            fmt::format("The game can't keep anything in {}: {}. --folder names another place.", path.string(), fault.message()));
    if (std::filesystem::is_empty(path))
        std::ofstream(path / mark) << "The game deletes this folder with --fresh.\n";
    return path;
}

Device::Device(const std::filesystem::path& folder, double patience)
    : path(Make(folder, "device"))
{
    constexpr double pause = 0.05;
    const auto isMine = [this] { return bool(lock = store::Lock::Try(path / sign, store::Lock::Kind::Exclusive)); };
    for (; !isMine() && patience > 0; patience -= pause)
        std::this_thread::sleep_for(std::chrono::duration<double>(pause));
    for (int number = 2; !lock && !isMine(); ++number)
        path = Make(folder / "device", fmt::format("game-{}", number));
}

std::filesystem::path OfFirstWindow(const std::filesystem::path& device)
{
    // The client names the folders of further windows "game-2", and `play` names them "window-2" (see server::Stay).
    static const std::regex others("/device(/game-[0-9]+|/window-[0-9]+/device)+$");
    return std::regex_replace(device.string(), others, "/device");
}

std::vector<std::filesystem::path> OfOtherWindows(const std::filesystem::path& device)
{
    const std::filesystem::path first = OfFirstWindow(device);
    std::vector<std::filesystem::path> found;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(first, none))
        for (const auto& each : { entry.path(), entry.path() / "device" })
            if (std::filesystem::exists(each / "credentials", none) && OfFirstWindow(each) == first)
                found.push_back(each);
    return found;
}

void Forget(const std::filesystem::path& folder, const std::string& part)
{
    const auto path = folder / part;
    if (!std::filesystem::exists(path))
        return;
    if (!std::filesystem::exists(path / mark) && folder != Usual())
        throw std::runtime_error(fmt::format("{} was not made by the game, so --fresh does not delete it.", path.string()));
    if (std::filesystem::exists(path / sign) && !store::Lock::Try(path / sign, store::Lock::Kind::Exclusive))
        throw std::runtime_error(fmt::format("A game is still running with {}. Close it first.", path.string()));
    std::filesystem::remove_all(path);
}

}

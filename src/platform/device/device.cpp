#include "platform/device/device.h"

#include "platform/digest/digest.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"

#include <SDL.h>

#include <algorithm>
#include <thread>
#include <utility>

#include <fmt/format.h>
#include <unistd.h>

namespace device {

namespace {

std::string FirstLine(const std::string& file)
{
    const std::string text = store::ReadAll(file);
    return text.substr(0, text.find('\n'));
}

/// Returns the first value of that name in a file such as /proc/cpuinfo, or an empty text.
std::string ValueOf(const std::string& file, std::string_view name, char separator)
{
    const std::string text = "\n" + store::ReadAll(file);
    const size_t line = text.find(fmt::format("\n{}", name));
    const size_t from = line == text.npos ? line : text.find(separator, line);
    if (from == text.npos)
        return "";
    std::string value = text.substr(from + 1, text.find('\n', from) - from - 1);
    std::erase(value, '"');
    value.erase(0, value.find_first_not_of(" \t"));
    return value;
}

int64_t Number(const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); }

bool mayReachOut = false; // whether the player has pressed anything since the game last opened a web page or changed the clipboard

/// Returns whether xdg-open is installed. SDL opens web pages with it, and reports success even if it is missing.
bool HasOpener()
{
    const char* path = std::getenv("PATH");
    return std::ranges::any_of(
        values::Split(path ? path : "", ':'), [](const std::string& folder) { return access((folder + "/xdg-open").c_str(), X_OK) == 0; });
}

}

std::string Id() { return digest::Md5("game" + FirstLine("/etc/machine-id")); }

std::string Hardware()
{
    std::string board = FirstLine("/sys/class/dmi/id/product_name");
    if (board.empty())
        board = FirstLine("/proc/device-tree/model"); // ends with a null byte, and servers refuse control characters
    std::erase_if(board, [](unsigned char letter) { return letter < ' ' || letter > '~'; });
    return board;
}

std::string System()
{
    const std::string name = ValueOf("/etc/os-release", "PRETTY_NAME", '=');
    return name.empty() ? SDL_GetPlatform() : name;
}

std::string Network()
{
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator("/sys/class/net", ignored)) {
        const std::string name = entry.path().filename();
        if (name == "lo" || FirstLine(entry.path() / "operstate") != "up")
            continue;
        if (std::filesystem::exists(entry.path() / "wireless", ignored))
            return "wifi";
        return name.starts_with("ww") || name.starts_with("rmnet") ? "mobile" : "ethernet"; // modems are named so on Linux and Android
    }
    return "none";
}

std::string CpuModel()
{
    const std::string name = ValueOf("/proc/cpuinfo", "model name", ':');
    return name.empty() ? ValueOf("/proc/cpuinfo", "Hardware", ':') : name;
}

int32_t CpuCores() { return static_cast<int32_t>(std::thread::hardware_concurrency()); }

int64_t MaxCpuFreq()
{
    const int64_t most = Number(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"));
    return most ? most : Number(ValueOf("/proc/cpuinfo", "cpu MHz", ':')) * 1000;
}

int64_t TotalMemory() { return Number(ValueOf("/proc/meminfo", "MemTotal", ':')); }

Screen MainScreen()
{
    Screen screen;
    SDL_DisplayMode mode;
    if (SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDesktopDisplayMode(0, &mode) == 0) {
        screen.width = mode.w;
        screen.height = mode.h;
        SDL_GetDisplayDPI(0, &screen.density, nullptr, nullptr);
    }
    return screen;
}

bool OpenAddress(const std::string& address)
{
    const bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    return isWeb && std::exchange(mayReachOut, false) && HasOpener()
        && SDL_OpenURL(address.c_str()) == 0; // passed as one argument, never through a shell
}

void Press() { mayReachOut = true; }

bool Copy(std::string text)
{
    std::ranges::replace_if(text, [](char c) { return c >= 0 && c < ' '; }, ' ');
    return SDL_WasInit(SDL_INIT_VIDEO) && std::exchange(mayReachOut, false) && SDL_SetClipboardText(text.c_str()) == 0;
}

}

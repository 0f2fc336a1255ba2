#include "core/device/desktop.h"

#include "core/log.h"
#include "platform/device/device.h"

#include <SDL_clipboard.h>
#include <fmt/format.h>

#include <clocale>
#include <memory>

namespace {

/// Returns the currency of the machine's regional settings, such as "USD".
std::string CoinMark()
{
    const std::unique_ptr<std::remove_pointer_t<locale_t>, void (*)(locale_t)> here(newlocale(LC_MONETARY_MASK, "", nullptr), freelocale);
    const locale_t before = here ? uselocale(here.get()) : nullptr;
    std::string mark = localeconv()->int_curr_symbol;
    if (before)
        uselocale(before);
    return mark.size() >= 3 ? mark.substr(0, 3) : "USD";
}

std::string Clipboard()
{
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text.get();
}

std::string Resolution()
{
    const device::Screen screen = device::MainScreen();
    return fmt::format("{0}x{1}|{0}*{1}", screen.width, screen.height);
}

using Answer = std::string (*)(const json::array& arguments);

/// The functions for each class and method. If a desktop doesn't have the information, they return an empty text.
const std::map<std::string_view, Answer> answers {
    { "Device.GetDeviceId", [](const json::array&) { return device::Id(); } },
    { "Device.GetSystemHardward", [](const json::array&) { return device::Hardware(); } },
    { "Device.GetSystemSoftware", [](const json::array&) { return device::System(); } },
    { "Device.GetResolution", [](const json::array&) { return Resolution(); } },
    { "Device.GetNetwork", [](const json::array&) { return device::Network(); } },
    { "Device.GetTelcomOper", [](const json::array&) { return std::string(); } },
    { "Device.GetCpuCores", [](const json::array&) { return std::to_string(device::CpuCores()); } },
    { "Device.GetMaxCpuFreq", [](const json::array&) { return std::to_string(device::MaxCpuFreq()); } },
    { "Device.GetTotalMemory", [](const json::array&) { return std::to_string(device::TotalMemory()); } },
    { "Device.GetCpuModel", [](const json::array&) { return device::CpuModel(); } },
    { "Device.IsSilentMode", [](const json::array&) { return std::string("0"); } },
    { "Device.IsHighDevice", [](const json::array&) { return std::string(device::CpuCores() >= 4 ? "1" : "0"); } },
    { "Device.isPowerSaveMode", [](const json::array&) { return std::string("0"); } },
    { "Device.jumpPowerActivity", [](const json::array&) { return std::string(); } },
    { "Device.GetLocaleCoinMark", [](const json::array&) { return CoinMark(); } },
    { "Clipboard.SetPrimaryClip",
        [](const json::array& texts) {
            device::Copy(std::string(texts.at(0).as_string()));
            return std::string();
        } },
    { "Clipboard.GetPrimaryClip", [](const json::array&) { return Clipboard(); } },
    { "ZephykUtil.getMeta", [](const json::array& keys) { return "[" + std::string(keys.at(0).as_string()) + "]"; } },
};

}

/// Does what the native class of a phone would do. Throws if a desktop has nothing like it.
std::string Desktop::Call(std::string_view type, std::string_view method, const json::array& arguments)
{
    const std::string name = fmt::format("{}.{}", type.substr(type.rfind('.') + 1), method);
    if (const auto answer = answers.find(name); answer != answers.end())
        return answer->second(arguments);
    if (!name.starts_with("LocalNotification."))
        throw Missing(fmt::format("this machine has no {}.{}", type, method));
    if (method == "CancelAll")
        notices_.CancelAll();
    else if (method == "CreateNotification") // arguments: id, title
        notices_.Add(arguments.at(0).as_int64(), {}, std::string(arguments.at(1).as_string()), "");
    // arguments: id, kind, delay, title, text, text, interval...
    else if (method == "SetNotification" || method == "SetRepeatingNotification")
        notices_.Add(arguments.at(0).as_int64(), std::chrono::milliseconds(arguments.at(2).as_int64()),
            std::string(arguments.at(3).as_string()), std::string(arguments.at(4).as_string()),
            std::chrono::milliseconds(method == "SetNotification" ? 0 : arguments.at(6).as_int64()));
    return "";
}

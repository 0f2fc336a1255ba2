#include "core/device/zephykutil.h"

#include "core/application.h"
#include "core/device/phone.h"

#include "platform/values/numbers.h"

#include <fmt/format.h>

namespace {

constexpr std::string_view clipboard = "com.oradune.zephykutil.func.Clipboard";
constexpr std::string_view device = "com.oradune.zephykutil.func.Device";
constexpr std::string_view localNotification = "com.oradune.zephykutil.func.LocalNotification";
constexpr std::string_view zephykUtils = "com.oradune.zephykutil.ZephykUtil";
constexpr std::string_view remoteNotification = "com.oradune.services.RemoteNotificationHandleService";

std::string Device(std::string_view method) { return Phone::Here().Call(device, method, {}); }

/// Returns a number that the device provides, or 0 if it doesn't.
template <class Number>
Number NumberOr0(std::string_view method, Number (*parse)(std::string_view))
{
    try {
        return parse(Device(method));
    } catch (const std::exception&) {
        return 0;
    }
}

constexpr int64_t Milliseconds(int64_t seconds) { return seconds * 1000; }

int32_t MetaNumber(const std::string& key)
{
    const std::string value = ZephykUtil::MetaOrNone(key);
    return value.empty() ? 0 : values::ParseInt(value);
}

}

void ZephykUtil::SetPrimaryClip(const std::string& text) { Phone::Here().Call(clipboard, "SetPrimaryClip", { text }); }
std::string ZephykUtil::GetPrimaryClip() { return Phone::Here().Call(clipboard, "GetPrimaryClip", {}); }

std::string ZephykUtil::GetDeviceId() { return Device("GetDeviceId"); }
std::string ZephykUtil::GetSystemHardward() { return Device("GetSystemHardward"); }
std::string ZephykUtil::GetSystemSoftware() { return Device("GetSystemSoftware"); }
std::string ZephykUtil::GetResolution() { return Device("GetResolution"); }
std::string ZephykUtil::GetNetwork() { return Device("GetNetwork"); }
std::string ZephykUtil::GetTelcomOper() { return Device("GetTelcomOper"); }
std::string ZephykUtil::GetCpuModel() { return Device("GetCpuModel"); }
std::string ZephykUtil::GetLocaleCoinMark() { return Device("GetLocaleCoinMark"); }
int32_t ZephykUtil::GetCpuCores() { return NumberOr0("GetCpuCores", values::ParseInt); }
int64_t ZephykUtil::GetMaxCpuFreq() { return NumberOr0("GetMaxCpuFreq", values::ParseLong); }
int64_t ZephykUtil::GetTotalMemory() { return NumberOr0("GetTotalMemory", values::ParseLong); }
bool ZephykUtil::IsSilentMode() { return Device("IsSilentMode") == "1"; }
bool ZephykUtil::IsHighDevice() { return Device("IsHighDevice") == "1"; }
bool ZephykUtil::isPowerSaveMode() { return Device("isPowerSaveMode") == "1"; }
void ZephykUtil::jumpPowerActivity() { Device("jumpPowerActivity"); }

void ZephykUtil::SetNotification(const Notification& it)
{
    Phone::Here().Call(localNotification, "SetNotification",
        { it.id, it.ptype, Milliseconds(it.delay), it.title, it.message, it.message, it.bigIcon, it.smallIcon, it.bgColor,
            static_cast<int32_t>(it.executeMode) });
}

void ZephykUtil::SetRepeatingNotification(const Notification& it, int64_t timeout)
{
    Phone::Here().Call(localNotification, "SetRepeatingNotification",
        { it.id, it.ptype, Milliseconds(it.delay), it.title, it.message, it.message, Milliseconds(timeout), it.bigIcon, it.smallIcon,
            it.bgColor });
}

void ZephykUtil::CreateNotification(int32_t id, const std::string& title)
{
    Phone::Here().Call(localNotification, "CreateNotification", { id, title });
}

void ZephykUtil::CancelAllNotification() { Phone::Here().Call(localNotification, "CancelAll", {}); }

void ZephykUtil::CreateRemoteNotification(const std::string& url, int32_t channelid)
{
    Phone::Here().Call(remoteNotification, "CreateService", { url, channelid });
}

std::string ZephykUtil::GetVersionCode() { return "1.0.0"; }
void ZephykUtil::Quit() { Application::Quit(); }

std::string ZephykUtil::GetMeta(const std::string&, const std::string& key) { return Phone::Here().Call(zephykUtils, "getMeta", { key }); }

std::string ZephykUtil::MetaOrNone(const std::string& key)
{
    const std::string value = GetMeta("TVKR_Config", key);
    return value == fmt::format("[{}]", key) ? "" : value;
}

int32_t ZephykUtil::getProxyId() { return MetaNumber("proxyid"); }
int32_t ZephykUtil::getSdkId() { return MetaNumber("sdkid"); }

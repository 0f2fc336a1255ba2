#pragma once

#include <cstdint>
#include <string>

/// Information about the device and the application, the clipboard, and notifications that the device shows later.
class ZephykUtil {
public:
    enum class NotificationExecuteMode : int32_t { Inexact, Exact, ExactAndAllowWhileIdle };

    /// A notification; `delay` is in seconds from now.
    struct Notification {
        int32_t id = 0;
        int32_t ptype = 0;
        int64_t delay = 0;
        std::string title, message;
        std::string bigIcon = "app_icon", smallIcon = "zephyk_smallicon", bgColor = "#ff0000";
        NotificationExecuteMode executeMode = NotificationExecuteMode::Inexact;
    };

    static void SetPrimaryClip(const std::string& text);
    static std::string GetPrimaryClip();

    static std::string GetDeviceId();
    static std::string GetSystemHardward();
    static std::string GetSystemSoftware();
    /// Returns a text such as "Full HD|1920*1080".
    static std::string GetResolution();
    static std::string GetNetwork();
    static std::string GetTelcomOper();
    static std::string GetCpuModel();
    static std::string GetLocaleCoinMark();
    // Return 0 if the device doesn't provide the value.
    static int32_t GetCpuCores();
    static int64_t GetMaxCpuFreq();
    static int64_t GetTotalMemory();
    static bool IsSilentMode();
    static bool IsHighDevice();
    static bool isPowerSaveMode();
    static void jumpPowerActivity();

    static void SetNotification(const Notification& notification);
    /// Schedules a notification that is repeated every `timeout` seconds.
    static void SetRepeatingNotification(const Notification& notification, int64_t timeout);
    static void CreateNotification(int32_t id, const std::string& title);
    static void CancelAllNotification();
    static void CreateRemoteNotification(const std::string& url, int32_t channelid);

    static std::string GetVersionCode();
    static void Quit();

    /// Returns a setting with which the app was built. If it isn't set, the result is its name in brackets.
    static std::string GetMeta(const std::string& filename, const std::string& key);
    /// Returns the same, but an empty text if it isn't set.
    static std::string MetaOrNone(const std::string& key);
    static int32_t getProxyId();
    static int32_t getSdkId();
};

#pragma once

#include <cstdint>
#include <string>

/// Facts about the device and the application, the clipboard, and notices that the device shows later.
class ZephykUtil {
public:
    enum class NotificationExecuteMode : int32_t { Inexact, Exact, ExactAndAllowWhileIdle };

    /// One notice, so many seconds from now.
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
    /// "description|width*height"
    static std::string GetResolution();
    static std::string GetNetwork();
    static std::string GetTelcomOper();
    static std::string GetCpuModel();
    static std::string GetLocaleCoinMark();
    // 0 when the device doesn't say.
    static int32_t GetCpuCores();
    static int64_t GetMaxCpuFreq();
    static int64_t GetTotalMemory();
    static bool IsSilentMode();
    static bool IsHighDevice();
    static bool isPowerSaveMode();
    static void jumpPowerActivity();

    static void SetNotification(const Notification& notification);
    /// Comes again every `timeout` seconds.
    static void SetRepeatingNotification(const Notification& notification, int64_t timeout);
    static void CreateNotification(int32_t id, const std::string& title);
    static void CancelAllNotification();
    static void CreateRemoteNotification(const std::string& url, int32_t channelid);

    static std::string GetVersionCode();
    static void Quit();

    /// A setting that the package was built with; one without a value comes back as its name in brackets.
    static std::string GetMeta(const std::string& filename, const std::string& key);
    /// The same, but an unset one is empty.
    static std::string MetaOrNone(const std::string& key);
    static int32_t getProxyId();
    static int32_t getSdkId();
};

#pragma once

#include "platform/data.h"

#include <optional>

/// A setting with a default value from the asset, which can be replaced for this run of the program: `data->channelID()` returns the
/// current value, and `data->channelID(7)` sets it for this run.
template <class T>
class Setting {
public:
    Setting(T authored = {})
        : authored_(std::move(authored))
    {
    }

    T operator()() const { return now_.value_or(authored_); }
    void operator()(T now) { now_ = std::move(now); }
    /// Returns to the default value.
    void Reset() { now_.reset(); }
    /// Takes over the value that was set for this run.
    void TakeOver(const Setting& other) { now_ = other.now_; }

    // Reads and writes only the default value, for templates.
    void Read(const json::value& from) { FromJson(authored_, from); }
    json::value Write() const { return ToJson(authored_); }

private:
    T authored_;
    std::optional<T> now_;
};

/// A number setting. Setting a negative value resets it to the default.
struct NumberSetting : Setting<int32_t> {
    using Setting::Setting;
    using Setting::operator();
    void operator()(int32_t now) { now < 0 ? Reset() : Setting::operator()(now); }
};

/// A text setting. Setting an empty text resets it to the default.
struct TextSetting : Setting<std::string> {
    using Setting::Setting;
    using Setting::operator();
    void operator()(std::string now) { now.empty() ? Reset() : Setting::operator()(std::move(now)); }
};

/// What the server says about the user agreement that players must accept.
struct ServerCallBackVo {
    /// Reads the fields that the reply contains; the others keep their values.
    void SetData(const json::object& reply);

    int32_t agreement = 0;
    std::string urlAm1, urlAm2;
};

/// The settings of this build: addresses of the servers, channel and language. They are read from the built-in template "GlobalData", later
/// from the one in the downloaded packs. The servers can change some of them for this run.
class GlobalData {
public:
    enum class LanguageType : int32_t { None = -1, zh_CN, zh_TW, en, ko, ja, vi };

    static Ptr<GlobalData> I();
    /// Reads the template from the downloaded packs, after the asset update. Values that were set for this run stay. Returns false if
    /// the packs aren't there yet.
    static bool ChangeBundleData();
    /// Reads the template that is built into the program.
    static bool ChangeResourcesData();
    /// Takes over from the previous settings everything that may have changed during this run.
    void CopyData(const GlobalData& source);
    /// Sets members by their names for this run; the downloaded settings don't overwrite them. Throws for an unknown name.
    static void Configure(json::object settings);

    std::string productName = "Lanterntide";
    int32_t frameRate = 30;
    int32_t hurtFactor = 300;
    NumberSetting channelID = 1;

    // Addresses. Those for accounts and payments are encrypted, unless a build changes them.
    std::string requestEnterURL = "https://localhost/gm/editor/firstApp.php";
    std::string requestDownloadURL = "https://localhost/cdn/GG.php";
    std::string authURL = "https://localhost/auth/Services.php";
    std::string payURL = "https://localhost/payment/GenOrder.php";
    std::string accountDomain = "@accounts.localhost"; // ending of the mail addresses that the account service generates
    std::string declareURL = "https://localhost/agreement"; // the user agreement
    std::string declareURL_zh = "https://localhost/agreement/zh";
    std::string worldIP = "localhost";
    int32_t worldPort = 6001;

    // Addresses at which battle servers reach the game's servers.
    Setting<std::string> appIp { "127.0.0.1" }, appLocalIp { "127.0.0.1" };
    NumberSetting appPort = 6000;

    // Addresses of the room service, and of the program that starts battle servers.
    Setting<std::string> rumqCodeVersion, roomnetIP;
    TextSetting roomnetAppId, roomnetLocalIP { "127.0.0.1" }, masterIP { "127.0.0.1" }, masterLocalIP { "127.0.0.1" };
    NumberSetting roomnetPort, masterPort = 5001;
    std::string roomnetCertificate; // SHA-256 digest of the certificate that both servers have; a server can't change it
    // Lobbies in the room service. Their full names end with the code version, so that only players with the same version meet.
    TextSetting lobby, matchingLobby, pveLobby;
    std::string roomnetLobby() const { return lobby() + rumqCodeVersion(); }
    std::string roomnetMatchingLobby() const { return matchingLobby() + rumqCodeVersion(); }
    std::string roomnetPVELobby() const { return pveLobby() + rumqCodeVersion(); }
    void roomnetLobby(std::string name) { lobby(std::move(name)); }
    void roomnetMatchingLobby(std::string name) { matchingLobby(std::move(name)); }
    void roomnetPVELobby(std::string name) { pveLobby(std::move(name)); }

    // Whether players fight against robots if no opponent is found.
    bool netGamePVP1v1_OfflineMode = false, netGamePVP1v1_3P_OfflineMode = false, netGameTeamBoss_OfflineMode = false;
    bool netPvePlayMoveIntro = true;
    // seconds to wait for an opponent: a random number from the first to below the second
    std::vector<int32_t> offlineModeWaiteTime { 5, 15 };

    // How many objects battles create in advance and keep for reuse.
    NumberSetting BattlePreLoadCount = 1, BattlePreLoadHitCount = 5, MaxEnemyPreload = 5;
    NumberSetting EFF_POOL_LIMIT_EACH_MAX = 20, EFF_ACTIVE_LIMIT_TOTAL_MAX = 20, EFF_ACTIVE_LIMIT_EACH_MAX = 20;
    Setting<bool> UsePreLoad = true, EnemyPool = true, NetPool = true, DataPool = true, UseEffectPool = true;

    /// The language that the player has chosen on this device, or else that of the build.
    LanguageType currentLanguage();
    /// Changes the language for this run. `None` selects that of the build.
    void currentLanguage(LanguageType language);
    /// Returns the code of the language, such as "en" or "zh-CN".
    std::string LanguageCode();
    static std::string CodeOf(LanguageType language);
    /// Changes the language and stores it for later starts.
    void ChooseLanguage(const std::string& code);
    LanguageType DefalutLanguage = LanguageType::en;

    ServerCallBackVo serverCallBackVo;

    std::string gmPassword; // password for the tool of the game masters; if it is empty, no password is accepted
    bool debugSpawnScriptInfo = false, debugAIInfo = false, debugBattleLoadInfo = false;

private:
    LanguageType m_currentLanguage = LanguageType::None;
};

/// The name of the start scene.
struct DataConfig {
    static std::string coverName();
};

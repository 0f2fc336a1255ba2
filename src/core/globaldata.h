#pragma once

#include "platform/data.h"

#include <optional>

/// A setting with the value it was authored with, and perhaps another one for this run:
/// `data->channelID()` reads it, `data->channelID(7)` sets it for this run.
template <class T>
class Setting {
public:
    Setting(T authored = {})
        : authored_(std::move(authored))
    {
    }

    T operator()() const { return now_.value_or(authored_); }
    void operator()(T now) { now_ = std::move(now); }
    /// Goes back to the authored value.
    void Reset() { now_.reset(); }
    void TakeOver(const Setting& other) { now_ = other.now_; }

    // Templates write the authored value.
    void Read(const json::value& from) { FromJson(authored_, from); }
    json::value Write() const { return ToJson(authored_); }

private:
    T authored_;
    std::optional<T> now_;
};

/// A number that a negative value sets back.
struct NumberSetting : Setting<int32_t> {
    using Setting::Setting;
    using Setting::operator();
    void operator()(int32_t now) { now < 0 ? Reset() : Setting::operator()(now); }
};

/// A text that an empty one sets back.
struct TextSetting : Setting<std::string> {
    using Setting::Setting;
    using Setting::operator();
    void operator()(std::string now) { now.empty() ? Reset() : Setting::operator()(std::move(now)); }
};

/// What a server's answer may say about the agreement that players accept.
struct ServerCallBackVo {
    /// Takes what is there.
    void SetData(const json::object& reply);

    int32_t agreement = 0;
    std::string urlAm1, urlAm2;
};

/// The settings of this build: where the servers are, its channel, its language. They come from the built-in
/// template "GlobalData", later from the downloaded pack's, and the servers change some for this run.
class GlobalData {
public:
    enum class LanguageType : int32_t { None = -1, zh_CN, zh_TW, en, ko, ja, vi };

    static Ptr<GlobalData> I();
    /// Takes the downloaded settings, once the asset update has run. What was set for this run stays.
    static bool ChangeBundleData();
    static bool ChangeResourcesData();
    void CopyData(const GlobalData& source);
    /// Sets members by their names for this run. They hold whatever the downloaded settings say. An unknown name throws.
    static void Configure(json::object settings);

    std::string productName = "Lanterntide";
    int32_t frameRate = 30;
    int32_t hurtFactor = 300;
    NumberSetting channelID = 1;

    // Addresses. Accounts and payments go over encrypted connections unless a build names others.
    std::string requestEnterURL = "https://localhost/gm/editor/firstApp.php";
    std::string requestDownloadURL = "https://localhost/cdn/GG.php";
    std::string authURL = "https://localhost/auth/Services.php";
    std::string payURL = "https://localhost/payment/GenOrder.php";
    std::string accountDomain = "@accounts.localhost"; // of addresses that the account service makes up
    std::string declareURL = "https://localhost/agreement"; // the user agreement
    std::string declareURL_zh = "https://localhost/agreement/zh";
    std::string worldIP = "localhost";
    int32_t worldPort = 6001;

    // The game's servers as battle servers see them.
    Setting<std::string> appIp { "127.0.0.1" }, appLocalIp { "127.0.0.1" };
    NumberSetting appPort = 6000;

    // The room service and the starter of battle servers.
    Setting<std::string> rumqCodeVersion, roomnetIP;
    TextSetting roomnetAppId, roomnetLocalIP { "127.0.0.1" }, masterIP { "127.0.0.1" }, masterLocalIP { "127.0.0.1" };
    NumberSetting roomnetPort, masterPort = 5001;
    std::string roomnetCertificate; // the SHA-256 digest of both servers' certificate; it never comes from a server
    // A lobby's full name ends in the code version, so that only equal versions meet.
    TextSetting lobby, matchingLobby, pveLobby;
    std::string roomnetLobby() const { return lobby() + rumqCodeVersion(); }
    std::string roomnetMatchingLobby() const { return matchingLobby() + rumqCodeVersion(); }
    std::string roomnetPVELobby() const { return pveLobby() + rumqCodeVersion(); }
    void roomnetLobby(std::string name) { lobby(std::move(name)); }
    void roomnetMatchingLobby(std::string name) { matchingLobby(std::move(name)); }
    void roomnetPVELobby(std::string name) { pveLobby(std::move(name)); }

    // Battles between players that fall back to robots.
    bool netGamePVP1v1_OfflineMode = false, netGamePVP1v1_3P_OfflineMode = false, netGameTeamBoss_OfflineMode = false;
    bool netPvePlayMoveIntro = true;
    std::vector<int32_t> offlineModeWaiteTime { 5, 15 }; // seconds, at least and below

    // What battles load ahead and keep for reuse.
    NumberSetting BattlePreLoadCount = 1, BattlePreLoadHitCount = 5, MaxEnemyPreload = 5;
    NumberSetting EFF_POOL_LIMIT_EACH_MAX = 20, EFF_ACTIVE_LIMIT_TOTAL_MAX = 20, EFF_ACTIVE_LIMIT_EACH_MAX = 20;
    Setting<bool> UsePreLoad = true, EnemyPool = true, NetPool = true, DataPool = true, UseEffectPool = true;

    /// What the player chose on this device, else the build's own.
    LanguageType currentLanguage();
    void currentLanguage(LanguageType language);
    /// As texts go by it: "en", "zh-CN".
    std::string LanguageCode();
    static std::string CodeOf(LanguageType language);
    /// The player's choice, for all later starts too.
    void ChooseLanguage(const std::string& code);
    LanguageType DefalutLanguage = LanguageType::en;

    ServerCallBackVo serverCallBackVo;

    std::string gmPassword; // of the game masters' tool; while it is empty no word is right
    bool debugSpawnScriptInfo = false, debugAIInfo = false, debugBattleLoadInfo = false;

private:
    LanguageType m_currentLanguage = LanguageType::None;
};

/// The name of the start scene.
struct DataConfig {
    static std::string coverName();
};

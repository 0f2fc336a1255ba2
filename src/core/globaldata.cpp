#include "core/globaldata.h"

#include "core/above/packs.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "core/languageconfig.h"
#include "platform/describe.h"
#include "platform/text/terms.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"

#include <fmt/format.h>

DESCRIBE(GlobalData, productName, frameRate, hurtFactor, channelID, requestEnterURL, requestDownloadURL, authURL, payURL, accountDomain,
    declareURL, declareURL_zh, worldIP, worldPort, appIp, appLocalIp, appPort, rumqCodeVersion, roomnetIP, roomnetAppId, roomnetLocalIP,
    masterIP, masterLocalIP, roomnetPort, masterPort, roomnetCertificate, lobby, matchingLobby, pveLobby, netGamePVP1v1_OfflineMode,
    netGamePVP1v1_3P_OfflineMode, netGameTeamBoss_OfflineMode, netPvePlayMoveIntro, offlineModeWaiteTime, BattlePreLoadCount,
    BattlePreLoadHitCount, MaxEnemyPreload, EFF_POOL_LIMIT_EACH_MAX, EFF_ACTIVE_LIMIT_TOTAL_MAX, EFF_ACTIVE_LIMIT_EACH_MAX, UsePreLoad,
    EnemyPool, NetPool, DataPool, UseEffectPool, DefalutLanguage, gmPassword, debugSpawnScriptInfo, debugAIInfo, debugBattleLoadInfo)

namespace {

Ptr<GlobalData> instance;
json::object configured; // settings that were passed to Configure when the program started
const bool registered = OnFreshStart([] {
    instance = nullptr;
    configured.clear();
});

/// Replaces the settings by a copy of the asset, because changes during a run must not change the asset itself.
bool Change(const Ptr<GlobalData>& asset)
{
    if (!asset)
        return false;
    const auto fresh = New<GlobalData>(*asset);
    if (instance)
        fresh->CopyData(*instance);
    FromJson(*fresh, configured);
    instance = fresh;
    return true;
}

/// Returns the language with that code, or None.
GlobalData::LanguageType LanguageOf(const std::string& code)
{
    for (int32_t i = 0; i <= int32_t(GlobalData::LanguageType::vi); ++i) {
        if (GlobalData::CodeOf(GlobalData::LanguageType(i)) == code)
            return GlobalData::LanguageType(i);
    }
    return GlobalData::LanguageType::None;
}

}

Ptr<GlobalData> GlobalData::I()
{
    if (!instance && !ChangeBundleData() && !ChangeResourcesData())
        throw std::runtime_error("the built-in template GlobalData is missing");
    return instance;
}

bool GlobalData::ChangeBundleData() { return Change(above::packs->Settings()); }

bool GlobalData::ChangeResourcesData()
{
    return Change(templates.Has("GlobalData") ? templates.Data<GlobalData>("GlobalData") : New<GlobalData>());
}

void GlobalData::Configure(json::object settings)
{
    for (const auto& [name, value] : settings)
        if (!Class::Of<GlobalData>().FindField(name))
            throw std::invalid_argument(fmt::format("there is no setting \"{}\"", std::string_view(name)));
    FromJson(*I(), settings);
    for (auto& [name, value] : settings)
        configured[name] = std::move(value);
}

void GlobalData::CopyData(const GlobalData& source)
{
    const auto takeOver = [&](auto... settings) { ((this->*settings).TakeOver(source.*settings), ...); };
    const auto copy = [&](auto... members) { ((this->*members = source.*members), ...); };
    takeOver(&GlobalData::channelID, &GlobalData::appIp, &GlobalData::appLocalIp, &GlobalData::appPort, &GlobalData::rumqCodeVersion,
        &GlobalData::roomnetAppId, &GlobalData::roomnetIP, &GlobalData::roomnetLocalIP, &GlobalData::roomnetPort, &GlobalData::masterIP,
        &GlobalData::masterLocalIP, &GlobalData::masterPort, &GlobalData::BattlePreLoadCount, &GlobalData::BattlePreLoadHitCount,
        &GlobalData::MaxEnemyPreload, &GlobalData::EFF_POOL_LIMIT_EACH_MAX, &GlobalData::EFF_ACTIVE_LIMIT_TOTAL_MAX,
        &GlobalData::EFF_ACTIVE_LIMIT_EACH_MAX, &GlobalData::UsePreLoad, &GlobalData::EnemyPool, &GlobalData::NetPool,
        &GlobalData::DataPool, &GlobalData::UseEffectPool);
    copy(&GlobalData::requestEnterURL, &GlobalData::requestDownloadURL, &GlobalData::authURL, &GlobalData::payURL, &GlobalData::worldIP,
        &GlobalData::worldPort, &GlobalData::m_currentLanguage, &GlobalData::netGamePVP1v1_OfflineMode,
        &GlobalData::netGamePVP1v1_3P_OfflineMode, &GlobalData::netGameTeamBoss_OfflineMode, &GlobalData::netPvePlayMoveIntro);
}

GlobalData::LanguageType GlobalData::currentLanguage()
{
    if (m_currentLanguage == LanguageType::None)
        currentLanguage(LanguageOf(Prefs().Get(productName + "LanguageKey", "")));
    return m_currentLanguage;
}

std::string GlobalData::LanguageCode() { return CodeOf(currentLanguage()); }

std::string GlobalData::CodeOf(LanguageType language)
{
    std::string code(enumWords<LanguageType>.at(size_t(language)));
    std::ranges::replace(code, '_', '-');
    return code;
}

void GlobalData::ChooseLanguage(const std::string& code)
{
    Prefs().Set(productName + "LanguageKey", code);
    currentLanguage(LanguageOf(code));
    templates.Forget(); // templates are loaded again, because their texts are in the old language
}

void GlobalData::currentLanguage(LanguageType language)
{
    m_currentLanguage = language == LanguageType::None ? DefalutLanguage : language;
    TheWorld().Get<text::Terms>().language = CodeOf(m_currentLanguage);
}

std::string DataConfig::coverName() { return LanguageConfig::ID() == LanguageType::zh_hant ? "CoverTW" : "Cover"; }

void ServerCallBackVo::SetData(const json::object& reply)
{
    if (reply.contains("agreement"))
        agreement = values::ParsedInt(reply.at("agreement"));
    for (const auto& [text, key] : { std::pair(&urlAm1, "urlAm1"), std::pair(&urlAm2, "urlAm2") })
        if (reply.contains(key))
            *text = values::TextForm(reply.at(key));
}

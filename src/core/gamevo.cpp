#include "core/gamevo.h"

#include "core/globaldata.h"
#include "core/theworld.h"
#include "platform/values/lists.h"

namespace {

const bool registered = OnFreshStart([] {
    GameVO::channelC.clear();
    GameVO::status = GameVO::GameStatus::OutWorld;
    GameVO::stopAPI = GameVO::isST = false;
    GameVO::IP = "127.0.0.1";
    GameVO::Port = 7006;
    GameVO::LAST_NETWORK_LATENCY = GameVO::TIME_SERVER_TIMESTAMP = 0;
});

}

void GameVO::Channels(const std::string& sids)
{
    channelC.clear();
    for (const std::string& code : values::Split(sids))
        channelC[code] = 1;
}

std::string GameVO::WorldIP() { return GlobalData::I()->worldIP; }
int32_t GameVO::WorldPort() { return GlobalData::I()->worldPort; }
std::string GameVO::authURL() { return GlobalData::I()->authURL; }
std::string GameVO::payURL() { return GlobalData::I()->payURL; }

std::string GameVO::URL_DECLARE()
{
    using Language = GlobalData::LanguageType;
    const Language language = GlobalData::I()->currentLanguage();
    const bool isChinese = language == Language::zh_CN || language == Language::zh_TW;
    return isChinese ? GlobalData::I()->declareURL_zh : GlobalData::I()->declareURL;
}

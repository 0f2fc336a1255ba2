#include "data/player/settings.h"

#include "core/gameconfig.h"
#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/player/port.h"
#include "data/player/records.h"

#include <fmt/format.h>

namespace {

bool IsShown(const json::value& from) { return values::ParsedInt(from) != 0; }

/// Reads the price of a card draw: a text such as "love:5", or only the number, to which the currency is added.
std::string PriceIn(std::string_view currency, const json::value& from)
{
    const std::string price = values::TextForm(from);
    return price.empty() || price.find(':') != price.npos ? price : fmt::format("{}:{}", currency, price);
}
std::string Love(const json::value& from) { return PriceIn("love", from); }
std::string Spar(const json::value& from) { return PriceIn("spar", from); }

}

RECORD(Base_init)
{
    KEYS(IsShown, isShowFaceBook);
    KEYS(Text, info_facebook, url_facebook);
    KEYS(TextForm, awards);
    KEYS(Int, actionMax, renewActionTime, skillVip);
    KEYS(Text, guildCreate, cardOneHero, cardOneEquip, cardTenHero, cardTenEquip);
    KEYS(Int, gainSoulSpeed, refreshMonster);
    KEYS(Text, monsterRefPrice);
    KEYS(ParsedInt, wh_max);
    KEYS(TextForm, flour_refresh);
    KEYS(Love, pokeLove);
    KEYS(Spar, pokeSpar);
    KEY("pokeSpar10", Text, pokeSparTen);
    KEYS(Text, actionPro);
    KEYS(Int, maxHeroSkill);
    KEYS(Text, sevenAct);
    KEYS(Int, puzzle, rainCost);
    KEYS(Text, ladderPosAdd);
    KEYS(ParsedInt, activCode);
    KEY("addthumb", TextForm, addthum);
    KEYS(ParsedInt, blackNum);
    KEYS(TextForm, openRoleLv);
    KEYS(Text, teamPosAdd, pumpcost);
    KEYS(List, npcheart);
    KEYS(TextForm, growthlock, growthcost);
    KEYS(ParsedInt, cmpntime, box_recoverytime, box_maxlimit, bskOpenLv, furnace_num, cardShareBtn);
    KEYS(TextForm, experience_shovel);
    KEYS(ParsedFloat, gold_equip_coe);
}

namespace {

/// Reads which battles between players continue without a network connection. The object may also come as text.
void LoadNetGameConfig(const json::value& from)
{
    const json::value parsed = json::parse(values::TextForm(from));
    const json::object& config = parsed.as_object();
    GlobalData& data = *GlobalData::I();
    for (const auto& [key, flag] : { std::pair("1v1_3P_OfflineMode", &data.netGamePVP1v1_3P_OfflineMode),
             { "1v1_OfflineMode", &data.netGamePVP1v1_OfflineMode }, { "teamBoss_OfflineMode", &data.netGameTeamBoss_OfflineMode } }) {
        if (const json::value* value = config.if_contains(key))
            *flag = values::ParsedInt(*value) != 0;
    }
    if (const json::value* wait = config.if_contains("offlineModeWaiteTime")) {
        std::vector<int32_t> seconds;
        for (const std::string& each : values::SplitAll(values::TextForm(*wait)))
            seconds.push_back(values::ParseInt(each));
        data.offlineModeWaiteTime = seconds;
    }
}

}

void Base_init::Update(const json::object& row)
{
    Fill(row);
    if (const json::value* highest = row.if_contains("maxUserLv"))
        GameConfig::PET_LV_MAX = values::Int(*highest);
    if (const json::value* config = row.if_contains("netGameConfig"))
        Guard(nullptr, "netGameConfig", [&] { LoadNetGameConfig(*config); }); // an error here must not discard the other settings
    if (const json::value* moves = row.if_contains("bossMove"))
        GlobalData::I()->netPvePlayMoveIntro = values::ParsedInt(*moves) == 1;
}

bool Base_init::Ample(std::string_view coin)
{
    const std::vector<std::string> parts = values::Split(coin, ':');
    const int64_t amount = values::ParseLong(parts.at(1));
    const Ptr<User>& user = DataPort::user->GetUser();
    return (parts[0] == "spar" ? user->spar : parts[0] == "gold" ? user->gold : 0) >= amount;
}

#include "data/player/records.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/rows.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

namespace {

/// Returns the experience that belongs to a level in the table.
int32_t ExpOfLevel(int32_t lv)
{
    const Ptr<Base_exp> level = Rows<Base_exp>().First([&](const auto& row) { return row.lv == lv; });
    return level->exp2;
}

/// Called after a change of the main role. It brings other equipment, which counts for all heroes, and another body in the town.
void OnMainRole(User& user)
{
    DataPort::pet->AddKeyWord("equip");
    if (const Ptr<Base_pet> role = DataPort::pet->SelectFirstBase(user.roleId))
        user.pet = role->urlSwf == "Girl" ? "2" : "1";
}

/// Reads a currency. It keeps its value if the server sends anything but a number.
void ReadMoney(int64_t& money, const json::value& from)
{
    if (from.is_int64())
        money = from.get_int64();
}

}

RECORD(User)
{
    KEYS(Int, uid);
    KEYS(Text, name);
    KEYS(Int, lv);
    THEN(self.OnLvChange(); SocketController::initLoadTip());
    KEYS(Int, exp);
    THEN(self.expMax = ExpOfLevel(std::min(self.lv + 1, GameConfig::PET_LV_MAX)));
    KEYS(Text, avatar);
    KEYS(Int, roleId);
    THEN(OnMainRole(self));
    KEYS(Int, town_roleID);
    THEN(DataPort::user->RoleTown(nullptr));
    KEYS(Int, action);
    KEYS(Long, actionTime, timeLogin, createtime);
    KEYS(Int, teachID, fight, fightlv);
    KEYS(ReadMoney, spar);
    THEN(self.OnSparChange());
    KEYS(ReadMoney, gold);
    KEYS(Flag, isRelicsMsg);
    KEYS(Int, goldenNum, vip);
    KEYS(ParsedInt, spartotal);
    THEN(self.OnRMBNew());
    KEYS(List, chargenum);
    KEYS(Int, totalCharge, numAddAction);
    KEYS(FullList, shareNum);
    KEYS(Long, actionDay);
    KEYS(Int, killDragonNum, waveNum, shareCity);
    KEYS(FullList, formation);
    KEYS(TextForm, adventureFormation);
    THEN(User_pet::UpdateUserFightPower());
    KEYS(TextForm, nanManFormation, teamWarFormation, challengeFormation);
    THEN(User_pet::UpdateLadderFightPower());
    KEYS(TextForm, rankingFormation, rewardFormation, tiantiFormation, towerFormation);
    THEN(User_pet::UpdateTowerFightPower());
    KEYS(Int, honor, gift, lively);
    THEN(self.OnMissionDailyNew());
    KEYS(Long, badge);
    KEYS(Int, consCoin, consDis, cristal, town);
    KEYS(Flag, getFirst);
    KEYS(Int, oldLv, tid, weakID);
    KEYS(Bool, firstCall);
    KEYS(Int, skillCount, skillCountET, buySkillTime, maidNum, touchNum, headoffNum, highNum, conNum, buyHeadoff, food);
    KEYS(TextForm, skillNum2);
    KEYS(Int, flower, social, flowerRank);
    KEYS(ParsedInt, thumbs, stagenum, winNum, comNum, creditScore);
    KEYS(List, mid);
    KEYS(Text, reds);
    KEYS(Int, strength);
    KEYS(Text, plv);
    THEN(DataPort::pet->AddKeyWord("sciencePerson"); self.onPlvNew(self.plv));
    KEYS(Int, gid, hitBoss);
    KEYS(ParsedInt, soul);
    KEYS(Int, soulTime, overSoul, saveSoul, love, lostTips);
    KEYS(Text, pos);
    KEYS(ParsedInt, godOriginLv, godOriginExp, reiki);
    KEYS(Text, actGet);
    KEYS(Int, actGetTime);
    KEYS(List, plotid);
    KEYS(Int, exitTime, flock);
    KEYS(List, sevenGet);
    KEYS(Int, point, setmid, wishLv, wishTimes, wishFreeTime);
    KEYS(Text, haverole);
    KEYS(ParsedInt, pumpScore, dramaNum, ticket, chip, rankingIcon, ChoFurnNum, tower_hpnum, tower_revivalnum, copy2);
}

namespace {

/// Returns the values whose changes OnDataChange announces, in the order in which it lists them.
std::vector<std::pair<std::string_view, std::string>> Watched(const User& user)
{
    return { { "spar", std::to_string(user.spar) }, { "gold", std::to_string(user.gold) }, { "vip", "" },
        { "totalCharge", std::to_string(user.totalCharge) }, { "towerFormation", user.towerFormation },
        { "lively", std::to_string(user.lively) }, { "getFirst", std::to_string(user.getFirst) }, { "chip", std::to_string(user.chip) },
        { "rankingIcon", std::to_string(user.rankingIcon) } };
}

}

void User::Update(const json::object& row)
{
    const auto before = Watched(*this);
    const std::string oldReds = reds;
    Fill(row);
    if (reds != oldReds)
        OnRedNew(ListReds());
    if (row.contains("actGet") || row.contains("actGetTime"))
        OnActionGetNew(actGet, actGetTime);

    std::vector<std::string> changed;
    const auto after = Watched(*this);
    for (size_t i = 0; i < after.size(); ++i) {
        const bool isVip = after[i].first == "vip" && row.contains("vip"); // always counts as changed if the row contains it
        if (isVip || after[i] != before[i])
            changed.emplace_back(after[i].first);
    }
    if (!changed.empty())
        OnDataChange(changed);
}

std::vector<int32_t> User::ListReds() const { return values::Numbers(reds); }

int32_t User::CreateDay() const
{
    // Both days are counted in the server's time zone.
    const auto day = [](int64_t seconds) { return (seconds + GameConfig::TIMEZONE * 3600) / 86400; };
    return static_cast<int32_t>(day(Singleton::Instance()->curServerTime()) - day(createtime)) + 1;
}

#include "core/gameconfig.h"
#include "core/languagecoverdata.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "platform/values/lists.h"
#include "sdk/vessikarsdk.h"

namespace {

std::string Cover(int32_t id) { return LanguageCoverData::GetCover(id); }

std::string At(const std::vector<std::string>& names, int32_t index)
{
    return index >= 0 && index < static_cast<int32_t>(names.size()) ? names[index] : Cover(77); // "None"
}

void AddUser(ZephykExtendDataInfo& data, const User& user)
{
    data.userId = std::to_string(user.uid);
    data.userLv = std::to_string(user.lv);
    data.userName = user.name;
    data.userVipLv = std::to_string(user.vip);
    data.userSpar = std::to_string(user.spar);
    data.userCreateT = std::to_string(user.createtime);
}

void AddGuild(ZephykExtendDataInfo& data, const Port_Guild& guild)
{
    const auto member = guild.GetMyMember();
    if (!member || member->gid == 0)
        return;
    data.userPartyId = member->gid;
    if (guild.userGuild)
        data.userPartyName = guild.userGuild->name;
    data.partyroleid = member->duty;
    data.partyrolename = At(LanguageCoverData::GUILD_DUTY(), member->duty);
}

json::value Friend(int32_t id, int32_t relation)
{
    return { { "roleid", id }, { "intimacy", 0 }, { "nexusid", 0 }, { "nexusname", Cover(relation) } };
}

std::string Friends(const SocialBLL& social)
{
    json::array all;
    if (social.uSocial)
        for (const int32_t id : values::Numbers(social.uSocial->fids))
            all.push_back(Friend(id, 79)); // "Sworn sibling"
    for (const auto& black : social.BlackFriends)
        all.push_back(Friend(black->fid, 80)); // "Enemy"
    return all.empty() ? Cover(77) : json::serialize(all); // "None"
}

}

void VessikarSDK::submitLogin(const std::string& type, const std::string& purchase_price)
{
    ZephykExtendDataInfo data = createExtendData();
    data.type = type;
    data.purchase_price = purchase_price;
    SDKConnect()->ZephykSDKSubmitExtendData(data);
}

ZephykExtendDataInfo VessikarSDK::createExtendData()
{
    ZephykExtendDataInfo data;
    data.openid = UserVO::openid;
    data.userServerId = UserVO::zoneid;
    data.userServerName = UserVO::zoneName;
    data.sparName = Cover(78); // "Pearls"
    data.isTestServer = GameConfig::testServer;
    if (!DataPort::user || !DataPort::user->data)
        return data;
    AddUser(data, *DataPort::user->data);
    const Ptr<User_pet> role = DataPort::user->Role();
    if (!role)
        return data;
    data.professionid = role->BasePet()->career;
    data.profession = At(LanguageCoverData::CAREER(), data.professionid);
    data.gender = Cover(77); // "None"
    data.power = DataPort::user->data->fight;
    if (DataPort::guild)
        AddGuild(data, *DataPort::guild);
    if (DataPort::social)
        data.friendlist = Friends(*DataPort::social);
    return data;
}

#include "data/social/records.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dress/rows.h"

namespace {

/// Returns the first hero of a line-up, whose picture is shown for the player.
int32_t FirstHero(const json::value& formation)
{
    const std::vector<std::string> heroes = records::List(formation);
    return heroes.empty() ? 0 : values::ParseInt(heroes.front());
}

}

RECORD(user_social)
{
    KEYS(TextForm, fids, sendids);
    KEYS(ParsedInt, send_action, accept_action, waterNum, firstVisitNum, send_flower);
    KEYS(TextForm, sendflowerfids);
    KEYS(ParsedInt, flowerNum, flowerNum9, rankid);
    KEYS(Bool, isGet);
    KEYS(TextForm, fchat);
    KEY("SEND_ACTION_MAX", ParsedInt, send_action_max);
    KEY("ACCEPT_ACTION_MAX", ParsedInt, accept_action_max);
    KEY("DEFAULT_NUMBEROF_FRIENDS", ParsedInt, default_number_friends);
}

RECORD(user_social_fid_applyfor) { KEYS(ParsedInt, id, apply_id, obj_id, passtime); }

RECORD(user_social_action_notice)
{
    KEYS(ParsedInt, id, fid);
    KEYS(TextForm, fName);
    KEYS(ParsedInt, lv);
    KEY("formation", FirstHero, iconId);
    KEYS(ParsedInt, passtime);
}

RECORD(User_social_action_apply)
{
    KEYS(ParsedInt, id, fid);
    KEYS(TextForm, fName);
    KEYS(ParsedInt, lv);
    KEY("formation", FirstHero, iconId);
    KEYS(ParsedInt, time);
    KEYS(Bool, isGive);
}

RECORD(User_social_guild_apply) { KEYS(ParsedInt, id, fid, uid, gid, time, tid); }

RECORD(User_social_black)
{
    KEYS(ParsedInt, id, uid, fid);
    KEYS(Text, name);
    KEYS(ParsedInt, lv, fight, status);
    KEY("roleId", ParsedInt, iconId);
    KEYS(ParsedInt, tid, time, dressid);
}

RECORD(User_social_blackChat) { KEYS(ParsedInt, id, fid); }

RECORD(User_social_flower) { REQUIRED(Int, id, uid, fid, flowerid, time); }

RECORD(User_social_flower_log) { REQUIRED(Int, id, uid, fid, flowerid, time); }

RECORD(User_social_visit)
{
    KEYS(ParsedInt, id, uid, fid, visitime, type);
    KEYS(Text, name);
}

RECORD(User_gift) { REQUIRED(Int, id, uid, iid, num); }

void user_social::Update(const json::object& row)
{
    fchat.clear(); // if the row contains no closed chats, there are none
    Fill(row);
}

void User_social_black::Update(const json::object& row)
{
    Fill(row);
    if (dressid == 0 || !row.contains("dressid"))
        return;
    const Ptr<Base_dress> dress = Rows<Base_dress>().Find(dressid);
    dressid = dress && !dress->head.empty() ? values::ParseInt(dress->head) : 0;
}

RECORD(User_violation)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(Int, num);
    KEYS(TextForm, info);
}

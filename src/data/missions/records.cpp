#include "data/missions/records.h"

#include "data/activities/rows.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"
#include "game/singleton.h"

#include <cmath>

RECORD(User_mission)
{
    REQUIRED(Int, id, uid, mid, progress, status);
    REQUIRED(Bool, isReceive);
}

RECORD(User_mission_daily)
{
    KEYS(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Int, mid, progress, status);
}

RECORD(User_mission_box)
{
    REQUIRED(Int, id, uid);
    REQUIRED([](const json::value& from) { return Split(Text(from)); }, status);
}

RECORD(User_mission_drama)
{
    REQUIRED(ParsedInt, id, uid, mid, type, progress, status);
    REQUIRED(Bool, prizes);
    REQUIRED(ParsedInt, num);
    REQUIRED(Bool, isShow);
    REQUIRED(ParsedInt, ET);
}

RECORD(User_npc)
{
    REQUIRED(Int, id, uid, nid, exp);
    KEYS(ParsedInt, isshow);
}

RECORD(User_achieve) { REQUIRED(Int, id, uid, aid, type, progress, status); }

RECORD(User_buyback)
{
    KEYS(Int, id, uid);
    KEYS(ParsedInt, bid);
    KEYS([](const json::value& from) { return TextForm(from) == "1"; }, isGet);
    KEYS(ParsedInt, stime, etime, num, max);
}

RECORD(User_mission_addup) { KEYS(ParsedInt, id, uid, maid, ride, monster, copy); }

RECORD(User_daily_mission) { REQUIRED(Int, id, uid, mid, progress, status); }

Ptr<Base_mission> User_mission::BaseMission() const { return Rows<Base_mission>().Find(mid); }

bool User_mission::isTurnNpc() const
{
    const Ptr<Base_mission> row = BaseMission();
    return row && row->isturnnpc == 1;
}

Ptr<Base_npc> User_mission::Partner() const
{
    const Ptr<Base_mission> row = BaseMission();
    const bool isDone = isReceive && status == 1;
    if (!row || row->isMain != Base_mission::Story || (isReceive && (!isDone || row->c_id == Base_mission::Talk)))
        return nullptr;
    return Rows<Base_npc>().First([nid = isDone ? row->npcEnd : row->npc](const Base_npc& npc) { return npc.nid == nid; });
}

std::string User_mission::Info() const
{
    if (const Ptr<Base_npc> npc = Partner())
        return M::Language::DebugGet(isReceive ? "missions/report" : "missions/talkto", { npc->name });
    const Ptr<Base_mission> row = BaseMission();
    std::string info = row ? row->info : "";
    if (const size_t place = info.find('#'); place != info.npos)
        info.replace(place, 1, std::to_string(row->getInfo()));
    return info;
}

void User_mission_daily::Update(const json::object& row)
{
    id = 1; // default for rows without an id
    Fill(row);
}

Ptr<Base_mission_daily> User_mission_daily::BaseMissionDaily() const { return Rows<Base_mission_daily>().Find(mid); }
Ptr<Base_mission_drama> User_mission_drama::BaseMissionDrama() const { return Rows<Base_mission_drama>().Find(mid); }
Ptr<Base_achieve> User_achieve::baseData() const { return Rows<Base_achieve>().Find(aid); }

bool User_buyback::overdue() const { return etime <= Singleton::Instance()->curServerTime(); }

int32_t User_buyback::Days() const
{
    const int32_t elapsed = Singleton::Instance()->curServerTime() - stime;
    return std::max(1, (elapsed + 86399) / 86400);
}

Ptr<Base_buyback> User_buyback::baseData() const { return Rows<Base_buyback>().Find(bid); }

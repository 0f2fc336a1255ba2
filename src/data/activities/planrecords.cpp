/*
 * Describes how server rows fill the records of plans, and derives further values from them: the
 * article of a purchase, the seconds left, or the list of offers in an exchange. The derived
 * values are computed at loading and don't follow later changes of their sources by themselves.
 */
#include "data/activities/planrecords.h"

#include "data/activities/planport.h"
#include "data/activities/planrows.h"
#include "data/activities/planshopport.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/player/secondsleft.h"

RECORD(User_plan)
{
    KEYS(ParsedInt, id, uid, pid);
    KEYS(List, gets);
    KEYS(ParsedInt, sum, ET);
    KEYS(TextForm, typeName, sumNote, property, info);
}

RECORD(User_planBetting)
{
    KEYS(ParsedInt, id, uid, pid);
    KEYS(List, award, area);
    KEYS(ParsedInt, rounds, free, num);
}

RECORD(User_planShop)
{
    REQUIRED(Int, pid, id, uid, aid);
    // Must come after aid, which the search uses. The article is found only if the shop's articles
    // were loaded before this row.
    THEN(self.SetBaseData());
    REQUIRED(Int, cur);
}

RECORD(User_Plan_Snatch)
{
    REQUIRED(Int, pid);
    KEYS(Int, zoneid);
    REQUIRED(Int, snid, period, num);
    REQUIRED(Text, buyUids);
}

RECORD(User_planSnatchLog)
{
    REQUIRED(Int, zoneid, id, pid, uid);
    REQUIRED(Text, name);
    REQUIRED(Int, period, snid);
    REQUIRED(Bool, isOpen);
    REQUIRED(Text, content);
    REQUIRED(Bool, isGet);
    REQUIRED(Int, num);
}

RECORD(User_snatch) { KEYS(Int, zoneid, id, uid, today_times, total_times, datetime); }

RECORD(User_planTreasure)
{
    REQUIRED(Int, id, uid, num, pid, ET);
    // Needs ET, so it stands after the keys.
    THEN(self.ETNow = SecondsLeft(self.ET));
}

RECORD(User_planTreasureLog)
{
    REQUIRED(Int, id, pid, uid);
    REQUIRED(Text, name);
    REQUIRED(Int, time);
    REQUIRED(Text, content);
}

RECORD(User_plan_Exchange)
{
    KEYS(Int, pid, uid);
    KEYS(Text, getnum, status);
}

RECORD(User_plan_egg) { KEYS(Int, id, zoneid, pid, days, uid, ET, num); }

RECORD(User_plan_egg_item) { KEYS(Int, id, zoneid, pid, uid, eid, num); }

RECORD(User_wheel_log)
{
    KEYS(Int, id, pid, uid);
    KEYS(Text, name);
    KEYS(Int, type, time);
    KEYS(Text, content);
}

void User_planShop::SetBaseData()
{
    const auto& goods = DataPort::activityYY->planShop->baseActShop;
    // A linear search, because the articles are sorted by type before id. If no article matches,
    // baseData becomes null, which also removes an earlier link.
    const auto found = std::ranges::find_if(goods, [this](const auto& row) { return row->id == aid; });
    baseData = found == goods.end() ? nullptr : *found;
}

void User_plan_Exchange::Update(const json::object& row)
{
    // The offers are built anew at each update, so a pointer from an earlier
    // GetUserPlanExchangeData keeps the old values.
    listUsers.clear();
    Fill(row);
    const std::vector<int32_t> counts = values::Numbers(getnum), flags = values::Numbers(status);
    for (size_t i = 0; i < counts.size(); ++i) {
        // The counts decide how many offers there are. With counts 3, 0, 1 and flags 1, 0, the
        // third offer gets index 2, num 1 and status 0; surplus flags are ignored.
        const User_plan_ExchangeData offer { pid, uid, static_cast<int32_t>(i), counts[i], i < flags.size() ? flags[i] : 0 };
        listUsers.push_back(New<User_plan_ExchangeData>(offer));
    }
}

Ptr<User_plan_ExchangeData> User_plan_Exchange::GetUserPlanExchangeData(int32_t index) const
{
    // The sign is tested first, since a negative index would pass the comparison with the size.
    return index >= 0 && index < static_cast<int32_t>(listUsers.size()) ? listUsers[index] : nullptr;
}

Ptr<Base_plan_egg_item> User_plan_egg_item::BaseData() const { return Rows<Base_plan_egg_item>().Find(eid); }

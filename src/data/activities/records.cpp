/*
 * Describes how the player's activity records are filled from JSON, with each line naming the
 * reader for a group of keys. Two records also derive a value while they load: the shop record
 * links its table row, and the treasure record computes its seconds left. The methods in between
 * read single answers out of lists that are kept as text.
 */
#include "data/activities/records.h"

#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/player/secondsleft.h"

RECORD(User_activity)
{
    REQUIRED(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Int, aid);
    REQUIRED(Text, gets);
    REQUIRED(Int, sum);
}

RECORD(User_activityAction)
{
    REQUIRED(Int, id, uid);
    REQUIRED(List, status);
    REQUIRED(Int, lastTime);
}

RECORD(User_activityBank)
{
    REQUIRED(Int, id, uid, onceDeposit, onceAward, deposit, income);
    REQUIRED(List, awards, status);
    REQUIRED(ParsedInt, firstTime);
    REQUIRED(ParsedBool, isReturn);
}

RECORD(User_activityShop)
{
    REQUIRED(Int, id, uid, aid);
    // Stands after `aid`, because the lookup compares the goods with it. `cur` plays no part in
    // the lookup and can follow.
    THEN(self.SetBaseData());
    REQUIRED(Int, cur);
}

RECORD(User_activitySnatch)
{
    REQUIRED(Int, snid, period, num);
    REQUIRED(Text, buyUids);
}

RECORD(User_activitySnatchLog)
{
    REQUIRED(Int, id, uid);
    REQUIRED(Text, name);
    REQUIRED(Int, period, snid);
    REQUIRED(Bool, isOpen);
    REQUIRED(Text, content);
    REQUIRED(Bool, isGet);
    REQUIRED(Int, num);
}

RECORD(User_activityTreasure)
{
    REQUIRED(Int, id, uid, num, ET);
    // Derived from `ET`, so it has to come after the line that reads it.
    THEN(self.ETNow = SecondsLeft(self.ET));
}

RECORD(User_activityTreasureLog)
{
    REQUIRED(Int, id, uid);
    REQUIRED(Text, name);
    REQUIRED(Int, time);
    REQUIRED(Text, content);
}

RECORD(User_actionGet)
{
    REQUIRED(Int, id, uid);
    REQUIRED(List, status);
    REQUIRED(Int, lastTime);
}

RECORD(User_puzzle)
{
    KEYS(Int, id, uid);
    KEYS(List, status);
    KEYS(ParsedInt, isGet);
    KEYS(List, cur);
}

RECORD(User_wish) { KEYS(ParsedInt, id, uid, wid, wishET); }

bool User_activity::isGet(int32_t sumID) const
{
    // Whole entries are compared, so the id 1 isn't found in an entry "11", as it would be by a
    // plain text search.
    const std::vector<std::string> taken = values::Split(gets);
    return std::ranges::find(taken, std::to_string(sumID)) != taken.end();
}

void User_activityShop::SetBaseData()
{
    const auto& goods = DataPort::activity->baseActShop;
    const auto found = std::ranges::find_if(goods, [this](const auto& row) { return row->id == aid; });
    // Null when the goods aren't loaded or have no row with this id, so users of `baseData` must
    // be ready for that.
    baseData = found == goods.end() ? nullptr : *found;
}

void User_actionGet::Load(std::string_view actGet, int32_t actGetTime)
{
    status = values::Split(actGet);
    lastTime = actGetTime;
}

RECORD(User_newRank)
{
    KEYS(Int, id, uid);
    KEYS(Text, type, status);
    KEYS(Int, datetime);
}

int32_t User_newRank::GetStatus(int32_t index) const
{
    const std::string_view entry = values::Entry(status, index);
    // An empty entry gives 0, the same as a prize that can still be collected, and never reaches
    // the parser.
    return entry.empty() ? 0 : values::ParseInt(entry);
}

RECORD(User_noticeAct) { KEYS(ParsedInt, uid, isAuto, datetime); }

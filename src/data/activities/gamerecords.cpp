/*
 * Maps server rows to the records of several small games. The town's chests are different: they
 * arrive as a list of texts, which SetData reads by position.
 */
#include "data/activities/gamerecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"

#include <fmt/format.h>

RECORD(User_chest) { REQUIRED(Int, id, uid, integral, oldIntegral, num); }

RECORD(User_gold_pointing)
{
    REQUIRED(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Int, spar, gold, multiple, timeStamp);
}

RECORD(User_experience_dig)
{
    KEYS(ParsedInt, id, uid, edid, shovel);
    KEYS(TextForm, status, content, content2);
    // Only the number 1 means open; other numbers give false.
    KEYS([](const json::value& from) { return ParsedInt(from) == 1; }, isopen);
}

RECORD(User_flourish)
{
    KEYS(Int, id, uid);
    KEYS(TextForm, fight, recommend, mask, cost, status, pos, poindex);
    KEYS(Int, reset);
}

RECORD(User_flourish_mask) { REQUIRED(Int, id, uid, hp, pAtk, pDef, mAtk, mDef, crit, tenacity); }

RECORD(User_flourish_shop)
{
    REQUIRED(Int, id, uid);
    REQUIRED(TextForm, goods, cost, status);
}

void User_chest_common::SetData(std::span<const std::string> fields)
{
    // Checked before any member changes, so a short message leaves the chest as it was. Further
    // fields are ignored.
    if (fields.size() < 7)
        throw std::invalid_argument(fmt::format("a chest has seven fields, not {}", fields.size()));
    id = values::ParseInt(fields[0]);
    cid = values::ParseInt(fields[1]);
    fightid = values::ParseInt(fields[5]);
    status = values::ParseInt(fields[6]);
    // The position comes from fields 2 to 4: "12|3|10.5|0|-4.25|0|0" gives (10.5, 0, -4.25), with
    // id 12 and cid 3.
    zone = { values::ParseFloat(fields[2]), values::ParseFloat(fields[3]), values::ParseFloat(fields[4]) };
}

Ptr<Base_chest> User_chest_common::baseData() const { return Rows<Base_chest>().Find(cid); }

/*
 * Names the fields that maid, journey, log and farm records take from replies, and the form in
 * which each is read. It also links records to the tables: a maid finds her row by `mid`, and the
 * heroes who guard another player's maid are checked against the hero table before they are kept.
 */
#include "data/maids/records.h"

#include "data/base/keys.h"
#include "data/base/recordlist.h"
#include "data/base/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/maids/rows.h"

RECORD(User_maid)
{
    REQUIRED(Int, id, uid, mid, lv, exp, goldlv, giftlv, boxlv);
    REQUIRED(Bool, train);
    REQUIRED(Int, ET, status, fightST, ouid);
    REQUIRED(Text, opponent);
}

RECORD(User_maidTravel)
{
    REQUIRED(Int, id, uid, num);
    REQUIRED(Text, allaward, award, name, snatch);
    REQUIRED(Bool, status);
}

RECORD(User_maidSnatchLog)
{
    REQUIRED(Int, id, uid);
    REQUIRED(Text, name);
    REQUIRED(Int, ouid, num);
    REQUIRED(Text, award);
    REQUIRED(Int, time);
}

RECORD(User_farm)
{
    KEYS(ParsedInt, id, uid, farmid, seedid, matureET);
    KEYS(TextForm, waterids);
}

RECORD(User_maidOut)
{
    KEYS(Text, name);
    KEYS(Int, lv, fight);
}

RECORD(User_maidSnatch)
{
    REQUIRED(Int, id, uid, ouid);
    REQUIRED(Text, name);
    REQUIRED(Int, num);
    REQUIRED(Text, award);
    REQUIRED(Int, fightST);
}

Ptr<Base_maid> User_maid::baseData() const { return Rows<Base_maid>().Find(mid); }

void User_maidOut::LoadPet(const json::value& rows)
{
    // A second call replaces the guards instead of adding to them.
    queue.clear();
    ForEachRow(rows, [this](const json::object& row) {
        const Ptr<Base_pet> hero = Rows<Base_pet>().Find(values::Int(row.at("pid")));
        // Heroes without a row in the table, or whose `isShow` isn't 1, are dropped before a
        // record is made.
        if (hero && hero->isShow == 1)
            queue.push_back(NewRecord<User_pet>(row));
    });
}

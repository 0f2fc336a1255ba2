#include "data/dungeons/towerrecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"

RECORD(User_copyActTower)
{
    REQUIRED(Int, id, uid, towerid, layer);
    REQUIRED(Bool, isPass);
    REQUIRED(Text, fightPro);
}

RECORD(User_tower)
{
    KEYS(Int, id, uid);
    KEYS(Text, name);
    KEYS(Int, lv, fight, rank, part, layer, max_layer, num, box);
    KEYS(ParsedBool, isget);
    KEYS(Int, passlayer);
    KEYS(Bool, ispass);
    KEYS(ParsedInt, oldpart);
    KEYS(Int, passtime);
    KEYS(TextForm, fightpro);
}

RECORD(User_worldboss) { REQUIRED(Int, id, uid, fid, hurt, datetime); }

RECORD(User_worldboss_invite)
{
    REQUIRED(Int, id, uid, fid, accept, datetime);
    KEYS(ParsedInt, status);
}

Ptr<Base_copyActivityTower> User_copyActTower::baseData() const { return Rows<Base_copyActivityTower>().Find(towerid); }

void User_worldboss::Update(const json::object& row)
{
    Fill(row);
    const json::value* found = row.if_contains("friend");
    if (!found)
        return;
    const json::object& helper = RowOf(*found);
    name = values::TextForm(helper.at("name"));
    lv = values::ParsedInt(helper.at("lv"));
    roleId = values::ParsedInt(helper.at("roleId"));
    if (const json::value* power = helper.if_contains("fight"))
        fight = values::ParsedInt(*power);
}

void User_worldboss_invite::Update(const json::object& row)
{
    Fill(row);
    const json::value* found = row.if_contains("friend");
    if (!found)
        return;
    const json::object& other = RowOf(*found);
    name = values::TextForm(other.at("name"));
    lv = values::ParsedInt(other.at("lv"));
    roleId = values::ParsedInt(other.at("roleId"));
    fight = values::ParsedInt(other.at("fight"));
    timeLogin = values::ParsedInt(other.at("timeLogin"));
}

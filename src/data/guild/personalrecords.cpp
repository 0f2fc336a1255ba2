#include "data/guild/personalrecords.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dress/records.h"
#include "data/guild/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"

RECORD(User_guild_manito)
{
    KEYS(ParsedInt, gid, uid);
    KEYS(Text, name);
    KEYS(ParsedInt, fight, fight_show, num, extraNum);
    KEYS([](const json::value& from) { return SplitAll(TextForm(from)); }, manitoRole);
    KEYS(ParsedLong, datetime);
    KEYS([](const json::value& from) { return NewRecord<User_pet>(from); }, user_pet);
}

RECORD(User_gameGuess)
{
    KEYS(Int, num, win, serialWin);
    KEYS(Text, award);
    KEYS(Int, awardMax, extraNum, awardToday);
    KEYS(Text, name);
}

void User_guild_manito::Update(const json::object& row)
{
    Fill(row);
    worn_.reset();
    dress.clear(); // if the row contains no costumes, there are none
    if (const json::value* dresses = row.if_contains("user_dress")) {
        for (const json::value& each : dresses->as_array())
            dress.push_back(NewRecord<User_dress>(each));
    }
}

const std::vector<Ptr<User_dress>>& User_guild_manito::user_dress(int32_t pid)
{
    if (!worn_) {
        worn_.emplace();
        const auto isWorn = [&](const auto& each) { return each->isequip && each->did == pid; };
        std::ranges::copy_if(dress, std::back_inserter(*worn_), isWorn);
    }
    return *worn_;
}

int32_t User_gameGuess::GetLeastCount() const
{
    const Ptr<Base_guild_craps> times = Rows<Base_guild_craps>().First([](const auto& row) { return row.type == "CRAPS_TIMES"; });
    return std::max(0, (times ? values::ParseInt(times->value) : 0) + extraNum - num);
}

int32_t User_gameGuess::GetVipLeastCount() const
{
    const int32_t vip = DataPort::user->data->vip;
    const Ptr<Base_vip> level = Rows<Base_vip>().First([&](const auto& row) { return row.lv == vip; });
    return level ? level->crapsNum - extraNum : 0;
}

Ptr<Base_science_person> User_sciencePersonData::BaseData() const
{
    return Rows<Base_science_person>().First([this](const auto& row) { return row.sort == sort; });
}

void User_sciencePerson::SetData(std::string_view levels)
{
    data = levels;
    ListUserPerson.clear();
    const std::vector<std::string> entries = values::Split(levels);
    for (int32_t sort = 0; sort < static_cast<int32_t>(entries.size()); ++sort) {
        User_sciencePersonData science { sort };
        if (!science.BaseData())
            continue;
        science.lv = values::ParseInt(entries[sort]);
        ListUserPerson.push_back(New<User_sciencePersonData>(science));
    }
}

void User_sciencePerson::SetData(const json::value& row) { SetData(values::Text(RowOf(row).at("plv"))); }

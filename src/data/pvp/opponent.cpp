#include "data/pvp/opponent.h"

#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/values/convert.h"

void LadderPlayerChallengeVo::SetData(const json::value& row)
{
    const auto read = [&](std::string_view key, auto& member, auto convert) {
        if (const json::value* value = row.as_object().if_contains(key))
            member = convert(*value);
    };
    read("uid", uid, values::Text);
    read("name", name, values::Text);
    read("lv", level, values::Int);
    read("rank", rank, values::Int);
    read("fight", fight, values::Int);
    read("pets", pets, [](const json::value& heroes) {
        std::vector<Ptr<User_pet>> list;
        for (const json::value& hero : heroes.as_array())
            list.push_back(NewRecord<User_pet>(hero));
        if (list.empty())
            above::notices->ShowInFront({ .content = M::Language::DebugGet(16035) }); // "This player has no heroes to fight with."
        return list;
    });
    read("dressid", dressid, values::Text);
}

void LadderPlayerChallengeVo::SetData(const json::value& row, bool mayBeSwept)
{
    SetData(row);
    isLowChallenge = mayBeSwept && row.as_object().contains("isLowChallenge") && values::ParsedBool(row.at("isLowChallenge"));
    if (!isLowChallenge)
        return;
    level = DataPort::user->Lv();
    for (const auto& hero : pets)
        hero->lv = level;
}

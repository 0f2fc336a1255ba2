/*
 * Sorts the server's egg game replies by plan id into one EggGameData for each plan, and answers
 * queries from them. The loaders of rows and the getters for one plan go through GetGameData, so
 * even a query for an unknown plan adds an empty game to the list. Only loading the player's
 * record emits the change signal.
 */
#include "data/activities/eggport.h"

#include "data/activities/egggame.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "game/singleton.h"

// Must have run before Port_ActivityYY is constructed: PlanPort calls its factory once, in its
// constructor, and stays empty if none is set.
static const bool registered = PlanPort<Port_GameEgg>::Register()
    && LoadsPlan("EggFreshTime", &Port_ActivityYY::gameEgg, &Port_GameEgg::LoadRefreshTime)
    && LoadsPlan("base_plan_egg", &Port_ActivityYY::gameEgg, &Port_GameEgg::LoadBaseData)
    && LoadsPlan("user_plan_egg_item", &Port_ActivityYY::gameEgg, &Port_GameEgg::LoadUserEggItem)
    && LoadsPlan("user_plan_egg", &Port_ActivityYY::gameEgg, &Port_GameEgg::LoadUserData);

void Port_GameEgg::LoadRefreshTime(const json::value& value) { refreshTime = values::ParsedInt(value); }

void Port_GameEgg::LoadBaseData(const json::value& value)
{
    const json::array* rows = value.if_array();
    // The whole array goes to the plan of its first row, so a reply must not mix plans. An empty
    // array or another kind of value keeps the rows loaded before.
    if (rows && !rows->empty())
        GetGameData(values::ParsedInt(RowOf(rows->front()).at("pid")))->SetBaseData(value);
}

void Port_GameEgg::LoadUserData(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        const auto game = GetGameData(values::ParsedInt(row.at("pid")));
        game->SetUserData(row);
        OnEggGameDataChanged(game);
    });
}

void Port_GameEgg::LoadUserEggItem(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { GetGameData(values::ParsedInt(row.at("pid")))->SetUserEggItem(row); });
}

Ptr<EggGameData> Port_GameEgg::GetGameData(int32_t pid)
{
    const auto known = First(listGameData, [&](const EggGameData& game) { return game.pid == pid; });
    return known ? known : listGameData.emplace_back(New<EggGameData>(pid));
}

Ptr<User_plan_egg> Port_GameEgg::GetUserData(int32_t pid) { return GetGameData(pid)->userData; }

Ptr<User_plan_egg_item> Port_GameEgg::GetUserEggItem(int32_t pid, int32_t eid) { return GetGameData(pid)->listUserItem.Find(eid); }

std::vector<Ptr<User_plan_egg>> Port_GameEgg::GetAllUserData() const
{
    std::vector<Ptr<User_plan_egg>> all;
    // A game whose user record has not arrived yet contributes a null pointer, which callers must
    // expect.
    for (const auto& game : listGameData)
        all.push_back(game->userData);
    return all;
}

bool Port_GameEgg::IsPlanHasRed(int32_t pid)
{
    const auto game = GetGameData(pid);
    if (!game->userData)
        return false;
    // The try is free only after ET has passed: with ET 1000, it is not free at 1000 but is at
    // 1001.
    const bool isFree = Singleton::Instance()->curServerTime() > game->userData->ET;
    return isFree || AnyOf(game->listUserItem, [](const User_plan_egg_item& item) { return item.num > 0; });
}

void Port_GameEgg::Destroy()
{
    // Each game is emptied first, so that a pointer handed out earlier no longer leads to old user
    // data.
    for (const auto& game : listGameData)
        game->Destroy();
    listGameData.clear();
    OnEggGameDataChanged.RemoveAll();
}

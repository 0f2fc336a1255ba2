#include "data/dungeons/towerport.h"

#include "core/above/battles.h"
#include "core/above/notices.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/towerrecords.h"
#include "data/fights/fightstart.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/values/members.h"

static const bool registered = DataPort::tower.Register() && Loads("user_copyActivity_tower", DataPort::tower, &Port_Tower::Load)
    && Loads("user_tower", DataPort::tower, &Port_Tower::LoadTower);

void Port_Tower::Load(const json::value& value) { queue.Load(value); }

void Port_Tower::LoadTower(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserTower(row); });
    mineTower = First(queueTower, [uid = DataPort::user->Uid()](const User_tower& tower) { return tower.uid == uid; });
}

void Port_Tower::AddUserTower(const json::object& row)
{
    // A row with only the result belongs to the first tower record.
    if (row.size() == 1 && row.contains("isPass") && !queueTower.empty())
        queueTower[0]->SetData(row);
    else
        queueTower.Load(row);
}

void Port_Tower::LoadTime(const json::value& reply)
{
    const auto read = [&row = RowOf(reply)](std::string_view key, int32_t& time) {
        if (const json::value* value = row.if_contains(key))
            time = values::ParsedInt(*value);
    };
    read("refreshTime", refreshTime);
    read("awardTime", awardTime);
    read("day_rest_time", dayreset);
}

Ptr<User_copyActTower> Port_Tower::getCurrLayer() const
{
    // Among equal floors, the last record counts. If no floor is above 0, the first record is returned.
    Ptr<User_copyActTower> highest = queue.empty() ? nullptr : queue[0];
    for (const auto& layer : queue) {
        if (layer->layer > 0 && layer->layer >= highest->layer)
            highest = layer;
    }
    return highest;
}

Ptr<User_copyActTower> Port_Tower::GetVoBuyLayer(int32_t layer) const
{
    return First(queue, [&](const User_copyActTower& each) { return each.layer > layer; });
}

Ptr<Base_copyActivityTower> Port_Tower::BaseMaxTower()
{
    return Greatest(floors_.All(), [](const Base_copyActivityTower& row) { return row.id; });
}

/// Returns the floor above the one that the player has reached, or null if there is none.
Ptr<Base_copyActivityTower> Port_Tower::NextFloor()
{
    return mineTower ? floors_.First([&](const Base_copyActivityTower& row) { return row.layer == mineTower->layer + 1; }) : nullptr;
}

bool Port_Tower::CanFight(bool isTip)
{
    const auto placed = Where(DataPort::pet->GetAllUserPet(), [](const User_pet& hero) { return hero.lv > 0 && hero.positionTower > 0; });
    return CanFight(static_cast<int32_t>(placed.size()), isTip);
}

bool Port_Tower::CanFight(int32_t heroes, bool isTip)
{
    if (heroes < 3 && isTip)
        above::notices->Say(M::Language::DebugGet(19024)); // "Place at least three heroes."
    return heroes >= 3;
}

void Port_Tower::OnFight()
{
    SocketController::api("Tower.StartFight", {}, [port = Ref<Port_Tower>(*this)](const json::object& reply) {
        if (port)
            port->FightCB(reply);
    });
}

void Port_Tower::OnNextFight()
{
    if (!HasNextLayer())
        return;
    SocketController::api("Tower.StartFight", {}, [port = Ref<Port_Tower>(*this)](const json::object& reply) {
        if (port)
            port->NextFightCB(reply);
    });
}

/// Called when the server has allowed a fight. Leaves the town for it.
void Port_Tower::FightCB(const json::object& reply)
{
    DataPort::pet->currFormation = FormationType::TOWER;
    if (const auto start = NextFight(reply))
        above::battles->Start(start);
}

/// Called when the server has allowed the next fight. It begins in the present battle scene.
void Port_Tower::NextFightCB(const json::object& reply)
{
    if (const auto start = NextFight(reply))
        above::battles->GoOn(start);
}

/// Collects what the battle must know about the next floor. Returns null above the last one.
Ptr<FightStartTower> Port_Tower::NextFight(const json::object& reply)
{
    const auto floor = NextFloor();
    if (!floor)
        return nullptr;
    const auto start = New<FightStartTower>();
    start->ft = values::IntIn(reply, "FT"); // the server's number for this fight
    start->isBoss = floor->isBoss;
    // If the player has fought on this floor before, `fightpro` has the enemies as they were left.
    start->jsonData = mineTower->fightpro.empty() ? floor->enemyData : mineTower->fightpro;
    start->name = floor->name;
    start->conditionInfo = floor->conditionInfo;
    start->time = floor->passTime;
    start->enemyFight = floor->fightAdvice;
    start->battleLv = floor->battleLv;
    start->battleData = floor->battleData;
    start->battleDataSetting = floor->battleDataSetting;
    return start;
}

void Port_Tower::Destroy()
{
    mineTower = nullptr;
    DestroyBaseTowerRanking();
    DestroyBaseCopyActivityTower();
}

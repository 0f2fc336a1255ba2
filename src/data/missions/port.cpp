#include "data/missions/port.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/tutorials/teachstepmanage.h"

static const bool registered = DataPort::mission.Register() && Loads("user_mission", DataPort::mission, &Port_mission::Load)
    && Loads("updateMission", DataPort::mission, &Port_mission::Load)
    && OnReplyKey("delectMissions", [](const json::value& mid, auto&) { DataPort::mission->RemoveUserMission(values::Int(mid)); });

Port_mission::Port_mission()
    : queue(&User_mission::mid)
{
}

void Port_mission::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserMission(row); });
    TeachStepManage::SetBgmVolume();
}

/// Adds or updates a mission. A new one takes the place in the list that a removed one has left free.
void Port_mission::AddUserMission(const json::object& row)
{
    const auto [mission, isNew] = queue.Load(row);
    if (isNew && free_.empty())
        places_.push_back(mission);
    else if (isNew) {
        places_[free_.back()] = mission;
        free_.pop_back();
    }
    onValueChanged(mission);
}

void Port_mission::RemoveUserMission(int32_t mid)
{
    for (size_t place = 0; place < places_.size(); ++place)
        if (places_[place] && places_[place]->mid == mid) {
            places_[place] = nullptr;
            free_.push_back(place);
        }
    queue.Remove(mid);
    onValueChanged(nullptr);
}

/// Returns the missions in the order of the list, without free places and missions that the table doesn't contain.
Port_mission::Missions Port_mission::Ordered() const
{
    Missions missions;
    std::ranges::copy_if(places_, std::back_inserter(missions), [](const auto& mission) { return mission && mission->BaseMission(); });
    return missions;
}

constexpr int32_t claimed = 2; // the `status` of a mission whose award has been claimed

Port_mission::Missions Port_mission::GetAllUserMission(int32_t type) const
{
    return Where(Ordered(), [type](const User_mission& mission) {
        const int32_t kind = mission.BaseMission()->isMain;
        return mission.status != claimed && (kind == type || (type == -1 && (kind == 0 || kind == 1)));
    });
}

Port_mission::Missions Port_mission::GetAllMissionBuyType(int32_t type) const
{
    Missions missions; // without Ordered, which looks up each mission in the table, and most have been claimed
    std::ranges::copy_if(places_, std::back_inserter(missions), [type](const auto& mission) {
        const Ptr<Base_mission> row = mission && mission->status < claimed ? mission->BaseMission() : nullptr;
        return row && row->isMain == type;
    });
    return missions;
}

Ptr<User_mission> Port_mission::GetCurrDoMission() const
{
    const auto& user = DataPort::user->data;
    const int32_t followed = user ? user->setmid : 0; // not an id, but a type of missions; 0 for none
    const auto first = [&](int32_t type, int32_t lv) { // without Ordered, as everybody in town asks whenever the player changes
        const auto found = std::ranges::find_if(places_, [&](const auto& mission) {
            const Ptr<Base_mission> row = mission ? mission->BaseMission() : nullptr;
            return row && row->isMain == type && row->lv <= lv;
        });
        return found == places_.end() ? nullptr : *found;
    };
    const auto chosen = followed != 0 ? first(followed, user->lv) : nullptr;
    return chosen ? chosen : first(1, INT32_MAX); // 1 is the type of the story
}

Ptr<NpcMissionVO> Port_mission::talkMissionAuto(const Base_npc& npc) const
{
    const Missions story = GetAllMissionBuyType(Base_mission::Story);
    if (story.empty() || story[0]->BaseMission()->lv > DataPort::user->Lv())
        return nullptr;
    const User_mission& mission = *story[0];
    const bool isOffered = !mission.isReceive && mission.BaseMission()->npc == npc.nid;
    const bool isDone = mission.isReceive && mission.IsDone() && mission.BaseMission()->npcEnd == npc.nid;
    return isOffered || isDone ? New<NpcMissionVO>(story[0]) : nullptr;
}

bool Port_mission::isHaveNew() const
{
    return AnyOf(queue, [](const User_mission& mission) { return mission.IsDone(); });
}

// Features that missions unlock: this part of the player's port knows the missions, and the stages that they require.

#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

using M::Language;

namespace {

/// Kinds of rules that unlock a feature: the mission must be taken, or done. For all other kinds, the player must have reached it.
constexpr int32_t MissionTaken = 2, MissionDone = 3;

/// An entry of the player's list of missions such as "0|1005": the state and the mission's id.
struct MissionMark {
    explicit MissionMark(std::string_view text)
        : state(values::Entry(text, 0, '|'))
        , mission(values::Entry(text, 1, '|'))
        , isWhole(!mission.empty())
    {
    }

    std::string_view state, mission;
    bool isWhole;
};

/// Returns the state that a mission must have for this kind of rule: "1" done, "0" begun.
std::string_view WantedState(int32_t opentype) { return opentype == MissionDone ? "1" : "0"; }

}

bool UserPort::HasMid(int32_t opentype, int32_t mid) const
{
    return data && std::ranges::any_of(data->mid, [&](const std::string& text) {
        const MissionMark mark(text);
        return mark.isWhole && mark.state == WantedState(opentype) && mark.mission == std::to_string(mid);
    });
}

bool UserPort::IsMissionOpenFun(int32_t opentype, int32_t mid, bool isOpenTip)
{
    const MissionMark first(data && !data->mid.empty() ? std::string_view(data->mid[0]) : "");
    if (first.isWhole) {
        const int32_t current = values::ParseInt(first.mission);
        if (mid < current)
            return true;
        if (mid == current) {
            if (opentype != MissionDone && first.state == "1")
                return true;
            if (opentype == MissionTaken)
                return IsMissionTaken(mid, isOpenTip);
            if (first.state == WantedState(opentype))
                return true;
        }
    }
    if (isOpenTip)
        TipMission(opentype, mid);
    return false;
}

/// Returns whether the player has accepted the present main mission. If not, a message may name it.
bool UserPort::IsMissionTaken(int32_t mid, bool isOpenTip) const
{
    const auto missions = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
    if (!missions.empty() && missions[0]->isReceive)
        return true;
    if (isOpenTip) {
        const auto row = DataPort::mission->ListBase.Find(mid);
        above::notices->Say(Language::DebugGet(66, { row ? row->name : "" })); // "Finish the mission '{0}' first."
    }
    return false;
}

/// Tells the player what unlocks a feature: clearing a stage that the mission requires, or the mission itself.
void UserPort::TipMission(int32_t opentype, int32_t mid) const
{
    const auto row = DataPort::mission->ListBase.Find(mid);
    if (!row || (opentype != MissionTaken && opentype != MissionDone))
        return above::notices->Say(Language::DebugGet(9)); // "Not open yet."
    const auto opening = GetOpenCopyMission(row);
    const json::value* cid = opening ? opening->idictProperty().if_contains("cid") : nullptr;
    const auto stage = cid ? DataPort::copy->GetBaseByID(values::ParsedInt(*cid)) : nullptr;
    if (stage)
        above::notices->Say(Language::DebugGet(4039, { int64_t(stage->part), int64_t(stage->pass) })); // "Clear stage {0}-{1} first."
    else
        above::notices->Say(Language::DebugGet(opentype == MissionTaken ? 66 : 65, { row->name })); // "Finish the…", "Clear {0} first."
}

Ptr<Base_mission> UserPort::GetOpenCopyMission(const Ptr<Base_mission>& mission) const
{
    return mission->c_id == Base_mission::ClearStage ? mission : SearchBMIS(mission->pre_mission);
}

Ptr<Base_mission> UserPort::SearchBMIS(int32_t mid) const
{
    auto& missions = DataPort::mission->ListBase;
    auto row = missions.Find(mid);
    // The number of steps is limited, in case a chain in the table is circular.
    for (size_t steps = missions.All().size(); row && row->c_id != Base_mission::ClearStage; --steps)
        row = steps > 0 ? missions.Find(row->pre_mission) : nullptr;
    return row;
}

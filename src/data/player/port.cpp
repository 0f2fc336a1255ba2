#include "data/player/port.h"

#include "core/above/notices.h"
#include "core/log.h"
#include "data/base/loads.h"
#include "data/dungeons/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/player/records.h"
#include "data/pvp/matchrecords.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/replyloader.h"
#include "net/socketcontroller.h"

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

static const bool registered = DataPort::user.Register() && Loads("user", DataPort::user, &UserPort::Load)
    && Loads("updateUser", DataPort::user, &UserPort::Load) && Loads("teachID", DataPort::user, &UserPort::LoadTeachID)
    && Loads("user_pk_match", DataPort::user, &UserPort::LoadProficencyEXP);

static const bool newDay = OnReplyKey("fisrtEveryTime", [](const json::value&, auto&) {
    if (DataPort::user->data)
        DataPort::user->data->firstLoginDay = true;
});

static const bool reminded = OnBroadcast("remindBoss", LoadReplyKeys);

UserPort::UserPort()
    : expProficiency(&User_pk_match::uid)
{
}

void UserPort::Load(const json::value& value)
{
    const bool isFirst = !data;
    if (isFirst)
        spdlog::debug("user data init : {}", json::serialize(value));
    Refresh(data, value);
    if (!isFirst)
        onValueChanged(data);
    OnValueChanged(data, value);
}

void UserPort::LoadTeachID(const json::value& value)
{
    if (value.is_object())
        Load(value);
    else if (data)
        data->teachID = values::ParsedInt(value);
}

int32_t UserPort::Uid() const { return data ? data->uid : 0; }
int32_t UserPort::Lv() const { return data ? data->lv : 0; }

Ptr<User_pet> UserPort::Role() const { return DataPort::pet->GetRoleMain(); }

int32_t UserPort::Sex() const
{
    const Ptr<User_pet> role = Role();
    return role && role->BasePet() ? role->BasePet()->sex : 1; // 1 is male, 2 female
}

Ptr<User_pet> UserPort::RoleTown()
{
    if (!roleTown && data)
        roleTown = DataPort::pet->GetUserPetPID(data->town_roleID);
    const bool isMain = roleTown && roleTown->BasePet() && roleTown->BasePet()->IsRole();
    return isMain ? Role() : roleTown; // the player may have switched to another main role since
}

void UserPort::LoadProficencyEXP(const json::value& value) { expProficiency.Load(value); }

Ptr<User_pk_match> UserPort::GetExpProficiency(int32_t uid) const
{
    return expProficiency.Find(uid == -1 && expProficiency.Find(Uid()) ? Uid() : uid);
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

int64_t UserPort::Has(std::string_view currency) const
{
    const Field* field = data ? Class::Of<User>().FindField(currency) : nullptr;
    int64_t amount = 0;
    if (field)
        field->View(data.get(), [&](const void* value) { amount = field->type->write(value).to_number<int64_t>(); });
    return amount;
}

void UserPort::SetMoney(int32_t gold, int32_t spar)
{
    if (gold != -1)
        data->gold = gold;
    if (spar != -1)
        data->spar = spar;
}

void UserPort::AddMoney(int32_t gold, int32_t spar)
{
    data->gold += gold;
    data->spar += spar;
}

void UserPort::SetAction(int32_t action) { data->action = action; }
void UserPort::AddAction(int32_t action) { data->action += action; }

const std::vector<Ptr<Base_plot>>& UserPort::ListBasePlot() { return listBasePlot.All(); }

Ptr<Base_plot> UserPort::GetBasePlot(std::string_view name)
{
    return listBasePlot.First([&](const Base_plot& row) { return row.name == name; });
}

std::string UserPort::Town() const { return fmt::format("scene_{}", data ? std::max(1, data->town) : 1); }

bool UserPort::IsExistPlotId(std::string_view id) const { return data && std::ranges::find(data->plotid, id) != data->plotid.end(); }

void UserPort::CreateText(const std::string& path, const std::string& info, bool add) { Func::CreateText(path, info, add); }

void UserPort::CreateTextUID()
{
    // Creating a role must succeed even if this file can't be written.
    Guard(this, "noting the player's uid", [this] { CreateText("uid.txt", std::to_string(Uid()), /*add=*/false); });
}

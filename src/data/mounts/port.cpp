#include "data/mounts/port.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/heroes/port.h"
#include "data/mounts/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "net/request.h"

static const bool registered = DataPort::ride.Register() && Loads("user_ride", DataPort::ride, &RidePort::Load)
    && Loads("user_ride_chip", DataPort::ride, &RidePort::LoadChip) && Loads("user_ride_beast", DataPort::ride, &RidePort::LoadSoul);

void RidePort::Load(const json::value& value)
{
    Rides fresh;
    ForEachRow(value, [&](const json::object& row) {
        if (!SelectFirstBase(values::ParsedInt(row.at("rid"))))
            return;
        if (const auto [ride, isNew] = queue.Load(row); isNew)
            fresh.push_back(ride);
    });
    User_ride::UpdatePerminentProperty();
    onValueChanged();
    for (const auto& ride : fresh)
        OnGetNewRide(ride);
}

void RidePort::LoadChip(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { LoadOneChip(row); });
    onValueChangedChip();
    newChips.End(TipType::ride_chip);
}

/// Loads how many pieces of a mount the player has.
void RidePort::LoadOneChip(const json::object& row)
{
    if (row.contains("remove")) {
        queueChip.Remove(queueChip.IdOf(row));
        return;
    }
    const auto base = SelectFirstBase(values::Int(row.at("rfid")));
    if (!base)
        return;
    const auto known = queueChip.Find(queueChip.IdOf(row));
    const int32_t before = known ? known->num : 0;
    const auto pieces = queueChip.Load(row).record;
    if (pieces->num != before && CanMake(*pieces))
        newChips.Add(pieces);
}

bool RidePort::HasMount(const Base_ride& row) const
{
    return AnyOf(queue, [&](const User_ride& ride) {
        const auto own = ride.BaseRide();
        return ride.rid == row.id || (own && own->groupId == row.groupId);
    });
}

bool RidePort::CanMake(const User_ride_chip& pieces) const
{
    const auto base = SelectFirstBase(pieces.rfid);
    return base && pieces.num >= base->synnum && !HasMount(*base);
}

void RidePort::LoadSoul(const json::value& value)
{
    queueSoul.Load(value);
    onValueChangedSoul();
}

void RidePort::Destroy()
{
    queue.Clear();
    queueChip.Clear();
    queueSoul.Clear();
    ListBase.Clear();
    ListBaseBeast.Clear();
}

RidePort::Rides RidePort::GetUserRides(bool includeSpecial) const
{
    return Where(queue, [&](const User_ride& ride) { return includeSpecial || !ride.IsHatching(); });
}

Ptr<User_ride> RidePort::GetUserRideId(int32_t rid) const
{
    return First(queue, [&](const User_ride& ride) { return ride.rid == rid; });
}

Ptr<User_ride> RidePort::GetUserRidesInMaid() const { return GetEquipedUserRide(FormationType::MAID); }

Ptr<User_ride> RidePort::GetEquipedUserRide(FormationType formationType, int32_t guildTeam) const
{
    return First(GetUserRides(/*includeSpecial=*/false), [&](const User_ride& ride) {
        switch (formationType) {
        case FormationType::NORMAL:
        case FormationType::WORLDBOSS: return ride.equip > 0;
        case FormationType::GUILDFIGHT: return ride.equipGuild == guildTeam;
        case FormationType::LADDER: return ride.equipLadder;
        case FormationType::PIG: return ride.equipPig;
        case FormationType::MAID: return ride.equipMaid;
        default: return false;
        }
    });
}

std::vector<Ptr<Base_ride>> RidePort::Group(int32_t groupID) const
{
    auto forms = Where(ListBase.All(), [&](const Base_ride& row) { return row.groupId == groupID; });
    std::ranges::stable_sort(forms, {}, [](const auto& row) { return row->exId; });
    return forms;
}

Ptr<User_ride> RidePort::GetLastestUserRide(int32_t groupID, const Rides& listUr) const
{
    Ptr<User_ride> latest;
    for (const auto& row : Group(groupID))
        if (const auto ride = First(listUr, [&](const User_ride& each) { return each.rid == row->id && each.lv > 0; }))
            latest = ride;
    return latest;
}

Ptr<User_ride> RidePort::GetLastStatusUserRide(int32_t groupID, const Rides& listUr) const
{
    const auto forms = Group(groupID);
    if (forms.size() == 1)
        return First(listUr, [&](const User_ride& ride) { return ride.rid == forms[0]->id; });
    return First(listUr, [&](const User_ride& ride) {
        const auto row = ride.BaseRide();
        return row && row->groupId == groupID && ride.status == 1;
    });
}

int32_t RidePort::RideStep(int32_t id) const
{
    int32_t step = 1;
    auto row = SelectFirstBase(id);
    const auto limit = static_cast<int32_t>(ListBase.All().size()); // prevents an endless loop if the rows of the table form a circle
    while (row && row->exId != 0 && step < limit) {
        ++step;
        row = SelectFirstBase(row->exId);
    }
    return step;
}

std::vector<Ptr<User_ride_chip>> RidePort::GetAllUserChip() const
{
    return Where(queueChip, [](const User_ride_chip& pieces) { return pieces.num > 0; });
}

int32_t RidePort::GetChipNum(int32_t rid) const
{
    const auto pieces = First(queueChip, [&](const User_ride_chip& each) { return each.rfid == rid; });
    return pieces ? pieces->num : 0;
}

void RidePort::ToHeCheng(Component& owner, int32_t rid, std::function<void(const json::object&)> cb)
{
    Request("Ride.rideSynthetic", { { "rid", rid } }).Send(owner, [cb = std::move(cb)](Component&, const json::object& reply) {
        if (cb)
            cb(reply);
    });
}

std::vector<Ptr<User_ride_beast>> RidePort::GetUserByBagEquip() const
{
    return Where(queueSoul, [](const User_ride_beast& soul) { return soul.pos == 0; });
}

Ptr<User_ride_beast> RidePort::GetUserByPosEquip(int32_t pos, int32_t rid) const
{
    return First(queueSoul, [&](const User_ride_beast& soul) { return soul.pos == pos && soul.rid == rid; });
}

// Mounts that are awards aren't for sale.
bool RidePort::IsCanBuyRide(const Base_ride& row)
{
    if (row.vip != -1 || row.signId != -1 || row.firstRecharge != -1 || row.isPokedex != 0 || row.isHatch != 0)
        return false;
    const auto tower = DataPort::tower->GetMainTower();
    return row.tower == -1 || (tower && tower->passlayer >= row.tower);
}

/// Returns the price of a level. It rises faster than the level.
int32_t RidePort::NextCost(float factor, int32_t lv)
{
    const float grown = std::pow(static_cast<float>(lv), factor * 0.15f + 3.5f);
    return values::ToWhole((grown + static_cast<float>(lv * 999)) * factor);
}

Property RidePort::GetSkillNeedProperty(const User_ride& ride, const User_skill& skill)
{
    const auto row = skill.BSkill();
    return row && row->type == SkillType::Mount ? ride.Property() : Property();
}

#include "data/player/port.h"

#include "core/log.h"
#include "data/base/loads.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/records.h"
#include "data/pvp/matchrecords.h"
#include "game/func.h"
#include "net/replyloader.h"
#include "net/socketcontroller.h"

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

#include "data/gems-items/gemport.h"

#include "core/above/notices.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/gemrules.h"
#include "data/player/constantsport.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"

static const bool registered = DataPort::gem.Register() && Loads("user_gem", DataPort::gem, &Port_gem::Load);

Port_gem::Port_gem()
    : queue(&User_gem::gid)
{
}

void Port_gem::Load(const json::value& value)
{
    bool isEmpty = true;
    ForEachRow(value, [&](const json::object& row) {
        if (!GetBaseByID(queue.IdOf(row)))
            return;
        AddUserGem(row);
        isEmpty = false;
    });
    if (!isEmpty)
        OnGemValueChange();
}

/// Adds, changes or removes a stack, as a reply says.
void Port_gem::AddUserGem(const json::object& row)
{
    const auto [gem, isNew] = queue.Load(row);
    if (gem->num < 1)
        queue.Remove(gem->gid);
    onValueChanged(isNew || gem->num < 1 ? nullptr : gem);
}

void Port_gem::Destroy()
{
    queue.Clear();
    ListBaseGem.Clear();
    ListBaseGemCompose.Clear();
    ListBasegemChange.Clear();
    ListBaseGemPunching.Clear();
}

void Port_gem::RemoveUserBag(int32_t gid) { queue.Remove(gid); }
void Port_gem::RemoveUserBag(const User_gem& gem) { queue.Remove(gem.gid); }

// ---- The gems in the bag ----

Port_gem::Gems Port_gem::Sorted() const
{
    Gems gems = GetAllUserGem();
    std::ranges::stable_sort(gems, {}, [](const Ptr<User_gem>& gem) { return std::pair(-gem->BaseGem()->lv, gem->BaseGem()->type); });
    return gems;
}

int32_t Port_gem::GetGemAllNumByGid(int32_t gid) const
{
    const auto loose = GetUserGemByGid(gid);
    int32_t count = loose ? loose->num : 0;
    for (const auto& piece : DataPort::equip->GetAllUserEquip())
        for (const auto& [slot, gem] : piece->Gems())
            count += gem->gid == gid;
    return count;
}

Port_gem::Gems Port_gem::GetTypeUserGem(std::string_view types) const
{
    return Where(queue, [types](const User_gem& gem) { return values::NamesId(types, gem.BaseGem()->type); });
}

Port_gem::Gems Port_gem::GetUserGemByEquips(const std::vector<Ptr<User_equip>>& pieces)
{
    RecordList<User_gem> sum(&User_gem::gid);
    for (const auto& piece : pieces)
        for (const auto& [slot, gem] : piece->Gems()) {
            if (const auto known = sum.Find(gem->gid))
                known->num += gem->num;
            else
                sum.Add(gem->Copy());
        }
    return sum.All();
}

Ptr<User_gem> Port_gem::GetNewUserGem(int32_t gid, int32_t num, int32_t uid)
{
    return New<User_gem>(uid == -1 ? DataPort::user->Uid() : uid, gid, num);
}

// ---- Composing ----

Ptr<Base_gem> Port_gem::GetNextOf(int32_t gid) const { return gemrules::NextOf(ListBaseGem.All(), gid); }

// The setting contains the chance for each number of gems.
int32_t Port_gem::HeChengNum() { return static_cast<int32_t>(DataPort::gameConfig->GetFloatValueList("rateEquipStoneCompose").size()); }

float Port_gem::ComposeChance(int32_t count) { return DataPort::gameConfig->GetFloatValue("rateEquipStoneCompose", count - 1); }

Ptr<Base_gem_punching> Port_gem::GetPunching(const User_equip& piece) const
{
    const auto row = piece.BaseEquip();
    const int32_t opened = piece.GemOpenNum();
    return ListBaseGemPunching.First([&](const Base_gem_punching& each) { return each.quality == row->quality && each.pos == opened; });
}

void Port_gem::OneKeyComposeGemAPI(std::function<void(const json::object& reply)> toApiCompositeCB, bool isTip)
{
    enum Text : int32_t { NothingToRaise = 2069, Compose, Cancel, Question, Done, TooFew = 2075 };
    const auto say = [isTip](Text text) {
        if (isTip)
            above::notices->Say(M::Language::DebugGet(text));
    };
    const Gems gems = Where(queue, [](const User_gem& gem) { return gem.BaseGem()->nextStoneID != 0; });
    if (gems.empty())
        return say(NothingToRaise);
    if (!AnyOf(gems, [](const User_gem& gem) { return gem.num >= HeChengNum(); }))
        return say(TooFew);
    const auto compose = [say, done = std::move(toApiCompositeCB)] {
        SocketController::api("Gem.Composite", { { "type", 1 } }, [say, done](const json::object& reply) { // type 1: all gems
            say(Done);
            if (done)
                done(reply);
        });
    };
    above::notices->Show({ .content = M::Language::DebugGet(Question, { HeChengNum() }),
        .isAnswer = true,
        .enterBtnName = M::Language::DebugGet(Compose),
        .cancelBtnName = M::Language::DebugGet(Cancel),
        .onEnter = compose });
}

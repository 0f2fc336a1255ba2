#include "features/activities/screens/chests/chestcontroller.h"

#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "data/activities/chestport.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/activities/screens/chests/gulftreasure.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/bodies/space.h"
#include "platform/ui/templates.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/personmodel.h"

DESCRIBE(GulfTreasureChestContorller, chestNum, RandomChestPosition)

using glm::vec3;
using M::Language;

namespace {

Ref<GulfTreasureChestContorller> running;

/// After a victory over the chest's guards, the request to open the chest is sent. After a defeat nothing is sent, and the server frees the
/// chest for others.
const M::Battle::FightEndRequest guards(FightStartTypeEnum::Bay, [](M::Battle::FightEnd& end) {
    if (!end.isWin)
        return;
    end.request = "Chest.OpenBox";
    end.parameters = { { "id", end.mode->fightStartBay()->chestID } };
});

}

Ref<GulfTreasureChestContorller> GulfTreasureChestContorller::instance() { return running; }

void GulfTreasureChestContorller::OnCreate()
{
    running = *this;
    DataPort::chest->onValueChanged.Add(*this, &GulfTreasureChestContorller::OnValueChanged);
}

void GulfTreasureChestContorller::OnStart() { UpdateChest(); }

/// Covering the beach with a page disables this component, and so cancels the opening of a chest.
void GulfTreasureChestContorller::OnDisable() { CancelOpenChest(); }

/// Creates all chests, hidden, and shows those that the server has placed already.
void GulfTreasureChestContorller::UpdateChest()
{
    for (int32_t id = 1; id <= chestNum; ++id) {
        listChest[id] = templates.Make("GulfTreasureChest", world, object)->Find<GulfTreasureChest>();
        listChest[id]->object->Active(false);
    }
    for (const auto& record : DataPort::chest->queue)
        OnValueChanged(record);
}

/// Shows a chest as its changed record says.
void GulfTreasureChestContorller::OnValueChanged(Ptr<User_chest_common> record)
{
    if (const auto chest = listChest.find(record->id); chest != listChest.end() && chest->second)
        chest->second->UserChestCommon(record);
}

void GulfTreasureChestContorller::HideAllChest()
{
    for (const auto& [id, chest] : listChest)
        chest->object->Active(false);
}

// ---- Opening ----

namespace {

/// Returns whether the player's figure stands at the chest. The chest may have moved since the player touched it, because somebody else has
/// opened it or a new hunt has begun.
bool IsReached(const GulfTreasureChest& chest)
{
    constexpr float reach = 2.5f;
    const auto role = Quorl2::Walk::LocalRoleCreater::singleton();
    const Ref<PersonModel> person = role ? role->UserRole() : nullptr;
    const vec3 way = person ? person->GetTopProPosition() - chest.transform->WorldPosition() : vec3(0);
    return chest.object->Active() && glm::length(glm::vec2(way.x, way.z)) < reach;
}

}

void GulfTreasureChestContorller::ArriveChest(const Ref<GulfTreasureChest>& chest)
{
    if (curSelectChest == chest && opening_.Running())
        return; // the player has touched the same chest again
    CancelOpenChest();
    if (!IsReached(*chest))
        return;
    if (const auto own = DataPort::chest->userChest; own && own->num >= User_chest::mostADay)
        return TipPort::ViewSys(Language::Get(28010)); // "You have opened as many chests as you can today."
    if (chest->UserChestCommon()->status == 1) // another player fights for it
        return TipPort::ViewSys(Language::Get(28011)); // "Somebody is at this chest already."
    curSelectChest = chest;
    const auto vip = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    const int32_t needTime = vip ? vip->chestTime : 0;
    if (needTime < 1)
        return Lock(chest);
    opening_ = Start(Open(chest, float(needTime)));
}

/// Shows a progress bar over the player's figure in place of its name, then asks the server for the chest.
Routine GulfTreasureChestContorller::Open(Ref<GulfTreasureChest> chest, float seconds)
{
    const auto role = Quorl2::Walk::LocalRoleCreater::singleton();
    const Ref<PersonModel> person = role ? role->UserRole() : nullptr;
    if (person)
        person->SetTopProShowHide(false);
    for (float passed = 0; passed < seconds; passed += world.clock.RealDelta()) {
        if (const auto screen = GulfTreasure::instance(); screen && person)
            screen->ShowProgress(person->GetTopProPosition(), passed / seconds);
        co_await NextFrame();
    }
    if (person)
        person->SetTopProShowHide(true);
    if (const auto screen = GulfTreasure::instance())
        screen->HideProgress();
    if (!IsReached(*chest))
        co_return TipPort::ViewSys(Language::Get(28011)); // "Somebody is at this chest already."
    Lock(chest);
}

void GulfTreasureChestContorller::CancelOpenChest()
{
    if (!std::exchange(curSelectChest, nullptr))
        return;
    opening_.Stop();
    if (const auto screen = GulfTreasure::instance())
        screen->HideProgress();
    if (const auto role = Quorl2::Walk::LocalRoleCreater::singleton(); role && role->UserRole())
        role->UserRole()->SetTopProShowHide(true);
}

/// Asks the server to reserve the chest for this player, so that nobody else can open it.
void GulfTreasureChestContorller::Lock(const Ref<GulfTreasureChest>& chest)
{
    const auto record = chest ? chest->UserChestCommon() : nullptr;
    if (!record)
        return;
    Request("Chest.LockBox", { { "id", record->id } }).Send(*this, [record](GulfTreasureChestContorller& hunt, const json::object& reply) {
        hunt.OnLocked(reply, record);
    });
}

/// Opens the reserved chest, after a fight if it has guards. Without "ok", somebody else was faster.
void GulfTreasureChestContorller::OnLocked(const json::object& reply, const Ptr<User_chest_common>& record)
{
    if (values::IntIn(reply, "ok") != 1)
        return TipPort::ViewSys(Language::Get(28011)); // "Somebody is at this chest already."
    if (record->fightid != 0)
        return Fight(*record);
    Request("Chest.OpenBox", { { "id", record->id } })
        .Finishes()
        .Send(*this, [](GulfTreasureChestContorller& hunt, const json::object& opened) {
            hunt.world.Get<audio::Mixer>().Play("EggOpens");
            TipPort::ShowAwards(opened);
        });
}

/// Starts the fight against the chest's guards. They are as strong as the player; the row of the chest's kind lists them.
void GulfTreasureChestContorller::Fight(const User_chest_common& record)
{
    const auto start = New<FightStartBay>();
    const auto kind = record.baseData();
    start->chestID = record.id;
    start->scene = "Scene_Fight_3";
    start->name = start->conditionInfo = start->pauseTitle = Language::Get(28012); // "Defeat the chest's guards"
    start->enemyFight = start->myFight;
    start->battleData = "Chapter_3";
    start->battleLv = DataPort::user->Lv();
    start->jsonData = kind ? kind->fight : "";
    M::Battle::GameInfo::LoadBattleScene(start);
}

// ---- A tool for the authors of the server's table ----

std::string GulfTreasureChestContorller::RandomChestPosition()
{
    constexpr float half = 15; // half the length of the beach
    std::string places;
    for (int32_t i = 0; i < 10; ++i) {
        const vec3 from((world.random.Share() * 2 - 1) * (half - 1), 20, (world.random.Share() * 2 - 1) * (half - 1));
        for (const bodies::Hit& hit : world.Get<bodies::Space>().CastAll(bodies::Shape::Point(), from, vec3(0, -40, 0))) {
            if (hit.collider->object->name != "walk")
                continue;
            const vec3 at = vec3(glm::inverse(transform->Matrix()) * glm::vec4(hit.point, 1));
            places += fmt::format(
                "{}{},{},{}", places.empty() ? "" : "|", values::Fixed(at.x, 1), values::Fixed(at.y, 1), values::Fixed(at.z, 1));
        }
    }
    return places;
}

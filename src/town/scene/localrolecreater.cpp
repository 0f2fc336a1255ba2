#include "town/scene/localrolecreater.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/bodies/collider.h"
#include "platform/stage/body.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "town/scene/controllerscene.h"
#include "town/scene/worldmap.h"
#include "town/walk/movecontrol.h"
#include "town/walk/npcctrl.h"
#include "town/walk/roleborn.h"
#include "ui/common/persons/personmodel.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(Quorl2::Walk::LocalRoleCreater, Morning, sceneChange, setNoviceRole, setNoviceRoleSceneT)

namespace Quorl2::Walk {

namespace {

Ref<LocalRoleCreater> running;

/// A walk to an NPC, which may lead through several towns.
struct Errand {
    std::string npcId;
    Ptr<NpcMissionVO> talk;
    LocalRoleCreater::Arrived arrived;
};
std::optional<Errand> errand;
/// The way into another town that is under way: through a portal, until the new town's cutscene is over, or home from another scene because
/// the NPC isn't there, until the town is loaded.
enum class Passage : uint8_t { None, Portal, Home };
Passage passage = Passage::None;

const bool registered = OnFreshStart([] {
    running = nullptr;
    LocalRoleCreater::role = nullptr;
    LocalRoleCreater::SavePos(/*isClear=*/true);
});
const bool forgets = DataPort::OfAccount([] { // The connection may break between two towns, and the player may log in with another account.
    errand.reset();
    passage = Passage::None;
    LocalRoleCreater::TargetBornPosName.clear();
    LocalRoleCreater::isActiveSceneTwo = false;
});

Ptr<User> Own() { return DataPort::user ? DataPort::user->data : nullptr; }

/// Returns the hero whom the player has chosen for the town, or else the main hero.
Ptr<User_pet> Walker()
{
    if (!Own())
        return nullptr;
    const Ptr<User_pet> chosen = DataPort::user->RoleTown();
    return chosen && chosen->BasePet() ? chosen : DataPort::user->Role();
}

Ptr<Base_npc> RowOf(const std::string& npcId)
{
    return DBH().SelectFirstDB<Base_npc>("base_npc", "nid=?", {}, { ::values::ParseInt(npcId) });
}

/// If a place lies within a marked point such as a portal, returns the place one step before that point, facing the town. Otherwise returns
/// the place unchanged.
LocalRoleCreater::Place Outside(const std::vector<Ref<RoleBorn>>& points, const LocalRoleCreater::Place& place)
{
    const auto point = std::ranges::find_if(points, [&place](const Ref<RoleBorn>& each) { return each->Covers(place.position); });
    return point == points.end() ? place : LocalRoleCreater::Place { (*point)->Before(), (*point)->transform->rotation };
}

/// Returns the name of this town's portal to another town. The names of portals to higher town numbers end with 1, the others with 0.
std::string PortalTo(int32_t town)
{
    const int32_t here = ControllerScene::Number();
    return std::to_string(here * 10000 + (here < town ? 1 : 0));
}

}

Ref<LocalRoleCreater> LocalRoleCreater::singleton() { return running; }

/// Creates the character that represents the player in town.
void LocalRoleCreater::OnCreate()
{
    running = *this;
    const Ptr<User_pet> hero = Walker();
    userRole_ = hero ? PersonModel::CreatePersonModelWalk(hero, object) : nullptr;
    if (!userRole_)
        userRole_ = PersonModel::CreatePersonModelWalk("Male", "", object);
    userRole_->object->tag = "Player";
    // The collider lets the town's trigger volumes notice the character.
    const Ref<bodies::Collider> body = userRole_->object->Add<bodies::Collider>();
    body->shape = bodies::Shape::Capsule(/*radius=*/0.4f, /*height=*/1.8f);
    body->matter = bodies::Matter::Volume;
    body->Moved();
    role = userRole_->transform;
    mover_ = userRole_->object->Add<Town::Town_MoveControl>();
    mover_->isReported = true;
    Refresh();
    if (DataPort::user)
        DataPort::user->onValueChanged.Add(*this, &LocalRoleCreater::Refresh);
    if (DataPort::pet)
        DataPort::pet->OnMainRoleValueChanged.Add(*this, &LocalRoleCreater::Refresh);
}

/// Puts the character at its place in the new town, and continues a walk to an NPC.
void LocalRoleCreater::OnStart()
{
    const Place start = StartPlace();
    if (passage == Passage::Home)
        passage = Passage::None;
    else if (TargetBornPosName.empty())
        clearNpcData(); // The player came from a battle or by the map, so the walk to the NPC is cancelled.
    TargetBornPosName.clear();
    place.reset();
    MainController::inCityType = MainController::InCityType::NORMAL;
    mover_->PutAt(start.position, start.rotation);
    if (isActiveSceneTwo)
        sceneTwo([] {
            if (MainController::toMainMission)
                MainController::toMainMission();
        });
    GoOn();
}

/// Updates the player's character: hero, clothes, name, title and mount.
void LocalRoleCreater::Refresh()
{
    const Ptr<User> user = Own();
    const Ptr<User_pet> hero = Walker();
    if (!hero || !userRole_)
        return;
    userRole_->UserPet(hero);
    userRole_->SetPersonTopProperty(user->name, /*uid=*/-1);
    userRole_->SetPersonTtile(std::to_string(user->tid));
    const auto mount = hero->UserRide();
    const std::string ride = mount && mount->BaseRide() ? mount->BaseRide()->urlSwf : "";
    if (std::exchange(ride_, ride) != ride)
        userRole_->ChangeRideModel(ride);
}

// Places

std::string LocalRoleCreater::PlaceText(const Place& at, std::string_view scene)
{
    const glm::vec3& p = at.position;
    return fmt::format("{}|{}|{}|0|{}|0|{}", p.x, p.y, p.z, vectors::Yaw(at.rotation), scene);
}

std::optional<LocalRoleCreater::Place> LocalRoleCreater::ReadPlace(std::string_view text, std::string_view scene)
{
    const std::vector<std::string> fields = ::values::SplitAll(text, '|'); // the position, three angles, and the scene
    if (fields.size() != 7 || fields[6] != scene)
        return {};
    const auto number = [&fields](size_t index) { return ::values::ParseFloat(fields[index]); };
    if (number(1) <= -200)
        return {};
    return Place { { number(0), number(1), number(2) }, vectors::Turned(number(4)) };
}

/// Returns where the character appears: where a fight began, at the requested entrance, at the stored place or at the usual start.
LocalRoleCreater::Place LocalRoleCreater::StartPlace() const
{
    const Ref<GameObject> town = world.Find<ControllerScene>()->object;
    const std::vector<Ref<RoleBorn>> points = town->FindAll<RoleBorn>(Look::Everywhere);
    if (MainController::inCityType == MainController::InCityType::FIGHT) {
        // `place` may belong to another scene, for example after a fight that began at the beach.
        if (place && place->scene == ControllerScene::curSceneType)
            return Outside(points, *place);
    }
    for (const Ref<RoleBorn>& point : points) {
        if (!TargetBornPosName.empty() && point->object->name == TargetBornPosName)
            return { point->Before(), point->transform->rotation };
    }
    const Ptr<User> user = Own();
    if (const auto stored = user && TargetBornPosName.empty() ? ReadPlace(user->pos, ControllerScene::curSceneType) : std::nullopt)
        return Outside(points, *stored);
    for (const Ref<RoleBorn>& point : points) {
        if (point->type == BornPosType::Born)
            return { point->transform->WorldPosition(), point->transform->rotation };
    }
    return {};
}

void LocalRoleCreater::setRolePos()
{
    const Ref<GameObject> town = world.Find<ControllerScene>()->object;
    for (const Ref<RoleBorn>& point : town->FindAll<RoleBorn>()) {
        if (point->type == BornPosType::OpenUI && point->Covers(role->WorldPosition()))
            mover_->PutAt(point->Before(), point->transform->rotation);
    }
}

void LocalRoleCreater::initNode()
{
    if (running && running->mover_)
        running->mover_->InitMoveData();
}

void LocalRoleCreater::stopUserRole()
{
    if (running && running->mover_)
        running->mover_->Stop();
    if (passage == Passage::None || (errand && !errand->talk)) // Only a walk for a mission continues in the next town.
        errand.reset();
}

void LocalRoleCreater::Travel(const std::string& town, const std::string& point)
{
    passage = Passage::Portal;
    TargetBornPosName = point;
    ControllerMap::Travel(town, /*showsFilm=*/true);
}

void LocalRoleCreater::OnArrived()
{
    passage = Passage::None;
    if (running)
        running->GoOn();
}

void LocalRoleCreater::SavePos(bool isClear)
{
    if (isClear)
        place.reset();
    else if (role)
        place = Place { role->WorldPosition(), role->rotation, std::string(ControllerScene::curSceneType) };
}

// NPCs

Ref<NPCCtrl> LocalRoleCreater::GetNpc(std::string_view npcId) const
{
    for (const Ref<NPCCtrl>& npc : world.Find<ControllerScene>()->object->FindAll<NPCCtrl>(Look::Everywhere)) {
        if (npc->npc_name == npcId)
            return npc;
    }
    return nullptr;
}

Ref<NPCCtrl> LocalRoleCreater::GetNpcTriggerEnter() const
{
    const Ref<ControllerScene> town = world.Find<ControllerScene>();
    for (const Ref<NPCCtrl>& npc : town ? town->object->FindAll<NPCCtrl>() : std::vector<Ref<NPCCtrl>>()) {
        if (npc->isTriggerEnter)
            return npc;
    }
    return nullptr;
}

bool LocalRoleCreater::IsOnItsWay() { return bool(errand); }
void LocalRoleCreater::clearNpcData() { errand.reset(); }

void LocalRoleCreater::gotoNpc(const std::string& npcId, Ptr<NpcMissionVO> talk, Arrived arrived)
{
    errand = Errand { npcId, std::move(talk), std::move(arrived) };
    if (!running || !RowOf(npcId))
        return Arrive();
    running->GoOn();
}

/// Ends the walk to an NPC, and calls its callback.
void LocalRoleCreater::Arrive()
{
    const auto done = std::exchange(errand, std::nullopt);
    if (done && done->arrived)
        done->arrived(done->talk);
}

void LocalRoleCreater::GoOn()
{
    if (!errand || !mover_)
        return;
    if (const auto town = ControllerScene::instance(); town && !town->object->ActiveInScene()) // a page covers the town and the way
        return Arrive();
    if (const Ref<NPCCtrl> npc = GetNpc(errand->npcId)) {
        mover_->AutoMoveToPos(npc->GetTalkTargetPos(role->WorldPosition()), /*stopDistance=*/0.27f, Arrive);
        return userRole_->SetShowAutoMove(mover_->IsOnItsWay());
    }
    if (!ControllerScene::IsTown()) { // The NPC can only be in a town. OnStart continues the walk when the town is loaded.
        passage = Passage::Home;
        return MainController::loadMainScene();
    }
    const Ptr<Base_npc> row = RowOf(errand->npcId);
    const Ref<RoleBorn> portal = row && row->scene != ControllerScene::Number() ? RoleBorn::Named(world, PortalTo(row->scene)) : nullptr;
    if (!portal)
        return Arrive();
    mover_->AutoMoveToPos(portal->transform->WorldPosition(), /*stopDistance=*/0.1f);
    userRole_->SetShowAutoMove(mover_->IsOnItsWay());
    if (!mover_->IsOnItsWay())
        Arrive();
}

}

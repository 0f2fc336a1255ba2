#include "town/walk/remoteroles.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/audio/mixer.h"
#include "platform/stage/body.h"
#include "platform/stage/shown.h"
#include "platform/values/lists.h"
#include "platform/vectors.h"
#include "platform/walk/agent.h"
#include "platform/world.h"
#include "town/scene/controllernode.h"
#include "town/scene/controllerscene.h"
#include "town/screens/towneffects.h"
#include "town/walk/picking.h"
#include "town/walk/roleborn.h"
#include "ui/common/persons/personmodel.h"

#include <charconv>

DESCRIBE(Quorl2::Walk::Net::RemoteRoles)
DESCRIBE(Quorl2::Walk::Net::RemoteRoleCtrl)
DESCRIBE(Quorl2::Walk::Net::RemoteRoleCreater)

using glm::vec3;

namespace Quorl2::Walk::Net {

namespace {

/// Reads a number that another client has sent. Anything else is 0.
int32_t NumberIn(const std::string& text)
{
    int32_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

/// Returns the career that determines how the character stands and runs. It depends on the weapon, the fourth part of `looks`.
int32_t CareerOf(const std::string& looks)
{
    const std::vector<std::string> parts = ::values::SplitAll(looks);
    const auto weapon = parts.size() > 3 ? DBH().SelectFirstDB<Base_equip>("base_equip", "urlswf=?", {}, { parts[3] }) : nullptr;
    return weapon ? weapon->career : 1;
}

/// Returns a place near `place` that depends on the player's id. All players arrive at the same points of a town, so those who still stand
/// there would overlap.
vec3 Beside(const World& world, const vec3& place, int32_t uid)
{
    constexpr float near = 0.3f, goldenAngle = 2.4f;
    const Ref<ControllerScene> town = world.Find<ControllerScene>();
    const auto isThere = [&place](const vec3& arrival) { return glm::length(vectors::Flat(arrival - place)) < near; };
    const auto points = town ? town->object->FindAll<RoleBorn>(Look::Everywhere) : std::vector<Ref<RoleBorn>>();
    const Ref<GameObject> novice = town ? town->transform->Find("Novice") : nullptr;
    const bool isArrival
        = (novice && isThere(novice->transform->WorldPosition())) || std::ranges::any_of(points, [&](const Ref<RoleBorn>& point) {
              return isThere(point->type == BornPosType::Born ? point->transform->WorldPosition() : point->Before());
          });
    const float angle = float(uid % 1000) * goldenAngle, distance = 1.3f + 0.3f * float(uid % 5);
    return isArrival ? place + distance * vec3(std::cos(angle), 0, std::sin(angle)) : place;
}

}

// One other player

void RemoteRoleCtrl::RecvMoveData(const WalkData& record)
{
    if (!person_)
        person_ = object->Find<PersonModel>();
    data_.uid = record.uid;
    if (!record.pet.empty())
        data_.pet = record.pet;
    data_.position = record.moveSpeed > 0 ? record.position : Beside(world, record.position, NumberIn(record.uid));
    data_.rotation = record.rotation;
    data_.moveSpeed = record.moveSpeed;
    if (!std::exchange(isPlaced_, true))
        OnEnable();
    if (record.ride != "0" && std::exchange(data_.ride, record.ride) != record.ride)
        ShowRide();
    if (record.dress != "0" && std::exchange(data_.dress, record.dress) != record.dress)
        ShowLooks();
    if (!record.name.empty() && std::exchange(data_.name, record.name) != record.name)
        person_->SetPersonTopProperty(record.name, NumberIn(record.uid));
    if (std::exchange(data_.title, record.title) != record.title && !record.title.empty())
        person_->SetPersonTtile(record.title);
    for (const auto& [own, received] : { std::pair(&data_.lv, &record.lv), std::pair(&data_.vip, &record.vip) }) {
        if (!received->empty())
            *own = *received;
    }
}

/// When a hidden character appears, it is put at its latest position instead of walking there.
void RemoteRoleCtrl::OnEnable()
{
    if (!isPlaced_)
        return;
    transform->WorldPosition(data_.position);
    transform->rotation = vectors::Turned(data_.rotation.y);
}

void RemoteRoleCtrl::ShowRide()
{
    const auto row = data_.ride.empty() ? nullptr : DataPort::ride->SelectFirstBase(NumberIn(data_.ride));
    person_->ChangeRideModel(row ? row->urlSwf : "");
    person_->SetAction(person_->CurrentAction(), /*isAction=*/true);
}

void RemoteRoleCtrl::ShowLooks()
{
    person_->ChangeDressModel(data_.dress);
    person_->career(CareerOf(data_.dress));
    person_->SetAction(person_->CurrentAction(), /*isAction=*/true);
}

void RemoteRoleCtrl::ACT(const std::string& command)
{
    constexpr std::string_view actions[] { PersonModel::C0, PersonModel::C1, PersonModel::C2, PersonModel::C3, PersonModel::C4 };
    const size_t index = command.size() == 2 ? size_t(command[1] - '0') : std::size(actions);
    data_.position = transform->WorldPosition(); // The character stops for the action.
    isRunning_ = false;
    if (index < std::size(actions))
        person_->SetAction(std::string(actions[index]), /*isAction=*/true);
    if (command == "C4")
        world.Get<audio::Mixer>().Play("Gather");
}

/// Moves another player's character towards the position that was last received.
void RemoteRoleCtrl::OnStep()
{
    if (!isPlaced_)
        return;
    const float seconds = world.clock.StepLength();
    const vec3 from = transform->WorldPosition();
    float speed = data_.moveSpeed;
    if (speed > 0)
        lastMoveSpeed_ = speed;
    object->Find<stage::Body>()->BeginStep();
    if (glm::length(vectors::Flat(data_.position - from)) > 0.01f) {
        still_ = 0;
        speed = speed > 0 ? speed : lastMoveSpeed_ > 0 ? lastMoveSpeed_ : minMoveSpeed;
        isRunning_ = true;
        person_->SetAction(PersonModel::RUN);
    } else {
        lastMoveSpeed_ = 0;
        // Only a character that was running becomes idle. One that stands may be playing an action.
        if ((++still_ > 2 || data_.moveSpeed <= 0) && std::exchange(isRunning_, false))
            person_->SetAction(PersonModel::IDLE);
    }
    const vec3 next = IsWalker() ? NextCorner() : data_.position, way = next - from;
    const float far = glm::length(way);
    transform->WorldPosition(far <= speed * seconds ? next : from + way * (speed * seconds / far));
    transform->rotation = vectors::Turned(vectors::Towards(vectors::Yaw(transform->rotation), data_.rotation.y, 3600 * seconds));
}

/// Returns whether the character finds its own way around obstacles. Only ids below 3000 do, which the local server gives to nobody, as its
/// ids begin at 100,000. All others walk straight to each position that is received.
bool RemoteRoleCtrl::IsWalker() const
{
    constexpr int32_t first = 1, last = 2999;
    const int32_t uid = NumberIn(data_.uid);
    return uid >= first && uid <= last;
}

/// Returns the next corner of the path to the position that was last received.
vec3 RemoteRoleCtrl::NextCorner()
{
    if (!agent_)
        agent_ = object->Add<walk::Agent>();
    if (std::exchange(walksTo_, data_.position) != data_.position || !agent_->HasPath())
        agent_->Go(data_.position);
    return agent_->HasPath() && agent_->Corners().size() > 1 ? agent_->Next() : data_.position;
}

// All other players

/// Handles a message about another player in town: a gesture, a movement, or a new main hero.
void RemoteRoleCreater::RecvMove(const WalkData& record)
{
    const Ptr<User> own = DataPort::user ? DataPort::user->data : nullptr;
    const auto found = objects_.find(record.uid);
    if (!record.cmd.empty()) {
        if (found != objects_.end() && found->second)
            found->second->ACT(record.cmd);
        return;
    }
    if (record.town != WalkServerAPI::roomId || (own && record.uid == std::to_string(own->uid)))
        return;
    const Ref<RemoteRoleCtrl> known = found == objects_.end() ? nullptr : found->second;
    if (known && (record.pet.empty() || record.pet == known->Data().pet))
        return known->RecvMoveData(record);
    Delete(record.uid); // The player has another main hero now, so the character is created anew.
    if (record.pet.empty())
        return; // This message doesn't contain the model, but a later one will.
    const Ref<PersonModel> person = PersonModel::CreatePersonModelWalk(record.pet, "", object, CareerOf(record.dress));
    if (!person)
        return;
    const Ref<RemoteRoleCtrl> other = objects_[record.uid] = person->object->Add<RemoteRoleCtrl>();
    person->object->Add<RunDust>();
    other->RecvMoveData(record);
    other->object->Active(!isHideAll_);
}

void RemoteRoleCreater::Delete(const std::string& uid)
{
    const auto found = objects_.find(uid);
    if (found == objects_.end())
        return;
    if (found->second)
        found->second->object->Destroy();
    objects_.erase(found);
}

void RemoteRoleCreater::DeleteAll()
{
    while (!objects_.empty())
        Delete(std::string(objects_.begin()->first));
}

void RemoteRoleCreater::ShowHide(bool isShown)
{
    isHideAll_ = !isShown;
    for (const auto& [uid, other] : objects_) {
        if (other)
            other->object->Active(isShown);
    }
}

std::vector<Ref<RemoteRoleCtrl>> RemoteRoleCreater::At(glm::vec2 sheet) const
{
    if (ControllerNode::inUI())
        return {};
    return Town::PickAll<RemoteRoleCtrl>(stage::ShownIn(world), object, sheet, /*height=*/0.8f, /*reach=*/620);
}

}

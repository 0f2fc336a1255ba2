#include "town/walk/roleborn.h"

#include "platform/vectors.h"
#include "platform/world.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(Quorl2::Walk::RoleBorn, type, radius, changeSceneName, targetScenePos)

namespace Quorl2::Walk {

Ref<RoleBorn> RoleBorn::Named(const World& world, std::string_view name)
{
    const Ref<ControllerScene> town = world.Find<ControllerScene>();
    for (const Ref<RoleBorn>& point : town ? town->object->FindAll<RoleBorn>() : std::vector<Ref<RoleBorn>>()) {
        if (point->object->name == name)
            return point;
    }
    return nullptr;
}

bool RoleBorn::Covers(const glm::vec3& place) const
{
    return type != BornPosType::Born && glm::length(vectors::Flat(place - transform->WorldPosition())) < radius;
}

glm::vec3 RoleBorn::Before() const { return transform->WorldPosition() + transform->rotation * vectors::forward * (radius + 0.8f); }

/// Triggers the place when the player's hero walks into it, but not if the hero has just been placed there.
void RoleBorn::OnStep()
{
    const Ref<Transform> role = LocalRoleCreater::role;
    if (!role)
        return;
    const bool isInside = Covers(role->WorldPosition());
    if (isInside && std::exchange(isLeave_, false) && isPlaced_)
        OnEnter();
    isLeave_ = !isInside;
    isPlaced_ = true;
}

/// Called when the player's character enters the point. A portal leads to another town. Any other point opens the screen with the chapters
/// of the story, unless the character is on the way to an NPC.
void RoleBorn::OnEnter()
{
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    if (type == BornPosType::ChangeScene) {
        LocalRoleCreater::Travel(changeSceneName, targetScenePos);
    } else if (!LocalRoleCreater::IsOnItsWay()) {
        creater->stopUserRole();
        MainController::OpenUI("CopySelectV2");
    }
}

}

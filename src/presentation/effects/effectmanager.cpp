#include "presentation/effects/effectmanager.h"

#include "battle/net/utility.h"
#include "core/scene/extensions.h"
#include "platform/stage/prop.h"
#include "platform/stage/scenery.h"
#include "presentation/effects/effectcontroller.h"
#include "presentation/effects/flyingeffect.h"

DESCRIBE(M::Effect::EffectManager)
REMOTE(M::Effect::EffectManager, RumqRPC_NetCreate, Master, int32_t, std::string, std::string, int32_t, glm::vec3, glm::quat, float, float,
    int32_t)
REMOTE(M::Effect::EffectManager, RumqRPC_DestroyEffect, Master, int32_t)
REMOTE(M::Effect::EffectManager, RumqRPC_KeepEffects, Master, std::vector<int32_t>)

namespace M::Effect {

namespace {

constexpr int32_t localParent = -2; // used instead of the number of a parent's network view if the parent exists only on this client

Ref<EffectController> ControllerOf(const Ref<GameObject>& effect) { return effect ? effect->Find<EffectController>() : nullptr; }

}

void EffectManager::OnCreate()
{
    if (CheckInstance())
        View()->Id(ViewId);
}

Ref<GameObject> EffectManager::Create(const std::string& effect, const Showing& how)
{
    return how.isForAll && M_Utility::isNetGameAndServer() ? NetCreate(room::To::All, effect, how) : Make(effect, how);
}

Ref<GameObject> EffectManager::NetCreate(const room::To& targets, const std::string& effect, const Showing& how)
{
    const int32_t known = M_Utility::GetRoomnetViewID(how.parent), parent = known < 1 && how.parent ? localParent : known;
    glm::vec3 place = how.at;
    glm::quat rotation = how.rotation;
    if (parent >= 1) {
        const Ref<GameObject> carrier = M_Utility::FindRoomnetView(parent)->object;
        place = glm::vec3(glm::inverse(carrier->transform->Matrix()) * glm::vec4(place, 1));
        rotation = glm::inverse(TransformExtensions::Rotation(*carrier)) * rotation;
    }
    made_ = nullptr;
    room::Everywhere(View().Get(), targets, *this, &EffectManager::RumqRPC_NetCreate, M_Utility::AllocateSceneOrOwnerViewID(), how.key,
        effect, parent, place, rotation, how.scale, how.lifeTime, how.layer);
    const Ref<GameObject> made = std::exchange(made_, nullptr);
    if (made && parent == localParent)
        made->transform->Parent(how.parent->object, Placement::KeepWorld);
    return made;
}

void EffectManager::RumqRPC_NetCreate(int32_t viewId, const std::string& key, const std::string& effect, int32_t parent,
    const glm::vec3& place, const glm::quat& rotation, float scale, float duration, int32_t layer)
{
    if (M_Utility::FindRoomnetView(viewId))
        return; // the effect still exists here, because the connection was interrupted only for a short time
    Showing how { .at = place, .rotation = rotation, .scale = scale, .lifeTime = duration, .key = key, .layer = std::max(0, layer) };
    if (const Ref<RoomView> view = parent >= 1 ? M_Utility::FindRoomnetView(parent) : nullptr) {
        how.parent = view->transform;
        how.at = glm::vec3(view->transform->Matrix() * glm::vec4(place, 1));
        how.rotation = TransformExtensions::Rotation(*view->object) * rotation;
    }
    how.isShot = parent == localParent;
    made_ = Make(effect, how);
    made_->Add<RoomView>()->Id(viewId);
    if (parent == localParent)
        made_->Add<FlyingEffect>();
}

void EffectManager::ShowTo(const Ptr<room::Player>& player)
{
    std::vector<Ref<EffectController>> shared;
    std::vector<int32_t> ids;
    for (const Ref<EffectController>& each : active_) {
        const Ref<RoomView> view = each ? each->object->Find<RoomView>() : nullptr;
        if (!view || view->Id() < 1)
            continue;
        ids.push_back(view->Id());
        if (each->Lasts() && !each->isShot)
            shared.push_back(each);
    }
    View()->Call(player, "RumqRPC_KeepEffects", ids);
    for (const Ref<EffectController>& each : shared) {
        const Transform& shown = *each->object->transform;
        const Ref<GameObject> around = shown.Parent();
        const Ref<RoomView> parent = around && around != object ? RoomView::Of(*around) : nullptr;
        glm::vec3 place = shown.WorldPosition();
        glm::quat rotation = TransformExtensions::Rotation(*each->object);
        if (parent) {
            place = glm::vec3(glm::inverse(parent->transform->Matrix()) * glm::vec4(place, 1));
            rotation = glm::inverse(TransformExtensions::Rotation(*parent->object)) * rotation;
        }
        View()->Call(player, "RumqRPC_NetCreate", each->object->Find<RoomView>()->Id(), each->owner, each->id, parent ? parent->Id() : -1,
            place, rotation, shown.scale.x, -1.f, 1);
    }
}

void EffectManager::RumqRPC_KeepEffects(const std::vector<int32_t>& viewIds)
{
    for (const Ref<EffectController>& each : std::vector<Ref<EffectController>>(active_)) {
        const Ref<RoomView> view = each ? each->object->Find<RoomView>() : nullptr;
        if (view && view->Id() >= 1 && std::ranges::find(viewIds, view->Id()) == viewIds.end())
            DestroyEffect(each->object);
    }
}

void EffectManager::RumqRPC_DestroyEffect(int32_t viewId)
{
    if (const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId))
        DestroyEffect(view->object);
}

/// Creates an effect on this client only.
Ref<GameObject> EffectManager::Make(const std::string& effect, const Showing& how)
{
    MakeRoom(effect);
    const Ref<EffectController> made = world.Create(effect, how.parent ? how.parent->object : object)->Add<EffectController>();
    GameObject& shown = *made->object;
    made->Init(effect);
    made->SetLifeTime(how.lifeTime);
    made->SetLayer(how.layer);
    made->owner = how.key;
    made->isShot = how.isShot;
    if (stage::sceneries.Has(effect)) // some effects are scenery, such as a wall that rises
        shown.Add<stage::Prop>()->scenery = effect;
    shown.transform->scale = glm::vec3(how.scale);
    TransformExtensions::Rotation(shown, how.rotation);
    shown.transform->WorldPosition(how.at);
    active_.push_back(made);
    return made->object;
}

/// Destroys the oldest effects if there are too many for a new one. Those that last until they are ended by code stay.
void EffectManager::MakeRoom(std::string_view effect)
{
    std::erase(active_, nullptr);
    const auto keep = [this](size_t most, const auto& counts) {
        std::vector<Ref<EffectController>> counted;
        std::ranges::copy_if(active_, std::back_inserter(counted),
            [&](const Ref<EffectController>& each) { return !each->isShot && !each->Lasts() && counts(*each); });
        for (size_t i = 0; i + most <= counted.size(); ++i)
            DestroyEffect(counted[i]->object);
    };
    keep(limitEach_, [effect](const EffectController& each) { return each.id == effect; });
    keep(limitTotal_, [](const EffectController&) { return true; });
}

void EffectManager::DestroyEffect(const Ref<GameObject>& effect)
{
    const Ref<EffectController> ended = ControllerOf(effect);
    if (!ended || std::erase(active_, ended) == 0)
        return;
    const Action<> tell = std::exchange(ended->OnEffectDestory, {});
    // An effect that has finished ends on all clients by itself, so no message is needed.
    const Ref<RoomView> shared = M_Utility::isNetGameAndServer() && ended->IsPlaying() ? effect->Find<RoomView>() : nullptr;
    if (shared && shared->Id() >= 1)
        View()->Call(room::To::Others, "RumqRPC_DestroyEffect", shared->Id());
    effect->Destroy();
    if (tell)
        tell();
}

void EffectManager::EndEffect(const Ref<GameObject>& effect)
{
    const Ref<EffectController> ended = ControllerOf(effect);
    if (!ended || !ended->HasState(EffectController::Exit))
        return DestroyEffect(effect);
    const Ref<RoomView> shared = M_Utility::isNetGameAndServer() ? effect->Find<RoomView>() : nullptr;
    room::Everywhere(
        shared.Get(), room::To::All, *ended, &EffectController::RumqRPC_AnimatorPlay, std::string(EffectController::Exit), 0.f);
}

void EffectManager::DestroyEffect(const Ref<GameObject>& effect, std::string_view key)
{
    if (HasOwner(effect, key))
        DestroyEffect(effect);
}

bool EffectManager::HasOwner(const Ref<GameObject>& effect, std::string_view key) const
{
    const Ref<EffectController> shown = ControllerOf(effect);
    return shown && !key.empty() && shown->owner == key;
}

bool EffectManager::IsActiveEffect(const EffectController& effect) const
{
    return std::ranges::any_of(active_, [&effect](const Ref<EffectController>& each) { return each.Get() == &effect; });
}

void EffectManager::DestroyAllActiveEffects()
{
    for (const Ref<EffectController>& each : std::vector<Ref<EffectController>>(active_)) {
        if (each)
            DestroyEffect(each->object);
    }
}

void EffectManager::DestroyShots()
{
    for (const Ref<EffectController>& each : std::vector<Ref<EffectController>>(active_)) {
        if (each && each->isShot)
            DestroyEffect(each->object);
    }
}

void EffectManager::ApplyGraphicConfig(bool isSimple)
{
    limitTotal_ = isSimple ? 25 : 999;
    limitEach_ = isSimple ? 5 : 999;
}

void EffectManager::OnDestroy()
{
    DestroyAllActiveEffects(); // some are children of fighters, so they aren't destroyed with the manager
    BaseINetSingleton<EffectManager>::OnDestroy();
}

}

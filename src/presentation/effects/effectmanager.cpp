#include "presentation/effects/effectmanager.h"

#include "core/scene/extensions.h"
#include "presentation/effects/effectcontroller.h"

DESCRIBE(M::Effect::EffectManager)

namespace M::Effect {

namespace {

Ref<EffectController> ControllerOf(const Ref<GameObject>& effect) { return effect ? effect->Find<EffectController>() : nullptr; }

}

Ref<GameObject> EffectManager::Create(const std::string& effect, const Showing& how)
{
    const bool hasRoom = MakeRoom(effect);
    const Ref<EffectController> made
        = world.Create(hasRoom ? effect : "null_Eff", how.parent ? how.parent->object : object)->Add<EffectController>();
    GameObject& shown = *made->object;
    made->Init(hasRoom ? effect : "");
    made->SetLifeTime(hasRoom ? how.lifeTime : 0);
    made->SetLayer(how.layer);
    made->owner = how.key;
    shown.transform->scale = glm::vec3(how.scale);
    TransformExtensions::Rotation(shown, how.rotation);
    shown.transform->WorldPosition(how.at);
    active_.push_back(made);
    return made->object;
}

bool EffectManager::GiveBackFirst(const std::function<bool(const EffectController&)>& which)
{
    const auto found = std::ranges::find_if(active_, [&](const Ref<EffectController>& each) { return each && which(*each); });
    if (found == active_.end())
        return false;
    DestroyEffect((*found)->object);
    return true;
}

/// The oldest effect makes room for a new one. False when there are too many, and none of them ends by itself.
bool EffectManager::MakeRoom(std::string_view effect)
{
    std::erase(active_, nullptr);
    const auto isSame = [effect](const EffectController& each) { return each.id == effect; };
    const auto same = std::ranges::count_if(active_, [&](const Ref<EffectController>& each) { return isSame(*each); });
    if (size_t(same) >= limitEach_)
        GiveBackFirst([&](const EffectController& each) { return isSame(each) && each.IsAutoDestroy; });
    return active_.size() < limitTotal_ || GiveBackFirst([](const EffectController& each) { return each.IsAutoDestroy; });
}

void EffectManager::DestroyEffect(const Ref<GameObject>& effect)
{
    const Ref<EffectController> ended = ControllerOf(effect);
    if (!ended || std::erase(active_, ended) == 0)
        return;
    const Action<> tell = std::exchange(ended->OnEffectDestory, {});
    effect->Destroy();
    if (tell)
        tell();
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

void EffectManager::ApplyGraphicConfig(bool isSimple)
{
    limitTotal_ = isSimple ? 25 : 999;
    limitEach_ = isSimple ? 5 : 999;
}

void EffectManager::OnDestroy()
{
    DestroyAllActiveEffects(); // some hang on fighters
    BaseINetSingleton<EffectManager>::OnDestroy();
}

}

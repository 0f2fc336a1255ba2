#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Effect::EffectManager)

namespace M::Effect {

Ref<GameObject> EffectManager::Create(const std::string& effect, const Showing& how)
{
    const Ref<GameObject> made = world.Create(effect, how.parent ? how.parent->object : object);
    made->transform->WorldPosition(how.at);
    made->transform->rotation = how.rotation;
    made->transform->scale = glm::vec3(how.scale);
    shown_.push_back({ made, how.key, how.lifeTime > 0 ? world.clock.Now() + how.lifeTime : -1 });
    return made;
}

void EffectManager::DestroyEffect(const Ref<GameObject>& effect)
{
    std::erase_if(shown_, [&effect](const Shown& shown) { return shown.object == effect; });
    if (effect)
        effect->Destroy();
}

void EffectManager::DestroyEffect(const Ref<GameObject>& effect, std::string_view key)
{
    if (HasOwner(effect, key))
        DestroyEffect(effect);
}

bool EffectManager::HasOwner(const Ref<GameObject>& effect, std::string_view key) const
{
    return std::ranges::any_of(shown_, [&](const Shown& shown) { return shown.object == effect && shown.key == key; });
}

void EffectManager::DestroyAllActiveEffects()
{
    for (const Shown& shown : std::exchange(shown_, {})) {
        if (shown.object)
            shown.object->Destroy();
    }
}

void EffectManager::OnFrame()
{
    const double now = world.clock.Now();
    std::erase_if(shown_, [now](const Shown& shown) {
        const bool isOver = shown.until >= 0 && now >= shown.until;
        if (isOver && shown.object)
            shown.object->Destroy();
        return isOver || !shown.object;
    });
}

}

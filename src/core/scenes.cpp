#include "core/scenes.h"

#include "core/theworld.h"
#include "platform/ui/templates.h"

namespace {

std::vector<std::function<void()>>& Makers()
{
    static std::vector<std::function<void()>> makers;
    return makers;
}

}

Ref<GameObject> Scenes::Load(const std::string& name)
{
    if (!templates.Has(name))
        throw std::invalid_argument(fmt::format("there is no scene {}", name));
    std::erase_if(kept_, [](const Ref<GameObject>& object) { return !object; });
    // At once, or the managers of the new scene would meet those of the old one and give way.
    for (const Ref<GameObject>& root : world_.Roots()) {
        if (root && std::ranges::find(kept_, root) == kept_.end())
            root->Destroy(When::Now);
    }
    active_ = name;
    const Ref<GameObject> scene = templates.Make(name, world_);
    loaded(name);
    return scene;
}

void KeepOnLoad(GameObject& object)
{
    object.world.Get<Scenes>().Keep(object);
}

bool BeforeFirstScene(std::function<void()> make)
{
    Makers().push_back(std::move(make));
    return true;
}

void MakeManagers()
{
    for (const auto& make : Makers())
        Guard(nullptr, "making the managers", make);
}

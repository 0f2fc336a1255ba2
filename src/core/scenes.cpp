#include "core/scenes.h"

#include "core/theworld.h"
#include "platform/ui/templates.h"

#include <fmt/format.h>

namespace {

/// Returns the functions to call before the first scene.
std::vector<std::function<void()>>& Makers()
{
    static std::vector<std::function<void()>> makers;
    return makers;
}

}

Scenes::Scenes(World& world)
    : world_(world)
{
}

Ref<GameObject> Scenes::Load(const std::string& name)
{
    if (!templates.Has(name))
        throw std::invalid_argument(fmt::format("there is no scene {}", name));
    // Destroyed immediately, because otherwise managers of the new scene would find those of the old one and remove themselves.
    for (const Scene& scene : std::exchange(open_, {}))
        if (scene.root)
            scene.root->Destroy(When::Now);
    DestroyLoose();
    active_ = name;
    return Make(name);
}

Ref<GameObject> Scenes::Add(const std::string& name)
{
    if (!templates.Has(name))
        throw std::invalid_argument(fmt::format("there is no scene {}", name));
    return Make(name);
}

/// Creates a scene from its template, and reports that it was loaded.
Ref<GameObject> Scenes::Make(const std::string& name)
{
    const Ref<GameObject> root = templates.Make(name, world_);
    open_.push_back({ name, root });
    loaded(name);
    return root;
}

/// Destroys objects without a parent that belong to no scene, unless KeepOnLoad was called for them.
void Scenes::DestroyLoose()
{
    std::erase_if(kept_, [](const Ref<GameObject>& object) { return !object; });
    for (const Ref<GameObject>& root : world_.Roots()) {
        if (root && !IsKept(*root) && std::ranges::find(open_, root, &Scene::root) == open_.end())
            root->Destroy(When::Now);
    }
}

bool Scenes::Unload(const std::string& name, Loose loose)
{
    const auto scene = std::ranges::find(open_, name, &Scene::name);
    if (scene == open_.end() || open_.size() == 1)
        return false;
    const bool isFirst = scene == open_.begin();
    const Ref<GameObject> root = scene->root;
    open_.erase(scene);
    if (active_ == name)
        active_ = open_.front().name;
    if (root)
        root->Destroy(When::Now);
    if (isFirst && loose == Loose::Go)
        DestroyLoose();
    return true;
}

void Scenes::Keep(GameObject& object) { kept_.push_back(object); }

bool Scenes::IsKept(const GameObject& object) const
{
    return std::ranges::any_of(kept_, [&](const auto& kept) { return kept.Get() == &object; });
}

std::vector<std::string> Scenes::Open() const
{
    std::vector<std::string> names;
    for (const Scene& scene : open_)
        names.push_back(scene.name);
    return names;
}

void KeepOnLoad(GameObject& object) { object.world.Get<Scenes>().Keep(object); }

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

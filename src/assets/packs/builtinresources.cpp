#include "assets/packs/builtinresources.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "core/theworld.h"
#include "core/timemanager.h"

namespace {

/// A registered object, and the names of the callers that need it for longer.
struct Resource {
    std::string path;
    std::type_index type;
    std::shared_ptr<void> object;
    std::vector<std::string> holders {};
};

/// The resources that are registered now, and loads that wait for a later frame. A service of the world.
struct Registry {
    explicit Registry(World&) { }

    std::vector<Resource> resources;
    std::vector<std::function<void()>> waiting;
    bool isLoading = false;
};

Registry& Registered() { return TheWorld().Get<Registry>(); }

/// Notes that a caller needs the resource for longer. An empty name is no holder.
void AddHolder(Resource& resource, std::string_view holder)
{
    if (!holder.empty() && std::ranges::find(resource.holders, holder) == resource.holders.end())
        resource.holders.emplace_back(holder);
}

/// Returns whether the resource may be released, as nobody else holds it. If it has several holders, the first of `leaving`
/// is removed from them.
bool LetGo(Resource& resource, const std::vector<std::string>& leaving)
{
    for (const std::string& holder : leaving) {
        if (!resource.holders.empty() && holder.empty())
            return false; // an empty name releases only what has no holder
        if (resource.holders.size() == 1 && resource.holders.front() != holder)
            return false; // somebody else holds it
        if (resource.holders.size() > 1) {
            std::erase(resource.holders, holder);
            return false;
        }
    }
    return true;
}

/// Runs the waiting loads, spread over several frames if there are many.
Routine RunWaiting()
{
    M::Common::AsyncUploadTimeSlice slice;
    while (!Registered().waiting.empty()) {
        co_await NextFrame();
        slice.UpdateTimeSlice();
        for (const auto& load : std::exchange(Registered().waiting, {})) {
            load();
            co_await slice.AwaiteAsync();
        }
    }
    Registered().isLoading = false;
}

/// Adds these loads to the loading screen, which becomes visible if they take long. Returns null without a user interface.
Ptr<LoadingProgressInfo> Follow()
{
    const auto screen = LoadManager::IsValid() ? LoadManager::I()->LoadResourcesUI() : nullptr;
    if (!screen)
        return nullptr;
    const auto work = screen->AddHandle(LoadProgressUI::ProgressType::Custom);
    screen->StartProgress(0.5f);
    return work;
}

}

void BuiltInResources::Register(std::string_view path, std::type_index type, std::shared_ptr<void> object, std::string_view holder)
{
    AddHolder(Registered().resources.emplace_back(std::string(path), type, std::move(object)), holder);
}

/// Returns a registered object, or null. `holder` is added to its holders.
std::shared_ptr<void> BuiltInResources::FindRegistered(std::string_view path, std::type_index type, std::string_view holder)
{
    for (Resource& resource : Registered().resources) {
        if (resource.path != path || resource.type != type)
            continue;
        AddHolder(resource, holder);
        return resource.object;
    }
    return nullptr;
}

/// Runs a load in a later frame, and with `isShowUI` shows its progress if it takes long.
void BuiltInResources::LoadLater(std::function<void()> load, bool isShowUI)
{
    Registered().waiting.push_back([load = std::move(load), work = isShowUI ? Follow() : nullptr] {
        Guard(nullptr, "a built-in resource", load);
        if (work)
            work->SetCustomProgress(1);
    });
    if (!std::exchange(Registered().isLoading, true))
        TheWorld().routines.Start(RunWaiting());
}

void BuiltInResources::Release(const void* object, std::vector<std::string> holders, bool isSafe)
{
    std::erase_if(Registered().resources,
        [&](Resource& resource) { return (!object || resource.object.get() == object) && (!isSafe || LetGo(resource, holders)); });
}

#include "ui/framework/views/uiviewloader.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "assets/packs/assetbundletrack.h"
#include "core/above/notices.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "ui/framework/loading/loaderui.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(UIViewLoader)

namespace {

Ref<UIViewLoader> running;

Ref<LoadProgressUI> LoadingScreen() { return LoadManager::IsValid() ? LoadManager::I()->LoadSceneUI() : nullptr; }

/// Shows the loading screen if loading takes a while. Returns null if a change of scenes already shows it.
Ptr<LoadingProgressInfo> BeginProgress()
{
    const auto screen = LoadingScreen();
    if (!screen || screen->begin())
        return nullptr;
    screen->Begin();
    const auto work = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
    screen->StartProgress(/*uiDelay=*/0.3f);
    work->SetCustomProgress(0, /*to=*/55, /*time=*/1); // grows by itself, as nobody knows how long it takes
    return work;
}

void EndProgress(LoadingProgressInfo& work)
{
    work.SetCustomProgress(100);
    if (const auto screen = LoadingScreen())
        screen->EndBegin();
}

}

UIViewLoader& UIViewLoader::instance()
{
    if (!running) {
        running = TheWorld().Create("UIViewLoader")->Add<UIViewLoader>();
        KeepOnLoad(*running->object);
    }
    return *running;
}

bool UIViewLoader::IsLoading() { return running && !running->pending_.empty(); }

bool UIViewLoader::IsLoading(std::string_view viewName)
{
    return running && std::ranges::any_of(running->pending_, [&](const auto& each) { return each->load.viewName == viewName; });
}

bool UIViewLoader::IsLoadingPage(std::string_view besides)
{
    return running && std::ranges::any_of(running->pending_, [&](const auto& each) {
        return each->load.IsAlone() && !each->isCancelled && each->load.viewName != besides;
    });
}

bool UIViewLoader::Cancel(std::string_view viewName)
{
    if (running)
        for (const auto& each : running->pending_)
            if (each->load.viewName == viewName)
                return each->isCancelled = true;
    return false;
}

void UIViewLoader::CancelBefore(const UIView& view)
{
    const auto parent = view.transform->Parent();
    for (const auto& each : running&& parent ? running->pending_ : std::vector<Ptr<Pending>>())
        if (each->load.IsAlone() && each->load.parent == parent)
            each->isCancelled = true;
}

/// Returns whether a loaded screen may be shown now. Screens that replace each other are shown in the order in which they were requested,
/// however long each takes to load.
bool UIViewLoader::IsNext(const Ptr<Pending>& pending) const
{
    const auto first = std::ranges::find_if(pending_, [&](const auto& each) {
        return each == pending || (each->load.IsAlone() && each->load.parent == pending->load.parent && !each->isCancelled);
    });
    return !pending->load.IsAlone() || !pending->load.parent || first == pending_.end() || *first == pending;
}

void UIViewLoader::Load(ViewLoad load)
{
    UIViewLoader& loader = instance();
    const auto same = std::ranges::find(loader.pending_, load.viewName, [](const auto& each) { return each->load.viewName; });
    const bool isNew = same == loader.pending_.end();
    const auto pending = isNew ? New<Pending>() : *same;
    if (!isNew)
        std::rotate(same, same + 1, loader.pending_.end());
    if (load.loaded)
        pending->loaded.push_back(std::move(load.loaded));
    pending->load = std::move(load);
    pending->hasPlace = bool(pending->load.parent);
    pending->isCancelled = false;
    if (isNew)
        Begin(pending);
}

void UIViewLoader::Begin(Ptr<Pending> pending)
{
    UIViewLoader& loader = instance();
    loader.pending_.push_back(pending);
    loader.Start(loader.LoadRoutine(pending));
}

/// Loads the pack of all screens, and the packs that this screen's template names. If the latter can't be loaded, the screen opens without
/// them.
Routine UIViewLoader::LoadPacks(std::string viewName, Ptr<bool> isThere)
{
    const bool isBuiltIn = bool(LoadManager::LoadResources<Template>(viewName)); // such as the dialog that reports a failed download
    const BundleLoad screens
        = isBuiltIn ? BundleLoad() : LoadManager::LoadAssetBundle(UIViewName::BUNDLE_DIR, viewName, /*runInBackground=*/true);
    if (screens)
        co_await screens;
    *isThere = screens.Error().empty();
    const BundleNames others = *isThere ? BundleReference::AllBundleRef(viewName) : LoadManager::Names();
    if (const BundleLoad more = others.empty() ? BundleLoad() : LoadManager::LoadAssetBundle(others, viewName, /*runInBackground=*/true))
        co_await more;
}

/// Loads a screen's packs, and creates the screen when it is its turn. If the packs can't be loaded, asks the player whether to try again.
Routine UIViewLoader::LoadRoutine(Ptr<Pending> pending)
{
    const std::string name = pending->load.viewName;
    const auto work = pending->load.isShowLoading ? BeginProgress() : nullptr;
    const auto isThere = New<bool>(false);
    try {
        co_await LoadPacks(name, isThere);
    } catch (const std::exception& error) { // otherwise it would load for ever and block all touches
        spdlog::error("the packs of '{}': {}", name, error.what());
        *isThere = false;
    }
    if (!IsNext(pending))
        co_await Until([this, pending] { return IsNext(pending); });
    Guard(this, name, [&] {
        if (pending->isCancelled || (pending->hasPlace && !pending->load.parent))
            return;
        if (*isThere)
            MakeView(*pending);
        else
            above::notices->OfferRetry(LanguageCoverData::GetCover(54), [pending, name] { // "The network isn't responding. Check…"
                if (!IsLoading(name) && !UIViewManager::FindPanel(name)) // it may have been requested again
                    Begin(pending);
            });
    });
    if (work)
        EndProgress(*work);
    std::erase(pending_, pending);
    if (pending_.empty())
        LoaderUI::SetLoaderUIShowHide(false);
    if (!UIViewManager::FindPanel(name))
        Unload(name, /*isClear=*/false);
}

bool UIViewLoader::CanMake(const std::string& viewName)
{
    if (templates.Has(viewName))
        return true;
    spdlog::warn("there is no screen '{}'", viewName);
    above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
    return false;
}

/// Creates the screen from its template, and registers its views.
void UIViewLoader::MakeView(const Pending& pending)
{
    const ViewLoad& load = pending.load;
    if (!CanMake(load.viewName))
        return;
    const auto made = templates.Make(load.viewName, world, load.parent);
    if (made->FindAll<UIView>(Look::Everywhere).empty()) { // the player couldn't close it
        spdlog::warn("'{}' is no screen", load.viewName);
        made->Destroy();
        return above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
    }
    const auto view = made->Find<UIView>();
    if (view)
        view->TakeAssets();
    if (view && !view->isBack && !view->frame && view->touch == Touchable::On && MainController::IsLayer(load.parent))
        view->frame = "veil"; // dims the town behind a window, as it can't be touched meanwhile
    if (view && !view->isKept && !made->Find<UIViewDestroyer>())
        made->Add<UIViewDestroyer>();
    for (const auto& loaded : pending.loaded)
        Guard(made.Get(), "loaded", [&] { loaded(made); });
    if (made)
        SetStates(load, UIViewManager::instance().AddViews(*made));
}

/// Sets the first state of the requested view. Other views in its template are shown only if they are main panels.
void UIViewLoader::SetStates(const ViewLoad& load, const std::vector<Ref<UIView>>& views)
{
    auto& manager = UIViewManager::instance();
    for (const auto& view : views) {
        if (view->object->name != load.viewName) {
            if (view->isMainPanel)
                manager.SetFirstState(view, ViewState::Show, { .additional = true, .instant = true });
        } else if (load.toggle) {
            manager.Toggle(view, load.targetState, load.toggleState, load);
        } else {
            manager.SetFirstState(view, load.targetState, load);
        }
    }
}

void UIViewLoader::Unload(const std::string& viewName, bool isClear)
{
    if (HasWorld() && !IsLoading(viewName) && !UIViewManager::FindPanel(viewName)) // a new view of the same name still needs them
        LoadManager::UnloadAssetBundleGroup(viewName, /*unloadAllLoadedObjects=*/true, isClear);
}

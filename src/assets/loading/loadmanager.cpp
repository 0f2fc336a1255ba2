#include "assets/loading/loadmanager.h"

#include "assets/update/assetbundleupdate.h"
#include "assets/loading/loadprogressui.h"
#include "assets/packs/assetbundlemanager.h"
#include "assets/packs/programfiles.h"
#include "assets/packs/sourcepacks.h"
#include "core/above/packs.h"
#include "core/globaldata.h"

#include "core/messagebus.h"
#include "platform/text/terms.h"

DESCRIBE(LoadManager)

std::map<std::string, LoadManager::Entry, std::less<>> LoadManager::AssetOperationLoad;
std::vector<std::weak_ptr<LoadManager::Pending>> LoadManager::pending_;
bool LoadManager::m_isLoadLoadManagerAsset = false;
std::function<void(float)> LoadManager::ProgressAction;

namespace {

bool Has(const std::vector<std::string>& names, std::string_view name) { return std::ranges::find(names, name) != names.end(); }

/// What the layers below ask of the packs.
class LoadedPacks : public above::Packs {
public:
    Ptr<GlobalData> Settings() override
    {
        return LoadManager::IsLoadLoadManagerAsset() ? LoadManager::GetBundleAsset<GlobalData>("data/globaldata", "GlobalData") : nullptr;
    }
};

const bool isResetKnown = OnFreshStart(LoadManager::Forget) && above::packs.Provide<LoadedPacks>();

/// Reads the game's texts from their pack.
void ReadTexts()
{
    if (const auto texts = LoadManager::GetBundleAsset<TextAsset>("lqzlanguages", "texts"))
        TheWorld().Get<text::Terms>().Read(texts->text);
}

}

bool LoadManager::IsLoadLoadManagerAsset() { return sourcepacks::InUse() || (AssetBundleUpdate::IsInitialize && m_isLoadLoadManagerAsset); }

void LoadManager::IsLoadLoadManagerAsset(bool isAllowed)
{
    if (isAllowed && AssetBundleUpdate::IsInitialize)
        LoadAssetBundle("lqzlanguages", ReadTexts, /*runInBackground=*/true);
    m_isLoadLoadManagerAsset = isAllowed;
}

std::string LoadManager::VariantOf(std::string_view assetBundle) { return AssetBundleManager::RemapVariantName(assetBundle); }

void LoadManager::SetProgress(std::function<void(float)> progress) { ProgressAction = std::move(progress); }

/// Returns the record of a pack, or null. Packs of the source tree count as loaded.
LoadManager::Entry* LoadManager::Find(std::string_view assetBundle)
{
    const std::string name = AssetBundleManager::RemapVariantName(assetBundle);
    if (const auto known = AssetOperationLoad.find(name); known != AssetOperationLoad.end())
        return &known->second;
    const auto file = sourcepacks::Find(name);
    if (!file)
        return nullptr;
    Entry& entry = AssetOperationLoad[name];
    entry.record = std::make_shared<Record>(name);
    entry.record->m_AssetBundle = New<AssetBundle>(name, file);
    return &entry;
}

BundleLoad LoadManager::LoadAssetBundle(BundleRequest request)
{
    if (!request.loadDependencies)
        request.names = AssetBundleUpdate::CheckAssetBestVariant(AssetBundleUpdate::RemoveSameRequest(request.names));
    const bool mustExpand = request.loadDependencies && !sourcepacks::InUse();
    const Names wanted = mustExpand ? AssetBundleUpdate::CheckAssetDependencies(request.names) : request.names;
    if (!std::ranges::all_of(wanted, IsThere))
        return Fetch(request, wanted);
    request.onUpdate(nullptr, request.names);
    for (const std::string& name : wanted)
        if (Entry* entry = Find(name))
            TryAddBundleGroup(*entry, request.group);
    request.onCompleted(nullptr, request.names);
    return {};
}

/// Returns whether the pack is loaded or being loaded.
bool LoadManager::IsThere(const std::string& name)
{
    const Entry* entry = Find(name);
    return entry ? !entry->HasFailed() : sourcepacks::InUse();
}

/// Loads packs that aren't in memory yet. Each call has its own AssetBundleUpdate, which is destroyed when the load has ended.
BundleLoad LoadManager::Fetch(const BundleRequest& request, const Names& wanted)
{
    const Ref<AssetBundleUpdate> update = AssetBundleUpdate::CreateUpdate(/*dontDestroyOnLoad=*/true);
    const std::string key = AssetBundleUpdate::GetNewRequestGuid();
    const auto state = std::make_shared<BundleLoad::State>();
    state->update = update;
    update->autoDestroy = request.autoDestroy;
    update->runInBackground = request.runInBackground;
    update->isPatient = request.onCompleted && !request.onFailed; // callers who don't handle failures get the packs late instead of never
    if (!request.runInBackground && request.onNetRequestDownload)
        update->OnNetRequestDownloadwork[key] = request.onNetRequestDownload;
    FollowGood(*update, request, state);
    FollowBad(*update, request, state);
    // if dependencies are to be loaded, `wanted` contains them already
    update->LoadAssets(wanted, /*checkCaching=*/true, key, request.loadDependencies, /*isCheckAsset=*/request.loadDependencies);
    return BundleLoad(state);
}

/// Passes on the update's progress and success to the request.
void LoadManager::FollowGood(AssetBundleUpdate& update, const BundleRequest& request, const std::shared_ptr<BundleLoad::State>& state)
{
    using Update = Ref<AssetBundleUpdate>;
    const auto pending = std::make_shared<Pending>(Pending { request.group, update });
    std::erase_if(pending_, [](const auto& each) { return each.expired(); });
    pending_.push_back(pending);
    update.OnDownloadUpdate.Add([=](Update from, const Names&, const std::string&) {
        state->progress = from->cacheProgress();
        request.onUpdate(from, request.names);
    });
    update.OnAutoLoad.Add([=, isDeep = request.loadDependencies](Update, const Names& all, const std::string&) {
        if (!pending->isReleased) // after a release, nobody needs these packs any more
            for (const std::string& name : all)
                LoadAssetBundleAsync(name, isDeep, pending->group);
    });
    update.OnDownloadCompleted.Add([=](Update from, const Names&, const std::string&) {
        state->progress = 1;
        state->isDone = true;
        request.onCompleted(from, request.names);
    });
}

/// Passes on to the request that the update has failed or that the player has refused it.
void LoadManager::FollowBad(AssetBundleUpdate& update, const BundleRequest& request, const std::shared_ptr<BundleLoad::State>& state)
{
    using Update = Ref<AssetBundleUpdate>;
    const auto end = [state, call = request.onFailed](std::string error) {
        state->isDone = true;
        state->error = std::move(error);
        if (call)
            call(state->error);
    };
    update.OnNetDownloadCancel.Add([=, call = request.onDownloadCancle](Update from, const Names& names, const std::string& key) {
        if (call)
            call(from, names, key);
        end("refused");
    });
    update.OnFailed.Add([=](Update from, const Names&, const std::string&) { end(from->Error()); });
}

/// Begins to load a pack, unless it is already loaded or loading. If the last attempt failed, it tries again.
LoadManager::Entry& LoadManager::LoadAssetBundleAsync(const std::string& name, bool loadDependencies, std::string_view group)
{
    Entry* entry = Find(name);
    if (!entry || entry->HasFailed()) {
        entry = &AssetOperationLoad[name];
        entry->record = std::make_shared<Record>(name, loadDependencies);
        entry->record->onCompleted.push_back([](Record& record) { ReleaseIfAsked(record.assetBundleName); });
        AssetBundleManager::LoadAssetBundle(name, loadDependencies);
        AssetBundleManager::Step(entry->record); // ends at once if the pack is in memory already, as a dependency of another one
    }
    entry->isReleased = false;
    TryAddBundleGroup(*entry, group);
    return *entry;
}

/// Unloads a pack that was released while it was still loading.
void LoadManager::ReleaseIfAsked(const std::string& name)
{
    const auto entry = AssetOperationLoad.find(name);
    if (entry != AssetOperationLoad.end() && entry->second.isReleased)
        Release(name);
}

/// Calls the function with the record of a pack, which is loaded first if necessary. Adds the pack to the group.
std::shared_ptr<LoadManager::Record> LoadManager::WhenLoaded(
    std::string_view assetBundle, std::string_view group, std::function<void(Record&)> call)
{
    Entry& entry = LoadAssetBundleAsync(AssetBundleManager::RemapVariantName(assetBundle), /*loadDependencies=*/true, group);
    TryAddBundleGroupDependencies(entry, group);
    const auto record = entry.record;
    if (record->IsDone())
        call(*record);
    else
        record->onCompleted.push_back(std::move(call));
    return record;
}

/// Returns the record of a pack, or null if it isn't loaded. Adds the pack to the group.
std::shared_ptr<LoadManager::Record> LoadManager::FindLoaded(std::string_view assetBundle, std::string_view group)
{
    Entry* entry = Find(assetBundle);
    if (!entry || !entry->record->IsDone())
        return nullptr;
    TryAddBundleGroupDependencies(*entry, group);
    return entry->record;
}

/// Adds a pack to a group, which keeps it loaded. Returns false if it is already there.
bool LoadManager::TryAddBundleGroup(Entry& entry, std::string_view group)
{
    if (group.empty() || Has(entry.groups, group))
        return false;
    entry.groups.emplace_back(group);
    entry.isReleased = false;
    return true;
}

/// Adds a pack and all on which it depends to a group.
void LoadManager::TryAddBundleGroupDependencies(Entry& entry, std::string_view group)
{
    TryAddBundleGroup(entry, group);
    for (const std::string& needed : AssetBundleManager::GetAssetDependencies(entry.record->assetBundleName))
        if (Entry* other = Find(needed))
            TryAddBundleGroup(*other, group);
}

bool LoadManager::IsInGroup(std::string_view assetBundle, std::string_view group)
{
    const auto entry = AssetOperationLoad.find(assetBundle);
    return entry != AssetOperationLoad.end() && Has(entry->second.groups, group);
}

/// Unloads a pack if it is in no group. A pack that is still loading is unloaded when that has ended. Returns whether it was unloaded now.
bool LoadManager::Release(const std::string& name)
{
    const auto entry = AssetOperationLoad.find(name);
    if (entry == AssetOperationLoad.end() || !entry->second.groups.empty())
        return false;
    entry->second.isReleased = true;
    if (!entry->second.record->IsDone())
        return false;
    const bool isDeep = entry->second.record->loadDependencies;
    AssetOperationLoad.erase(entry);
    AssetBundleManager::UnloadAssetBundle(name, isDeep);
    return true;
}

void LoadManager::UnloadAssetBundleGroup(BundleNames groups, bool, bool resourcesUnload)
{
    for (const auto& each : pending_)
        if (const auto pending = each.lock(); pending && Has(groups, pending->group))
            pending->isReleased = true;
    Names released;
    for (auto& [name, entry] : AssetOperationLoad)
        if (std::erase_if(entry.groups, [&](const std::string& group) { return Has(groups, group); }) > 0)
            released.push_back(name);
    for (const std::string& name : released)
        Release(name);
    if (resourcesUnload)
        Sweep();
}

void LoadManager::UnloadAssetBundle(BundleNames names, std::string_view group, bool, bool resourcesUnload)
{
    for (const std::string& given : names) {
        const std::string name = AssetBundleManager::RemapVariantName(given);
        if (const auto entry = AssetOperationLoad.find(name); entry != AssetOperationLoad.end())
            std::erase(entry->second.groups, group);
        Release(name);
    }
    if (resourcesUnload)
        Sweep();
}

void LoadManager::UnloadAllAssetBundle(bool, bool resourcesUnload)
{
    Names all;
    for (auto& [name, entry] : AssetOperationLoad) {
        entry.groups.clear();
        all.push_back(name);
    }
    for (const std::string& name : all)
        Release(name);
    if (resourcesUnload)
        Sweep();
}

void LoadManager::UnloadAllEmptyGroupAssetBundle(bool, bool resourcesUnload)
{
    Names all;
    for (const auto& [name, entry] : AssetOperationLoad)
        if (entry.record->IsDone())
            all.push_back(name);
    for (const std::string& name : all)
        Release(name);
    if (resourcesUnload)
        Sweep();
}

/// Frees assets to which nobody has a pointer.
void LoadManager::Sweep()
{
    for (const auto& [name, entry] : AssetOperationLoad)
        if (entry.record->m_AssetBundle)
            entry.record->m_AssetBundle->Sweep();
}

void LoadManager::ResourcesUnloadUnusedAssets(float time) { CreateInstance(/*dontDestroyOnLoad=*/true)->sweepIn_ = std::max(time, 0.001f); }

void LoadManager::OnCreate()
{
    if (!CheckInstance())
        return;
    KeepOnLoad(*object);
    if (IsLoadLoadManagerAsset())
        MakeScreens();
    else
        spdlog::error("LoadManager.IsLoadLoadManager Must Load First");
    MessageBus::SendMessage(ConstUtility::MESSAGELOADMANAGERAWAKE);
}

void LoadManager::OnFrame()
{
    FollowScenes();
    if (sweepIn_ > 0 && (sweepIn_ -= world.clock.Delta()) <= 0)
        Sweep();
}

void LoadManager::Reset()
{
    for (Ref<LoadProgressUI>* screen : { &loadSceneUI, &loadResourcesUI }) {
        if (*screen)
            (*screen)->object->Destroy();
        *screen = nullptr;
    }
    UnloadAllAssetBundle(/*unloadAllLoadedObjects=*/true, /*resourcesUnload=*/true);
    Forget();
}

void LoadManager::Forget()
{
    AssetOperationLoad.clear();
    pending_.clear();
    m_isLoadLoadManagerAsset = false;
    ProgressAction = nullptr;
}

void LoadManager::Destroy()
{
    for (const auto& each : std::exchange(pending_, {}))
        if (const auto pending = each.lock(); pending && pending->update)
            pending->update->GiveUp();
    if (!IsValid())
        return;
    I()->Reset();
    I()->object->Destroy(When::Now);
}

void LoadManager::OnDestroy()
{
    if (I() == Ref<LoadManager>(*this))
        Reset();
    M::BaseISingleton<LoadManager>::OnDestroy();
}

/// Implements the interface by calling the static functions.
class LoadManager::LoadManagerInterface : public ILoadManager {
    bool I_IsValid() const override { return IsValid(); }
    void I_UnloadAssetBundleGroup(BundleNames groups, bool unloadAllLoadedObjects, bool resourcesUnload) override
    {
        UnloadAssetBundleGroup(std::move(groups), unloadAllLoadedObjects, resourcesUnload);
    }
    BundleLoad I_LoadAssetBundle(BundleNames assetBundle, std::string assetID, OnBundles onCompleted, bool runInBackground) override
    {
        return LoadAssetBundle(std::move(assetBundle), std::move(assetID), std::move(onCompleted), runInBackground);
    }
    SceneLoad I_LoadLevelAsync(std::string level, std::function<void()> action) override
    {
        return LoadLevelAsync(std::move(level), std::move(action));
    }
    bool I_IsLoadLoadManagerAsset() const override { return IsLoadLoadManagerAsset(); }
    void I_IsLoadLoadManagerAsset(bool isAllowed) override { IsLoadLoadManagerAsset(isAllowed); }
    void I_CreateInstance(bool dontDestroyOnLoad) override { CreateInstance(dontDestroyOnLoad); }
    void I_Destroy() override { Destroy(); }
    Ptr<Asset> FindAsset(std::string_view assetBundle, std::string_view name, std::string_view key, const std::type_info& type) override
    {
        const auto record = FindLoaded(assetBundle, key);
        return record && record->m_AssetBundle ? record->m_AssetBundle->LoadAsset(name, type) : nullptr;
    }
};

ILoadManager& LoadManager::Interface()
{
    static LoadManagerInterface interface;
    return interface;
}

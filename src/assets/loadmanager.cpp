#include "loadmanager.h"

#include "core/theworld.h"
#include "sourcepacks.h"

namespace {

/// Packs by name, and the groups that hold each.
struct Tables {
    explicit Tables(World&) { }

    struct Record {
        Ptr<AssetBundle> bundle;
        std::vector<std::string> groups;
    };
    std::map<std::string, Record, std::less<>> records;

    Record* Find(std::string_view name)
    {
        const auto found = records.find(name);
        if (found != records.end())
            return &found->second;
        const auto file = sourcepacks::Find(std::string(name));
        return file ? &(records[std::string(name)] = { New<AssetBundle>(std::string(name), file), {} }) : nullptr;
    }
};

void Join(std::vector<std::string>& groups, std::string_view group)
{
    if (!group.empty() && std::ranges::find(groups, group) == groups.end())
        groups.emplace_back(group);
}

}

bool LoadManager::IsLoadLoadManagerAsset() { return sourcepacks::InUse(); }

BundleLoad LoadManager::LoadAssetBundle(BundleRequest request)
{
    for (const std::string& name : request.names)
        if (Tables::Record* record = TheWorld().Get<Tables>().Find(name))
            Join(record->groups, request.group);
    request.onUpdate(nullptr, request.names);
    request.onCompleted(nullptr, request.names);
    return {};
}

Ptr<AssetBundle> LoadManager::Loaded(std::string_view name, std::string_view group)
{
    Tables::Record* record = TheWorld().Get<Tables>().Find(name);
    if (!record)
        return nullptr;
    Join(record->groups, group);
    return record->bundle;
}

bool LoadManager::IsInGroup(std::string_view assetBundle, std::string_view group)
{
    const auto& records = TheWorld().Get<Tables>().records;
    const auto found = records.find(assetBundle);
    return found != records.end() && std::ranges::find(found->second.groups, group) != found->second.groups.end();
}

void LoadManager::UnloadAssetBundleGroup(BundleNames groups, bool, bool)
{
    auto& records = TheWorld().Get<Tables>().records;
    for (auto entry = records.begin(); entry != records.end();) {
        auto& held = entry->second.groups;
        const auto released = std::erase_if(held, [&](const auto& group) { return std::ranges::find(groups, group) != groups.end(); });
        entry = released > 0 && held.empty() ? records.erase(entry) : std::next(entry);
    }
}

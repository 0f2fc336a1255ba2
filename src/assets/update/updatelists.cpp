#include "assets/update/assetbundleupdate.h"

// Functions for lists of packs: which ones belong together, which are missing, and how large they are.

AssetBundleUpdate::Sizes AssetBundleUpdate::GetSizeForDown(Names request, bool checkCaching, bool loadDependencies) const
{
    request = CheckAssetBestVariant(std::move(request));
    request = loadDependencies ? CheckAssetDependencies(request) : RemoveSameRequest(request);
    Sizes sizes;
    for (const std::string& name : checkCaching ? CheckAssetBundleVersion(request) : request)
        if (const auto info = AssetBundleManager::assetInfos.find(name); info != AssetBundleManager::assetInfos.end())
            sizes.netSize += info->second.size;
    return sizes;
}

AssetBundleUpdate::Names AssetBundleUpdate::GetBundleList(std::string_view key)
{
    for (const auto& list : BundleRequestList)
        if (list->BundleListInfos.key == key)
            return CheckAssetBestVariant(list->BundleListInfos.bundles);
    return {};
}

AssetBundleUpdate::Names AssetBundleUpdate::CheckAssetBestVariant(Names names)
{
    for (std::string& name : names)
        name = AssetBundleManager::RemapVariantName(name);
    return names;
}

AssetBundleUpdate::Names AssetBundleUpdate::CheckAssetDependencies(const Names& names)
{
    Names result;
    std::set<std::string> seen;
    const auto add = [&](const std::string& name) {
        if (seen.insert(name).second)
            result.push_back(name);
    };
    for (const std::string& given : names) {
        const std::string name = AssetBundleManager::RemapVariantName(given);
        if (seen.contains(name) || AssetBundleManager::GetAssetHash128(name).empty())
            continue;
        for (const std::string& needed : AssetBundleManager::GetAssetDependencies(name))
            add(needed);
        add(name);
    }
    return result;
}

AssetBundleUpdate::Names AssetBundleUpdate::RemoveSameRequest(const Names& names)
{
    Names result;
    std::set<std::string_view> seen;
    for (const std::string& name : names)
        if (seen.insert(name).second)
            result.push_back(name);
    return result;
}

AssetBundleUpdate::Names AssetBundleUpdate::CheckAssetBundleVersion(const Names& names)
{
    Names result;
    for (const std::string& name : RemoveSameRequest(names)) {
        if (AssetBundleManager::GetAssetCaching(name))
            continue;
        if (AssetBundleManager::GetAssetHash128(name).empty())
            spdlog::error("加载未知资源:::{} (no list of versions has this pack)", name);
        else
            result.push_back(name);
    }
    return result;
}

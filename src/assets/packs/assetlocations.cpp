#include "assets/packs/assetbundlemanager.h"
#include "assets/packs/bundlecache.h"
#include "assets/packs/sourcepacks.h"

#include <fmt/format.h>

// The functions of AssetBundleManager for the place, the version and the variants of each pack.

std::string AssetBundleManager::GetAssetHash128(std::string_view name)
{
    const auto info = assetInfos.find(name);
    if (!AssetBundleManifestObject || info == assetInfos.end() || AssetBundleManifestObject->GetAssetBundleHash(name).empty())
        return "";
    return info->second.NewHash128();
}

bool AssetBundleManager::HashAssetBundle(std::string_view name, bool remapVariantName)
{
    const std::string meant = remapVariantName ? RemapVariantName(name) : std::string(name);
    return !GetAssetHash128(meant).empty() || sourcepacks::Find(meant);
}

PackRequest::Wanted AssetBundleManager::WantedOf(const std::string& name)
{
    const auto info = assetInfos.find(name);
    if (info == assetInfos.end())
        throw std::out_of_range(fmt::format("no version list knows the asset pack {}", name));
    AssetInfo& wanted = info->second;
    // `hash128` is the MD5 digest of a pack. The file that lists all packs has no CRC, and its digest is in `md5`.
    return { name, wanted.NewHash128(), wanted.crc, wanted.crc != 0 ? wanted.hash128 : wanted.md5, wanted.size };
}

bool AssetBundleManager::GetAssetCaching(const std::string& name)
{
    const auto [known, isNew] = assetCachingDict.try_emplace(name);
    if (isNew)
        known->second = TheWorld().Get<BundleCache>().Has(name, GetAssetHash128(name));
    return known->second;
}

const std::vector<std::string>& AssetBundleManager::GetAssetDependencies(const std::string& name)
{
    const auto [known, isNew] = assetDependenciesDict.try_emplace(name);
    if (isNew && AssetBundleManifestObject)
        for (const std::string& needed : AssetBundleManifestObject->GetAllDependencies(name))
            known->second.push_back(RemapVariantName(needed));
    return known->second;
}

void AssetBundleManager::SetAssetPackLocation(const std::string& name, std::string path, uint64_t offset)
{
    assetPackDownloadDict[name] = { std::move(path), offset };
    SetAssetCaching(name);
}

void AssetBundleManager::SetSourceAssetBundleURL(const std::string& address)
{
    BaseDownloadingURL = fmt::format("{}{}/", address, GetPlatformName());
}

std::string AssetBundleManager::GetAssetBundleBaseDownloadingURL(const std::string& name)
{
    for (const auto& other : overrideBaseDownloadingURL)
        if (const std::optional<std::string> address = other(name))
            return *address;
    return BaseDownloadingURL;
}

std::string_view AssetBundleManager::GetPlatformName()
{
#if defined(__ANDROID__)
    return "Android";
#elif defined(__EMSCRIPTEN__)
    return "WebGL";
#elif defined(_WIN32)
    return "Windows";
#elif defined(__APPLE__)
    return TARGET_OS_IPHONE ? "iOS" : "OSX";
#else
    return "Linux";
#endif
}

void AssetBundleManager::SetAssetVariants(const std::string& name)
{
    const size_t point = name.find('.');
    if (point == name.npos)
        return;
    const std::string variant = name.substr(point + 1, name.find('.', point + 1) - point - 1);
    assetVariantsDict[name.substr(0, point)][variant] = name;
    if (std::ranges::find(ActiveVariants, variant) == ActiveVariants.end())
        ActiveVariants.push_back(variant);
}

std::string AssetBundleManager::RemapVariantName(std::string_view name)
{
    if (const auto known = remapVariantNameDict.find(name); known != remapVariantNameDict.end())
        return known->second;
    std::string mapped(name);
    const size_t point = name.find('.');
    const std::string_view base = point == 0 ? name : name.substr(0, point);
    if (const auto variants = assetVariantsDict.find(base); variants != assetVariantsDict.end()) {
        const auto preferred
            = std::ranges::find_if(ActiveVariants, [&](const std::string& variant) { return variants->second.contains(variant); });
        if (preferred != ActiveVariants.end())
            mapped = variants->second.at(*preferred);
    }
    return remapVariantNameDict[std::string(name)] = mapped;
}

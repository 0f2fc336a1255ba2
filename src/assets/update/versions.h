#pragma once

#include "platform/describe.h"

#include <map>

/// One pack in the version lists of the content server.
struct AssetInfo {
    int32_t size = 0;
    std::string hash128;
    uint32_t crc = 0;
    std::string m_newHash128;
    std::string md5; // of the manifest's file, which has no checksum

    /// Returns the version, which names the pack's folder in the cache. A list from the server can contain it; if that is not a
    /// valid hash, it is computed.
    const std::string& NewHash128();
};
using AssetInfos = std::map<std::string, AssetInfo, std::less<>>;

/// A pack that came with the program.
struct StreamingAssetBundle {
    std::string name, hash128;
    uint32_t crc = 0;
    std::string m_newHash128;
};
struct StreamingAssetBundleInfo {
    std::vector<StreamingAssetBundle> bundles;
};

/// Packs that are new in this version, so that the first update fetches them too.
struct NewVersionInofList {
    std::vector<std::string> newVersionList;
};

/// A named list of packs, such as "ununload".
struct BundleListInfo {
    std::string key;
    std::vector<std::string> bundles;
};
struct BundleRequestListScriptableObject {
    BundleListInfo BundleListInfos;
};

/// All packs of a version, with the packs that each needs. A name may end in a variant: "lqzlanguages.en".
class AssetBundleManifest {
public:
    struct Entry {
        std::string hash;
        std::vector<std::string> needs;
    };
    std::map<std::string, Entry, std::less<>> bundles;

    std::vector<std::string> GetAllAssetBundles() const;
    std::vector<std::string> GetAllAssetBundlesWithVariant() const;
    /// Empty for an unknown pack.
    std::string GetAssetBundleHash(std::string_view name) const;
    /// Direct and indirect ones, each after those it needs itself.
    std::vector<std::string> GetAllDependencies(std::string_view name) const;
};

/// Returns whether a text is a valid version: 32 hexadecimal digits in lower case.
bool IsVersionHash(std::string_view text);

/// False for what would leave the cache's folder as a path: "../x", "/x", "a//b", "a\b", "c:x".
bool IsSafeBundleName(std::string_view name);

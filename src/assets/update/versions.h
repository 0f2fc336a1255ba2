#pragma once

#include "platform/describe.h"

#include <map>

/// One pack in the version lists of the content server.
struct AssetInfo {
    int32_t size = 0; // in bytes
    std::string hash128;
    uint32_t crc = 0;
    std::string m_newHash128;
    std::string md5; // only for the manifest's file, which has no CRC

    /// Returns the version, which is the name of the pack's folder in the cache. The server's list can contain it; if that is no valid
    /// hash, it is computed.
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

/// Packs that are new in this version, so the first update downloads them as well.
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

/// All packs of a version, with their dependencies. A name can end with a variant: "lqzlanguages.en".
class AssetBundleManifest {
public:
    struct Entry {
        std::string hash;
        std::vector<std::string> needs;
    };
    std::map<std::string, Entry, std::less<>> bundles;

    std::vector<std::string> GetAllAssetBundles() const;
    std::vector<std::string> GetAllAssetBundlesWithVariant() const;
    /// Returns the hash of a pack, or an empty text for an unknown one.
    std::string GetAssetBundleHash(std::string_view name) const;
    /// Returns all packs on which this one depends directly or indirectly; each follows its own dependencies.
    std::vector<std::string> GetAllDependencies(std::string_view name) const;
};

/// Returns whether a text is a valid version: 32 hexadecimal digits in lower case.
bool IsVersionHash(std::string_view text);

/// Returns false for names that would lead out of the cache's folder when used as a path: "../x", "/x", "a//b", "a\b", "c:x".
bool IsSafeBundleName(std::string_view name);

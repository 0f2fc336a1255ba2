/*
 * Gives the version lists their described fields, and answers questions about a version's packs:
 * their cache version, their dependencies in load order, and whether a name may become a path.
 * TakeInfos and TakeManifest filter names through IsSafeBundleName before storing them; the
 * manifest's methods then only read its map.
 */
#include "assets/update/versions.h"

#include "platform/digest/digest.h"

DESCRIBE(AssetInfo, size, hash128, crc, m_newHash128)
DESCRIBE(StreamingAssetBundle, name, hash128, crc, m_newHash128)
DESCRIBE(StreamingAssetBundleInfo, bundles)
DESCRIBE(NewVersionInofList, newVersionList)
DESCRIBE(BundleListInfo, key, bundles)
DESCRIBE(BundleRequestListScriptableObject, BundleListInfos)
DESCRIBE(AssetBundleManifest::Entry, hash, needs)

const std::string& AssetInfo::NewHash128()
{
    // The result is stored, so a later change of `hash128` or `crc` has no effect once a valid
    // hash is there.
    if (!IsVersionHash(m_newHash128))
        m_newHash128 = digest::Md5(hash128 + std::to_string(crc));
    return m_newHash128;
}

std::vector<std::string> AssetBundleManifest::GetAllAssetBundles() const
{
    std::vector<std::string> names;
    for (const auto& [name, entry] : bundles)
        names.push_back(name);
    return names;
}

std::vector<std::string> AssetBundleManifest::GetAllAssetBundlesWithVariant() const
{
    std::vector<std::string> names = GetAllAssetBundles();
    // A dot anywhere in the name counts, even in a folder part.
    std::erase_if(names, [](const std::string& name) { return name.find('.') == name.npos; });
    return names;
}

std::string AssetBundleManifest::GetAssetBundleHash(std::string_view name) const
{
    const auto found = bundles.find(name);
    return found == bundles.end() ? "" : found->second.hash;
}

std::vector<std::string> AssetBundleManifest::GetAllDependencies(std::string_view name) const
{
    // `open` starts with the pack itself, so a circular dependency can't add it to its own result.
    std::vector<std::string> all, open { std::string(name) };
    const auto visit = [&](const auto& visit, std::string_view from) -> void {
        const auto found = bundles.find(from);
        if (found == bundles.end())
            return;
        for (const std::string& needed : found->second.needs) {
            if (std::ranges::find(open, needed) != open.end())
                continue; // already visited, or a circular dependency
            open.push_back(needed);
            visit(visit, needed);
            // Added after its own needs: if a needs b and c, and b needs c, the result is c, b. A
            // needed pack that the manifest lacks is still listed.
            all.push_back(needed);
        }
    };
    visit(visit, name);
    return all;
}

bool IsVersionHash(std::string_view text) { return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos; }

bool IsSafeBundleName(std::string_view name)
{
    // The length 3 is needed, because the text would otherwise end before the null character.
    if (name.empty() || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos)
        return false;
    // With `<=`, a slash at the end leaves an empty last part, so "a/" is refused.
    for (size_t start = 0; start <= name.size();) {
        const size_t end = std::min(name.find('/', start), name.size());
        const std::string_view part = name.substr(start, end - start);
        const bool isInVersion = IsVersionHash(part) && end < name.size(); // such a folder can contain a version of another pack
        if (part.empty() || part == "." || part == ".." || isInVersion)
            return false;
        start = end + 1;
    }
    return true;
}

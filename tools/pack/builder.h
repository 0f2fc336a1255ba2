#pragma once

#include "assets/packs/content.h"
#include "assets/update/versions.h"

#include <set>

/// Writes packs and version lists as the client expects them:
///
///     OUT/AssetBundles/PLATFORM/  what the content server offers: version.txt, the lists, and each pack as NAME.pack
///     OUT/app/              what comes with the program: built-in.pack, and assetfiles with the packs of list "install"
class PackBuilder {
public:
    PackBuilder(const Content& content, std::filesystem::path out, std::string platform);

    void Write();

    /// Files that were new or different.
    int written = 0;
    int packs = 0;

private:
    void WritePack(const std::string& name);
    /// What its plan names, and the packs of all pieces that its templates are made of.
    std::vector<std::string> NeedsOf(const std::string& name) const;
    void WriteLists();
    void WriteInstalled();
    /// Writes a list as a pack of its own, and gives "hash|crc".
    std::string WriteList(const std::string& name, std::vector<StoredAsset> assets);
    void WriteFile(const std::filesystem::path& file, std::string_view bytes);
    void RemoveOthers() const;

    const Content& content_;
    const std::filesystem::path out_, server_;
    const std::string platform_;
    std::map<std::string_view, std::string> packOfTemplate_;
    AssetInfos infos_;
    AssetBundleManifest manifest_;
    std::map<std::string, std::string> installed_;
    std::set<std::filesystem::path> files_;
};

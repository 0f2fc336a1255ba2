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

    /// Writes all packs and the lists of them, and deletes older packs that no longer belong to them.
    void Write();

    /// Number of files that were new or have changed.
    int written = 0;
    int packs = 0;

private:
    void WritePack(const std::string& name);
    /// Returns the dependencies of a pack: those in its settings, and the packs of all templates that its own templates contain.
    std::vector<std::string> NeedsOf(const std::string& name) const;
    void WriteLists();
    void WriteInstalled();
    /// Writes a list as a separate pack. Returns its "hash|crc".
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

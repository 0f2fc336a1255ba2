#include "tools/pack/builder.h"

#include "platform/digest/digest.h"
#include "platform/store/folder.h"

#include <pugixml.hpp>

namespace {

/// Lists that the program needs. They are written even if they contain no packs.
constexpr std::array<std::string_view, 12> lists { "0", "1", "sprites", "ununload", "main_ui", "battleasset", "dress", "mount", "plot",
    "server_0", "server_initAsset", "server_ununload" };

/// The lists for packs that name none. These packs are downloaded with the first update, so that no battle has to wait for them.
const std::vector<std::string> withFirstUpdate { "1" };

std::string Text(const json::value& value) { return json::serialize(value); }

bool IsTemplate(const StoredAsset& asset) { return asset.kind == AssetKind::Template || asset.kind == AssetKind::Scene; }

}

PackBuilder::PackBuilder(const Content& content, std::filesystem::path out, std::string platform)
    : content_(content)
    , out_(std::move(out))
    , server_(out_ / "AssetBundles" / platform)
    , platform_(std::move(platform))
{
    for (const auto& [name, pack] : content_.packs)
        for (const StoredAsset& asset : pack.assets)
            if (IsTemplate(asset) && name != Content::builtIn) // the built-in pack is always loaded, so it is never a dependency
                packOfTemplate_[asset.name] = name;
}

void PackBuilder::Write()
{
    for (const auto& [name, pack] : content_.packs)
        WritePack(name);
    WriteInstalled();
    WriteLists();
    RemoveOthers();
}

/// Writes a pack, and notes its checksums and dependencies for the lists.
void PackBuilder::WritePack(const std::string& name)
{
    const std::string bytes = content_.Write(name);
    if (name == Content::builtIn)
        return WriteFile(out_ / "app" / (name + ".pack"), bytes);
    if (!IsSafeBundleName(name))
        throw std::runtime_error(fmt::format("a pack cannot be named '{}'", name));
    const PackPlan& plan = content_.packs.at(name).plan;
    const std::vector<std::string> needs = NeedsOf(name);
    for (const std::string& needed : needs)
        if (!content_.packs.contains(needed))
            throw std::runtime_error(fmt::format("pack '{}' needs '{}', which does not exist", name, needed));
    const std::string hash = digest::Md5(bytes);
    infos_[name] = { int32_t(bytes.size()), hash, PackFile::FromBytes(bytes)->Crc(), "" };
    manifest_.bundles[name] = { hash, needs };
    WriteFile(server_ / (name + ".pack"), bytes);
    if (std::ranges::find(plan.lists, "install") != plan.lists.end())
        installed_[name] = bytes;
    ++packs;
}

std::vector<std::string> PackBuilder::NeedsOf(const std::string& name) const
{
    const Content::Pack& pack = content_.packs.at(name);
    std::vector<std::string> needs = pack.plan.needs;
    for (const StoredAsset& asset : pack.assets) {
        pugi::xml_document xml;
        if (IsTemplate(asset))
            xml.load_buffer(asset.bytes.data(), asset.bytes.size());
        for (const pugi::xpath_node& piece : xml.select_nodes("//* | //@cell")) {
            const auto from = packOfTemplate_.find(piece.attribute() ? piece.attribute().value() : piece.node().name());
            if (from != packOfTemplate_.end() && from->second != name && std::ranges::find(needs, from->second) == needs.end())
                needs.push_back(from->second);
        }
    }
    return needs;
}

std::string PackBuilder::WriteList(const std::string& name, std::vector<StoredAsset> assets)
{
    const std::string bytes = PackFile::Write(std::move(assets));
    WriteFile(server_ / (name + ".pack"), bytes);
    return fmt::format("{}|{}", digest::Md5(bytes), PackFile::FromBytes(bytes)->Crc());
}

/// Writes the lists of packs, and then the version file, which refers to them.
void PackBuilder::WriteLists()
{
    std::map<std::string, std::vector<std::string>, std::less<>> named;
    for (const std::string_view list : lists)
        named.emplace(list, std::vector<std::string>());
    for (const auto& [name, pack] : content_.packs)
        for (const std::string& list : pack.plan.lists.empty() && infos_.contains(name) ? withFirstUpdate : pack.plan.lists)
            named[list].push_back(name);

    std::deque<std::string> texts;
    std::vector<StoredAsset> records;
    for (const auto& [key, bundles] : named)
        records.push_back({ key, AssetKind::Record, "BundleRequestListScriptableObject", {},
            texts.emplace_back(Text(ToJson(BundleRequestListScriptableObject { { key, bundles } }))) });
    const std::string bundleList = PackFile::Write(records);
    infos_["bundlerequestlist"] = { int32_t(bundleList.size()), digest::Md5(bundleList), PackFile::FromBytes(bundleList)->Crc(), "" };
    manifest_.bundles["bundlerequestlist"] = { digest::Md5(bundleList), {} };
    WriteFile(server_ / "bundlerequestlist.pack", bundleList);

    json::object sizes, all;
    for (const auto& [name, info] : infos_)
        sizes[name] = ToJson(info);
    for (const auto& [name, entry] : manifest_.bundles)
        all[name] = ToJson(entry);
    const std::string news = Text(ToJson(NewVersionInofList { named["newversion"] }));
    const std::string manifest = WriteList(platform_, { { "AssetBundleManifest", AssetKind::Text, {}, {}, Text(all) } });
    const json::array version { manifest.substr(0, manifest.find('|')),
        WriteList("assetbundleinfo", { { "assetbundleinfo", AssetKind::Text, {}, {}, Text(sizes) } }),
        WriteList("newversionlist", { { "newversionlist", AssetKind::Text, {}, {}, news } }) };
    WriteFile(server_ / "version.txt", Text(version)); // written last, because from then on players get the new version
}

/// Writes the packs that are installed with the program into one file.
void PackBuilder::WriteInstalled()
{
    StreamingAssetBundleInfo info;
    json::object all;
    for (const auto& [name, bytes] : installed_) {
        info.bundles.push_back({ name, infos_[name].hash128, infos_[name].crc, "" });
        all[name] = ToJson(manifest_.bundles[name]);
    }
    const std::string list = PackFile::Write({ { "StreamingAssetsBundleInfo", AssetKind::Text, {}, {}, Text(ToJson(info)) } });
    all["bundleinfo"] = ToJson(AssetBundleManifest::Entry { digest::Md5(list), {} });
    installed_["bundleinfo"] = list;
    installed_["manifest"] = PackFile::Write({ { "AssetBundleManifest", AssetKind::Text, {}, {}, Text(all) } });

    std::deque<std::string> names;
    std::vector<StoredAsset> packs;
    for (const auto& [name, bytes] : installed_)
        packs.push_back({ names.emplace_back("assetpack/AssetBundles/" + name), AssetKind::Text, {}, {}, bytes });
    WriteFile(out_ / "app" / "assetfiles", PackFile::Write(packs));
}

/// Writes a file, unless it already has this content.
void PackBuilder::WriteFile(const std::filesystem::path& file, std::string_view bytes)
{
    files_.insert(file);
    std::error_code none;
    if (std::filesystem::file_size(file, none) == bytes.size() && !none && store::ReadAll(file) == bytes)
        return;
    std::filesystem::create_directories(file.parent_path());
    store::Replace(file, bytes);
    ++written;
}

/// Deletes packs of earlier builds that no longer exist.
void PackBuilder::RemoveOthers() const
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator(server_))
        if (entry.path().extension() == ".pack" && !files_.contains(entry.path()))
            std::filesystem::remove(entry.path());
}

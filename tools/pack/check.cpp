#include "tools/pack/check.h"
#include "tools/pack/viewnames.h"

#include "assets/packs/assetbundle.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/ui/templates.h"

namespace {

/// Creates a template once, or reads a settings record. Throws if there is a mistake in it.
void Check(const StoredAsset& asset, World& world)
{
    if (asset.kind == AssetKind::Data)
        templates.CheckData(asset.name);
    else if (asset.kind == AssetKind::Template || asset.kind == AssetKind::Scene)
        templates.Make(asset.name, world, nullptr, Born::Inactive)->Destroy(When::Now);
}

}

void CheckContent(const Content& content)
{
    for (const auto& [name, pack] : content.packs)
        AssetBundle(name, PackFile::FromBytes(content.Write(name))); // the constructor registers the pack's templates and texts
    for (const std::string& name : WrongViewNames()) // players read "Not open yet." there
        spdlog::warn(name);
    std::string mistakes;
    World world;
    const RunningWorld running(world);
    for (const auto& [name, pack] : content.packs) {
        for (const StoredAsset& asset : pack.assets) {
            try {
                Check(asset, world);
            } catch (const std::exception& error) {
                mistakes += fmt::format("{}{}", mistakes.empty() ? "" : "\n", error.what());
            }
            world.Frame(0); // destroyed objects are deleted at the end of a frame
            templates.Forget();
        }
    }
    if (!mistakes.empty())
        throw std::runtime_error(mistakes);
}

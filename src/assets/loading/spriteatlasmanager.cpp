#include "assets/loading/spriteatlasmanager.h"

#include "assets/loading/loadmanager.h"
#include "core/constutility.h"
#include "platform/digest/digest.h"
#include "platform/values/utf8.h"

using M::Common::SpriteAtlas;

DESCRIBE(SpriteAtlas, sprites)
DESCRIBE(M::Common::SpriteAtlasManager)

namespace M::Common {

namespace {

const bool registered = BeforeFirstScene(SpriteAtlasManager::CreateSpriteAtlasManager);
constexpr auto group = ConstUtility::BUNDLEKWY_SPRITE;

/// Returns whether packs may be used.
bool HasPacks() { return LoadManager::IsValid() && LoadManager::IsLoadLoadManagerAsset(); }

}

std::string SpriteAtlasManager::PackOf(std::string tag) { return "sprites/" + digest::Md5(values::Lower(tag)); }

void SpriteAtlasManager::RequestAtlas(const std::string& tag, OnAtlas callback)
{
    const bool isInBoth = tag.starts_with("BR_");
    if (tag.starts_with("B_") || (isInBoth && HasPacks()))
        Start(IEBundelRequestAtlas(tag, std::move(callback)));
    else if (tag.starts_with("R_") || isInBoth)
        callback(LoadManager::LoadResources<SpriteAtlas>("Sprites/" + tag));
}

/// Loads a sprite atlas from its pack, as soon as packs may be used.
Routine SpriteAtlasManager::IEBundelRequestAtlas(std::string tag, OnAtlas callback)
{
    co_await Until(HasPacks);
    const std::string pack = PackOf(tag);
    co_await LoadManager::LoadAssetBundle({ .names = pack, .loadDependencies = false, .group = group, .runInBackground = true });
    callback(LoadManager::GetBundleAsset<SpriteAtlas>(pack, tag));
}

void SpriteAtlasManager::UnloadSpriteAtlas(const std::string& tag, bool isResources)
{
    const bool isInPack = !isResources && (tag.starts_with("B_") || tag.starts_with("BR_"));
    if (isInPack && HasPacks())
        LoadManager::UnloadAssetBundle(PackOf(tag), group, /*unloadAllLoadedObjects=*/true);
    else
        BuiltInPack().Sweep();
}

}

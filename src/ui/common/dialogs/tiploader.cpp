#include "ui/common/dialogs/tiploader.h"

#include "assets/packs/assetbundletrack.h"
#include "core/theworld.h"
#include "game/uiviewname.h"
#include "platform/guid.h"
#include "platform/ui/templates.h"

namespace {

struct Wish {
    Ref<GameObject> parent;
    TipLoader::Made made;
};

std::map<std::string, Wish> wishes; // by the name of the template
const bool registered = OnFreshStart([] { wishes.clear(); });

/// Creates the tip that was requested, now that its pack is loaded.
void Fulfil(const std::string& templet, const std::string& group)
{
    const auto found = wishes.find(templet);
    const Wish wish = found == wishes.end() ? Wish() : std::move(found->second);
    wishes.erase(templet);
    const Ref<GameObject> made = wish.parent ? templates.Make(templet, TheWorld(), wish.parent) : nullptr;
    AssetBundleTrack::GetOrAddBundleTrack(made, group, /*autoUnloadIfNull=*/true); // if the tip is null, this releases the pack
    if (made && wish.made)
        wish.made(made);
}

}

void TipLoader::Make(const std::string& templet, Ref<GameObject> parent, Made made)
{
    if (!parent)
        return;
    const bool isNew = wishes.insert_or_assign(templet, Wish { parent, std::move(made) }).second;
    if (!isNew)
        return;
    const std::string group = NewGuid();
    LoadManager::LoadAssetBundle({ .names = UIViewName::BUNDLE_DIR,
        .group = group,
        .onCompleted = [templet, group] { Fulfil(templet, group); },
        .onFailed = [templet](const std::string&) { wishes.erase(templet); }, // so the next call tries again
        .runInBackground = true });
}

void TipLoader::Cancel(const std::string& templet)
{
    if (const auto found = wishes.find(templet); found != wishes.end())
        found->second = {};
}

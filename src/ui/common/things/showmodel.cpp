#include "ui/common/things/showmodel.h"

#include "assets/packs/assetbundletrack.h"

void ShowModel(Ref<stage::Showcase> box, const std::string& pack, const std::string& name, std::function<void(Ref<GameObject>)> shown)
{
    // An empty object keeps the place until the pack is there, and tells whether it is still wanted.
    const Ref<GameObject> place = box->world.Create(name, box->object);
    box->Put(place);
    AssetBundleTrack::GetBundleObject<Template>(place, pack, name, [place, shown = std::move(shown)](const Ptr<Template>& model) {
        if (!place || !model)
            return;
        const Ref<GameObject> made = model->Make(place->world, place);
        if (shown)
            shown(made);
    });
}

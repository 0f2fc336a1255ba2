#include "ui/common/things/showmodel.h"

#include "assets/packs/assetbundletrack.h"

void ShowModel(Ref<stage::Showcase> box, const std::string& pack, const std::string& name, std::function<void(Ref<GameObject>)> shown)
{
    // An empty object reserves the place until the pack is loaded. If it has been destroyed by then, another model was requested.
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

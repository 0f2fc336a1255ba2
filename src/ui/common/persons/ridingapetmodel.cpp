#include "ui/common/persons/ridingapetmodel.h"

#include "assets/packs/assetbundletrack.h"
#include "assets/update/assetbundleupdate.h"
#include "platform/motion/clip.h"
#include "platform/random.h"
#include "platform/values/lists.h"
#include "platform/values/utf8.h"
#include "platform/world.h"

DESCRIBE(RidingAPetModel)

namespace {

/// A second idle clip, which only some animals have.
constexpr auto secondIdle = "idle2";

}

void RidingAPetModel::CreateRidingAPet(std::string_view loadId, Ref<GameObject> layer, Made onComplete, Moves moves, Place place)
{
    const std::string name(values::Entry(loadId, 0, '_'));
    if (name.empty())
        return onComplete(nullptr);
    const std::string key = AssetBundleUpdate::GetNewRequestGuid(), pack = "mounts/" + values::Lower(name);
    AppLoad::LoadAsset(pack, key, [=] {
        const auto model = LoadManager::GetBundleAsset<Template>(pack, name);
        if (!layer || !model) {
            LoadManager::UnloadAssetBundleGroup(key, /*unloadAllLoadedObjects=*/true);
            if (layer)
                onComplete(nullptr);
            return;
        }
        const Ref<GameObject> made = model->Make(layer->world, layer);
        AssetBundleTrack::GetOrAddBundleTrack(made, key);
        const auto mount = made->Find<RidingAPetModel>();
        mount->body_ = made->Find<stage::Body>(); // set here, as OnCreate hasn't been called yet if the layer is hidden
        mount->isUI = place == Place::Screen;
        mount->SetAction(IDLE);
        onComplete(mount);
        if (moves == Moves::No && mount)
            mount->body_->speed = 0;
    });
}

void RidingAPetModel::OnCreate() { body_ = object->Find<stage::Body>(); }

void RidingAPetModel::SetAction(std::string_view action)
{
    const std::string clip = values::Lower(action);
    if (object->ActiveInScene() && motion::clips.Has(body_->player.family + clip))
        body_->Play(clip);
}

/// Now and then plays another idle movement. Outside of screens, a mount without a rider is destroyed.
void RidingAPetModel::OnAfterFrame()
{
    if (!person && !isUI) {
        object->Destroy();
        return;
    }
    if (body_->clip != "idle")
        return;
    const int32_t passes = body_->player.Passes();
    const bool isNew = passes > idleTimes_;
    idleTimes_ = passes;
    if (!isNew || !motion::clips.Has(body_->player.family + secondIdle))
        return;
    static Random random; // for looks only; the game's rules have random numbers of their own
    if (random.Share() < 0.25f)
        body_->Play(secondIdle);
}

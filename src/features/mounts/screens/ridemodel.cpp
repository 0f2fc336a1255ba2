#include "features/mounts/screens/ridemodel.h"

#include "data/tables/rides.h"
#include "platform/stage/showcase.h"
#include "ui/common/things/showmodel.h"

DESCRIBE(RideModel, isStopAnimation, modelContainer)

void RideModel::UpdateUI()
{
    const std::string name = Data()->urlSwf.substr(0, Data()->urlSwf.find('_'));
    std::string pack = "mounts/" + name;
    std::ranges::transform(pack, pack.begin(), [](char letter) { return char(std::tolower(uint8_t(letter))); });
    ShowModel(modelContainer, pack, name, [me = Ref<RideModel>(*this)](const Ref<GameObject>& model) {
        if (!me)
            return;
        if (me->isStopAnimation)
            model->Find<stage::Body>()->speed = 0;
        if (me->LoadComplete)
            me->LoadComplete();
    });
}

void RideModel::UpdateUINull() { modelContainer->Put(nullptr); }

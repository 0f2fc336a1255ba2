#include "ui/common/persons/ridemodel.h"

#include "data/mounts/rows.h"
#include "platform/stage/showcase.h"
#include "ui/common/persons/ridingapetmodel.h"

DESCRIBE(RideModel, isStopAnimation, modelContainer)

/// Loads the mount. It is shown only if no other one has been requested meanwhile.
void RideModel::UpdateUI()
{
    UpdateUINull();
    const auto moves = isStopAnimation ? RidingAPetModel::Moves::No : RidingAPetModel::Moves::Yes;
    const auto show = [me = Ref<RideModel>(*this), request = request_](const Ref<RidingAPetModel>& made) {
        if (!me || me->request_ != request) {
            if (made)
                made->object->Destroy();
            return;
        }
        if (!made)
            return;
        me->ride = made;
        me->modelContainer->Put(made->object);
        if (me->LoadComplete)
            me->LoadComplete();
    };
    RidingAPetModel::CreateRidingAPet(Data()->urlSwf, modelContainer->object, show, moves, RidingAPetModel::Place::Screen);
}

void RideModel::UpdateUINull()
{
    ++request_; // a mount that is still being loaded isn't shown any more
    ride = nullptr;
    modelContainer->Put(nullptr);
}

#include "core/scene/customsmb.h"

#include "platform/gameobject.h"

#include <cmath>

DESCRIBE(M::Common::CustomSMB, stateName, layer, loopData)

namespace M::Common {

/// Watches the animator, and calls back when its state `stateName` begins, in each of its frames, and when it ends.
void CustomSMB::OnAnimate()
{
    if (!animator)
        animator = object->Find<motion::Animator>();
    if (!animator || !animator->Has(stateName) || animator->State(size_t(layer)) != stateName)
        return Exit();
    const motion::Mix& shown = animator->Shown(size_t(layer));
    const motion::Mix::Playing now = shown.Newest(); // a copy, because OnStateExit may play another state
    const bool isFadingIntoItself = shown.Fading() && shown.Oldest().clip == now.clip;
    if (now.number != visit_)
        Exit();
    if (!isInitData_ && isFadingIntoItself)
        return; // the next visit begins when the fade has ended
    visit_ = now.number;
    turns_ = now.head.Turns();
    seconds_ = now.clip->seconds;
    if (!std::exchange(isInitData_, true))
        Initialize();
    OnStateUpdate();
}

/// Ends the visit to the state, if there is one.
void CustomSMB::Exit()
{
    if (std::exchange(isInitData_, false))
        OnStateExit();
}

void CustomSMB::Initialize()
{
    doUpdate = true;
    stateEnterNormalizedTime_ = std::floor(turns_);
}

void CustomSMB::CheckNextLoop()
{
    if (loopData && std::floor(turns_) != stateEnterNormalizedTime_)
        Initialize();
    else if (!loopData && turns_ >= 1)
        doUpdate = false;
}

}

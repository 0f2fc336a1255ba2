#include "battle/net/netsound.h"

#include "battle/net/utility.h"

DESCRIBE(M_NetSound)
REMOTE(M_NetSound, RumqRPC_OnDisable, Owner)
REMOTE(M_NetSound, RumqRPC_Destroy, Owner)

void M_NetSound::OnDisable()
{
    if (!std::exchange(isDisable_, true))
        Tell("RumqRPC_OnDisable");
}

void M_NetSound::OnDestroy()
{
    if (!std::exchange(isDestroy_, true))
        Tell("RumqRPC_Destroy");
}

/// Calls the copies on the other machines if this one owns the sound. Otherwise only takes the sound out of the room.
void M_NetSound::Tell(const char* call)
{
    const Ref<RoomView> view = object->Find<RoomView>();
    if (M_Utility::isNetGameAndMine(view) && view->Id() >= 1)
        view->Call(room::To::All, call);
    else
        RemoveRpc();
}

void M_NetSound::RumqRPC_OnDisable()
{
    if (!IsCopy())
        RemoveRpc();
    else if (!isDisable_)
        object->Destroy(); // nothing would enable this copy again
}

void M_NetSound::RumqRPC_Destroy()
{
    if (!IsCopy())
        RemoveRpc();
    else if (!isDestroy_)
        object->Destroy();
}

void M_NetSound::RemoveRpc()
{
    const Ref<RoomView> view = std::exchange(isRemoveRpc_, true) ? nullptr : object->Find<RoomView>();
    if (view)
        view->Id(0);
}

bool M_NetSound::IsCopy() const { return M_Utility::isNetGameAndNotMine(object->Find<RoomView>()); }

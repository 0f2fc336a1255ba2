#pragma once

#include "platform/component.h"

class RoomView;

/// A sound that all members of a room hear. When its owner disables or destroys it, the copies on the other machines are destroyed.
class M_NetSound : public Component {
public:
    void RumqRPC_OnDisable();
    void RumqRPC_Destroy();
    /// Resets the id of the sound's `RoomView`, so that the room no longer contains it.
    void RemoveRpc();

private:
    void OnEnable() override { isDisable_ = isDestroy_ = isRemoveRpc_ = false; }
    void OnDisable() override;
    void OnDestroy() override;
    void Tell(const char* call);
    bool IsCopy() const;

    bool isDisable_ = false, isDestroy_ = false, isRemoveRpc_ = false;
};

#pragma once

#include "platform/component.h"

class RoomView;

/// A sound that plays for everybody in a room: where its owner switches it off or destroys it, the others do the same.
class M_NetSound : public Component {
public:
    void RumqRPC_OnDisable();
    void RumqRPC_Destroy();
    /// The room knows it no more.
    void RemoveRpc();

private:
    void OnEnable() override { isDisable_ = isDestroy_ = isRemoveRpc_ = false; }
    void OnDisable() override;
    void OnDestroy() override;
    void Tell(const char* call);
    bool IsCopy() const;

    bool isDisable_ = false, isDestroy_ = false, isRemoveRpc_ = false;
};

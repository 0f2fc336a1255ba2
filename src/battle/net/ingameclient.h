#pragma once

#include "core/managers.h"
#include "platform/room/view.h"

namespace M::MasterServer::Master {

/// Receives the battle server's call to start the battle. The battle server sends it from an object of its own with the same view id.
class InGameClient : public BaseINetSingleton<InGameClient> {
public:
    static constexpr int32_t ViewId = 888;

    /// Creates the receiver if necessary and gives it its view id, which an object of an earlier battle may still have.
    static void Listen();

    Signal<> OnServerCall;
    void RumqRPC_OnEventCall() { OnServerCall(); }
};

}

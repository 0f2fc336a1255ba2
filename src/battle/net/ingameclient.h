#pragma once

#include "core/managers.h"
#include "platform/room/view.h"

namespace M::MasterServer::Master {

/// Hears the battle server's call to begin. That one sends it through the same number, from an object of its own.
class InGameClient : public BaseINetSingleton<InGameClient> {
public:
    static constexpr int32_t ViewId = 888;

    /// Makes the receiver if there is none, and takes the number, which an earlier battle may have left to something else.
    static void Listen();

    Signal<> OnServerCall;
    void RumqRPC_OnEventCall() { OnServerCall(); }
};

}

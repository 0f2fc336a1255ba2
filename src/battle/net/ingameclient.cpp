/*
 * Makes the start call available to remote callers and keeps its receiver across scenes.
 */
#include "battle/net/ingameclient.h"

DESCRIBE(M::MasterServer::Master::InGameClient)
REMOTE(M::MasterServer::Master::InGameClient, RumqRPC_OnEventCall, Master)

namespace M::MasterServer::Master {

void InGameClient::Listen() { CreateInstance(/*dontDestroyOnLoad=*/true)->View()->Id(ViewId); }

}

/*
 * Fills the panel's address fields from the global settings, then lets StartSpawn run a routine
 * that sends spawn requests through the one ConnectionToMaster. The routine waits in turn for the
 * connection and for the answer, so requests never overlap.
 */
#include "battle/net/testspawner.h"

#include "battle/net/connectiontomaster.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "platform/ui/widgets.h"
#include "platform/values/numbers.h"
#include "platform/world.h"

using Keelhall::MasterServer::ConnectionToMaster;

DESCRIBE(TestSpawner, ip, port, count, txtOutput, StartSpawn)

void TestSpawner::OnStart()
{
    if (!ConnectionToMaster::I())
        world.Create("ConnectionToMaster")->Add<ConnectionToMaster>();
    ip->text = GlobalData::I()->masterIP();
    port->text = std::to_string(GlobalData::I()->masterPort());
}

void TestSpawner::StartSpawn()
{
    // Ends a series still in progress, so that two routines don't reconnect the same master
    // connection under each other.
    spawning_.Stop();
    spawning_ = Start(Spawn(values::ParseInt(count->text)));
}

/// Requests this number of battle servers one after the other, and shows whether each one has started.
Routine TestSpawner::Spawn(int32_t wanted)
{
    const Ref<ConnectionToMaster> master = ConnectionToMaster::I();
    const auto isUp = [master] { return master->GetConnection().IsConnected(); };
    master->ServerIp = ip->text;
    master->ServerPort = values::ParseInt(port->text);
    master->ConnectToServer();
    for (int32_t i = 1; i <= wanted; ++i) {
        txtOutput->text = fmt::format("{} of {}", i, wanted);
        co_await Until(isUp);
        // Without a value, no answer has come yet; an empty text means success.
        const auto error = New<std::optional<std::string>>();
        master->GetConnection().RequestSpawn({}, "", [error](const auto&, const std::string& cause) { *error = cause; });
        co_await Until([error] { return error->has_value(); });
        if (!(*error)->empty())
            spdlog::error("Failed to create a game: {}", **error);
        txtOutput->text = fmt::format("{} of {}: {}", i, wanted, (*error)->empty() ? "started" : **error);
        // With `wanted` = 2 this makes three connects: one before the loop and one after each
        // answer, even the last.
        master->ConnectToServer();
    }
}

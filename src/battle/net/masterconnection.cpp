#include "battle/net/masterconnection.h"

#include "core/globaldata.h"
#include "core/log.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/underway.h"
#include "platform/world.h"
#include "core/uservo.h"

using namespace Keelhall::MasterServer;

room::Login RoomLogin()
{
    if (UserVO::uid == 0)
        return {};
    return { std::to_string(UserVO::uid),
        { { "openid", UserVO::openid }, { "sessionkey", UserVO::sessionkey }, { "zoneid", UserVO::zoneid } } };
}

void MasterConnection::Connect(const std::string& ip, int32_t port)
{
    Lose("another connection is made");
    ip_ = ip;
    port_ = port;
    awaitedLink_ = world_.Get<Underway>().Mark();
    line_ = room::Dial({ ip, static_cast<uint16_t>(port), GlobalData::I()->roomnetCertificate, UserVO::roomPass });
    const room::Login login = RoomLogin();
    Tell(message::Hello { login.user, login.proof });
    line_->Flush();
}

void MasterConnection::RequestSpawn(
    const std::map<std::string, std::string>& options, const std::string& region, Spawned callback, int32_t timeOut)
{
    if (!IsConnected())
        return callback(nullptr, "there is no connection to the master server");
    message::RequestSpawn request { ++lastAsked_, {}, region, timeOut };
    for (const auto& [key, value] : options)
        request.options[key] = value;
    asked_[request.number] = { std::move(callback), world_.Get<Underway>().Mark() };
    Tell(request);
}

void MasterConnection::RegisterSpawner(const SpawnerOptions& options, const std::string& secret, Registered callback)
{
    registered_ = std::move(callback);
    Tell(message::RegisterSpawner { secret, options });
}

void MasterConnection::Update()
{
    while (const auto bytes = line_ ? line_->Receive() : std::nullopt) {
        const auto read = [&] {
            using namespace message;
            room::Unpack<Welcome, Refused, SpawnRequested, SpawnerRegistered, SpawnProcess, KillProcess>(
                room::Reader(*bytes), [this](const auto& message) { Take(message); });
        };
        if (!Guard(nullptr, "message from the master server", read))
            Lose("the master server sent something unreadable");
    }
    if (line_ && !line_->IsOpen())
        Lose("the connection to the master server was lost");
    if (line_)
        line_->Flush();
}

/// Handles the message that the master server has accepted this program.
void MasterConnection::Take(const message::Welcome&)
{
    isUp_ = true;
    awaitedLink_ = nullptr;
    connected();
}

/// Logs a refusal, unless the last one had the same reason, as the program reconnects again and again. The log is the only place where a
/// host of battle servers can report this.
void MasterConnection::Take(const message::Refused& refused)
{
    if (std::exchange(refusal_, refused.why) != refused.why)
        spdlog::error("The master server refuses this program: {}", refused.why);
    Lose(refused.why);
}

/// Passes the answer to the callback of `RequestSpawn`.
void MasterConnection::Take(const message::SpawnRequested& answer)
{
    const auto asked = asked_.extract(answer.number);
    if (asked.empty())
        return;
    if (answer.error.empty())
        asked.mapped().callback(New<SpawnRequest>(answer.spawnId), "");
    else
        asked.mapped().callback(nullptr, answer.error);
}

void MasterConnection::Take(const message::SpawnerRegistered& registered)
{
    if (const Registered callback = std::exchange(registered_, nullptr))
        callback(registered.spawnerId, "");
}

/// Passes on the master server's request to start a battle server, or answers that this program can't do so.
void MasterConnection::Take(const message::SpawnProcess& request)
{
    if (spawn)
        spawn(request);
    else
        Tell(message::Answer { request.spawnId, Status::NotHandled, "Couldn't find a spawn controller" });
}

void MasterConnection::Take(const message::KillProcess& request)
{
    if (kill)
        kill(request);
}

/// Closes the connection, and reports the reason to everybody who is waiting for an answer.
void MasterConnection::Lose(const std::string& why)
{
    const bool wasUp = std::exchange(isUp_, false);
    line_ = nullptr;
    awaitedLink_ = nullptr;
    if (const Registered callback = std::exchange(registered_, nullptr))
        callback(0, why);
    for (const auto& [number, asked] : std::exchange(asked_, {}))
        asked.callback(nullptr, why);
    if (wasUp)
        disconnected();
}

#pragma once

#include "platform/room/bytes.h"
#include "platform/room/remote.h"

/// The messages between the master server, its clients and the hosts of battle servers.
namespace Keelhall::MasterServer {

enum class MasterOp : uint16_t {
    Hello = 1,
    Welcome,
    Refused,
    RequestSpawn,
    SpawnRequested,
    RegisterSpawner,
    SpawnerRegistered,
    Answer,
    ProcessStarted,
    ProcessKilled,
    ProcessesCount,
    SpawnProcess = 32012,
    KillProcess = 32017,
};

/// The result in a host's answer to a request.
enum class Status : uint8_t { Success = 1, Error = 3, Failed = 6, NotHandled = 8 };

using Texts = OrderedMap<std::string, std::string>;

/// Information about a host of battle servers.
struct SpawnerOptions {
    template <class Wire> void Fields(Wire& wire) { wire & MachineIp & CurrentProcesses & MaxProcesses & Properties & Region; }

    std::string MachineIp = "xxx.xxx.xxx.xxx";
    int32_t CurrentProcesses = 0;
    int32_t MaxProcesses = 0;
    Texts Properties;
    std::string Region = "International";
};

namespace message {

/// The first message of a connection. Players send the same login as to the room server.
struct Hello {
    static constexpr MasterOp op = MasterOp::Hello;
    template <class Wire> void Fields(Wire& wire) { wire & build & user & login; }

    std::string user;
    room::Keys login;
    uint32_t build = room::RemoteCall::Checksum();
};

struct Welcome {
    static constexpr MasterOp op = MasterOp::Welcome;
    template <class Wire> void Fields(Wire&) { }
};

struct Refused {
    static constexpr MasterOp op = MasterOp::Refused;
    template <class Wire> void Fields(Wire& wire) { wire & why; }

    std::string why;
};

/// Requests a battle server for the room in `options`. Accepted only from the master of that room.
struct RequestSpawn {
    static constexpr MasterOp op = MasterOp::RequestSpawn;
    template <class Wire> void Fields(Wire& wire) { wire & number & options & region & timeOut; }

    uint32_t number = 0;
    Texts options;
    std::string region;
    int32_t timeOut = 0; // seconds
};

/// The answer to RequestSpawn. If `error` is empty, the battle server is running.
struct SpawnRequested {
    static constexpr MasterOp op = MasterOp::SpawnRequested;
    template <class Wire> void Fields(Wire& wire) { wire & number & spawnId & error; }

    uint32_t number = 0;
    int32_t spawnId = 0;
    std::string error;
};

struct RegisterSpawner {
    static constexpr MasterOp op = MasterOp::RegisterSpawner;
    template <class Wire> void Fields(Wire& wire) { wire & secret & options; }

    std::string secret;
    SpawnerOptions options;
};

struct SpawnerRegistered {
    static constexpr MasterOp op = MasterOp::SpawnerRegistered;
    template <class Wire> void Fields(Wire& wire) { wire & spawnerId; }

    int32_t spawnerId = 0;
};

struct SpawnProcess {
    static constexpr MasterOp op = MasterOp::SpawnProcess;
    template <class Wire> void Fields(Wire& wire)
    {
        wire & spawnerId & spawnId & spawnCode & customArgs & overrideExePath & properties & roomPass;
    }

    int32_t spawnerId = 0, spawnId = 0;
    std::string spawnCode;
    std::vector<std::string> customArgs;
    std::string overrideExePath;
    Texts properties;
    std::string roomPass;
};

struct KillProcess {
    static constexpr MasterOp op = MasterOp::KillProcess;
    template <class Wire> void Fields(Wire& wire) { wire & spawnerId & spawnId; }

    int32_t spawnerId = 0, spawnId = 0;
};

/// A host's answer to a SpawnProcess message.
struct Answer {
    static constexpr MasterOp op = MasterOp::Answer;
    template <class Wire> void Fields(Wire& wire) { wire & spawnId & status & text; }

    int32_t spawnId = 0;
    Status status = Status::Success;
    std::string text;
};

struct ProcessStarted {
    static constexpr MasterOp op = MasterOp::ProcessStarted;
    template <class Wire> void Fields(Wire& wire) { wire & spawnId & processId & cmdArgs; }

    int32_t spawnId = 0, processId = 0;
    std::string cmdArgs;
};

struct ProcessKilled {
    static constexpr MasterOp op = MasterOp::ProcessKilled;
    template <class Wire> void Fields(Wire& wire) { wire & spawnId; }

    int32_t spawnId = 0;
};

struct ProcessesCount {
    static constexpr MasterOp op = MasterOp::ProcessesCount;
    template <class Wire> void Fields(Wire& wire) { wire & spawnerId & count; }

    int32_t spawnerId = 0, count = 0;
};

}

}

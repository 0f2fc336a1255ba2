#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Keelhall::MasterServer {

/// The options in a request for a battle server. Only those with a comment are ever sent.
struct KelfDictKeys {
    static constexpr std::string_view RoomnetMasterIP = "kelf.RoomnetMasterIP", // address of the room server, as battle servers reach it
        RoomnetMasterPort = "kelf.RoomnetMasterPort", RoomnetAppId = "kelf.RoomnetAppId", RoomnetGameVersion = "kelf.RoomnetGameVersion",
                                      RoomnetLobbyName = "kelf.RoomnetLobbyName",
                                      RoomnetLobbyTyped = "kelf.RoomnetLobbyTyped", // type of the lobby
        RoomnetRoomName = "kelf.RoomnetRoomName",
                                      ApiIP = "kelf.ApiIP", // address of the game server, as battle servers reach it
        ApiPort = "kelf.ApiPort", MaxPlayers = "kelf.maxPlayers", RoomName = "kelf.roomName", MapName = "kelf.mapName",
                                      SceneName = "kelf.sceneName", RoomId = "kelf.roomId", RoomPassword = "kelf.roomPsw",
                                      ExecutablePath = "kelf.exePath", LobbyFactoryId = "kelf.lobbyFactory",
                                      LobbyName = "kelf.lobbyName", // name of the lobby
        LobbyTeam = "kelf.lobbyTeam", IsPublic = "kelf.isPrivate", Region = "kelf.region";
};

/// The command line arguments of this process, which may run as a client, a battle server, a spawner or the master server.
class KelfArgs {
public:
    /// The names of the arguments.
    struct KelfArgNames {
        static constexpr std::string_view RoomnetMasterIP = "-kelfRoomnetMasterIP", RoomnetMasterPort = "-kelfRoomnetMasterPort",
                                          RoomnetAppId = "-kelfRoomnetAppId", RoomnetGameVersion = "-kelfRoomnetGameVersion",
                                          RoomnetLobbyName = "-kelfRoomnetLobbyName", RoomnetLobbyTyped = "-kelfRoomnetLobbyTyped",
                                          RoomnetRoomName = "-kelfRoomnetRoomName", ApiIP = "-kelfApiIP", ApiPort = "-kelfApiPort",
                                          StartMaster = "-kelfStartMaster", MasterPort = "-kelfMasterPort", MasterIp = "-kelfMasterIp",
                                          MachineIp = "-kelfMachineIp", DestroyUi = "-kelfDestroyUi", SpawnId = "-kelfSpawnId",
                                          AssignedPort = "-kelfAssignedPort", SpawnCode = "-kelfSpawnCode", ExecutablePath = "-kelfExe",
                                          DontSpawnInBatchmode = "-kelfDontSpawnInBatchmode", MaxProcesses = "-kelfMaxProcesses",
                                          LoadScene = "-kelfLoadScene", DbConnectionString = "-kelfDbConnectionString",
                                          LobbyId = "-kelfLobbyId", WebGl = "-kelfWebgl", StartSpawner = "-kelfStartSpawner";
    };
    static constexpr KelfArgNames Names {};

    /// Returns the arguments of this process.
    static const KelfArgs& Of();
    /// Reads all arguments by their names. Missing ones keep their default values.
    explicit KelfArgs(std::vector<std::string> arguments);

    /// Whether there is an argument with exactly this name. If an argument occurs twice, the functions below read the first one.
    bool IsProvided(std::string_view name) const;
    std::string ExtractValue(std::string_view name, std::string_view otherwise = "") const;
    int32_t ExtractValueInt(std::string_view name, int32_t otherwise) const;

    /// Names of rooms and lobbies can contain spaces, which would split a command line. This replaces them by characters that don't occur
    /// in the text, and appends a mark that says which ones.
    static std::string ReplaceSpace(const std::string& value);
    /// Restores the original text. Returns texts without such a mark unchanged.
    static std::string DecryptSpace(const std::string& value);

    std::string RoomnetMasterIP;
    int32_t RoomnetMasterPort = 5055;
    std::string RoomnetAppId, RoomnetGameVersion, RoomnetLobbyName;
    int32_t RoomnetLobbyTyped = 0;
    std::string RoomnetRoomName, ApiIP;
    int32_t ApiPort = 0;
    bool StartMaster = false;
    int32_t MasterPort = 5000;
    std::string MasterIp, MachineIp;
    bool DestroyUi = false;
    int32_t SpawnId = -1, AssignedPort = -1;
    std::string SpawnCode, ExecutablePath;
    bool DontSpawnInBatchmode = false;
    int32_t MaxProcesses = 0;
    std::string LoadScene, DbConnectionString;
    int32_t LobbyId = -1;
    bool WebGl = false;

private:
    std::vector<std::string> arguments_;
};

}

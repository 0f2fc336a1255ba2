#pragma once

#include "battle/net/connectiontomaster.h"
#include "battle/net/spawnercontroller.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/uservo.h"
#include "net/codec/msgcoder.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/store/folder.h"
#include "testing/game.h"
#include "tools/pack/build.h"

#include <thread>

#include <unistd.h>

using namespace Keelhall::MasterServer;

/// For tests with manipulated clients and a real battle server. The player "known" has a whole client and is the master of a room. All
/// others only have a connection to the room server.
class ForgedMatch : public testing::Test {
protected:
    struct Player {
        World world;
        Rooms& rooms = world.Get<Rooms>();
    };

    /// Lets a player join the guild that has this number in the test, and returns its real id. Without it, nobody is in a guild.
    using JoinGuild = std::function<int64_t(server::Player& player, int32_t guild)>;
    explicit ForgedMatch(JoinGuild join = {})
        : join_(std::move(join))
    {
        MsgCoder::ReadKeys();
        json::object servers = client.servers.ClientSettings();
        servers["token"] = MsgCoder::token;
        servers["publicKey"] = MsgCoder::publicKey;
        store::Replace(folder / "servers.json", json::serialize(servers));
        setenv("KELF_HOST_SECRET", "for hosts only", 1);
        setenv("KELF_CONFIG", (folder / "servers.json").c_str(), 1);
        setenv("KELF_CONTENT", (folder / "content").c_str(), 1);
        setenv("KELF_LOGS", (folder / "logs").c_str(), 1);
        client.SignIn("known");
        UserVO::uid = client.game.Find("known").Uid();
        Connect(rooms, "known", 5);
        const auto master = ConnectionToMaster::I();
        master->ServerIp = "127.0.0.1";
        master->ServerPort = GlobalData::I()->masterPort();
        master->ConnectToServer();
        EXPECT_TRUE(Await([&] { return Line().IsConnected(); }));
        const auto spawner = client.world.Create("spawner")->Add<Spawner>();
        spawner->DefaultExecutablePath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client";
        spawner->StartSpawner();
        Await([] { return false; }, 0.5);
    }
    ~ForgedMatch() override
    {
        SpawnerController::KillProcessesSpawnedWithDefaultHandler();
        for (const char* name : { "KELF_HOST_SECRET", "KELF_CONFIG", "KELF_CONTENT", "KELF_LOGS" })
            unsetenv(name);
        std::error_code ignored; // errors are ignored, as a battle server may still be writing its log
        std::filesystem::remove_all(folder, ignored);
    }

    MasterConnection& Line() { return client.world.Get<MasterConnection>(); }

    /// Lets real time pass for all players until the condition is true.
    bool Await(const std::function<bool()>& condition, double seconds = 30)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (std::chrono::steady_clock::now() < end && !condition()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            client.Pass(0.002, 0.002);
            for (const auto& [name, player] : others)
                player->world.Frame(0.002);
        }
        return condition();
    }

    /// `guild` is the number of a guild in this test, or 0 for none.
    void Connect(Rooms& of, const std::string& account, int32_t guild = 0)
    {
        server::Player& player = client.game.Find(account);
        player.FirstLevel(42);
        client.game.Ask(player, "Main.test", { { "roleId", 1001 }, { "name", account } });
        const int64_t id = join_ && guild != 0 ? join_(player, guild) : 0;
        const json::object login = client.servers.accounts.LogIn(account, "secret");
        of.Connect(room::Dial({ "127.0.0.1", client.servers.rooms.RoomPort(), client.servers.rooms.Certificate() }),
            { std::to_string(player.Uid()),
                { { "openid", json::value_to<std::string>(login.at("uid")) },
                    { "sessionkey", json::value_to<std::string>(login.at("sessionkey")) }, { "zoneid", "1" } } });
        of.SetPlayer({ { ConstUtility::NETPLAYERHEROID, std::vector { 1001 } }, { ConstUtility::NETPLAYERGUILDID, int32_t(id) } });
        ASSERT_TRUE(Await([&] { return of.IsConnected(); })) << account;
    }
    Rooms& Other(const std::string& account, int32_t guild = 0)
    {
        others[account] = std::make_unique<Player>();
        Connect(others[account]->rooms, account, guild);
        return others[account]->rooms;
    }

    /// Requests a battle server. Returns the error, or an empty text if one is started.
    std::string CallBattleServer()
    {
        std::optional<std::string> error;
        const GlobalData& settings = *GlobalData::I();
        Line().RequestSpawn(
            { { "kelf.RoomnetRoomName", rooms.Current()->name }, { "kelf.lobbyName", "any" },
                { "kelf.RoomnetMasterIP", settings.roomnetLocalIP() }, { "kelf.ApiIP", settings.appLocalIp() }, { "kelf.ApiPort", "1" },
                { "kelf.RoomnetMasterPort", "1" } },
            "", [&](const auto&, const std::string& why) { error = why; }, 5);
        EXPECT_TRUE(Await([&] { return error.has_value(); }));
        return error.value_or("no answer");
    }
    bool IsLed() { return rooms.Master() && rooms.Master()->user == room::BattleServerUser; }

    // Each process has a folder of its own: such tests run at the same time, and a battle server finds its servers by a file in this
    // folder.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("forged{}", getpid());
    // before the client is created, which takes its content from the source files
    const bool hasPacks = (BuildPacks(folder / "content"), true);
    Client client { Client::Settings { .servers = { .rooms = { .hostSecret = "for hosts only" } } } };
    Rooms& rooms = client.world.Get<Rooms>();
    std::map<std::string, std::unique_ptr<Player>> others;

private:
    JoinGuild join_;
};
